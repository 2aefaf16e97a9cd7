import { computed, ref, watch } from 'vue'
import { mergeChangedItems } from '@/core/server/shared-record'
import { post, Refusal, readWithFreshToken } from '@/core/server/request'
import { toastSuccessUnlessSeenSoon } from '@/core/server/success'
import { useUnsavedWarning } from '@/core/entry/unsaved'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { customerTypeCode, type Customer } from '../customer'
import type { RecordWithBalances } from './centre-record'

interface Options {
  cusId: Customer['cusId']
  /** Returns the tags or the profession in the loaded record. */
  recorded: () => string[]
  /**
   * Loads the customer's tags again before saving, so that the changes of other people are kept. Returns nothing if the
   * customer isn't found. Not set for a profession: a customer has only one, so there is nothing to merge.
   */
  findNow?: () => Promise<string[] | undefined>
  /** Returns true if a customer can't have so many tags, and tells the user. */
  areTooMany?: (count: number) => boolean
  save: (words: string[]) => Promise<unknown>
  /** Loads what the editor needs before it opens. */
  prepare?: () => Promise<unknown>
}

export type WordEditor = ReturnType<typeof useTagOrProfessionEditor>

/**
 * Edits a customer's tags or profession as a list of words. `WordSection.vue` shows them. The user's changes are kept
 * until they are saved or refused, even if the record is loaded again meanwhile.
 */
export function useTagOrProfessionEditor({ cusId, recorded, findNow, areTooMany, save, prepare }: Options) {
  const saved = ref<string[]>([])

  /** The tags or the profession in a request that got no answer. The server may have saved them or not. */
  let unanswered: string[] | undefined

  const edited = ref<string[]>()
  function takeRecorded(now: string[]) {
    const before = String(unanswered) === String(now) ? now : saved.value
    if (edited.value && findNow) edited.value = mergeChangedItems({ before, mine: edited.value, now })
    saved.value = now
  }
  watch(recorded, takeRecorded, { immediate: true })

  const words = computed(() => edited.value ?? saved.value)
  const isChanged = computed(() => String(words.value) !== String(saved.value))
  useUnsavedWarning(() => isChanged.value)

  function close() {
    edited.value = undefined
    unanswered = undefined
  }

  async function open() {
    await prepare?.()
    edited.value = [...saved.value]
  }

  const { run: send } = useAction(
    async () => {
      const now = findNow && (await readWithFreshToken(findNow))
      if (now) takeRecorded(now)
      if (areTooMany?.(words.value.length)) return
      const sent = words.value
      unanswered = sent
      try {
        await save(sent)
      } catch (error) {
        // Drops the user's changes: the server has refused them and keeps the old words.
        if (error instanceof Refusal) close()
        throw error
      }
      saved.value = sent
      close()
      toastSuccessUnlessSeenSoon()
    },
    { fallback: '标签更新失败！', changes: ['customer', cusId] },
  )

  const finish = () => (unanswered || isChanged.value ? send() : close())

  return {
    words,
    isOpen: computed(() => edited.value !== undefined),
    isChanged,
    toggle: () => (edited.value ? finish() : open()),
    finish,
    add: (word: string) => void edited.value?.push(word),
    remove: (word: string) => (edited.value = edited.value?.filter(other => other !== word)),
  }
}

export const saveTagsOrProfession = (
  what: 'label' | 'profession',
  { cusId, cusType }: RecordWithBalances,
  fields: object,
) =>
  post(`/app/user/customer/update/${what}`, {
    ...me(),
    cusId,
    cusType: customerTypeCode(cusType),
    isAppSource: true,
    ...fields,
  })
