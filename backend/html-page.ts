/** A web page of the company's or a partner's, as the app or a tester opens it. */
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
