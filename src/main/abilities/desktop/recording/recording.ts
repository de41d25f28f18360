// One screen recording from its start to its measured file. Its data is fetched from the capture page every second
// and appended, so it is never held whole and survives a crash up to the last second.
import { appendFile, rm } from 'node:fs/promises';
import type { AppWindow } from '../../../../platform/windows.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS, sleep, within, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { CapturePage, DRAIN_MS, type CaptureStarted } from './capture-page.ts';
import { isUsable, measureRecording, type RecordingSize } from './file.ts';
import { showIndicator } from './indicator.ts';
import type { RecordingSource } from './source.ts';
import {
  IDLE,
  isLive,
  MAX_RECORDING_MS,
  recordingTransition,
  type RecordingEvent,
  type RecordingState,
} from './state.ts';

const log = logger('recorder');

/** How long a stop waits for the last data. */
const FLUSH_MS = 6000;
const FLUSH_PAUSE_MS = 150;

const WINDOW_REFUSED =
  " Windows would not hand over that window's picture (it does this for windows that cannot take focus). Recording the whole screen would work — ask before doing that, since it captures everything on it.";

export interface RecordingResult extends RecordingSize {
  ok: boolean;
  path: string;
  source: string;
  /** Why it stopped. */
  reason: string;
  error?: string;
}

interface RecordingPlan {
  /** An empty file that was created for it. */
  path: string;
  source: RecordingSource;
  seconds: number | null;
  audio: boolean;
}

const lengthOf = ({ seconds }: RecordingPlan) =>
  Math.min(MAX_RECORDING_MS, (seconds ?? Infinity) * SECOND_MS);

export class Recording {
  state: RecordingState = IDLE;
  stopAt: number;

  readonly #plan: RecordingPlan;
  readonly #onEnd: (result: RecordingResult) => void;
  readonly #timers: Timer[] = [];
  #page: CapturePage | undefined;
  #indicator: AppWindow | undefined;
  /** Transfers queue up here, so that pieces reach the file in order. */
  #transfers = Promise.resolve();
  #pageEnded = false;
  #pageError = '';
  #finishing: Promise<RecordingResult> | undefined;

  constructor(plan: RecordingPlan, onEnd: (result: RecordingResult) => void) {
    this.#plan = plan;
    this.#onEnd = onEnd;
    const at = Date.now();
    this.stopAt = at + lengthOf(plan);
    this.#advance({ type: 'start', at, path: plan.path, source: plan.source.label, stopAt: this.stopAt });
  }

  async begin(): Promise<CaptureStarted | { error: string }> {
    const { path, source, audio } = this.#plan;
    const stoppedEarly = { error: 'the recording was stopped before it began' };
    let started: CaptureStarted;
    try {
      this.#page = new CapturePage();
      started = await this.#page.start(source, audio);
    } catch (thrown) {
      if (this.#finishing) return stoppedEarly;
      const error = errorMessage(thrown);
      this.#advance({ type: 'failed', at: Date.now(), error });
      this.#page?.close();
      await rm(path, { force: true }).catch(() => {});
      const what = source.window ? 'window' : 'screen';
      return { error: `the ${what} could not be recorded — ${error}.${source.window ? WINDOW_REFUSED : ''}` };
    }
    if (!this.#advance({ type: 'started', at: Date.now() })) {
      await this.#page.stop();
      return stoppedEarly;
    }
    this.#keepRunning();
    const form = `${started.mimeType || 'webm'}, ${started.width}x${started.height}${started.audio ? ', with sound' : ''}`;
    log.info(
      `recording ${source.label} to ${path} (${form}) until ${new Date(this.stopAt).toLocaleTimeString()}`,
    );
    return started;
  }

  /** Every stop gets the result of the first. Null for a recording that never began. */
  stop(reason: string): Promise<RecordingResult> | null {
    if (!this.#finishing && isLive(this.state) && this.#advance({ type: 'stop', at: Date.now() })) {
      this.#finishing = this.#finish(reason);
    }
    return this.#finishing ?? null;
  }

  #advance(event: RecordingEvent): boolean {
    const next = recordingTransition(this.state, event);
    if ('refused' in next) log.warn(`${event.type} refused: ${next.refused}`);
    else this.state = next;
    return !('refused' in next);
  }

  #keepRunning(): void {
    const { source, seconds } = this.#plan;
    // Counted from the first frame, so that a slow start does not eat a short recording.
    this.stopAt = Date.now() + lengthOf(this.#plan);
    this.state = { ...this.state, stopAt: this.stopAt };
    const stopFor = (reason: string) => () => void this.stop(reason);
    this.#indicator = showIndicator(
      source.display,
      Date.now(),
      stopFor('stopped from the recording indicator'),
    );
    const timeIsUp = seconds ? `${seconds}s were up` : 'the one-hour limit was reached';
    this.#timers.push(
      setTimeout(stopFor(timeIsUp), lengthOf(this.#plan)),
      setInterval(() => void this.#drainAndWatch(), DRAIN_MS),
    );
  }

  async #drainAndWatch(): Promise<void> {
    await this.#drain();
    if (!this.#pageEnded) return;
    await this.stop(
      this.#pageError ? `the recorder stopped: ${this.#pageError}` : 'the recorded window closed',
    );
  }

  #drain(): Promise<void> {
    this.#transfers = this.#transfers
      .then(() => this.#transfer())
      .catch((error: unknown) => void (this.#pageError = errorMessage(error)));
    return this.#transfers;
  }

  async #transfer(): Promise<void> {
    if (!this.#page || this.#pageEnded) return;
    const { data, ended, error } = await this.#page.take();
    this.#pageError = error || this.#pageError;
    try {
      if (data.length > 0) await appendFile(this.#plan.path, data);
      this.#pageEnded = ended;
    } catch (thrown) {
      // Nothing after a gap would play, so a piece that cannot be written ends the recording.
      this.#pageEnded = true;
      throw thrown;
    }
  }

  async #flush(): Promise<void> {
    const deadline = Date.now() + FLUSH_MS;
    await this.#page?.stop();
    await this.#drain();
    while (!this.#pageEnded && Date.now() < deadline) {
      await sleep(FLUSH_PAUSE_MS);
      await this.#drain();
    }
  }

  async #finish(reason: string): Promise<RecordingResult> {
    const { path, source } = this.#plan;
    for (const timer of this.#timers) clearTimeout(timer);
    this.#indicator?.close();
    await within(FLUSH_MS, this.#flush(), undefined);
    this.#page?.close();
    await this.#transfers;

    const size = await measureRecording(path);
    if (size.bytes === 0) await rm(path, { force: true }).catch(() => {});
    const error = isUsable(size) ? undefined : this.#whyUnusable(size);
    const at = Date.now();
    this.#advance(error ? { type: 'failed', at, error } : { type: 'saved', at, ...size });
    log.info(
      `${error ? 'FAILED' : 'saved'} ${path} — ${size.bytes} bytes, ${size.durationMs ?? 'no'} ms of video (${reason})`,
    );
    const result = { ok: !error, path, ...size, source: source.label, reason, error };
    this.#onEnd(result);
    return result;
  }

  #whyUnusable({ bytes }: RecordingSize): string {
    const why =
      bytes === 0
        ? 'the recording is empty — no video reached the file'
        : 'the file holds no frames with a duration — nothing was actually captured';
    return this.#pageError ? `${why} (${this.#pageError})` : why;
  }
}
