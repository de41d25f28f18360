// Whose turn the screen is. The system's idle time counts our own injected input too, so that is told apart here.
import { answerOr, bestEffort } from '../../../../shared/basics/attempt.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { pause } from '../pause.ts';

const PAUSE_SECONDS = 2;
const AWAY_SECONDS = 60;
const POLL_MS = 500;
/** Input this close around a stretch of the agent's own is taken to be the agent's. */
const AGENT_LEAD_MS = 50;
const AGENT_TAIL_MS = 750;

export interface ScreenProbe {
  idleSeconds(): number | null;
  locked(): boolean;
  dictating(): boolean;
}

interface ScreenState {
  /** Since the person's own last input; null when that cannot be told. */
  idleSeconds: number | null;
  locked: boolean;
  dictating: boolean;
}

/** What is waited for: a pause in the person's typing, or their stepping away. */
export type TurnNeed = 'pause' | 'away';

export class PersonActivity {
  #lastPersonAt: number | null = null;
  #agentFrom = 0;
  #agentUntil = 0;

  agentStart(at: number): void {
    this.#agentFrom = at;
    this.#agentUntil = Infinity;
  }

  agentEnd(at: number): void {
    if (this.#agentUntil === Infinity || this.#agentUntil < at) this.#agentUntil = at;
  }

  sample(now: number, idleSeconds: number | null): void {
    if (!isFiniteNumber(idleSeconds)) return;
    const inputAt = now - Math.max(0, idleSeconds) * SECOND_MS;
    const ours = inputAt >= this.#agentFrom - AGENT_LEAD_MS && inputAt <= this.#agentUntil + AGENT_TAIL_MS;
    if (!ours) this.#lastPersonAt = Math.max(this.#lastPersonAt ?? inputAt, inputAt);
  }

  /** Seconds since the person's last input, given the system's idle time. */
  idleFor(now: number, idleSeconds: number | null): number | null {
    if (!isFiniteNumber(idleSeconds)) return null;
    this.sample(now, idleSeconds);
    if (this.#lastPersonAt !== null) return Math.max(0, (now - this.#lastPersonAt) / SECOND_MS);
    return this.#agentFrom > 0 ? Math.max(idleSeconds, (now - this.#agentFrom) / SECOND_MS) : idleSeconds;
  }
}

export const activity = new PersonActivity();

const probe = new Slot<ScreenProbe>('screenProbe');

export function setScreenProbe(screenProbe: ScreenProbe): Unsubscribe {
  return probe.fill(screenProbe);
}

function readScreenState(): ScreenState {
  const idleSeconds = answerOr(() => probe.current?.idleSeconds(), null);
  return {
    idleSeconds: activity.idleFor(Date.now(), idleSeconds),
    locked: answerOr(() => probe.current?.locked(), false),
    dictating: answerOr(() => probe.current?.dictating(), false),
  };
}

function screenTurn(state: ScreenState, need: TurnNeed): 'now' | 'wait' | 'unknown' {
  if (state.locked || state.dictating) return 'wait';
  if (state.idleSeconds === null) return 'unknown';
  return state.idleSeconds >= (need === 'away' ? AWAY_SECONDS : PAUSE_SECONDS) ? 'now' : 'wait';
}

interface TurnOptions {
  signal?: AbortSignal;
  maxWaitMs: number;
  /** Called once, when it turns out that there has to be a wait. */
  onWaiting?: () => void;
}

export async function awaitScreenTurn(
  need: TurnNeed,
  { signal, maxWaitMs, onWaiting }: TurnOptions,
): Promise<'go' | 'unknown' | 'timeout' | 'cancelled'> {
  const deadline = Date.now() + Math.max(0, maxWaitMs);
  for (let polls = 0; !signal?.aborted; polls++) {
    const turn = screenTurn(readScreenState(), need);
    if (turn !== 'wait') return turn === 'now' ? 'go' : turn;
    if (Date.now() >= deadline) return 'timeout';
    if (polls === 0) bestEffort(() => onWaiting?.());
    await pause(POLL_MS, signal);
  }
  return 'cancelled';
}
