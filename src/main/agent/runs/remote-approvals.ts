// Cards that may have nobody in front of them: those of routines, and those of a run that an outside assistant began.
import type { ConfirmCard } from '../../../shared/agent/confirm-card.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { logger } from '../../core/log/logger.ts';
import { agentDesk, onAgentDesk } from './desk/desk.ts';
import { approvalRelay } from './slots.ts';

const log = logger('remote');

/** A run that began this long before it was asked for may still be the one that is meant. */
const STARTED_JUST_BEFORE_MS = 2000;

function openCardOf({ phase, confirm }: AgentRun): ConfirmCard | null {
  return phase === 'confirm' ? confirm : null;
}

/** Sends each card of a routine's run to the phone, and withdraws it when it is answered or gone. */
export function startScheduledApprovalRelay(): Unsubscribe {
  const relayed = new Map<string, (() => void) | null | undefined>();
  return onAgentDesk(({ runs }) => {
    const open = new Set<string>();
    for (const run of runs) {
      const card = run.taskId ? openCardOf(run) : null;
      if (!card) continue;
      open.add(card.id);
      if (!relayed.has(card.id)) relayed.set(card.id, approvalRelay.current?.(card, 'schedule', run.task));
    }
    for (const [cardId, withdraw] of relayed) {
      if (open.has(cardId)) continue;
      relayed.delete(cardId);
      withdraw?.();
    }
  });
}

/** Reports each card that the next run raises, and null when it is gone. */
export function followNextRun(onConfirm: (card: ConfirmCard | null) => void): Unsubscribe {
  const earlier = new Set(agentDesk().runs.map(({ id }) => id));
  const since = Date.now() - STARTED_JUST_BEFORE_MS;
  let followed: string | undefined;
  let reported: string | undefined;

  function report(card: ConfirmCard | null): void {
    if (card?.id === reported) return;
    reported = card?.id;
    try {
      onConfirm(card);
    } catch (error) {
      log.warn(`following a run failed: ${errorMessage(error)}`);
    }
  }

  const unsubscribe = onAgentDesk(({ runs }) => {
    followed ??= runs.find(({ id, startedAt }) => !earlier.has(id) && startedAt >= since)?.id;
    const run = runs.find(({ id }) => id === followed);
    report(run ? openCardOf(run) : null);
  });
  return () => {
    unsubscribe();
    report(null);
  };
}
