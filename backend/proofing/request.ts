import type { ArtLine } from '../../src/core/trade/art-lines'
import type { Board, RequestFacts } from '../../src/proofing/request'
import type { Payment } from '../wallet/balances'
import type { Session } from '../world'

// Requests for sample boards, which show a customer an effect in his colour before his walls are painted.

export interface ProofingBoard extends Board {
  companyFlag: ArtLine
  /** What the board costs, not the effect on a wall. */
  retailPrice: number
  /** Empty until the board is made. */
  samplePlate: string
}

export interface Proofing {
  base: RequestFacts
  creator: Session
  boards: ProofingBoard[]
  /** The oldest first. */
  payments: Payment[]
}
