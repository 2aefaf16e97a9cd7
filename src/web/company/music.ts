import { ref } from 'vue'
import { storageUrl } from '@/core/app/servers'

/** Plays background music again and again. The music loads when it is first switched on. */
export function useMusic() {
  const isOn = ref(false)
  let player: HTMLAudioElement | undefined
  let hasBegun = false

  async function turn(on: boolean) {
    isOn.value = on
    if (!on) return player?.pause()
    hasBegun = true
    player ??= Object.assign(new Audio(`${storageUrl}/hr/light-music.mp3`), { loop: true })
    try {
      await player.play()
    } catch (error) {
      // Many browsers play nothing before the first tap, so the next touch tries again. After any other error, the page
      // stays without music.
      if ((error as Error).name === 'NotAllowedError') hasBegun = isOn.value = false
    }
  }

  return {
    isOn,
    toggle: () => turn(!isOn.value),
    /** Starts the music at the first touch. It stays off if the reader has switched it off. */
    begin: () => (hasBegun ? undefined : turn(true)),
  }
}
