/*
 * Checks the pure rules behind an update with tables of cases: which version is higher, who keeps
 * the installed one, who must install a package, and which notes are shown. No app is started, so
 * each row reaches its rule directly.
 */
import { describe, expect, test } from 'vitest'
import { thisRelease } from '@/core/app/release-notes'
import type { User } from '@/core/user'
import { isExemptFromUpdates, isPackageForced, isNewerVersion, packageNotes } from './rules'

// Versions are compared as numbers with two digits for each place: 4.3.10 becomes 4031000 and
// beats 4030900. A lone 5 has no dots, gets no further places and stays 5. A leading letter gives
// NaN, which is higher than nothing.
test.each([
  ['4.3.9.1', '4.3.9.0', true],
  ['4.3.10', '4.3.9.0', true],
  ['4.4', '4.3.9.0', true],
  ['4030901', '4.3.9.0', true],
  ['4.03.9.1\r\n', '4.3.9.0', true],
  ['10.0.0', '9.9.9', true],
  ['4.3.9', '4.3.9.0', false],
  ['V4.3.9.1', '4.3.9.0', false],
  ['5', '4.3.9.0', false],
  // 5.1.1 counts as lower than 4.100.1: the place with three digits makes that number longer.
  ['5.1.1', '4.100.1', false],
  ['1.2.3', '', false],
  [undefined, '4.3.9.0', false],
  [4030901, '4.3.9.0', false],
])('version %s is newer than %s: %s', (offered, running, newer) => {
  expect(isNewerVersion(offered, running)).toBe(newer)
})

// A type may come as text, and a missing one counts as a member. A salesConsultId of 0 means no
// seller.
test.each<[string, Partial<User>, boolean]>([
  ['a visitor', { type: 6, name: '游客成都', salesConsultId: 3 }, true],
  ['a member with a seller', { type: '6', salesConsultId: 3 }, false],
  ['a member without one', { salesConsultId: 0 }, true],
  ['a seller, who needs none', { type: 0, name: '王经理', userName: 'wang' }, false],
  ['a test account', { type: 0, userName: '测试01' }, true],
  ['a driver of that name', { type: 1, name: '测试' }, false],
])('%s stays with his version: %s', (_, user, exempt) => {
  expect(isExemptFromUpdates({ userId: 12, ...user })).toBe(exempt)
})

describe('a package that must be installed', () => {
  const staff = { userId: 12, type: 0 }
  test.each<[string, User | undefined, boolean]>([
    ['isForceInstallWgt', undefined, true],
    ['emp-12, cus-345', staff, true],
    ['emp-12,cus-345', { userId: 345 }, true],
    ['emp-12,cus-345', { userId: 123, type: 0 }, false],
    ['emp-12,cus-345', { userId: 345, type: 0 }, false],
    ['emp-12,cus-345', undefined, false],
    ['isHiddenWXLogin', staff, false],
    ['', staff, false],
  ])('is meant, as "%s", for %o: %s', (modifierName, user, meant) => {
    // A modifierId of 0 sets no limit, so the 9 earlier installations don't matter and the scope
    // alone decides.
    expect(isPackageForced({ modifierName, modifierId: 0 }, user, 9)).toBe(meant)
  })

  // A limit that can't be read becomes NaN, and no count is below NaN, so nothing is forced.
  test.each([
    [0, 99, true],
    ['2', 1, true],
    [2, 2, false],
    [undefined, 0, false],
    ['', 0, false],
  ])('so many times: %s, after %i times still: %s', (modifierId, installs, due) => {
    expect(isPackageForced({ modifierName: 'isForceInstallWgt', modifierId }, staff, installs)).toBe(due)
  })
})

describe('what is new', () => {
  // If there is an ASCII semicolon, the text is split at that sign alone, and the full-width one
  // stays in its line.
  test.each([
    ['一；二；', ['一', '二']],
    ['一；二; 三', ['一；二', ' 三']],
    ['一', ['一']],
    [';', thisRelease.content],
  ])('"%s" is told line by line', (appInfo, content) => {
    const notes = packageNotes({ appInfo, appVersion: '4.3.9.1', createTime: '2026-12-01 10:00:00' })
    expect(notes).toEqual({ ...thisRelease, content, version: '4.3.9.1', date: '2026-12-01' })
  })

  test('without a word the running version speaks', () => {
    expect(packageNotes({ appInfo: '', appVersion: '4.3.9.1' })).toEqual(thisRelease)
  })
})
