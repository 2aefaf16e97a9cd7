/** What a view is called without the number by which it stands beside others of its kind: "order" for "order-2". */
export const viewName = (id = '') => id.replace(/-\d+$/, '')
