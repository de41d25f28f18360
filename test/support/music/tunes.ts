// Made-up music, the same for the same number: a melody with chords and a beat, mono at 16 kHz.

const RATE = 16_000;
const SCALE = [0, 2, 4, 5, 7, 9, 11, 12, 14, 16];
const OVERTONES = 6;

/** From 0 up to 1. */
function randomFrom(seed: number): () => number {
  let state = (seed * 7919 + 13) >>> 0;
  return () => (state = (Math.imul(state, 1664525) + 1013904223) >>> 0) / 2 ** 32;
}

export function noise(seconds: number, loudness: number, seed = 1): Float32Array {
  const random = randomFrom(seed);
  return Float32Array.from({ length: seconds * RATE }, () => (random() - 0.5) * 2 * loudness);
}

export function mix(one: Float32Array, other: Float32Array): Float32Array {
  return one.map((sample, index) => sample + (other[index] ?? 0));
}

/** `notes` are note numbers, 69 for 440 Hz, each held for `beat` seconds. */
export function hum(notes: readonly number[], beat = 0.4): Float32Array {
  const sound = new Float32Array(Math.round(notes.length * beat * RATE));
  for (const [index, note] of notes.entries())
    addNote(sound, { note, at: index * beat, seconds: beat * 0.9, loudness: 0.3, timbre: [1, 0.4] });
  return sound;
}

interface Note {
  note: number;
  at: number;
  seconds: number;
  loudness: number;
  timbre: readonly number[];
}

function addNote(sound: Float32Array, { note, at, seconds, loudness, timbre }: Note): void {
  const start = Math.floor(at * RATE);
  const length = Math.min(Math.floor(seconds * RATE), sound.length - start);
  for (const [overtone, strength] of timbre.entries()) {
    const step = (2 * Math.PI * 440 * 2 ** ((note - 69) / 12) * (overtone + 1)) / RATE;
    const gain = (loudness * strength) / (overtone + 1);
    for (let index = 0; index < length; index++)
      sound[start + index]! += gain * Math.sin(step * index) * Math.exp((-2 * index) / length);
  }
}

export function tune(seed: number, seconds: number): Float32Array {
  const random = randomFrom(seed);
  const pick = (of: number) => SCALE[Math.floor(random() * of)] ?? 0;
  const sound = new Float32Array(seconds * RATE);
  const beat = 0.2 + random() * 0.25;
  const root = 45 + Math.floor(random() * 12);
  const timbre = Array.from({ length: OVERTONES }, random);
  for (let at = 0; at < seconds - beat; at += beat) {
    const length = beat * (1 + random());
    addNote(sound, { note: root + 24 + pick(10), at, seconds: length, loudness: 0.2, timbre });
    if (random() < 0.5)
      addNote(sound, { note: root + pick(5), at, seconds: beat * 2, loudness: 0.15, timbre });
    const start = Math.floor(at * RATE);
    for (let index = 0; index < 800 && start + index < sound.length; index++)
      sound[start + index]! += (random() - 0.5) * 0.2 * Math.exp(-index / 200);
  }
  return sound;
}
