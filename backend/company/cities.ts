import type { Area } from '../world'
import { cities } from './company'

// The cities that visitors can choose from.

export const main: Area = server => {
  server.route('/app/customer/rest/findCityList', { takes: 'query', open: true }, () =>
    cities.map(({ id, name }) => ({ cityId: id, name })),
  )
}
