import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import type { Colour, CollectionId, Item } from './records'

/**
 * Asks the collection's server, without the user's token: everybody may see the collection. The server sends whole
 * lists, not pages.
 */
const ask = <Row>(path: string, fields?: object) =>
  post<Row[] | undefined>(path, fields, { base: settings.colourServerUrl, token: false })

/** Returns the items of a type. `parentId` is empty for the items at the top, and missing for slides. */
export const findCollectionItems = (fields: { queryType: string; parentId?: CollectionId }) =>
  ask<Item>('/app/applets/query/content', fields)

export const findSubItems = (parentId: CollectionId) => ask<Item>('/app/applets/second/content', { parentId })

/** Returns the topics of the colour schemes for rooms (空间配色). */
export const findSchemeTopics = () => ask<Item>('/app/applets/content')

export const findColourCards = (cardSeriesCode: string, cardTypeCode = '') =>
  ask<Colour>('/app/applets/colorCard/list', { cardSeriesCode, cardTypeCode })

export const emptyCollectionText = '没有找到相关信息！'
/** Shown when a request fails and the server names no reason. */
export const collectionFailureText = '获取信息失败，请稍后重试！'
