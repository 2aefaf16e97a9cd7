import { cities } from './company'
import type { Area } from '../world'

// The cities that visitors can choose from.

export const main: Area = server => {
  server.route('/app/customer/rest/findCityList', { takes: 'query', open: true }, () =>
    cities.map(({ id, name }) => ({ cityId: id, name })),
  )
}
