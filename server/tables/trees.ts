/*
 * Keeps category trees in one table, each row pairing a type number with its top branches. The two
 * trees identify their branches differently: type 1 is flat and numbers them from 8651, so 茶 is
 * 8652, while type 12 has two levels and uses codes.
 */
import { table } from '../table'

export interface Branch {
  id?: number
  /**
   * Not unique within a tree: food_licence stands under both food and health_food.
   */
  code?: string
  name: string
  children?: Branch[]
}

/** The platform's own category trees, by the number that calls ask for them with. */
export const trees = table<{ type: number; branches: Branch[] }>('trees', () => [
  // What posts of the community are about.
  {
    type: 1,
    branches: ['美食', '茶', '健康', '包装', '邻里'].map((name, index) => ({
      id: 8651 + index,
      name,
    })),
  },
  {
    type: 12,
    branches: [
      {
        code: 'food',
        name: '食品销售',
        children: [{ code: 'food_licence', name: '食品经营许可证' }],
      },
      {
        code: 'drugs',
        name: '药品销售',
        children: [
          { code: 'drug_licence', name: '药品经营许可证' },
          { code: 'drug_online', name: '互联网药品信息服务资格证' },
        ],
      },
      {
        code: 'health_food',
        name: '保健食品',
        children: [
          { code: 'food_licence', name: '食品经营许可证' },
          { code: 'health_licence', name: '保健食品备案凭证' },
        ],
      },
      {
        code: 'medical',
        name: '医疗器械',
        children: [{ code: 'medical_licence', name: '医疗器械经营许可证' }],
      },
    ],
  },
])
