import { computed, ref, watch } from 'vue'
import { joinItems } from '@/core/server/shared-record'
import { post, Refusal, withFreshToken } from '@/core/server/request'
import { tellByState } from '@/core/server/success'
import { useUnsaved } from '@/core/entry/unsaved'
import { me } from '@/core/user'
import { useAction } from '@/core/server/work'
import { codeOfKind, type Customer } from '../customer'
import type { CentreRecord } from './centre-record'

interface Options {
  cusId: Customer['cusId']
  /** As the record has them. */
  recorded: () => string[]
  /** The same from the server, where others can have changed some of several; nothing if it doesn't find them. */
  findNow?: () => Promise<string[] | undefined>
  /** Tells the user when he can't save so many. */
  areTooMany?: (count: number) => boolean
  save: (words: string[]) => Promise<unknown>
  /** What the editor needs before it opens. */
  prepare?: () => Promise<unknown>
}

export type Words = ReturnType<typeof useWords>

/**
 * Words that are attached to a customer; WordSection.vue draws them. What the user adds and removes stays until it is
 * saved or refused, whatever is loaded meanwhile.
 */
export function useWords({ cusId, recorded, findNow, areTooMany, save, prepare }: Options) {
  const saved = ref<string[]>([])

  /** What the last change has sent without an answer: the server has these words, or those from before. */
  let unanswered: string[] | undefined

  const edited = ref<string[]>()
  function take(now: string[]) {
    const before = String(unanswered) === String(now) ? now : saved.value
    if (edited.value && findNow) edited.value = joinItems({ before, mine: edited.value, now })
    saved.value = now
  }
  watch(recorded, take, { immediate: true })

  const words = computed(() => edited.value ?? saved.value)
  const isChanged = computed(() => String(words.value) !== String(saved.value))
  useUnsaved(() => isChanged.value)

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
      const now = findNow && (await withFreshToken(findNow))
      if (now) take(now)
      if (areTooMany?.(words.value.length)) return
      const sent = words.value
      unanswered = sent
      try {
        await save(sent)
      } catch (error) {
        // The server keeps the words it had.
        if (error instanceof Refusal) close()
        throw error
      }
      saved.value = sent
      close()
      tellByState()
    },
    { fallback: '标签更新失败！', changes: ['customer', cusId] },
  )

  /** Saves what has changed, and closes the editor. */
  const finish = () => (unanswered || isChanged.value ? send() : close())

  return {
    words,
    isOpen: computed(() => edited.value !== undefined),
    /** The user has still to save them. */
    isChanged,
    turn: () => (edited.value ? finish() : open()),
    finish,
    add: (word: string) => void edited.value?.push(word),
    remove: (word: string) => (edited.value = edited.value?.filter(other => other !== word)),
  }
}

/** Sends what the stores note of a customer. */
export const note = (what: 'label' | 'profession', { cusId, cusType }: CentreRecord, fields: object) =>
  post(`/app/user/customer/update/${what}`, {
    ...me(),
    cusId,
    cusType: codeOfKind(cusType),
    isAppSource: true,
    ...fields,
  })
