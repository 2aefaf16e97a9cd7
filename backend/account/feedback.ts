import { keepUpload } from '../drawings'
import { notify } from '../outbox'
import { callerOf } from '../company/people'
import { refuse, type Area } from '../world'

const kinds = new Map(Object.entries({ CP: '产品', SC: '色彩', DM: '店面', JF: '交付', OT: '其他' }))

/** What users think of the company: the outbox shows it. A picture comes along, or the addresses of some sent before. */
export const main: Area = server =>
  server.route(
    '/app/user/setting/feedback/add',
    { fields: ['userId', 'identityType', 'type', 'phone', 'content', 'imgUrls?'], takes: 'upload' },
    call => {
      const { type = '', phone, content, imgUrls } = call.fields
      const kind = kinds.get(type) ?? refuse('反馈类型错误')
      if (!content || !phone) refuse('请填写反馈内容和电话！')
      if (!imgUrls) keepUpload(call.world, call.files.myfiles)
      notify(call.world, `意见反馈（${kind}）${callerOf(call).user.name} ${phone}：${content}`)
    },
  )
