import { isMobile } from '@/rules/person'
import { area } from '../../platform'
import { refuse } from '../../table'
import { feedback } from '../../tables/account/feedback'

export default area(({ post }) => {
  post('/api/feedback', ({ rows, visitor, newId, text }) => {
    const [name, mobile, words] = [text('name'), text('mobile'), text('text')]
    if (!name || !words.trim() || !isMobile(mobile)) refuse('请填写完整的反馈信息')
    rows(feedback).push({ id: newId(), uid: visitor?.id, name, mobile, text: words })
  })
})
