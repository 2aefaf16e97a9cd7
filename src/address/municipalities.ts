// Beijing, Tianjin, Shanghai and Chongqing are both a city and a province, so combined addresses name them twice. A
// place such as 重庆大学城 loses its 重庆, too: users still recognise the place.
const doubled = /(北京|天津|上海|重庆)市?\1市?/

/** Removes the repeated name of a city such as Beijing from an address: "北京市北京市朝阳区" becomes "北京市朝阳区". */
export const withoutDoubledCity = (address = '') => address.replace(doubled, '$1市')
