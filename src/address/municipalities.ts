// Beijing, Tianjin, Shanghai and Chongqing are province and city in one: addresses put together from both name them
// twice. A place named after its city loses the name too; the phone's users know it without.
const doubled = /(北京|天津|上海|重庆)市?\1市?/

/** An address for display: a municipality stands in it once. */
export const withoutDoubledCity = (address = '') => address.replace(doubled, '$1市')
