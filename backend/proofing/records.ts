import type { SampleBoard } from '../../src/artpaint/budget/sample-boards'
import type { ArtOrder } from '../artpaint/order'
import { records, refuse, type World } from '../world'
import { exampleProofings } from './seeds'

/** All requests for sample boards, the newest first. */
export const proofings = records(exampleProofings)

export const findProofing = (world: World, number?: string) =>
  proofings(world).find(({ base }) => base.proofingNo === number) ?? refuse('打样单不存在！')

/**
 * Returns the numbers of the sample boards that were made for an art-paint order, or with which its effects were
 * chosen.
 */
export function sampleBoardNumbers(world: World, { number, lines }: ArtOrder) {
  const boards = proofings(world).flatMap(one => (one.base.fwOrderNo === number ? one.boards : []))
  return [...new Set([...boards, ...lines].flatMap(({ samplePlate }) => samplePlate || []))]
}

/** Refuses an order line if the sample board that it names was never made. */
export function checkSampleBoard(world: World, { proofingNo, samplePlate }: SampleBoard) {
  if (!samplePlate && !proofingNo) return
  const { boards } = findProofing(world, proofingNo)
  if (!boards.some(board => board.samplePlate && board.samplePlate === samplePlate))
    refuse('样板编号不存在！')
}
