// Opens a recording: it is measured, listened to and timed once, and known from then on.
import path from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { missingText, type MissingStretch } from '../../media/hearing/missing.ts';
import { transcribeVideo } from '../../media/recordings/transcribe-video.ts';
import { codeDescription } from '../describe/code-description.ts';
import {
  CACHE_VERSION,
  envelopeOf,
  type FootageCache,
  packEnvelope,
  readCache,
  voicesOf,
  writeCache,
} from '../store/footage-cache.ts';
import { alignWords, type FootageSegment, WORD_TIMING } from '../words/align-words.ts';
import { ENVELOPE_HOP_MS, type Envelope } from '../words/envelope.ts';
import { hearNoises } from '../words/exact/hear-words.ts';
import { withoutNoises } from '../words/noises.ts';
import { probeFootage } from './probe-footage.ts';

export type OpeningStage = 'reading' | 'listening' | 'timing' | 'done';

interface Heard {
  segments: readonly FootageSegment[];
  missing?: readonly MissingStretch[];
}

export interface OpenFootageOptions {
  onStage?: (stage: OpeningStage) => void;
  signal?: AbortSignal;
  transcribe?: (file: string, signal?: AbortSignal) => Promise<Heard>;
}

/** Words that are lacking now would be lacking for good, so then there is no transcript at all. */
async function hear(file: string, { transcribe = transcribeVideo, signal }: OpenFootageOptions) {
  const { segments, missing = [] } = await transcribe(file, signal);
  if (signal?.aborted) throw new Error('stopped before the whole video was heard');
  if (missing.length > 0) throw new Error(`${missingText(missing)} Open the video again to hear it whole.`);
  return segments.map(({ start, end, text }) => ({ start, end, text }));
}

/** The words, and at the same time what is no voice. */
async function listen(file: string, envelope: Envelope, options: OpenFootageOptions) {
  const failed = new AbortController();
  const noises = hearNoises(file, envelope, eitherSignal(failed.signal, options.signal));
  const segments = await hear(file, options).catch((error: unknown) => {
    failed.abort();
    throw error;
  });
  return { segments, noises: await noises };
}

/** What was heard holds, however its words were timed. */
async function timedAnew(known: FootageCache): Promise<FootageCache> {
  const envelope = envelopeOf(known);
  const isHeard = envelope.db.length > 0;
  const noises = known.noises ?? (isHeard ? await hearNoises(known.path, envelope) : []);
  const words = await alignWords(known.segments, isHeard ? voicesOf({ ...known, noises }) : null);
  const timed = { ...known, noises, words, timing: WORD_TIMING };
  writeCache(timed);
  return timed;
}

/** Rejects with a sentence for the user, and then keeps nothing. */
export async function openFootage(given: string, options: OpenFootageOptions = {}): Promise<FootageCache> {
  const { onStage = () => {}, signal } = options;
  const file = path.resolve(given);
  const facts = statOrNull(file);
  if (!facts?.isFile()) throw new Error(`there is no file at ${file}`);
  const known = readCache(file);
  if (known) return known.timing === WORD_TIMING ? known : timedAnew(known);

  onStage('reading');
  const { envelope: db, ms: probeMs, ...probed } = await probeFootage(file, signal);

  const listenedFrom = performance.now();
  if (probed.hasAudio) onStage('listening');
  const envelope = db.length > 0 ? { hopMs: ENVELOPE_HOP_MS, db } : null;
  const { segments, noises } = envelope
    ? await listen(file, envelope, options)
    : { segments: [], noises: [] };
  const transcribeMs = Math.round(performance.now() - listenedFrom);

  onStage('timing');
  const words = await alignWords(segments, envelope && withoutNoises(envelope, noises, segments));
  // Describing a long recording takes a moment, and everything else waits for it.
  await setImmediate();
  const code = codeDescription(segments, words, envelope, probed.durationMs);
  await setImmediate();
  const cache: FootageCache = {
    v: CACHE_VERSION,
    key: { bytes: facts.size, mtimeMs: facts.mtimeMs },
    path: file,
    ...probed,
    segments,
    words,
    envelope: packEnvelope(db),
    hopMs: ENVELOPE_HOP_MS,
    noises,
    code,
    model: null,
    timings: { probeMs, transcribeMs },
    timing: WORD_TIMING,
    createdAt: Date.now(),
  };
  writeCache(cache);
  onStage('done');
  return cache;
}
