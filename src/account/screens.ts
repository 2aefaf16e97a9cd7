import { page, popup } from '@/platform/screens'

const screens = {
  center: page(() => import('./center.vue')),
  qdrSelectCity: popup(() => import('./qdrSelectCity.vue')),

  'page/personal/message': page(() => import('./messages/message.vue')),
  'page/personal/infoList': page<{ noReadNum?: number }>(() => import('./messages/MessageList.vue'), {
    kind: 'notices',
  }),
  'page/personal/deliveryInform': page<{ noReadNum?: number }>(() => import('./messages/MessageList.vue'), {
    kind: 'deliveries',
  }),
  'page/personal/infoDetail': page<{ infoid: number | string }>(() => import('./messages/infoDetail.vue')),
}
export default screens

type Here = typeof screens
declare module '@/platform/views' {
  interface Views extends Here {}
}
