// Speech that a test can make and understand: each word is a tone of its own. ffmpeg makes them, and the scripted
// provider's ear turns an upload back into words with their times.
import { execFileSync } from 'node:child_process';
import type { ScriptedReply } from '../local-api/scripted-reply.ts';
import type { SpeechCall } from '../local-api/scripted-provider.ts';

const PITCHES = {
  apple: 300,
  bread: 420,
  cheese: 590,
  dates: 820,
  eggs: 1150,
  figs: 1600,
  grapes: 2250,
  honey: 3100,
} as const;
type Word = keyof typeof PITCHES;

const RATE = 16_000;
/** A step of the ear, in seconds. */
const STEP = 0.05;
const LOUD = 0.05;

export interface Said {
  word: Word;
  /** Seconds. */
  at: number;
  lasts?: number;
}

/** A source for ffmpeg's lavfi input. It is silent wherever no word is said. */
export function speechSource(said: readonly Said[], seconds: number): string {
  const tones = said.map(
    ({ word, at, lasts = 1 }) => `between(t,${at},${at + lasts})*0.4*sin(2*PI*${PITCHES[word]}*t)`,
  );
  return `aevalsrc='${tones.join('+') || '0'}':s=48000:d=${seconds}`;
}

/** How each word sounds for one step: a pair of waves, a quarter apart. */
const WAVES = Object.entries(PITCHES).map(([word, pitch]) => {
  const turn = (2 * Math.PI * pitch) / RATE;
  const wave = (shape: (angle: number) => number) =>
    Float32Array.from({ length: STEP * RATE }, (_, at) => shape(turn * at));
  return { word, waves: [wave(Math.cos), wave(Math.sin)] };
});

function wordIn(samples: Int16Array): string | undefined {
  const heard = WAVES.map(({ word, waves }) => {
    const parts = waves.map((wave) => wave.reduce((sum, value, at) => sum + value * (samples[at] ?? 0), 0));
    return { word, level: (2 * Math.hypot(...parts)) / samples.length / 0x8000 };
  });
  const loudest = heard.toSorted((one, other) => other.level - one.level)[0];
  return loudest && loudest.level > LOUD ? loudest.word : undefined;
}

interface Heard {
  text: string;
  start: number;
  end: number;
}

function wordsIn(audio: Buffer): Heard[] {
  const pcm = execFileSync(
    'ffmpeg',
    ['-v', 'error', '-i', 'pipe:0', '-ac', '1', '-ar', String(RATE), '-f', 's16le', '-'],
    { input: audio, maxBuffer: 1024 ** 3 },
  );
  const samples = new Int16Array(Uint8Array.from(pcm).buffer);
  const length = STEP * RATE;
  const heard: Heard[] = [];
  for (let at = 0; at + length <= samples.length; at += length) {
    const text = wordIn(samples.subarray(at, at + length));
    const start = at / RATE;
    const last = heard.at(-1);
    if (text && last?.text === text && start - last.end < 2 * STEP) last.end = start + STEP;
    else if (text) heard.push({ text, start, end: start + STEP });
  }
  // A single step is the edge between two words.
  return heard.filter(({ start, end }) => end - start > 2 * STEP);
}

/** What a speech service would answer to the upload. */
export function hearTones({ audio }: Pick<SpeechCall, 'audio'>): ScriptedReply {
  const segments = wordsIn(audio);
  const text = segments.map((segment) => segment.text).join(' ');
  return { body: JSON.stringify({ language: 'english', text, segments }) };
}
