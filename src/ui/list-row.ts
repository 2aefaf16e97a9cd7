import { defineComponent, renderSlot, type Slot } from 'vue'

interface Row {
  item: unknown
  index: number
  draw?: Slot
}

/**
 * Shows one row of a long list. The row isn't drawn again when other rows are added, but when something that it shows
 * changes, such as a tick.
 */
export const ListRow = defineComponent(
  (row: Row) => () => renderSlot({ default: row.draw }, 'default', { item: row.item, index: row.index }),
  { props: ['item', 'index', 'draw'] },
)
