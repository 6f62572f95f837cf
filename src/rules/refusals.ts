const GONE = /不存在|已下架|已被?删除|已失效|已取消|已结束|没有找到/
const BARRED = /无权|(没有|暂无).*(权限|身份|管理的门店)/

/** What a refusal means, by the server's words: whether the thing is gone, or not for this user, or it may help to ask again. */
export function refusalBy(message = ''): 'gone' | 'barred' | 'refused' {
  if (/重试|稍后/.test(message)) return 'refused'
  if (GONE.test(message)) return 'gone'
  return BARRED.test(message) ? 'barred' : 'refused'
}
