import { wholeRegion } from '@/core/cities'
import { post } from '@/core/request'
import { settings } from '@/core/settings'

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

/** Finds name, phone and address in a pasted text; nothing when it holds none. What it does not name is empty. */
export async function parseAddress(text: string) {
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
