// Decides when a long dictation is cut into pieces: at a real pause near the target length, else at a quiet moment,
// and by force when the piece has grown far too long.
import { clamp } from '../basics/numbers.ts';
import { GAP_LEAD_MS } from './ring.ts';

const GAP_SEARCH_MS = 1500;
const GAP_MIN_MS = 50;
const STRONG_GAP_MS = 150;
/** How far the search reaches past the target. */
const GAP_PAST_MS = 1000;
/** The share of the search that is spent learning how long this speaker's pauses are. */
const GAP_WATCH_SHARE = 0.5;

export interface CutReading {
  ageMs: number;
  targetMs: number;
  /** The multiple of the target at which a cut is forced. */
  patience: number;
  quietPoll: boolean;
  /** Negative when not known. */
  quietMs: number;
  lagMs: number;
}

export interface CutDecision {
  kind: 'none' | 'gap' | 'soft' | 'hard';
  delayMs: number;
}

const NO_CUT: CutDecision = { kind: 'none', delayMs: 0 };
const AT_THE_PAUSE: CutDecision = { kind: 'gap', delayMs: 0 };

export class CutPlanner {
  readonly #options;
  /** The longest pause seen while watching. */
  #best = 0;

  constructor({ watchShare = GAP_WATCH_SHARE, pastMs = GAP_PAST_MS, strongAtOnce = true } = {}) {
    this.#options = { watchShare, pastMs, strongAtOnce };
  }

  reset(): void {
    this.#best = 0;
  }

  decide({ ageMs, targetMs, patience, quietPoll, quietMs, lagMs }: CutReading): CutDecision {
    if (ageMs >= targetMs * patience) return { kind: 'hard', delayMs: 0 };
    const { watchShare, pastMs, strongAtOnce } = this.#options;
    const lag = Math.max(0, lagMs);
    const pauseReady = quietPoll && quietMs >= Math.max(GAP_MIN_MS, lag > 0 ? lag + GAP_LEAD_MS : 0);
    const searchEnd = targetMs + pastMs - lag;
    const searchStart = searchEnd - GAP_SEARCH_MS;

    if (ageMs < searchStart) return NO_CUT;
    if (ageMs >= searchEnd) {
      if (pauseReady) return AT_THE_PAUSE;
      return quietPoll ? { kind: 'soft', delayMs: lag } : NO_CUT;
    }
    if (!pauseReady) return NO_CUT;
    if (strongAtOnce && quietMs >= STRONG_GAP_MS) return AT_THE_PAUSE;
    if (ageMs < searchStart + GAP_SEARCH_MS * watchShare) {
      this.#best = Math.max(this.#best, quietMs);
      return NO_CUT;
    }
    return quietMs >= clamp(this.#best, GAP_MIN_MS, STRONG_GAP_MS) ? AT_THE_PAUSE : NO_CUT;
  }
}
