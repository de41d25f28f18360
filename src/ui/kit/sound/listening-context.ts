/**
 * An audio graph that plays nothing. With loudspeakers behind it, it would stand still until they are awake, which takes
 * a headset up to two seconds, and what is said meanwhile would be lost.
 */
export function listeningContext(options: AudioContextOptions = {}): AudioContext {
  const withoutLoudspeakers: AudioContextOptions & { sinkId: { type: 'none' } } = {
    ...options,
    sinkId: { type: 'none' },
  };
  return new AudioContext(withoutLoudspeakers);
}
