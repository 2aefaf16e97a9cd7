import { defineComponent, renderSlot, type Slot } from 'vue'

interface Row {
  item: unknown
  index: number
  draw?: Slot
}

/**
 * Shows one row of a long list. As a component of its own, the row isn't drawn again when other rows are
 * added. Changes beside the record, like a tick, are still shown.
 */
export const ListRow = defineComponent(
  (row: Row) => () => renderSlot({ default: row.draw }, 'default', { item: row.item, index: row.index }),
  { props: ['item', 'index', 'draw'] },
)
