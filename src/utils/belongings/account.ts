import type { Belongings } from '../request/belongings'

export default {
  // Chats and the device keep their keys without the environment's name.
  phone: ['appId', 'configRes', 'areaList', 'deviceId', 'pushCid', 'scene', 'isVideoScene'],
  tenant: ['chatService', 'tmplIds'],
} satisfies Belongings
