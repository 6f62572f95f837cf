/** Neighbourhoods of the demo; the first three have been approved. */
export const neighbourhoods = [
  {
    uid: 1011,
    title: '西溪花园邻里团',
    description: '一起团菜、遛娃、借工具。每周六上午在中心花园有厨艺角，自带一道菜就能入座。',
    picture: 'article/pot-of-food',
    place: {
      name: '杭州人民广场',
      address: '浙江省杭州市上城区人民广场',
      lng: 120.1561,
      lat: 30.2761,
    },
    auditStatus: 1,
  },
  {
    uid: 1014,
    title: '茶山脚下',
    description: '住在茶山附近的邻居，春天采茶，冬天围炉。',
    picture: 'article/snow-capped-mountain',
    place: {
      name: '杭州文创街区',
      address: '浙江省杭州市西湖区文创街区',
      lng: 120.1431,
      lat: 30.2701,
    },
    auditStatus: 1,
  },
  {
    uid: 1012,
    title: '旧物改造小组',
    description: '纸箱、布头、玻璃瓶，别扔，拿来一起改。',
    picture: 'article/scissors',
    auditStatus: 1,
  },
  {
    uid: 1001,
    title: '滨江晨跑队',
    description: '工作日早上六点半，江边见。',
    picture: 'article/lotus',
    auditStatus: 0,
  },
  {
    uid: 1001,
    title: '二手书交换角',
    description: '看完的书带来换一本。',
    auditStatus: 2,
    auditContent: '请上传清晰的团队头像',
  },
]
