import { showModal } from '@/kit/dialogs'

/** Levels are set up elsewhere. */
export const tellOfLevels = () =>
  showModal({
    title: '提示',
    content: '请登录PC端运营平台，进入：基础>会员>会员等级，进行设置。',
    confirmText: '我知道了',
    showCancel: false,
  })
