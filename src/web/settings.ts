// Settings of the pages for people outside the app, beside the servers that they share with it. `.env.example` lists the
// variables; without one the stand-in answers.

const env = import.meta.env

export const webSettings = {
  /** The Allinpay member in whose name somebody pays whom neither the order nor the link names. */
  defaultPayer: env.VITE_WEB_PAYER || 'QDR0000000000',
}
