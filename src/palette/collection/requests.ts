import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'
import type { Colour, Id, Item } from './records'

/** The collection is for everybody: its server is told nothing of the user. Every list comes whole. */
const ask = <Row>(path: string, fields?: object) =>
  post<Row[] | undefined>(path, fields, { base: settings.serverColorUrl, token: false })

/** Slides belong to no item; a list stands under one, or under none, which is an empty `parentId`. */
export const findItems = (fields: { queryType: string; parentId?: Id }) =>
  ask<Item>('/app/applets/query/content', fields)

export const findBeneath = (parentId: Id) => ask<Item>('/app/applets/second/content', { parentId })

/** What the schemes for rooms are about. */
export const findTopics = () => ask<Item>('/app/applets/content')

/** The colours of a series: all, or those of one type. */
export const findColours = (cardSeriesCode: string, cardTypeCode = '') =>
  ask<Colour>('/app/applets/colorCard/list', { cardSeriesCode, cardTypeCode })

/** What the user reads when the server has nothing, or names no reason for a failure. */
export const nothingFound = '没有找到相关信息！'
export const notLoaded = '获取信息失败，请稍后重试！'
