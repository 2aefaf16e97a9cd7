import { settings } from '@/core/app/settings'
import { linkWithData } from '@/core/texts/web-address'
import { shareLink } from '@/popups/sharing'
import type { Craftsman } from './craftsman'

const pages = { craftsmanInfo: 'Quendry-匠人信息', craftsmanProjectDetail: 'Quendry-匠人项目详情' }

/** Shares one of the pages that people outside the app have for a craftsman. */
export const shareCraftsman = (page: keyof typeof pages, craftsman: Craftsman) =>
  shareLink({
    title: craftsman.name || pages[page],
    pictures: [craftsman.portrait],
    link: linkWithData(`${settings.palettePages}/${page}`, craftsman),
    iosHideQQ: true,
  })
