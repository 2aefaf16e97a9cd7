import { completeRegion } from '@/core/texts/cities'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'

interface FoundContact {
  name?: string
  mobile?: string
  phone?: string
  province_name?: string
  city_name?: string
  county_name?: string
  town_name?: string
  detail?: string
}

export type ParsedAddress = NonNullable<Awaited<ReturnType<typeof parseAddress>>>

/**
 * Puts hyphens between the numbers of a house: the parser ignores blanks, and would read "花园5 2 301" as 52301. A phone
 * number gets no hyphens: its parts are joined first.
 */
const joinHouseNumbers = (text: string) =>
  text.replace(/\b(1\d\d)[ -]+(\d{4})[ -]+(\d{4})\b/g, '$1$2$3').replace(/\b(\d{1,4}) +(?=\d{1,4}\b)/g, '$1-')

/**
 * Finds a name, a phone number and an address in a pasted text. Parts that the text doesn't contain are empty. Returns
 * `undefined` if the text contains none of them.
 */
export async function parseAddress(pasted: string) {
  const text = joinHouseNumbers(pasted)
  const contacts = await post<FoundContact[] | undefined>('', { text }, { base: settings.addressParser })
  const contact = contacts?.[0]
  return (
    contact && {
      name: contact.name ?? '',
      phone: contact.mobile || contact.phone || '',
      ...completeRegion({
        province: contact.province_name ?? '',
        city: contact.city_name ?? '',
        county: contact.county_name ?? '',
      }),
      street: contact.town_name ?? '',
      detail: contact.detail ?? '',
    }
  )
}
