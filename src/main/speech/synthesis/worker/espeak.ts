// espeak-ng, which knows how words are pronounced, and says them like a machine.
import { lazy } from '../../../../shared/basics/lazy.ts';

interface EspeakEvent {
  type: string;
  /** Of the text's first character, counted from 1. */
  text_position: number;
  /** In milliseconds of the whole sound. */
  audio_position: number;
}

export interface EspeakModule {
  HEAPU8: Uint8Array;
  eSpeakNGWorker: new () => {
    /** 0 when the voice is known. Otherwise the one before stays. */
    set_voice(name: string): number;
    get_samplerate(): number;
    convert_to_phonemes(text: string, asIpa: boolean): { ptr: number };
    /** Calls back for each piece of sound, and goes on until that gives true. */
    synthesize(text: string, onSound: (samples: Int16Array, events: EspeakEvent[]) => boolean): void;
  };
}

/** It takes a third of a second to start. */
export const espeak = lazy(async () => {
  const { default: start } = await import('@echogarden/espeak-ng-emscripten');
  const module: EspeakModule = await start();
  const worker = new module.eSpeakNGWorker();
  let current = '';

  /** The worker, with that voice. */
  const speakingAs = (voice: string) => {
    if (voice !== current) {
      current = '';
      if (worker.set_voice(voice) !== 0) throw new Error(`espeak-ng has no voice "${voice}"`);
      current = voice;
    }
    return worker;
  };
  return { module, speakingAs };
});

export interface Utterance {
  samples: Float32Array;
  rate: number;
  /** When each word begins, in milliseconds, and where it stands in the text. Some are said as one, such as "in the". */
  words: { at: number; ms: number }[];
}

export async function utter(text: string, voice: string): Promise<Utterance> {
  const worker = (await espeak()).speakingAs(voice);
  const samples: number[] = [];
  const words: Utterance['words'] = [];
  worker.synthesize(text, (piece, events) => {
    for (const sample of piece) samples.push(sample / 0x8000);
    for (const { type, text_position: place, audio_position: ms } of events)
      if (type === 'word') words.push({ at: place - 1, ms });
    return false;
  });
  return { samples: Float32Array.from(samples), rate: worker.get_samplerate(), words };
}
