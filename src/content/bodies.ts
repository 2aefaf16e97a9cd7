import type { Article } from './articles'

const bodies = import.meta.glob<string>('./articles/*.html', { query: '?raw', import: 'default' })

/** Returns an empty text if the article has none. */
export const loadArticleHtml = async ({ id }: Article) => (await bodies[`./articles/${id}.html`]?.()) ?? ''
