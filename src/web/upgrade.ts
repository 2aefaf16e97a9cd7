import { backOfficeUrls } from '@/core/app/servers'
import { ignoreTapsOnNewContent } from '@/platform/taps'
import { isBrowserOf } from './browser'
import { webSettings } from './settings'

// Fills in the addresses and pictures of the page from which people download the app. The page has no framework, so it
// opens at once.

const { appStorePage, androidPackage, downloadPictures } = webSettings

const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)!

/** Replaces the text of an element by a picture, as soon as the picture has loaded. */
function showPicture(selector: string, file: string) {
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
website.href = backOfficeUrls.release
website.textContent = new URL(backOfficeUrls.release).hostname

showPicture('.background', 'background.png')
showPicture('.button-ios', 'app-store.png')
showPicture('.button-android', 'android.png')

// In WeChat's browser, people can't open the App Store or download the Android package.
if (isBrowserOf('micromessenger')) {
  const hint = find('.android-step2')
  // A double tap would open the hint and close it again.
  ignoreTapsOnNewContent()
  showPicture('.steps', 'wechat.png')
  find('nav').onclick = event => {
    if (!(event.target as Element).closest('[class^=button]')) return
    event.preventDefault()
    hint.hidden = false
  }
  hint.onclick = () => (hint.hidden = true)
}

// Removes the text for loading, which covers the page.
find('#page').remove()
