import { wholeRegion } from '@/core/texts/cities'
import { post } from '@/core/server/request'
import { settings } from '@/core/app/settings'

interface Contact {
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
 * "花园5 2 301" as "花园5-2-301": blanks are left out, and it would be 52301. A phone number comes together, and apart from
 * the house beside it.
 */
const withNumbersApart = (text: string) =>
  text.replace(/\b(1\d\d)[ -]+(\d{4})[ -]+(\d{4})\b/g, '$1$2$3').replace(/\b(\d{1,4}) +(?=\d{1,4}\b)/g, '$1-')

/** Finds name, phone and address in a pasted text; nothing when it holds none. What it does not name is empty. */
export async function parseAddress(pasted: string) {
  const text = withNumbersApart(pasted)
  const contacts = await post<Contact[] | undefined>('', { text }, { base: settings.addressParser })
  const contact = contacts?.[0]
  return (
    contact && {
      name: contact.name ?? '',
      phone: contact.mobile || contact.phone || '',
      ...wholeRegion({
        province: contact.province_name ?? '',
        city: contact.city_name ?? '',
        county: contact.county_name ?? '',
      }),
      street: contact.town_name ?? '',
      detail: contact.detail ?? '',
    }
  )
}
