/*
 * Puts each text on the phone under a list key and a record key, loads the store, and checks that
 * broken JSON or a value of another form reads as an empty list or no record.
 */
import { Preferences } from '@capacitor/preferences'
import { expect, test } from 'vitest'
import { loadStoredValues, store } from './store'

test.each([
  ['[1]', [1], undefined],
  ['{"a":1}', [], { a: 1 }],
  ['7', [], undefined],
  ['"text"', [], undefined],
  ['null', [], undefined],
  ['[1', [], undefined],
  ['', [], undefined],
])(
  'where an older version has left %s there is the list %j and the record %j',
  async (value, list, record) => {
    await Preferences.set({ key: 'unanswered', value })
    await Preferences.set({ key: 'customerInfo', value })
    await loadStoredValues()
    expect(store.list('unanswered')).toEqual(list)
    expect(store.record('customerInfo')).toEqual(record)
  },
)
