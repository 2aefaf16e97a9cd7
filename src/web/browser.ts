/** Tells whether the page is open in the browser of this app, WeChat or Alipay. */
export const isBrowserOf = (app: 'micromessenger' | 'alipayclient') =>
  navigator.userAgent.toLowerCase().includes(app)
