import { scanCode } from '@/kit/scanner'

/** Reads the code that a customer pays with at the counter; nothing for any other code. */
export async function scanPayCode(): Promise<string | undefined> {
  const scanned = await scanCode()
  const [route = '', code] = scanned?.path.split('=') ?? []
  return route.startsWith('merchant/scanPay?') ? code : undefined
}
