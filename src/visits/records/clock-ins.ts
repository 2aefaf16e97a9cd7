/** When the user came to work, left, or worked elsewhere. */
export interface ClockIn {
  id: number
  /** Milliseconds. */
  signinTime: number
  /** 1 coming, 2 leaving, 3 away from the store; anything else counts as another reason. */
  workStatus?: number
  /** At the store. */
  isSigninRange?: boolean
  signinPosition?: string
  remarks?: string
  signinImgUrl?: string
}
