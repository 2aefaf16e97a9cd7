/** Where a new picture comes from: the photo album or the camera. */
export const photoSources = ['从相册选择', '拍照']
