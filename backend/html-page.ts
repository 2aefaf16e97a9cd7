/**
 * Returns the HTML of a page that isn't part of the app, such as the outbox or a partner's website. `style` is its CSS.
 */
export const htmlPage = (title: string, style: string, content: string) => `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
body { font: 16px/1.8 sans-serif; margin: 20px }
${style}
</style>
${content}`
