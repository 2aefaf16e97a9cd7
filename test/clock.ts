import { replaceUntilEnd } from './leftovers'

// One clock for the app, the stand-in and the tests. Every test begins at the same moment, so that no test depends on
// the day on which it runs. The clock then goes on as usual. `NOW='2028-02-29 23:50' npm test` sets another moment.

const start = process.env.NOW ?? '2027-03-10 10:00'
const RealDate = Date
let ahead = 0
let last = 0

/** Sets the clock to a moment, or without one to the moment at which every test begins. */
export function setNow(moment: Date | string | number = start) {
  const time = new RealDate(moment).getTime()
  if (Number.isNaN(time)) throw new Error(`No moment: ${moment}`)
  ahead = time - RealDate.now()
  last = 0
}
setNow()

/**
 * Returns a later moment each time. Vue ignores a click in the same millisecond in which the click's handler was added.
 */
const now = () => (last = Math.max(last + 1, RealDate.now() + ahead))
replaceUntilEnd(
  globalThis,
  'Date',
  new Proxy(RealDate, {
    construct: (real, given, made) => Reflect.construct(real, given.length ? given : [now()], made),
    apply: () => new RealDate(now()).toString(),
    get: (real, name) => (name === 'now' ? now : Reflect.get(real, name)),
  }),
)
