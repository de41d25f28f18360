// Names the song that is playing, on this computer or in the room: the surest and quickest ways first.
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { within } from '../../../../shared/basics/time.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { SONG_SAMPLE_RATE } from '../../../../shared/song/listening.ts';
import { rmsOf } from '../../../../shared/audio/levels.ts';
import { fillPlaceholders, said, type Sayable } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { rememberSong } from '../history/history.ts';
import { songFromHum } from '../library/library.ts';
import { listenLive, type LiveListening } from '../listening/ear.ts';
import { earState, hasSignal } from '../listening/levels.ts';
import { EARS, type LiveBuffer } from '../listening/live-buffer.ts';
import { forgetLyricsHeard, isWordless, lyricsHeard } from '../lyrics/lyrics-layer.ts';
import type { HeardClip, LayerAttempt, LayerReadiness, SongMatch } from '../match.ts';
import { looksLikeHumming } from '../requests/humming.ts';
import { vibeLayer, vibeMissNote } from '../requests/vibe.ts';
import { shazamInBrowser } from '../shazam/browser.ts';
import { DIRECT_TIMEOUT_MS, recogniseDirect } from '../shazam/direct.ts';
import { type QuickOutcome, quickRecognise } from '../shazam/quick.ts';
import { loadSigner, type ShazamSigner } from '../shazam/signer.ts';
import { explainMiss } from './explain-miss.ts';
import { fuzzyFallback } from './fuzzy-fallback.ts';
import { attempt, LISTENING_LAYERS, missNote, readinessOf } from './layers.ts';
import { preferFirst } from './prefer-first.ts';
import { fromSession } from './session-step.ts';

const log = logger('song');

const SONG_BUDGET_MS = 12_500;
const SESSION_WAIT_MS = 2500;
const LISTEN_MS = 10_000;
/** How much has to be heard before the searches on this computer begin. */
const LOCAL_START_MS = 7000;
const CAPTURE_END_MS = 500;
const DIRECT_DOWN_MS = 5 * 60_000;

const LEAST_DIRECT_MS = 500;
/** The web page needs time to open, to listen, and to answer. */
const LEAST_BROWSER_MS = 5000;
const LEAST_BROWSER_LISTEN_MS = 3000;
const BROWSER_OPENING_MS = 3000;
const BROWSER_GRACE_MS = 2000;

interface IdentifyOptions {
  hint?: string;
  signal?: AbortSignal;
  onProgress?(text: Sayable): void;
}

interface IdentificationResult {
  match: SongMatch | null;
  tried: LayerAttempt[];
  /** Missing when a song was named. */
  reason?: Sayable;
}

/** Until when Shazam is asked through its web page only. */
let directDownUntil = 0;

export function resetShazamPause(): void {
  directDownUntil = 0;
}

const oneLine = ({ title, artist }: SongMatch) => (artist ? `${title} — ${artist}` : title);

export function describeSong(match: SongMatch): string {
  switch (match.source) {
    case 'session':
      return match.app ? `${match.app}: ${oneLine(match)}` : oneLine(match);
    case 'shazam':
      return `${oneLine(match)} (Shazam)`;
    case 'library':
      return `${oneLine(match)} (from your library)`;
    case 'lyrics':
      return `sounds like ${oneLine(match)}`;
    case 'vibe':
      return `maybe ${oneLine(match)}`;
  }
}

const mayAskShazam = () => getSettings().songWebLookup !== false;

function snapshot(audio: LiveBuffer): HeardClip | null {
  for (const source of EARS) {
    const pcm = audio.read(source);
    if (!hasSignal(earState({ pcm, error: audio.error(source) }, source))) continue;
    const ms = Math.round((pcm.length / SONG_SAMPLE_RATE) * 1000);
    return { pcm, source, ms, level: rmsOf(pcm) };
  }
  return null;
}

/** One identification. Its budget stops whatever is still going on. */
class Identification {
  readonly #options: IdentifyOptions;
  readonly #budget: AbortSignal;
  readonly #startedAt = Date.now();
  readonly #tried: LayerAttempt[] = [];
  readonly #hint: string;
  #quick: QuickOutcome | null = null;
  #heard: HeardClip | null = null;

  constructor(options: IdentifyOptions, budget: AbortSignal) {
    this.#options = options;
    this.#budget = budget;
    this.#hint = options.hint?.trim() ?? '';
  }

