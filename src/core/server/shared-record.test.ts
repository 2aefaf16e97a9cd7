/*
 * Checks how a user's changes are merged with those that others have made to the same record. The
 * merge functions get three versions, as found, as the user left it and as the server has it now.
 * `createFormMerger` keeps the first of these itself, so its tests call it twice to see what it
 * remembers.
 */
import { expect, test } from 'vitest'
import { createFormMerger, mergeChangedFields, mergeChangedItems, mergeChangedLines } from './shared-record'

interface Wall {
  room?: string
  colour?: string
  height?: number
  width?: number
  area?: number | string
}
const wall: Wall = { room: '客厅', colour: 'MV-12', height: 3, width: 12, area: 36 }

// The columns are what others changed, what the user changed and what should differ from `wall`
// afterwards. In the case of mixed sizes both have touched the group, so the user's 3, 10 and 36
// stand together and the others' 4 and 48 are dropped.
test.each<[string, Wall, Wall, Wall]>([
  ['untouched by others it goes as the user has left it', {}, { area: 48 }, { area: 48 }],
  ['what others have changed stays', { colour: 'N-7' }, { room: '主卧' }, { colour: 'N-7', room: '主卧' }],
  ['of two changes to a field the later one counts', { colour: 'N-7' }, { colour: 'B-1' }, { colour: 'B-1' }],
  ['what others have emptied is empty', { colour: undefined }, { area: 48 }, { colour: undefined, area: 48 }],
  ['the number that was there is no change', { area: 48 }, { area: '36' }, { area: 48 }],
  ['sizes that belong together are never mixed', { height: 4, area: 48 }, { width: 10 }, { width: 10 }],
  [
    'and those of others come whole',
    { height: 4, area: 48 },
    { room: '' },
    { room: '', height: 4, area: 48 },
  ],
])('%s', (_, theirs, own, joined) => {
  const versions = { before: wall, mine: { ...wall, ...own }, now: { ...wall, ...theirs } }
  expect(mergeChangedFields(versions, [['height', 'width', 'area']])).toEqual({ ...wall, ...joined })
})

test('lines are joined one by one: added, taken out and changed by either', () => {
  const line = (id: number, area = 10, colour = 'A') => ({ id, area, colour })
  const joined = mergeChangedLines(
    {
      before: [line(1), line(2), line(3), line(4)],
      mine: [line(5), line(4), line(1, 12), line(3)],
      now: [line(1, 10, 'B'), line(2, 11), line(4), line(6)],
    },
    ({ id }) =>
      other =>
        other.id === id,
  )
  expect(joined).toEqual([line(5), line(4), line(1, 12, 'B'), line(6)])
})

// In the last case the user took out b and others took out a, so both go; c, added by both, stands
// once.
test.each([
  [
    ['b', 'a'],
    ['a', 'b'],
    ['b', 'a'],
  ],
  [
    ['a', 'b', 'c'],
    ['a', 'b', 'd'],
    ['a', 'b', 'c', 'd'],
  ],
  [
    ['a', 'c'],
    ['b', 'c', 'd'],
    ['c', 'd'],
  ],
])('tags: with %j for the user and %j for others, %j stand', (mine, now, joined) => {
  expect(mergeChangedItems({ before: ['a', 'b'], mine, now })).toEqual(joined)
})

test('what a form has taken over counts as known from then on', () => {
  const form = { name: '王', tags: ['a'] }
  const takeOver = createFormMerger(form)
  takeOver({ name: '李', tags: ['a', 'b'] })
  // The merger must hold its own copy of the tags: with a shared array, this push would change the
  // remembered version too and go unnoticed.
  form.tags.push('c')
  takeOver({ name: '王', tags: ['a'] })
  expect(form).toEqual({ name: '王', tags: ['a', 'b', 'c'] })
})

test('what the user has saved without an answer he can take back', () => {
  const form = { name: '王', phone: '1', note: '急' }
  const takeOver = createFormMerger(form)
  form.name = '李'
  takeOver({ name: '王', phone: '1', note: '' })
  form.name = '王'
  // The server now holds 李, which the form sent last, so it becomes the known state and 王 counts
  // as the user's change. Otherwise 李 would pass for a change by others and win.
  takeOver({ name: '李', phone: '2', note: '' })
  expect(form).toEqual({ name: '王', phone: '2', note: '' })
})
