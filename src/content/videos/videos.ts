/** A training video of the catalogue that staff keep on the content server. */
export interface CatalogueVideo {
  id: string
  type?: string
  title: string
  coverImageURL: string
  /** The address of the video itself. */
  source: string
  /** Like "899.3MB". */
  videoSize?: string
}
