/*
 * Passes a single line at a time to `sampleBoardProblem`, varying its board fields and the
 * request, and looks for a fragment of the returned text.
 */
import { expect, test } from 'vitest'
import type { EffectLine } from '../cart'
import { sampleBoardProblem } from './sample-boards'

const bare: EffectLine = { id: '12', companyFlag: 'MV', goodsName: '流沙绒', colorNumber: 'A1' }
const proofed = { goodsList: [{ samplePlate: 'Y1', colorNumber: 'B2' }] }

test.each<[Partial<EffectLine>, typeof proofed | undefined, string]>([
  [{}, undefined, '没有样版编号'],
  [{ isCheckStatement: true }, undefined, ''],
  [{ samplePlate: 'Y1', colorNumber0: 'A1' }, undefined, ''],
  [{ samplePlate: 'Y1', colorNumber0: 'C3' }, undefined, '样板色号为：C3,当前色号：A1'],
  [{ samplePlate: 'Y1', colorNumber0: 'C3', isCheckStatement: true }, undefined, ''],
  [{ samplePlate: 'Y1' }, proofed, '原色号为：B2,当前色号：A1'],
])('a line with the sample board %o of %o: "%s"', (board, request, problem) => {
  // An empty string would match any text, so rows that expect no problem use `/^$/`, which passes
  // only for an empty result.
  expect(sampleBoardProblem([{ ...bare, ...board }], request)).toMatch(problem || /^$/)
})