  async run(): Promise<IdentificationResult> {
    forgetLyricsHeard();
    // Its process takes a moment to start, which the players' answer covers.
    if (mayAskShazam()) void loadSigner();
    const playing = await this.#askSession();
    if (playing) return this.#named(playing);
    if (this.#isCancelled) return this.#cancelled();

    const { match, capture } = await this.#listen();
    if (match) return this.#named(match);
    if (this.#isCancelled) return this.#cancelled();

    const { transcript } = lyricsHeard();
    const hummed = capture && (await this.#askHum(capture.audio));
    if (hummed?.match) return this.#named(hummed.match);
    if (this.#isCancelled) return this.#cancelled();

    const { onProgress } = this.#options;
    const tried = this.#tried;
    const fuzzy = await fuzzyFallback(transcript, { signal: this.#budget, onProgress, tried });
    if (fuzzy) return this.#named(fuzzy);
    if (this.#isCancelled) return this.#cancelled();

    const context = { heard: this.#heard, hint: this.#hint };
    const recalled = await attempt(vibeLayer, context, () => vibeMissNote(this.#hint), tried);
    if (recalled) return this.#named(recalled);
    // Music without words is no hum, though it may be looked for as one.
    if (hummed?.reason && looksLikeHumming(transcript)) return { match: null, tried, reason: hummed.reason };
    const ears = capture && this.#earsOf(capture.audio);
    const reason = explainMiss({ tried, heard: this.#heard, hint: this.#hint, quick: this.#quick, ears });
    return { match: null, tried, reason };
  }

  get #isCancelled(): boolean {
    return this.#options.signal?.aborted === true;
  }

  get #leftMs(): number {
    return Math.max(0, SONG_BUDGET_MS - (Date.now() - this.#startedAt));
  }

  #named(match: SongMatch): IdentificationResult {
    rememberSong(match);
    return { match, tried: this.#tried };
  }

  #cancelled(): IdentificationResult {
    return { match: null, tried: this.#tried, reason: 'cancelled' };
  }

  #note(source: LayerAttempt['source'], ok: boolean, note: Sayable, startedAt = Date.now()): void {
    this.#tried.push({ source, ok, note, ms: Date.now() - startedAt });
  }

  #skip(source: LayerAttempt['source'], note: Sayable): void {
    this.#tried.push({ source, ok: false, note, ms: 0, skipped: true });
  }

  async #askSession(): Promise<SongMatch | null> {
    const startedAt = Date.now();
    const answer = await within(SESSION_WAIT_MS, fromSession(), null);
    const note = answer?.verdict.note ?? 'Windows did not answer in time';
    this.#note('session', Boolean(answer?.match), note, startedAt);
    return answer?.match ?? null;
  }

  /** Shazam first; the user's own music and the words count when it knows nothing. */
  async #listen() {
    const asksShazam = mayAskShazam();
    if (!asksShazam) this.#skip('shazam', 'web lookups are switched off in Settings');
    const [signer, readiness] = await Promise.all([
      asksShazam ? loadSigner() : null,
      Promise.all(LISTENING_LAYERS.map(readinessOf)),
    ]);
    const direct = signer !== null && Date.now() >= directDownUntil;
    const hasLayer = readiness.some(({ ok }) => ok);

    const captureEnd = new AbortController();
    const localEnd = new AbortController();
    const capture =
      direct || hasLayer ? listenLive(LISTEN_MS, eitherSignal(captureEnd.signal, this.#budget)) : null;
    const preferred = asksShazam
      ? this.#askShazam(direct ? signer : null, signer !== null, capture, captureEnd)
      : null;
    const fallback = this.#askLayers(
      hasLayer ? capture : null,
      readiness,
      eitherSignal(localEnd.signal, this.#budget),
    );
    const match = await preferFirst(preferred, fallback);
    // What kept an ear from hearing anything is told at the capture's end, which may be a moment away.
    if (!match && capture) await within(CAPTURE_END_MS, capture.done, null);
    localEnd.abort();
    captureEnd.abort();
    await capture?.done;
    return { match, capture };
  }

  #earsOf(audio: LiveBuffer) {
    const stateOf = (ear: (typeof EARS)[number]) =>
      earState({ pcm: audio.read(ear), error: audio.error(ear) }, ear);
    return { loopback: stateOf('loopback'), microphone: stateOf('microphone') };
  }

  /** Where the microphone heard no words, that may have been the tune itself. */
  async #askHum(audio: LiveBuffer) {
    const { ready, transcript } = lyricsHeard();
    if (!ready || this.#heard?.source !== 'microphone' || !isWordless(transcript)) return null;
    const startedAt = Date.now();
    const { match, reason } = await songFromHum(audio.read('microphone'), this.#budget);
    this.#note('library', match !== null, match ? `the tune is that of "${match.title}"` : reason, startedAt);
    return { match, reason };
  }

  async #askShazam(
    signer: ShazamSigner | null,
    hasSigner: boolean,
    capture: LiveListening | null,
    captureEnd: AbortController,
  ): Promise<SongMatch | null> {
    if (!signer || !capture) {
      return this.#askShazamInBrowser(
        hasSigner ? 'the direct route failed a moment ago' : 'the signer could not be loaded',
      );
    }
    const startedAt = Date.now();
    const signal = this.#budget;
    const quick = await quickRecognise({
      audio: capture.audio,
      signal,
      onProgress: this.#options.onProgress,
      recognise: (samples) =>
        recogniseDirect(samples, {
          signal,
          signer,
          timeoutMs: clamp(this.#leftMs, LEAST_DIRECT_MS, DIRECT_TIMEOUT_MS),
        }),
    });
    this.#quick = quick;
    for (const { ear, audioMs, gain, status, note, ms } of quick.attempts) {
      const seconds = (audioMs / 1000).toFixed(1);
      log.info(`shazam direct: ${ear} ${seconds}s x${gain} — ${status}, ${fillPlaceholders(note)} (${ms}ms)`);
    }
    if (quick.status === 'cancelled') this.#skip('shazam', quick.note);
    else this.#note('shazam', quick.status === 'matched', quick.note, startedAt);
    if (quick.status === 'matched') {
      captureEnd.abort();
      return quick.match;
    }
    if (quick.status !== 'unavailable') return null;
    directDownUntil = Date.now() + DIRECT_DOWN_MS;
    return this.#askShazamInBrowser(`the direct route failed (${fillPlaceholders(quick.note)})`);
  }

  async #askShazamInBrowser(reason: string): Promise<SongMatch | null> {
    if (this.#leftMs < LEAST_BROWSER_MS || this.#budget.aborted) return null;
    log.info(`asking Shazam in the browser instead — ${reason}`);
    const startedAt = Date.now();
    const { status, note, match } = await shazamInBrowser({
      signal: this.#budget,
      onProgress: this.#options.onProgress,
      listenMs: Math.max(LEAST_BROWSER_LISTEN_MS, this.#leftMs - BROWSER_OPENING_MS),
      resultGraceMs: BROWSER_GRACE_MS,
    });
    const told = said('browser: {reason}', { reason: note });
    if (status === 'no-browser' || status === 'cancelled') this.#skip('shazam', told);
    else this.#note('shazam', status === 'matched', told, startedAt);
    return match ?? null;
  }

  async #askLayers(
    capture: LiveListening | null,
    readiness: readonly LayerReadiness[],
    signal: AbortSignal,
  ): Promise<SongMatch | null> {
    if (!capture) {
      for (const [index, { source }] of LISTENING_LAYERS.entries())
        this.#skip(source, readiness[index]?.note ?? '');
      return null;
    }
    await capture.audio.until(LOCAL_START_MS);
    this.#heard = snapshot(capture.audio) ?? (await capture.done);
    const context = { heard: this.#heard, hint: this.#hint, signal };
    for (const layer of LISTENING_LAYERS) {
      if (signal.aborted) return null;
      const match = await attempt(layer, context, () => missNote(layer, this.#heard), this.#tried);
      if (match) return match;
    }
    return null;
  }
}

/** Never rejects. A caller runs one at a time. */
export async function identifySong(options: IdentifyOptions = {}): Promise<IdentificationResult> {
  const budget = new AbortController();
  let spent = false;
  const timer = setTimeout(() => {
    spent = true;
    budget.abort();
  }, SONG_BUDGET_MS);
  try {
    const result = await new Identification(options, eitherSignal(budget.signal, options.signal)).run();
    if (spent && !result.match && result.reason !== 'cancelled')
      log.info('the 12.5s budget ran out — the slow layers were stopped');
    return result;
  } finally {
    clearTimeout(timer);
  }
}
