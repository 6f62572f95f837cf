import type { Area } from '@/records/area'
import { getRequest, getStorage, setStorage } from './request'

/** The country's provinces, cities and districts: fetched once, then kept for every picker and filter. */
export async function getAreaList(loading = false): Promise<Area[]> {
  const stored = getStorage<Area[]>('areaList')
  if (stored.length) return stored
  const reply = await getRequest<Area[]>('/area/list', {}, loading)
  if (!reply.ok || !reply.data?.length) return []
  setStorage('areaList', reply.data)
  return reply.data
}
