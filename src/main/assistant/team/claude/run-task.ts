// Runs a task that an outside assistant gives. It is attended like a typed one: the card on the screen asks, and the
// assistant and the phone hear that it does.
import { securityLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { waitingReport } from '../../../../shared/agent/safety/remote-runs.ts';
import type { JobAnswer } from '../../../../shared/team/claude-tools.ts';
import { followNextRun } from '../../../agent/runs/remote-approvals.ts';
import { approvalRelay } from '../../../agent/runs/slots.ts';
import { startRun } from '../../../agent/runs/start/start-run.ts';
import { getSettings } from '../../../core/store/settings.ts';

const NOT_STARTED: JobAnswer = {
  ok: false,
  text: 'Dorvane could not start the task on this computer (signed out, or an update is needed).',
};

export type WaitingReport = ReturnType<typeof waitingReport>;

export async function runTask(task: string, report: (waiting: WaitingReport) => void): Promise<JobAnswer> {
  let withdraw: (() => void) | null | undefined;
  const unfollow = followNextRun((card) => {
    report(waitingReport(card));
    withdraw?.();
    withdraw = card && approvalRelay.current?.(card, 'claude', task);
  });
  try {
    // Stated, so that the task cannot choose a level of its own.
    const approval = securityLevel(getSettings());
    const run = await startRun(
      task,
      { approval, wordsGrantNothing: true },
      { trigger: 'other', origin: 'claude' },
    );
    if (!run) return NOT_STARTED;
    const { ok, result, outcome, ms } = run;
    return {
      ok,
      text: result || (ok ? 'Done.' : 'It did not finish.'),
      data: { outcome, seconds: Math.round(ms / 1000) },
    };
  } finally {
    unfollow();
    withdraw?.();
  }
}
