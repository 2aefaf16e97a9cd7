import { settings } from '@/core/app/settings'
import { linkWithData } from '@/core/texts/web-address'
import { openShareSheet } from '@/popups/sharing'
import type { Craftsman } from './craftsman'

const pages = { craftsmanInfo: 'Quendry-匠人信息', craftsmanProjectDetail: 'Quendry-匠人项目详情' }

/** Shares a web page about a craftsman, which people outside the app can open. */
export const shareCraftsman = (page: keyof typeof pages, craftsman: Craftsman) =>
  openShareSheet({
    title: craftsman.name || pages[page],
    pictures: [craftsman.portrait],
    link: linkWithData(`${settings.palettePages}/${page}`, craftsman),
    iosHideQQ: true,
  })
