// Spoken requests that could not be transcribed, or that wait for the browser. Each stays on disk until the user tries
// it again or dismisses it: a request starts nothing by itself, and its words are not for the clipboard.
import { randomUUID } from 'node:crypto';
import type { KeptRequest } from '../../../shared/agent/listening.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { asList, asNumber, asRecord, asString } from '../../../shared/basics/records.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { holdsList, KeptState } from '../../core/store/kept-state.ts';
import type { DictationClip } from '../../speech/transcription/clip.ts';

export type RecordedClip = Pick<
  DictationClip,
  'audioBuffer' | 'mimeType' | 'durationMs' | 'heardSpeech' | 'pcm'
>;

export interface SpokenClip {
  clip: RecordedClip;
  /** The run that is answered. */
  replyTo: string | null;
  /** When the person began to speak. */
  saidAt: number;
  /** "Hey Dorvane" was said once more while the microphone was open. */
  calledAgain?: boolean;
  /** It was said to live mode. */
  forLive?: boolean;
}

interface Kept extends SpokenClip {
  id: string;
  at: number;
  /** Empty until they are known. What waits for the browser has nothing but them. */
  words: string;
  isPrivate: boolean;
}

function readKept(row: unknown): Kept {
  const { id, at, audio, mimeType, durationMs, replyTo, words } = asRecord(row);
  const clip = {
    audioBuffer: Buffer.from(asString(audio), 'base64'),
    mimeType: asString(mimeType),
    durationMs: asNumber(durationMs),
  };
  return {
    id: asString(id),
    at: asNumber(at),
    clip,
    replyTo: asString(replyTo) || null,
    saidAt: asNumber(at),
    words: asString(words),
    isPrivate: false,
  };
}

function toRow({ id, at, clip: { audioBuffer, mimeType, durationMs }, replyTo, words }: Kept) {
  const audio = Buffer.from(audioBuffer).toString('base64');
  return { id, at, audio, mimeType, durationMs, replyTo, words };
}

const stored = new KeptState<readonly Kept[]>(
  'spoken-requests.sealed',
  (file) => asList(asRecord(file).requests).map(readKept),
  {
    sealed: true,
    accepts: holdsList('requests'),
    toStored: (requests) => ({ requests: requests.filter(({ isPrivate }) => !isPrivate).map(toRow) }),
  },
);

/** Being transcribed once more. They leave the disk only when that has gone well. */
const underWay = new Set<string>();

/** Those that the user can try again, newest first. */
export function keptRequests(): KeptRequest[] {
  return orElse(() => stored.current, [])
    .filter(({ id }) => !underWay.has(id))
    .map(({ id, at, clip, words }) => ({ id, at, durationMs: clip.durationMs, words }))
    .toReversed();
}

export function keepRequest(spoken: SpokenClip, words = ''): void {
  const kept = { ...spoken, words, id: randomUUID(), at: Date.now(), isPrivate: isIncognito() };
  stored.note((requests) => [...requests, kept]);
}

/** Those whose words are not known. */
export const unreadRequests = () => stored.current.filter(({ id, words }) => !words && !underWay.has(id));

export function nameRequest(id: string, words: string): void {
  stored.note((requests) => requests.map((each) => (each.id === id ? { ...each, words } : each)));
}

export function keepWords(words: string): void {
  const clip = { audioBuffer: Buffer.alloc(0), mimeType: '', durationMs: 0 };
  keepRequest({ clip, replyTo: null, saidAt: Date.now() }, words);
}

export function forgetRequest(id: string): void {
  if (stored.current.some((each) => each.id === id))
    stored.note((requests) => requests.filter((each) => each.id !== id));
}

/** `attempt` says whether the request need not be kept any longer. One that is under way already is not tried twice. */
export async function tryKept(id: string, attempt: (kept: Kept) => Promise<boolean>): Promise<void> {
  const request = stored.current.find((each) => each.id === id);
  if (!request || underWay.has(id)) return;
  underWay.add(id);
  try {
    if (await attempt(request)) forgetRequest(id);
  } finally {
    underWay.delete(id);
  }
}

/** For tests: what is on disk is read again. */
export function forgetKeptRequests(): void {
  stored.forget();
}
