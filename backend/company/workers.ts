import type { ArtWorker } from '../../src/artpaint/order'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { World } from '../world'
import { artLines } from './effects'
import { people } from './people'

// The workers and dispatchers for art-paint orders.

/** Not all dispatchers have an account. */
export const dispatchers = (world: World) => [
  ...people(world)
    .filter(({ user }) => user.positionType === 'JFZX_DDY')
    .map(({ user }) => ({ id: user.userId, name: user.name, mobile: user.mobile })),
  { id: 1501, name: '周调度', mobile: '13900001501' },
]

/** The ids of the workers for each product line. The first one works on most example orders. */
const workerIdsByLine: Record<ArtLine, number[]> = {
  MV: [121, 1511, 1513],
  QDR: [121, 1511],
  SN: [122, 1512, 1513],
  WV: [121, 1511],
  YJ: [121, 1511],
  ZP: [121, 1511],
}

const worker = (id: number, name: string, workerGroupId: number, groupLeader = false) => ({
  id,
  name,
  mobile: `139${String(id).padStart(8, '0')}`,
  companyFlags: artLines.filter(line => workerIdsByLine[line].includes(id)).join(),
  workerGroupId,
  workerGroupName: { 51: '涂装一组', 52: '墙绘组', 53: '匠心外包' }[workerGroupId],
  groupType: workerGroupId === 53 ? '外包公司' : '自建',
  groupLeader,
})

/** The first two have an account. */
export const artWorkers: (ArtWorker & { id: number })[] = [
  worker(121, '方师傅', 51, true),
  worker(122, '柳画师', 52, true),
  worker(1511, '秦师傅', 51),
  worker(1512, '袁画师', 52),
  worker(1513, '高师傅', 53),
]

export const workersForLine = (line: ArtLine) =>
  artWorkers.filter(({ id }) => workerIdsByLine[line].includes(id))

/** Returns the fields that name these workers in a record of their work. The group is that of the first worker. */
export function recordedWorkerFields(...workers: ArtWorker[]) {
  const [{ workerGroupId, workerGroupName } = {}] = workers
  return {
    workerGroupId,
    workerGroupName,
    constructorIds: workers.map(({ id }) => id).join(),
    constructorNames: workers.map(({ name }) => name).join(),
    constructorPhones: workers.map(({ mobile }) => mobile).join(),
  }
}

export const firstWorkerFields = (line: ArtLine) => recordedWorkerFields(workersForLine(line)[0]!)
