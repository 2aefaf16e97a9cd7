import { ref } from 'vue'
import { storage } from '@/core/app/servers'

/** The music behind the pictures, over and over. It loads when it is first turned on. */
export function useMusic() {
  const isOn = ref(false)
  let player: HTMLAudioElement | undefined
  let hasBegun = false

  async function turn(on: boolean) {
    isOn.value = on
    if (!on) return player?.pause()
    hasBegun = true
    player ??= Object.assign(new Audio(`${storage}/hr/light-music.mp3`), { loop: true })
    try {
      await player.play()
    } catch (error) {
      // Many browsers play nothing before the first real tap. Whatever else is wrong, the pictures do without music.
      if ((error as Error).name === 'NotAllowedError') hasBegun = isOn.value = false
    }
  }

  return {
    isOn,
    toggle: () => turn(!isOn.value),
    /** Whoever has turned the music off is left in peace. */
    begin: () => (hasBegun ? undefined : turn(true)),
  }
}
