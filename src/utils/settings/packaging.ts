import { environment, outside } from '../request/environment'

/**
 * The site whose pages tell where a packaging comes from, with its scheme. While none is set, no tag
 * counts as genuine; the stand-in server has a site of its own.
 */
export const traceSite: string =
  import.meta.env.VITE_TRACE_SITE ?? (environment().apiUrl ? '' : outside)
