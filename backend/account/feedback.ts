import { saveUploadedPicture } from '../drawings'
import { addToOutbox } from '../outbox'
import { callerOf } from '../company/people'
import { refuse, type Area } from '../world'

const kinds = new Map(Object.entries({ CP: '产品', SC: '色彩', DM: '店面', JF: '交付', OT: '其他' }))

/**
 * Takes feedback about the company and shows it in the outbox. A picture comes with the request, or `imgUrls` names
 * pictures that were uploaded before.
 */
export const main: Area = server =>
  server.route(
    '/app/user/setting/feedback/add',
    { fields: ['userId', 'identityType', 'type', 'phone', 'content', 'imgUrls?'], takes: 'upload' },
    call => {
      const { type = '', phone, content, imgUrls } = call.fields
      const kind = kinds.get(type) ?? refuse('反馈类型错误')
      if (!content || !phone) refuse('请填写反馈内容和电话！')
      if (!imgUrls) saveUploadedPicture(call.world, call.files.myfiles)
      addToOutbox(call.world, `意见反馈（${kind}）${callerOf(call).user.name} ${phone}：${content}`)
    },
  )
