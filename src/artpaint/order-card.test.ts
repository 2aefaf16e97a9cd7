/*
 * Checks which orders and repairs wait for a signed-in user. Each order state becomes a card, and
 * the texts of the cards marked `act` are compared with the row, while repairs ask
 * `repairStateForUser` directly.
 */
import { expect, test } from 'vitest'
import { store } from '@/platform/store'
import { startTestApp } from '../../test/app'
import { signInAs } from '../../test/sign-in'
import type { ArtPaintOrder } from './order'
import { artOrderCard, type ListedArtOrder } from './order-card'
import { repairStateForUser } from './states'

const states: ArtPaintOrder['status'][] = [
  'DISTRIBUTION',
  'PENDING_INSPECTION',
  'PENDING_INSPECTION_COMPLETED',
  'NOT_CONSTRUCTION',
  'UNDER_CONSTRUCTION',
  'COMPLETED',
]

const repairs = ['SUBMIT', 'REPAIRING', 'COMPLETED', 'FINISHED', 'CANCELED']

test.each<[string, string, object, Partial<ListedArtOrder>, string[], repair?: string]>([
  ['a seller', 'seller', {}, {}, ['收首款', '收尾款'], 'COMPLETED'],
  [
    'a seller who does all himself',
    'seller',
    {},
    { sellerDispatch: true },
    ['待派基检', '基检中', '收首款', '待派施工', '施工中', '收尾款'],
    'COMPLETED',
  ],
  ['a dispatcher', 'artcentre', { dispatch_MV: true }, {}, ['待派基检', '待派施工'], 'SUBMIT'],
  ['a worker', 'painter', {}, {}, ['基检中', '施工中'], 'REPAIRING'],
  ['a customer', 'member', {}, {}, []],
])(
  '%s sees at once which art-paint orders and repairs wait for him',
  async (_, name, rights, fields, waiting, repair) => {
    await startTestApp()
    await signInAs(name)
    // `artOrderCard` takes no rights as an argument, so they must be in the store before the cards
    // are built.
    store.set('configArtInfo', rights)
    const shown = states.map(status => artOrderCard({ ...fields, status } as ListedArtOrder).status)
    // The texts keep the sequence of `states`: the seller who does all himself gets six texts for
    // six states.
    expect(
      shown.flatMap(one =>
        typeof one === 'object' && 'state' in one && one.state === 'act' ? one.text : [],
      ),
    ).toEqual(waiting)
    // `find` gives only the first waiting status, and `undefined` for the customer, whose row
    // names none.
    expect(repairs.find(status => repairStateForUser(status) === 'act')).toBe(repair)
  },
)
