import type { ArtWorker } from '../../src/artpaint/order'
import type { ArtLine } from '../../src/core/trade/art-lines'
import type { World } from '../world'
import { people } from './people'

// Who works on art-paint orders.

/** Who hands them out. Not all of them use the app. */
export const dispatchers = (world: World) => [
  ...people(world)
    .filter(({ user }) => user.positionType === 'JFZX_DDY')
    .map(({ user }) => ({ id: user.userId, name: user.name, mobile: user.mobile })),
  { id: 1501, name: '周调度', mobile: '13900001501' },
]

const worker = (
  id: number,
  name: string,
  companyFlags: string,
  workerGroupId: number,
  groupLeader = false,
) => ({
  id,
  name,
  mobile: `139${String(id).padStart(8, '0')}`,
  companyFlags,
  workerGroupId,
  workerGroupName: { 51: '涂装一组', 52: '墙绘组', 53: '匠心外包' }[workerGroupId],
  groupType: workerGroupId === 53 ? '外包公司' : '自建',
  groupLeader,
})

/** The first of them for a line has its seeds; two can sign in. */
export const artWorkers: (ArtWorker & { id: number })[] = [
  worker(121, '方师傅', 'MV,QDR,WV,YJ,ZP', 51, true),
  worker(122, '柳画师', 'SN', 52, true),
  worker(1511, '秦师傅', 'MV,QDR,WV,YJ,ZP', 51),
  worker(1512, '袁画师', 'SN', 52),
  worker(1513, '高师傅', 'MV,SN', 53),
]

export const workersFor = (line: ArtLine) =>
  artWorkers.filter(({ companyFlags }) => companyFlags!.split(',').includes(line))

/** Workers as the records of what was done name them; the group is that of the first. */
export function namedWorkers(...workers: ArtWorker[]) {
  const [{ workerGroupId, workerGroupName } = {}] = workers
  return {
    workerGroupId,
    workerGroupName,
    constructorIds: workers.map(({ id }) => id).join(),
    constructorNames: workers.map(({ name }) => name).join(),
    constructorPhones: workers.map(({ mobile }) => mobile).join(),
  }
}

export const firstWorkerFor = (line: ArtLine) => namedWorkers(workersFor(line)[0]!)
