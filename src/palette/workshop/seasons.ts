import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** A picture whose colours the company sells as paint. */
export interface SeasonPicture {
  id: number
  /** The season, from 1 for spring to 4 for winter. */
  toningType?: number | string
  toningPicture?: string
  /** `1` means that the picture is the cover of the season. */
  sortId?: number | string
}

export const findSeasonPictures = () => post<SeasonPicture[] | undefined>('/app/goods/toning/list', me())

/**
 * Returns the cover and the pictures of each season, even if a season has none. If a season has two covers, only the
 * later one is shown.
 */
export const groupBySeason = (pictures: SeasonPicture[]) =>
  ['萌动', '兴盛', '秋果', '银彩'].map((title, index) => {
    const own = pictures.filter(({ toningType }) => Number(toningType) === index + 1)
    const isCover = ({ sortId }: SeasonPicture) => Number(sortId) === 1
    return {
      title,
      cover: own.filter(isCover).at(-1)?.toningPicture,
      list: own.filter(picture => !isCover(picture)),
    }
  })
