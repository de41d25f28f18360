// Listening to a video: it plays muted in a tab of the tool's own, the browser helper records the sound in slices, and
// each slice goes through speech-to-text while the next is still playing.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { hearOrExplain } from '../hearing/hear-piece.ts';
import { joinMissing, missingText, type MissingStretch } from '../hearing/missing.ts';
import { clock } from '../transcript/clock.ts';
import { fromSpeech, type TranscriptSegment } from '../transcript/segments.ts';
import { bringToFront, handBack, type PageAction } from './helper.ts';
import type { Heard } from './kept.ts';
import { LanguageCount } from './languages-heard.ts';

export const LISTEN_RATE = 2;
/** Longer stretches are listened to only once the user knows how long it takes. */
export const AUTO_LISTEN_MS = 15 * MINUTE_MS;
/** What fits into one call at double speed. */
export const MAX_LISTEN_MS = 40 * MINUTE_MS;
const SLICE_SECONDS = 120;
const COLLECT_EVERY_MS = 3 * SECOND_MS;
const COLLECT_MS = MINUTE_MS;
const STOP_MS = 10 * SECOND_MS;
const GRACE_MS = 5 * MINUTE_MS;
const MAX_IN_FLIGHT = 3;
const FUTILE_SLICES = 2;
/** A video's noted length and the end of its sound differ by less. */
const END_SLACK_MS = 1000;

const LISTENING = {
  video: said('Listening to the video: {at} of {end}'),
  clip: said('Listening to the clip: {at} of {end}'),
};

export interface ListenRequest {
  page: PageAction;
  tabId: number;
  /** The tab that comes back to the front once the video plays. */
  earlier: number | undefined;
  fromMs: number;
  /** Undefined plays to the end. */
  toMs: number | undefined;
  startLimitMs: number;
  what: keyof typeof LISTENING;
}

export interface Listened {
  segments: TranscriptSegment[];
  /** Why it ended early; with nothing heard, why that is. Empty when all went well. */
  error: string;
  missing: MissingStretch[];
  /** The video's whole length, as far as the page said. */
  durationMs?: number;
  /** Where it was to end. */
  toMs?: number;
  language?: string;
}

export function minutesToListen(ms: number): number {
  return Math.ceil(ms / LISTEN_RATE / MINUTE_MS);
}

/** How much was heard of a video, between two of its moments. Its length is 0 when it is not known. */
export function accountOf(
  { error, missing, segments }: Listened,
  { fromMs, toMs, durationMs }: { fromMs: number; toMs: number; durationMs: number },
): { note: string; heard: Heard } {
  const isPart = fromMs > 0 || (durationMs > 0 && toMs < durationMs - END_SLACK_MS);
  const notes = [
    error && `Stopped early: ${error}.`,
    missingText(missing),
    isPart &&
      `Only ${clock(fromMs)}–${clock(toMs)} was listened to; pass "from"/"to" and "listen": true for more.`,
  ];
  const farthest = Math.min(durationMs || Infinity, fromMs + MAX_LISTEN_MS);
  const last = segments.at(-1);
  return {
    note: notes.filter(Boolean).join(' '),
    heard: {
      fromMs,
      toMs: error && last ? last.start + last.dur : toMs,
      isFull: toMs >= farthest - END_SLACK_MS,
      lacksWords: error !== '' || missing.length > 0,
    },
  };
}

const inMs = (seconds: unknown) => (asNumber(seconds) > 0 ? asNumber(seconds) * SECOND_MS : undefined);

/** Sends slices to speech-to-text as they come, a few at a time, and puts their words in order. */
class SliceHearing {
  readonly #rate: number;
  readonly #signal: AbortSignal;
  readonly #words = new Map<number, TranscriptSegment[]>();
  readonly #inFlight = new Set<Promise<void>>();
  readonly #languages = new LanguageCount();
  readonly #missing: MissingStretch[] = [];

  constructor(rate: number, signal: AbortSignal) {
    this.#rate = rate;
    this.#signal = signal;
  }

