// A finished recording, as the bar hands it in.
import { asBytes, asNumber, asString, asTrimmed } from '../../../shared/basics/records.ts';
import type { Calls } from '../../../shared/bridge/contract.ts';

const SHORTEST_POSSIBLE_WORD_MS = 400;
/** The bar records at 24 kbit/s. */
const BYTES_PER_SECOND = 3000;

export interface Recording {
  /** Of a dictation in pieces, the last piece; empty when that went up during a pause. */
  audio: Uint8Array;
  mimeType: string;
  /** Of the whole dictation. */
  durationMs: number;
  samples: Float32Array | undefined;
  /** A live preview to fall back on. */
  liveText: string;
  /** Set when the dictation went up in pieces. */
  chunkSessionId: string | undefined;
  finalIndex: number | undefined;
  hardCut: boolean;
  /** The user asked for the same recording again, in this language. */
  forceLanguage: string | undefined;
}

export function asSamples(value: unknown): Float32Array | undefined {
  return value instanceof Float32Array && value.length > 0 ? value : undefined;
}

export function readRecording(...args: Calls['recording:stop']['args']): Recording {
  const [audio, mimeType, durationMs, liveText, sessionId, finalIndex, hardCut, language, samples] = args;
  return {
    audio: asBytes(audio),
    mimeType: asString(mimeType),
    durationMs: asNumber(durationMs),
    samples: asSamples(samples),
    liveText: asTrimmed(liveText),
    chunkSessionId: asString(sessionId) || undefined,
    finalIndex: Number.isSafeInteger(finalIndex) ? finalIndex : undefined,
    hardCut: hardCut === true,
    forceLanguage: asString(language) || undefined,
  };
}

/** The length of a piece, going by its size. */
export function approximateMs(audio: Uint8Array): number {
  return Math.round((audio.byteLength / BYTES_PER_SECOND) * 1000);
}

/** Whether a last piece that failed is long enough to have held a word. */
export function tailWorthWaitingFor(audio: Uint8Array): boolean {
  return approximateMs(audio) >= SHORTEST_POSSIBLE_WORD_MS;
}
