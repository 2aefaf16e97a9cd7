export * from '@/maps/location'