  async add(slice: unknown): Promise<void> {
    const { index, startSec, endSec, data } = asRecord(slice);
    const audio = Buffer.from(asString(data), 'base64');
    if (audio.length === 0) return;
    while (this.#inFlight.size >= MAX_IN_FLIGHT) await Promise.race(this.#inFlight);
    const from = asNumber(startSec) * SECOND_MS;
    const to = inMs(endSec) ?? from + SLICE_SECONDS * SECOND_MS;
    const hearing = this.#hear(asNumber(index), audio, from, to).finally(() =>
      this.#inFlight.delete(hearing),
    );
    this.#inFlight.add(hearing);
  }

  /** Why it is no use to go on: speech-to-text has failed on everything so far. */
  get whyFutile(): string | undefined {
    const hasWords = [...this.#words.values()].some(({ length }) => length > 0);
    return !hasWords && this.#missing.length >= FUTILE_SLICES ? this.#missing[0]?.reason : undefined;
  }

  async finish() {
    await Promise.all(this.#inFlight);
    const inOrder = [...this.#words].toSorted(([one], [other]) => one - other);
    return {
      segments: inOrder.flatMap(([, words]) => words),
      missing: joinMissing(this.#missing),
      language: this.#languages.most(),
    };
  }

  async #hear(index: number, audio: Buffer, from: number, to: number): Promise<void> {
    const { segments, language, failure } = await hearOrExplain(
      audio,
      'audio/webm',
      { from: 0, to: to - from },
      this.#signal,
    );
    this.#languages.add(language);
    this.#words.set(index, fromSpeech(segments, from, this.#rate));
    if (failure) this.#missing.push({ from, to, reason: failure });
  }
}

/** Collects slices until the video has played, and says why it ended before that. */
async function collect(
  { page, tabId, what }: ListenRequest,
  hearing: SliceHearing,
  { endMs, deadline }: { endMs: number; deadline: number },
  { signal, progress }: ToolContext,
): Promise<string> {
  for (;;) {
    await sleep(COLLECT_EVERY_MS, signal).catch(() => {});
    if (signal.aborted) return 'stopped';
    const taken = await page(tabId, 'audioTake', {}, COLLECT_MS);
    for (const slice of asList(taken.slices)) await hearing.add(slice);
    progress({
      ...LISTENING[what],
      values: { at: clock(asNumber(taken.position) * SECOND_MS), end: clock(endMs) },
    });
    if (taken.done === true) return asString(taken.error);
    if (hearing.whyFutile) return hearing.whyFutile;
    if (Date.now() > deadline) return 'the video stopped playing before the end';
  }
}

/** Rejects only when the browser helper does not know how to listen. */
export async function listen(request: ListenRequest, context: ToolContext): Promise<Listened> {
  const { page, tabId, earlier, fromMs, toMs, startLimitMs } = request;
  const range = { fromSec: fromMs / SECOND_MS, ...(toMs !== undefined && { toSec: toMs / SECOND_MS }) };
  try {
    // A tab that was never shown does not load its video. Once it plays it may go behind.
    await bringToFront(tabId);
    const started = await page(
      tabId,
      'audioStart',
      { rate: LISTEN_RATE, ...range, sliceSec: SLICE_SECONDS },
      startLimitMs,
      { mute: true },
    ).finally(() => handBack(tabId, earlier));
    if (started.started !== true)
      return { segments: [], missing: [], error: asString(started.error) || 'the video would not play' };

    const rate = asNumber(started.rate) || LISTEN_RATE;
    const endMs = inMs(started.to) ?? toMs ?? fromMs + MAX_LISTEN_MS;
    const deadline = Date.now() + Math.max(0, endMs - fromMs) / rate + GRACE_MS;
    const hearing = new SliceHearing(rate, context.signal);
    const error = await collect(request, hearing, { endMs, deadline }, context).catch(errorMessage);
    const heard = await hearing.finish();
    const whyNothing = heard.segments.length === 0 ? (heard.missing[0]?.reason ?? 'nothing was heard') : '';
    return {
      ...heard,
      error: error || whyNothing,
      durationMs: inMs(started.duration),
      toMs: inMs(started.to) ?? toMs,
    };
  } finally {
    await page(tabId, 'audioStop', {}, STOP_MS).catch(() => {});
  }
}
