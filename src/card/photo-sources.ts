/** Where the pictures of a business card come from, as the user reads it. */
export const photoSources = ['从相册选择', '拍照']
