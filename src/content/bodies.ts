import type { Article } from './articles'

const bodies = import.meta.glob<string>('./articles/*.html', { query: '?raw', import: 'default' })

/** An article's text as HTML, loaded when it is asked for. */
export const bodyOf = async ({ id }: Article) => (await bodies[`./articles/${id}.html`]?.()) ?? ''
