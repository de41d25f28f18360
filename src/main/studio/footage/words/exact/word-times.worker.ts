// Times the words of a sentence by its sound, which takes a tenth of a second for each.
import { WAV_HEADER_BYTES } from '../../../../../shared/audio/wav.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { serveWorker } from '../../../../core/workers/serve.ts';
import { loadVoiceModel, type VoiceModel } from '../../../../speech/transcription/voice/voice-model.ts';
import { VOICE_WINDOW_SAMPLES as WINDOW } from '../../../../speech/transcription/voice/window.ts';
import { type SpokenWords, timeWords, type WordTime } from './time-words.ts';

interface HeardSentence extends Omit<SpokenWords, 'samples'> {
  /** One channel at `SPEECH_RATE`, in 16 bits. */
  wav: Uint8Array;
  /** The model that fills in Arabic vowel marks. */
  diacritiser?: string;
}

const CONSONANT = '[بتثجحخدذرزسشصضطظعغفقكلمنهأإؤئء]';
const WITHOUT_VOWEL = new RegExp(`(?<=${CONSONANT})(?<!^ال)(?=${CONSONANT}|ة)`, 'gu');

/** What is not written, espeak-ng does not say. Most short vowels are an "a". */
async function withVowels(words: readonly string[], model?: string): Promise<readonly string[]> {
  if (!model) return words.map((word) => word.replace(WITHOUT_VOWEL, '\u064E'));
  const { diacritise } = await import('../../../../speech/synthesis/worker/diacritise.ts');
  const marked = splitWords(await diacritise(words.join(' '), model, console.warn));
  return marked.length === words.length ? marked : words;
}

function samplesOf(wav: Uint8Array): Float32Array {
  const view = new DataView(wav.buffer, wav.byteOffset + WAV_HEADER_BYTES);
  const length = (wav.length - WAV_HEADER_BYTES) >> 1;
  return Float32Array.from({ length }, (_, at) => view.getInt16(2 * at, true) / 0x8000);
}

let voiceModel: Promise<VoiceModel> | undefined;

const api = {
  /** How likely a voice is in each window. What follows a piece of a recording is to be asked for next. */
  async voices({ wav, model }: { wav: Uint8Array; model: string }): Promise<number[]> {
    const { probability } = await (voiceModel ??= loadVoiceModel(model));
    const samples = samplesOf(wav);
    const voices: number[] = [];
    for (let at = 0; at + WINDOW <= samples.length; at += WINDOW)
      voices.push(await probability(samples.slice(at, at + WINDOW)));
    return voices;
  },

  async time({ wav, words, diacritiser, ...others }: HeardSentence): Promise<WordTime[] | null> {
    return timeWords({
      ...others,
      samples: samplesOf(wav),
      words: await withVowels(words, diacritiser),
    });
  },
};

export type WordTimesApi = typeof api;

serveWorker(api);
