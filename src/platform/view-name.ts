/** Returns the id of a view without its number: "order" for "order-2", which is a second view of the same screen. */
export const viewIdWithoutNumber = (id = '') => id.replace(/-\d+$/, '')
