/** Whether this is the browser of an app, by the app's name for itself. */
export const isIn = (app: 'micromessenger' | 'alipayclient') =>
  navigator.userAgent.toLowerCase().includes(app)
