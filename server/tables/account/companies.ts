import { table } from '../../table'

/** Companies that customers have had certified: 1 under review, 2 certified. */
export const companies = table<{ id: number; uid: number; title: string; status: number }>(
  'companies',
  () => [
    { id: 801, uid: 1003, title: '晴川文化有限公司', status: 2 },
    { id: 802, uid: 1004, title: '陈立商贸工作室', status: 1 },
  ],
)
