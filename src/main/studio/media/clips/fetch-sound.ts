// The quick way to a clip's words: its file is fetched and decoded within the page, and only the sound comes over.
import { randomUUID } from 'node:crypto';
import { asNumber, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { hearOrExplain } from '../hearing/hear-piece.ts';
import { joinMissing, type MissingStretch } from '../hearing/missing.ts';
import { clock } from '../transcript/clock.ts';
import { fromSpeech, type TranscriptSegment } from '../transcript/segments.ts';
import { checkAbort, type PageAction } from '../web/helper.ts';
import { LanguageCount } from '../web/languages-heard.ts';
import { chunksFor, type MediaCandidate } from './links.ts';

const START_MS = 45 * SECOND_MS;
const STATE_MS = 120 * SECOND_MS;
const CHUNK_MS = MINUTE_MS;
const STOP_MS = 10 * SECOND_MS;
const STALL_MS = MINUTE_MS;
const AT_ONCE = 4;
const DEFAULT_CHUNK_SECONDS = 120;
/** Less counts as no sound. */
const LEAST_SECONDS = 0.2;
const MEGABYTE = 1_048_576;

/** The file gave its sound, but speech-to-text failed on all of it, as it would on any other file. */
export class Untranscribed extends Error {
  override readonly name = 'Untranscribed';
}

export interface FetchedSound {
  segments: TranscriptSegment[];
  durationMs: number;
  language?: string;
  /** Only some of the file was transcribed. */
  partial: boolean;
  missing: MissingStretch[];
}

interface Fetch {
  page: PageAction;
  tabId: number;
  key: string;
  context: ToolContext;
}

/** Resolves with the page's account of the sound once that is decoded. */
async function whenDecoded({ page, tabId, key, context }: Fetch, label: Said, expected: number) {
  let moved = { received: -1, at: Date.now() };
  for (;;) {
    checkAbort(context.signal);
    const state: UnknownRecord = await page(tabId, 'audioFetchState', { key }, STATE_MS);
    if (asString(state.error)) throw new Error(asString(state.error));
    if (state.ready === true) return state;
    const received = asNumber(state.received);
    if (received !== moved.received) moved = { received, at: Date.now() };
    else if (Date.now() - moved.at > STALL_MS) throw new Error('the fetch stopped moving for a minute');
    const inMegabytes = (bytes: number) => Math.round(bytes / MEGABYTE);
    const total = asNumber(state.total) || expected;
    const megabytes = { label, received: inMegabytes(received), total: inMegabytes(total) };
    context.progress(
      total > 0
        ? said('Fetching {label}: {received} of {total} MB', megabytes)
        : said('Fetching {label}: {received} MB', megabytes),
    );
  }
}

/** Four chunks at a time. A chunk that the page does not give fails the whole. */
async function hearChunks(
  { page, tabId, key, context }: Fetch,
  chunks: readonly number[],
  { durationMs, chunkSeconds }: { durationMs: number; chunkSeconds: number },
) {
  const { signal, progress } = context;
  const heard: TranscriptSegment[][] = [];
  const missing: MissingStretch[] = [];
  const languages = new LanguageCount();
  const waiting = chunks.entries();
  let hasFailed = false;
  async function work(): Promise<void> {
    for (const [at, index] of waiting) {
      if (signal.aborted || hasFailed) return;
      const chunk = await page(tabId, 'audioFetchTake', { key, index }, CHUNK_MS);
      if (asString(chunk.error)) throw new Error(asString(chunk.error));
      const from = Math.round(asNumber(chunk.startSec) * SECOND_MS);
      const audio = Buffer.from(asString(chunk.data), 'base64');
      if (audio.length === 0) continue;
      progress(
        said("Transcribing the clip's audio: {at} of {end}", { at: clock(from), end: clock(durationMs) }),
      );
      const to = Math.min(durationMs, from + chunkSeconds * SECOND_MS);
      const { segments, language, failure } = await hearOrExplain(audio, 'audio/wav', { from, to }, signal);
      languages.add(language);
      heard[at] = fromSpeech(segments);
      if (failure) missing.push({ from, to, reason: failure });
    }
  }
  const workers = Array.from({ length: Math.min(AT_ONCE, chunks.length) }, work);
  await Promise.all(workers).catch((error: unknown) => {
    hasFailed = true;
    throw error;
  });
  return { segments: heard.flat(), missing: joinMissing(missing), language: languages.most() };
}

export async function fetchAudio(
  page: PageAction,
  tabId: number,
  { url, kind }: MediaCandidate,
  range: { fromMs: number; toMs?: number },
  context: ToolContext,
): Promise<FetchedSound> {
  const fetch = { page, tabId, key: randomUUID(), context };
  const label = kind === 'audio' ? said("the clip's audio") : said('the clip, for its audio');
  context.progress(said('Fetching {label}', { label }));
  try {
    const started = await page(tabId, 'audioFetch', { url, key: fetch.key }, START_MS);
    if (started.started !== true) throw new Error(asString(started.error) || 'the fetch did not start');
    const state = await whenDecoded(fetch, label, asNumber(started.total));
    const seconds = asNumber(state.durationSec);
    if (seconds <= LEAST_SECONDS) throw new Error('the file has no sound');
    const chunkSeconds = asNumber(state.chunkSec) || DEFAULT_CHUNK_SECONDS;
    const chunks = chunksFor(seconds, chunkSeconds, range);
    const durationMs = Math.round(seconds * SECOND_MS);
    const heard = await hearChunks(fetch, chunks, { durationMs, chunkSeconds });
    checkAbort(context.signal);
    const [lost] = heard.missing;
    if (heard.segments.length === 0 && lost)
      throw new Untranscribed(`transcribing it failed: ${lost.reason}`);
    const all = Math.max(1, Math.ceil(seconds / chunkSeconds));
    return { ...heard, durationMs, partial: chunks.length < all };
  } finally {
    await page(tabId, 'audioFetchStop', { key: fetch.key }, STOP_MS).catch(() => {});
  }
}
