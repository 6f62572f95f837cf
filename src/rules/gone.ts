const GONE = /不存在|已下架|已被?删除|已失效|已取消|已结束|没有找到/
const BARRED = /无权|(没有|暂无).*(权限|身份|管理的门店)/

/** Why there is no record, in the server's words: it is gone for good, or not for this user. Nothing when asking again may help. */
export const goneBy = (message = ''): string | undefined =>
  [GONE, BARRED].some((kind) => kind.test(message)) && !/重试|稍后/.test(message)
    ? message
    : undefined
