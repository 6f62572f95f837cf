import { readFields, text } from '../../fields'
import { area } from '../../platform'
import { refuse } from '../../table'
import { postTopics } from '../../tables/community/posts'
import { shownTopic } from '../../steps/community/shown'

export default area(({ get, post }) => {
  get('/api/v3/dialogue/listV2', (call) => {
    const words = call.text('search').trim()
    const wanted = call.rows(postTopics).filter(({ title }) => title.includes(words))
    return call.page(wanted).map((topic) => shownTopic(call, topic, 3))
  })

  get('/api/v3/dialogue/info', (call) => {
    const topic = call.rows(postTopics).find(({ id }) => id === call.number('id'))
    return topic ? shownTopic(call, topic) : refuse('话题不存在')
  })

  get('/api/v3/moments/getNearbyDialogue', (call) => {
    const words = call.text('dialogue').trim()
    const wanted = call.rows(postTopics).filter(({ title }) => title.includes(words))
    return call.page(wanted).map((topic) => shownTopic(call, topic))
  })

  /** A title names one topic: whoever makes it again gets the one that is there. */
  post('/api/v3/dialogue/save', (call) => {
    void call.user
    const { title, subtitle, posterUrl } = readFields(call, {
      title: text('请输入话题标题', 30),
      subtitle: text(),
      posterUrl: text(),
    })
    const all = call.rows(postTopics)
    let topic = all.find((each) => each.title === title)
    if (!topic) all.push((topic = { id: call.newId(), title, subtitle, posterUrl }))
    return shownTopic(call, topic)
  })
})
