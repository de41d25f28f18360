// Tries Shazam while the capture still grows, so that most songs are named before it ends.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { SECOND_MS, unlessAborted } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { SONG_SAMPLE_RATE, type SongSource } from '../../../../shared/song/listening.ts';
import { earState, hasSignal, LOUDER, type EarState } from '../listening/levels.ts';
import { EARS, type LiveBuffer } from '../listening/live-buffer.ts';
import { prepareForFingerprint } from '../listening/prepare.ts';
import type { SongMatch } from '../match.ts';
import type { DirectOutcome } from './direct.ts';

const CHECKPOINTS_MS = [4000, 7000, 10_000];
/** The newest sound that one try sends. */
const MAX_WINDOW_MS = 12_000;
const MIN_NEW_AUDIO_MS = 1500;

interface QuickAttempt {
  audioMs: number;
  ear: SongSource;
  status: DirectOutcome['status'];
  note: Sayable;
  ms: number;
  gain: number;
}

export interface QuickOutcome {
  status: DirectOutcome['status'] | 'no-signal';
  match: SongMatch | null;
  attempts: QuickAttempt[];
  note: Sayable;
  /** Only the microphone heard anything, and hardly. */
  quiet: boolean;
}

interface QuickOptions {
  audio: LiveBuffer;
  signal?: AbortSignal;
  recognise(samples: Float32Array): Promise<DirectOutcome>;
  onProgress?(text: Sayable): void;
}

const samplesIn = (ms: number) => (ms / SECOND_MS) * SONG_SAMPLE_RATE;

class QuickRun {
  readonly #options: QuickOptions;
  readonly #attempts: QuickAttempt[] = [];
  readonly #tried: Record<SongSource, number> = { loopback: 0, microphone: 0 };
  #states: Record<SongSource, EarState> = { loopback: 'no-samples', microphone: 'no-samples' };
  #isQuiet = false;
  #toldQuiet = false;
  #hasAnswered = false;

  constructor(options: QuickOptions) {
    this.#options = options;
  }

  async run(): Promise<QuickOutcome> {
    const { audio, signal } = this.#options;
    for (const [index, checkpoint] of CHECKPOINTS_MS.entries()) {
      const wait = audio.until(checkpoint);
      await (signal ? unlessAborted(wait, signal, undefined) : wait);
      if (signal?.aborted) return this.#end('cancelled', 'cancelled');
      const isLast = index === CHECKPOINTS_MS.length - 1 || audio.ended();
      const end = await this.#tryFreshEars();
      if (end) return end;
      if (isLast) break;
    }
    if (this.#attempts.length === 0)
      return this.#end('no-signal', said('nothing loud enough to fingerprint'));
    const longest = Math.max(...this.#attempts.map(({ audioMs }) => audioMs)) / SECOND_MS;
    const tries = `${this.#attempts.length} tries, up to ${longest.toFixed(1)}s`;
    return this.#end('no-match', `Shazam did not recognise it (${tries})`);
  }

  #readEars(): { ear: SongSource; pcm: Float32Array }[] {
    const { audio, onProgress } = this.#options;
    const ears = EARS.map((ear) => ({ ear, pcm: audio.read(ear) }));
    for (const { ear, pcm } of ears) this.#states[ear] = earState({ pcm, error: audio.error(ear) }, ear);
    this.#isQuiet = !hasSignal(this.#states.loopback) && this.#states.microphone === 'quiet';
    if (this.#isQuiet && !this.#toldQuiet) {
      this.#toldQuiet = true;
      onProgress?.(LOUDER);
    }
    return ears.filter(({ ear }) => hasSignal(this.#states[ear]));
  }

  async #tryFreshEars(): Promise<QuickOutcome | null> {
    const fresh = this.#readEars().filter(
      ({ ear, pcm }) => pcm.length - this.#tried[ear] >= samplesIn(MIN_NEW_AUDIO_MS),
    );
    if (fresh.length === 0) return null;
    const outcomes = await Promise.all(fresh.map(({ ear, pcm }) => this.#tryEar(ear, pcm)));

    const matched = outcomes.find(({ status, match }) => status === 'matched' && match);
    if (matched) return this.#end('matched', matched.note, matched.match);
    if (this.#options.signal?.aborted || outcomes.some(({ status }) => status === 'cancelled'))
      return this.#end('cancelled', 'cancelled');
    this.#hasAnswered ||= outcomes.some(({ status }) => status === 'no-match');
    const isDown = !this.#hasAnswered && outcomes.every(({ status }) => status === 'unavailable');
    return isDown ? this.#end('unavailable', outcomes[0]?.note ?? '') : null;
  }

  async #tryEar(ear: SongSource, pcm: Float32Array): Promise<DirectOutcome> {
    this.#tried[ear] = pcm.length;
    const { pcm: prepared, gain } = prepareForFingerprint(
      pcm.subarray(Math.max(0, pcm.length - samplesIn(MAX_WINDOW_MS))),
    );
    const outcome = await this.#options.recognise(prepared);
    const { status, note, ms } = outcome;
    const audioMs = Math.round((prepared.length / SONG_SAMPLE_RATE) * SECOND_MS);
    this.#attempts.push({ audioMs, ear, status, note, ms, gain: roundTo(gain, 1) });
    return outcome;
  }

  #end(status: QuickOutcome['status'], note: Sayable, match: SongMatch | null = null): QuickOutcome {
    return { status, match, note, attempts: this.#attempts, quiet: this.#isQuiet };
  }
}

export function quickRecognise(options: QuickOptions): Promise<QuickOutcome> {
  return new QuickRun(options).run();
}
