import { defineComponent, renderSlot, type Slot } from 'vue'

interface Row {
  item: unknown
  index: number
  /** What the list shows of a record. */
  draw?: Slot
}

/**
 * A row of a long list, drawn by itself: those that follow leave it as it is. What it shows beside its record, like a tick,
 * still changes.
 */
export const ListRow = defineComponent(
  (row: Row) => () => renderSlot({ default: row.draw }, 'default', { item: row.item, index: row.index }),
  { props: ['item', 'index', 'draw'] },
)
