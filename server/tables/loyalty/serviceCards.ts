import { table } from '../../table'

/** A card for several visits; 1 while some are left. */
export interface ServiceCard {
  id: number
  uid: number
  title: string
  times: number
  used: number
  state: number
}

export const serviceCards = table<ServiceCard>('serviceCards', () => [
  { id: 2901, uid: 1001, title: '肩颈舒缓十次卡', times: 10, used: 3, state: 1 },
  { id: 2902, uid: 1003, title: '艾灸温养五次卡', times: 5, used: 1, state: 1 },
  { id: 2903, uid: 1003, title: '足疗体验三次卡', times: 3, used: 3, state: 2 },
])
