import type { Area } from './world'

/** The national map service. Every position lies in Chengdu. */
export const services: Area = server =>
  server.route(
    '/map/geocoder',
    { takes: 'query', fields: ['postStr', 'type', 'tk'], open: true, plain: true },
    () => ({
      status: '0',
      msg: 'ok',
      result: {
        formatted_address: '四川省成都市武侯区天府大道中段88号',
        addressComponent: {
          province: '四川省',
          city: '成都市',
          county: '武侯区',
          address: '天府大道中段88号',
          poi: '高新旗舰店',
          road: '天府大道中段',
        },
      },
    }),
  )
