import { backstage } from '@/core/app/servers'
import { guardTaps } from '@/platform/taps'
import { isIn } from './browser'
import { webSettings } from './settings'

// Gives the page from which people get the app its addresses and pictures. It has no framework: it opens at once.

const { appStorePage, androidPackage, downloadPictures } = webSettings

const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)!

/** Words stay until their picture is there. */
function draw(selector: string, file: string) {
  const place = find(selector)
  const picture = new Image()
  picture.alt = place.textContent.trim()
  picture.onload = () => {
    place.replaceChildren(picture)
    place.classList.add('drawn')
  }
  picture.src = `${downloadPictures}/${file}`
}

find<HTMLAnchorElement>('.button-ios').href = appStorePage
find<HTMLAnchorElement>('.button-android').href = androidPackage
const website = find<HTMLAnchorElement>('.website')
website.href = backstage.release
website.textContent = new URL(backstage.release).hostname

draw('.background', 'background.png')
draw('.button-ios', 'app-store.png')
draw('.button-android', 'android.png')

// WeChat's browser opens no store and loads no packages.
if (isIn('micromessenger')) {
  const hint = find('.android-step2')
  // A double tap would close the hint as it opens.
  guardTaps()
  draw('.steps', 'wechat.png')
  find('nav').onclick = event => {
    if (!(event.target as Element).closest('[class^=button]')) return
    event.preventDefault()
    hint.hidden = false
  }
  hint.onclick = () => (hint.hidden = true)
}

// Now everything here can be tapped.
find('#page').remove()
