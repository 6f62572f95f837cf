const GONE = /不存在|已下架|已被?删除|已失效|已结束|没有找到/

/** What the server says when a record is gone for good; nothing when asking again may help. */
export const goneBy = (message: string): string | undefined =>
  GONE.test(message) && !/重试|稍后/.test(message) ? message : undefined
