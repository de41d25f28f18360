// Looks for calls every few seconds, and tells when one begins, is joined and ends.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { callIn, type DetectedCall } from './detect-call.ts';
import { type Look, lookForCalls } from './look.ts';
import { type Standing, standingOf } from './standing.ts';

const DETECT_POLL_MS = 5 * SECOND_MS;
const DETECT_POLL_RECORDING_MS = SECOND_MS;
/** For how long a call must look ended. A page that loads again says so once, and a program may change its window. */
const PATIENCE_MS: Partial<Record<Standing, number>> = { over: SECOND_MS / 2, gone: 10 * SECOND_MS };

export type CallEnd = 'over' | 'silence';

export interface DetectorHooks {
  /** False when the call cannot be taken now. It is then reported again. */
  onStart(call: DetectedCall): boolean;
  /** The user joined a Google Meet call that was held already. */
  onJoin(call: DetectedCall): void;
  onEnd(end: CallEnd): void;
  isRecording(): boolean;
  /** Nobody has spoken for long in the meeting that is recorded. */
  isSilent(): boolean;
}

export class CallDetector {
  readonly #hooks: DetectorHooks;
  #held: DetectedCall | null = null;
  /** Since when the held call looks ended. */
  #endingSince: number | null = null;
  /** The tabs that stayed open after a call. */
  #passed: ReadonlySet<string> = new Set();
  #timer: Timer | undefined;
  #started = false;

  constructor(hooks: DetectorHooks) {
    this.#hooks = hooks;
  }

  get call(): DetectedCall | null {
    return this.#held;
  }

  start(): void {
    if (this.#started) return;
    this.#started = true;
    void this.#tick();
  }

  stop(): void {
    this.#started = false;
    clearTimeout(this.#timer);
    this.adopt(null);
  }

  /** A call that is recorded, or that the user declined, is not reported as new again. */
  adopt(call: DetectedCall | null): void {
    this.#held = call;
    this.#endingSince = null;
  }

  /** While a meeting is recorded, its end is noticed sooner. */
  async #tick(): Promise<void> {
    try {
      const seen = await lookForCalls(this.#held?.tabId);
      if (this.#started) this.#take(seen);
    } catch (error) {
      logger('meet').error('detection failed:', error);
    }
    if (!this.#started) return;
    const wait = this.#hooks.isRecording() ? DETECT_POLL_RECORDING_MS : DETECT_POLL_MS;
    this.#timer = setTimeout(() => void this.#tick(), wait).unref();
  }

  #take(seen: Look): void {
    const found = callIn(seen, this.#passed);
    const standing = this.#held ? standingOf(this.#held, seen) : 'unsure';
    if (this.#held && this.#hasEnded(this.#held, standing, found)) {
      this.#passed = new Set(seen.tabs?.map(({ url }) => url));
      this.adopt(null);
      this.#hooks.onEnd('over');
    } else if (standing === 'unsure' && this.#hooks.isSilent()) {
      // The call stays held: should it go on after all, it is not reported as new.
      this.#hooks.onEnd('silence');
    }
    if (!found) return;
    if (this.#held) this.#follow(this.#held, found, seen);
    else if (this.#hooks.onStart(found)) this.#held ??= found;
  }

  #hasEnded(held: DetectedCall, standing: Standing, found: DetectedCall | null): boolean {
    const isSurelyAnother = found !== null && !isSame(held, found) && (found.joined || found.tabId === null);
    // One that was missing for a moment comes back in its own window.
    const wasMissing = this.#endingSince !== null;
    if (isSurelyAnother && (standing !== 'on' || (wasMissing && held.tabId === null))) return true;
    const patience = PATIENCE_MS[standing];
    if (patience === undefined) {
      this.#endingSince = null;
      return false;
    }
    this.#endingSince ??= Date.now();
    return Date.now() - this.#endingSince >= patience;
  }

  /** The live meeting shares the held record, so later readings reach it. */
  #follow(held: DetectedCall, found: DetectedCall, { windows }: Look): void {
    if (held.platform !== found.platform || held.tabId !== found.tabId) return;
    held.title ||= found.title;
    held.code ??= found.code;
    // While the user looks at another tab, the window has that one's title.
    if (!windows.some(({ hwnd }) => hwnd === held.hwnd)) held.hwnd = found.hwnd ?? held.hwnd;
    if (!found.joined || held.joined) return;
    held.joined = true;
    this.#hooks.onJoin(held);
  }
}

function isSame(held: DetectedCall, found: DetectedCall): boolean {
  if (held.platform !== found.platform || held.tabId !== found.tabId) return false;
  if (held.tabId === null) return held.hwnd === found.hwnd;
  return held.code === null || found.code === null || held.code === found.code;
}
