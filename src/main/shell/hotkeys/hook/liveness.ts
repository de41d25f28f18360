// When the hook was last heard from, and the rules that decide from it whether the hook is dead.
import { SECOND_MS } from '../../../../shared/basics/time.ts';

const LIVENESS_STAMP_GAP_MS = 1000;
const HOOK_SILENCE_MS = 6000;
/** Silence only proves something while the system is seeing input. */
const IDLE_FRESH_SECONDS = 2;
const MAX_FAILED_REPAIRS = 3;

/** Times since the epoch; 0 before the first event. */
export const liveness = { lastHookEventAt: 0, lastKeyDownAt: 0, lastPasteAt: 0 };

/** For pointer moves, which come too often to stamp each. */
export function stampLiveness(last: number, now: number): number {
  return now - last >= LIVENESS_STAMP_GAP_MS ? now : last;
}

interface SilenceFacts {
  hookRunning: boolean;
  lastEventAt: number;
  /** Since when the hook could have heard something. */
  listeningSince: number;
  systemIdleSeconds: number | null;
  now: number;
}

export function silenceStep(facts: SilenceFacts): { repair: boolean; reason: string } {
  const { hookRunning, lastEventAt, listeningSince, systemIdleSeconds: idle, now } = facts;
  const silentMs = now - Math.max(lastEventAt, listeningSince);
  if (!hookRunning || idle === null || idle > IDLE_FRESH_SECONDS || silentMs < HOOK_SILENCE_MS) {
    return { repair: false, reason: '' };
  }
  const since = lastEventAt === 0 ? 'since launch' : `for ${Math.round(silentMs / SECOND_MS)}s`;
  return {
    repair: true,
    reason: `Windows saw input ${idle}s ago but the hook has heard nothing ${since} — it has been dropped, putting it back`,
  };
}

interface RepairFacts {
  lastEventAt: number;
  lastRepairAt: number;
  failedRepairs: number;
  giveUpUntil: number;
  now: number;
}

export function repairStep(facts: RepairFacts): {
  action: 'repair' | 'wait' | 'give-up';
  failedRepairs: number;
} {
  const lastRepairFailed = facts.lastRepairAt > 0 && facts.lastEventAt <= facts.lastRepairAt;
  const failedRepairs = lastRepairFailed ? facts.failedRepairs + 1 : 0;
  if (failedRepairs < MAX_FAILED_REPAIRS) return { action: 'repair', failedRepairs };
  return { action: facts.now < facts.giveUpUntil ? 'wait' : 'give-up', failedRepairs };
}
