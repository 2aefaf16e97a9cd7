/*
 * Checks which message `surchargeProblem` returns for rows that differ only in product line and
 * quantity.
 */
import { expect, test } from 'vitest'
import type { ArtSurcharge } from '../order'
import { surchargeProblem } from './surcharge-kinds'

const row = (companyFlag: ArtSurcharge['companyFlag'], qty: string): ArtSurcharge => ({
  companyFlag,
  qty,
  surchargeType: '遮蔽费',
  surchargeTypeValue: 'SHELTER',
  unitPrice: '5',
})

// A row without a quantity isn't checked itself but still counts as a duplicate of a charged one.
// With two problems, the later row's message wins.
test.each([
  ['on two lines', [row('MV', '1'), row('SN', '1')], ''],
  ['without a line, and without a quantity', [row(undefined, '')], ''],
  ['without a line', [row('MV', '1'), row(undefined, '2')], '遮蔽费信息不全，请填写产品线!'],
  ['twice on a line', [row('MV', '1'), row('MV', '')], '遮蔽费存在相同附加费，请重新编辑!'],
  [
    'twice on a line, then without one',
    [row('MV', '1'), row('MV', ''), row(undefined, '2')],
    '遮蔽费信息不全，请填写产品线!',
  ],
])('a surcharge %s', (_, rows, problem) => expect(surchargeProblem(rows)).toBe(problem))
