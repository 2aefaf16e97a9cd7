/** Plays a short tone, and vibrates if the phone can. */
export function beep() {
  navigator.vibrate?.(500)
  // Older iPhones can't play the tone.
  if (!('AudioContext' in window)) return
  const speaker = new AudioContext()
  const tone = speaker.createOscillator()
  tone.frequency.value = 1500
  tone.connect(speaker.destination)
  tone.onended = () => speaker.close()
  tone.start()
  tone.stop(speaker.currentTime + 0.15)
}
