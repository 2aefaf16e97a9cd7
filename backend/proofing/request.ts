import type { ArtLine } from '../../src/core/trade/art-lines'
import type { Board, RequestFacts } from '../../src/proofing/request'
import type { StoredPayment } from '../wallet/balances'
import type { Session } from '../world'

// A sample board shows a customer an effect in the chosen colour before the walls are painted.

export interface ProofingBoard extends Board {
  companyFlag: ArtLine
  /** The price of the board, not of the effect on a wall. */
  retailPrice: number
  /** Empty until the board is made. */
  samplePlate: string
}

export interface Proofing {
  base: RequestFacts
  creator: Session
  boards: ProofingBoard[]
  /** The oldest first. */
  payments: StoredPayment[]
}
