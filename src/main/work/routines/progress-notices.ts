// Nothing calls it yet: that a routine started or finished, as a record for whoever has asked to be told.
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { RunRecord } from '../../../shared/agent/run-record.ts';
import { FLAGS } from '../../core/machine/flags.ts';

interface Receipt extends Pick<RunRecord, 'result' | 'steps' | 'ms'> {
  runId: string;
}

export type RoutineNotice = { taskId: string; name: string; text: string; at: number } & (
  | { phase: 'start' }
  | { phase: 'finish'; ok: boolean; receipt: Receipt }
);

let notifier: ((notice: RoutineNotice) => void) | null = null;

/** @public Nothing calls it yet */
export function setRoutineNotifier(callback: typeof notifier): void {
  notifier = callback;
}

function announce(notice: RoutineNotice): RoutineNotice | null {
  if (!FLAGS.routines) return null;
  notifier?.(notice);
  return notice;
}

/** @public Nothing calls it yet */
export function notifyRoutineStart({ id, name }: Routine, at = Date.now()): RoutineNotice | null {
  return announce({ phase: 'start', taskId: id, name, text: `Started "${name}"`, at });
}

/** @public Nothing calls it yet */
export function notifyRoutineFinish(
  { id, name }: Routine,
  { ok, runId, result, steps, ms }: Receipt & { ok: boolean },
  at = Date.now(),
): RoutineNotice | null {
  const text = `${ok ? '' : 'Could not finish '}"${name}" — ${result}`.trim();
  return announce({ phase: 'finish', taskId: id, name, ok, text, at, receipt: { runId, result, steps, ms } });
}
