import { listIn } from '@/core/server/answers'
import { post, Refusal } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import { readJson } from '@/platform/json'
import { isReadable, loadServerArticle } from '../server-article'

/** A training video in the company's WeChat account. */
export interface LibraryVideo {
  id: string
  title: string
  videoSize?: string
  poster?: string
}

interface Material {
  media_id: string
  name: string
  size?: string
  cover_url?: string
}

const askLibrary = <T>(path: string, fields?: object) =>
  post<T | undefined>(path, fields, { base: settings.trainingVideos })

export async function loadLibrary(): Promise<LibraryVideo[]> {
  const answer = await askLibrary<{ item?: Material[] }>('/list')
  return listIn<Material>(answer?.item ?? []).map(({ media_id, name, size, cover_url }) => ({
    id: media_id,
    title: name,
    videoSize: size,
    poster: cover_url,
  }))
}

export const unplayable = '视频解析失败，请重试！'

/** Where a video of the account can be played. The address holds for a while only. */
export async function addressOf({ id }: LibraryVideo) {
  const answer = await askLibrary<{ down_url?: string }>('/address', { media_id: id })
  if (answer?.down_url) return answer.down_url
  throw new Refusal({ code: -1, message: unplayable })
}

/** A training video of the catalogue that staff keep on the content server. */
export interface CatalogueVideo {
  id: string
  type?: string
  title: string
  coverImageURL: string
  /** The address of the video itself. */
  source: string
  /** Like "899.3MB". */
  videoSize?: string
}

export interface Catalogue {
  typeList: string[]
  videoList: CatalogueVideo[]
}

export async function loadCatalogue() {
  const article = await loadServerArticle(75)
  return readCatalogue(isReadable(article) ? article.content : '')
}

/** What staff have typed into the editor's code block; nothing where it can't be read. */
export function readCatalogue(content: string): Catalogue {
  const text = content.replace('<pre class="prettyprint lang-js">', '').replace('</pre>', '')
  const { typeList, videoList } = readJson<Partial<Catalogue>>(strictJson(text)) ?? {}
  return {
    typeList: Array.isArray(typeList) ? typeList : [],
    videoList: Array.isArray(videoList) ? videoList : [],
  }
}

/** Staff write as programmers do: also with single quotes, and with a comma after the last entry. */
const strictJson = (text: string) =>
  text.replace(/"(?:[^"\\]|\\.)*"|'((?:[^'\\]|\\.)*)'|,(?=\s*[\]}])/g, (found, single?: string) => {
    if (found === ',') return ''
    if (single === undefined) return found
    return `"${single.replace(/\\.|"/g, part => ({ "\\'": "'", '"': '\\"' })[part] ?? part)}"`
  })

const all = '全部'

export const videosOf = ({ videoList }: Catalogue, type = all) =>
  type === all ? videoList : videoList.filter(video => video.type === type)

/** Whether somebody should think twice before he plays it over a cellular network. */
export const isLarge = ({ videoSize = '' }: CatalogueVideo) => parseInt(videoSize.replace('MB', '')) >= 200
