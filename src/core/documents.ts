import { downloadFile, NoDocument, type RemoteFile } from '@/platform/downloads'
import { checkToken, getToken, Refusal, withFreshToken } from './request'

/** `downloadFile` for what the back-end writes for the signed-in user, like his bills. */
export const downloadDocument = (file: RemoteFile) =>
  withFreshToken(async () => {
    const token = getToken()
    try {
      return await downloadFile(file, { method: 'POST', headers: { Authorization: token } })
    } catch (failure) {
      if (!(failure instanceof NoDocument)) throw failure
      const { answer, message } = failure
      await checkToken(answer, token)
      throw new Refusal({ ...answer, message: answer.message || message })
    }
  })
