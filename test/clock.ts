import { replace } from './leftovers'

// One clock for the app, the stand-in and the tests. It begins at the same moment for every test, so that none depends
// on the day on which it runs, and then goes on like any other. `NOW='2028-02-29 23:50' npm test` chooses another one.

const start = process.env.NOW ?? '2027-03-10 10:00'
const RealDate = Date
let ahead = 0
let last = 0

/** From now on it is this moment; without one, that at which every test begins. */
export function setNow(moment: Date | string | number = start) {
  const time = new RealDate(moment).getTime()
  if (Number.isNaN(time)) throw new Error(`No moment: ${moment}`)
  ahead = time - RealDate.now()
  last = 0
}
setNow()

/** Never the same moment twice: Vue ignores a click that comes in the one in which its handler did. */
const now = () => (last = Math.max(last + 1, RealDate.now() + ahead))
replace(
  globalThis,
  'Date',
  new Proxy(RealDate, {
    construct: (real, given, made) => Reflect.construct(real, given.length ? given : [now()], made),
    apply: () => new RealDate(now()).toString(),
    get: (real, name) => (name === 'now' ? now : Reflect.get(real, name)),
  }),
)
