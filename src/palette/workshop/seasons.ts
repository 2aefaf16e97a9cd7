import { post } from '@/core/server/request'
import { me } from '@/core/user'

/** A picture whose colours can be had as paint. */
export interface ToningPicture {
  id: number
  /** The season, from 1 for spring to 4 for winter. */
  toningType?: number | string
  toningPicture?: string
  /** 1 makes it the season's cover. */
  sortId?: number | string
}

export const findToningPictures = () => post<ToningPicture[] | undefined>('/app/goods/toning/list', me())

/** All four, also those without a picture. Of two covers the later counts, and the other is shown nowhere. */
export const seasonsOf = (pictures: ToningPicture[]) =>
  ['萌动', '兴盛', '秋果', '银彩'].map((title, index) => {
    const own = pictures.filter(({ toningType }) => Number(toningType) === index + 1)
    const isCover = ({ sortId }: ToningPicture) => Number(sortId) === 1
    return {
      title,
      cover: own.filter(isCover).at(-1)?.toningPicture,
      list: own.filter(picture => !isCover(picture)),
    }
  })
