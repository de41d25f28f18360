// The offline recogniser with its real model: how long a dictation takes after the key, what its process keeps, and
// how many words it gets wrong by the length of the pieces. Needs DORVANE_TEST_MODELS, like the tests that use it.
import { newRecogniserWorker } from '../../src/main/speech/transcription/offline/worker-link.ts';
import { WorkerClient } from '../../src/main/core/workers/client.ts';
import type { VoiceApi } from '../../src/main/speech/synthesis/worker/protocol.ts';
import { editDistance } from '../../src/shared/text/edit-distance.ts';
import { splitWords } from '../../src/shared/text/strings.ts';
import { BASE_MODEL, LOCAL_DTYPE } from '../../src/shared/transcription/local-models.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { decode, joined, RATE, silence, spoken } from '../../test/support/e2e/sound.ts';
import { processUse } from '../idle/process-use.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const SENTENCES = [
  'We have to open three new positions in Berlin before the end of March.',
  'Please send the revised budget to Hannah, and ask her whether the travel costs are included.',
  'I would rather move the meeting to Thursday, because half the team is away on Wednesday.',
  'The second paragraph repeats what we already said in the introduction, so take it out.',
  'Tell the supplier that the blue cables arrived, but the adapters are still missing.',
  'If nobody objects by noon, I will publish the release notes and write to the customers.',
  'My train was late again, so start without me and I will catch up on the way.',
];
const FLITE_VOICES = ['slt', 'awb'];
const KOKORO_VOICES = ['af_heart', 'bm_george'];
const PIECE_SECONDS = [5, 10, 20, 25];
/** A cut is made at the quietest moment of this many seconds, as the bar would. */
const SEARCH_SECONDS = 1.5;
const FRAME = RATE / 20;
const RUNS = 3;

const wordsOf = (text: string) => splitWords(text.toLowerCase().replace(/[^\p{L}\p{N}\s]/gu, ''));

function quietestNear(sound: Float32Array, end: number): number {
  let best = end;
  let least = Infinity;
  for (let at = end - SEARCH_SECONDS * RATE; at + FRAME <= end; at += FRAME) {
    const energy = sound.subarray(at, at + FRAME).reduce((sum, sample) => sum + sample * sample, 0);
    if (energy < least) [least, best] = [energy, at + FRAME / 2];
  }
  return best;
}

function piecesOf(sound: Float32Array, seconds: number): Float32Array[] {
  const pieces: Float32Array[] = [];
  let start = 0;
  while (start < sound.length) {
    const target = start + seconds * RATE;
    const end = target >= sound.length ? sound.length : quietestNear(sound, target);
    pieces.push(sound.slice(start, end));
    start = end;
  }
  return pieces;
}

async function kokoroClips(cacheDir: string): Promise<Float32Array[]> {
  const voice = new WorkerClient<VoiceApi>('voice');
  try {
    await voice.request('load', { cacheDir, modelId: 'onnx-community/Kokoro-82M-v1.0-ONNX' });
    const clips: Float32Array[] = [];
    for (const id of KOKORO_VOICES) {
      const parts: Float32Array[] = [];
      for (const text of SENTENCES) {
        const request = { text, language: 'en', engine: 'kokoro', voice: id, speed: 1 } as const;
        parts.push(decode(Buffer.from((await voice.request('speak', request)).wav, 'base64')), silence(0.4));
      }
      clips.push(joined(parts));
    }
    return clips;
  } finally {
    voice.stop();
  }
}

const bench: Benchmark = async () => {
  const cacheDir = process.env.DORVANE_TEST_MODELS;
  if (!cacheDir) throw new Error('DORVANE_TEST_MODELS names no folder of models');
  const { remove } = installFakeHost();
  const recogniser = newRecogniserWorker();
  try {
    const clips = [
      ...FLITE_VOICES.map((voice) => spoken(SENTENCES.join(' '), voice)),
      ...(await kokoroClips(cacheDir)),
    ];
    await recogniser.request('load', { model: BASE_MODEL, cacheDir, dtype: LOCAL_DTYPE });
    const read = async (pcm: Float32Array) =>
      (await recogniser.request('transcribe', { pcm, language: 'en', candidates: null })).text;

    const [first = silence(1)] = clips;
    const short = await timeRuns(RUNS, () => read(first.slice(0, 7 * RATE)));
    const longest = await timeRuns(RUNS, () => read(first.slice(0, 20 * RATE)));
    const figures: Figure[] = [
      { name: 'reading a dictation of 7 s', value: median(short), unit: 'ms', goal: 1000 },
      { name: 'reading the last 20 s of a longer one', value: median(longest), unit: 'ms', goal: 2000 },
    ];

    const said = wordsOf(SENTENCES.join(' '));
    for (const seconds of PIECE_SECONDS) {
      let wrong = 0;
      for (const clip of clips) {
        const texts: string[] = [];
        for (const piece of piecesOf(clip, seconds)) texts.push(await read(piece));
        wrong += editDistance(wordsOf(texts.join(' ')), said);
      }
      const value = (100 * wrong) / (said.length * clips.length);
      figures.push({ name: `wrong words in pieces of ${seconds} s`, value, unit: '%' });
    }
    const { pid } = recogniser;
    if (pid)
      figures.push({
        name: 'its process, after use',
        value: processUse(pid).ownResidentMb,
        unit: 'MB',
        goal: 600,
      });
    return figures;
  } finally {
    recogniser.stop();
    remove();
  }
};

export default bench;
