import type { SampleBoard } from '../../src/artpaint/budget/sample-boards'
import type { ArtOrder } from '../artpaint/order'
import { records, refuse, type World } from '../world'
import { earlierProofings } from './seeds'

// The requests for sample boards.

/** The newest first. */
export const proofings = records(earlierProofings)

export const findProofing = (world: World, number?: string) =>
  proofings(world).find(({ base }) => base.proofingNo === number) ?? refuse('打样单不存在！')

/** The numbers of the boards that were made for an art-paint order, or that its effects were chosen by. */
export function platesOf(world: World, { number, lines }: ArtOrder) {
  const boards = proofings(world).flatMap(one => (one.base.fwOrderNo === number ? one.boards : []))
  return [...new Set([...boards, ...lines].flatMap(({ samplePlate }) => samplePlate || []))]
}

/** Refuses a board, named by an order's line, that was never made. */
export function checkBoard(world: World, { proofingNo, samplePlate }: SampleBoard) {
  if (!samplePlate && !proofingNo) return
  const { boards } = findProofing(world, proofingNo)
  if (!boards.some(board => board.samplePlate && board.samplePlate === samplePlate))
    refuse('样板编号不存在！')
}
