import type { Query } from '@/kit/pages'
import { isCodeKey } from '@/rules/material/codeScene'
import { readCode } from '@/utils/request'

declare module 'vue' {
  interface ComponentCustomOptions {
    /**
     * Names of the bare values in a page's codes, by their places: "7_3" with ['id', 'merchantId'].
     * False where its codes are no printed ones: the page alone knows what they stand for.
     */
    codePlaces?: string[] | false
  }
}

/**
 * A printed code has opened a page: what stands behind it joins the page's query before it loads, as if
 * a link had brought it. A shared card says all by itself. What of it is kept is the page's own choice.
 */
export async function readArrival(query: Query, codePlaces?: string[] | false): Promise<void> {
  if (codePlaces === false) return
  const code = query.isShare || query.isShareTimeline ? '' : query.scene || query.x_code_id
  if (!code || !isCodeKey(code)) return
  const reply = await readCode(code, codePlaces)
  if (reply.ok) Object.assign(query, reply.data)
  else if (reply.why === 'lost') throw new Error(`the code ${code} could not be read`)
}
