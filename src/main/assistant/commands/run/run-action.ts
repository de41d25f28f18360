// Runs a plan step by step. Focus and launch steps are fallbacks for each other: the first that works is enough.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  type ActionPlan,
  type ActionResult,
  type ActionStep,
  isOpenStep,
} from '../../../../shared/commands/action-plan.ts';
import { asSaid, fillPlaceholders, said, type Said, type Sayable } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { getForegroundWindow } from '../../../core/win32/focus.ts';
import { dictationKeyIsUp } from '../../../shell/hotkeys/dispatch/keyboard.ts';
import { waitForWindow, WINDOW_READY_TIMEOUT_MS } from '../../../shell/delivery/window-ready.ts';
import { runStep } from './run-step.ts';

const log = logger('action');

const ACTION_DEADLINE_MS = 20_000;

interface Progress {
  completed: number;
  /** The destination that is being opened. A plan without groups has one, with no number. */
  group: { id?: number; firstTarget?: string; opened: boolean };
  /** The window that was in front before the open in progress. */
  before?: { hwnd?: number };
  /** Says better than the plan what was done. */
  label?: string;
  lastOpened?: { target?: string; aliases: string[]; baselineHwnd?: number };
}

/** For a step that gives no reason of its own. */
const FAILURES: Partial<Record<ActionStep['kind'], Sayable>> = {
  keys: said('the keys for that could not be pressed'),
  text: said('the text could not be typed'),
  snippet: said('the text could not be typed'),
  note: said('it could not be saved'),
  url: said('nothing could be opened'),
};

/** Why the run stops; undefined lets it go on. */
type Stop = Sayable | undefined;

function isWindowWait({ kind, until }: ActionStep): boolean {
  return kind === 'wait' && until === 'window';
}

/** Nothing may be typed, and nothing else opened, after a destination that did not open. */
function enterGroup(step: ActionStep, progress: Progress): Stop {
  const { group } = progress;
  const startsGroup = isOpenStep(step) && step.group !== undefined && step.group !== group.id;
  const leavesGroup = startsGroup || !isOpenStep(step);
  if (leavesGroup && group.id !== undefined && !group.opened)
    return said('could not open {name}', { name: group.firstTarget || said('the app') });
  if (startsGroup) progress.group = { id: step.group, firstTarget: step.target, opened: false };
  return undefined;
}

async function waitUntilInFront(step: ActionStep, progress: Progress): Promise<Stop> {
  const { target = step.target ?? '', aliases, baselineHwnd } = progress.lastOpened ?? {};
  const timeoutMs = clamp(step.ms ?? WINDOW_READY_TIMEOUT_MS, 0, WINDOW_READY_TIMEOUT_MS);
  const watch = { foreground: getForegroundWindow, ownPid: process.pid };
  const { ready, ms, how } = await waitForWindow(target, watch, { timeoutMs, aliases, baselineHwnd });
  if (!ready) {
    log.warn(`"${target}" never came to the front in ${ms}ms — nothing typed`);
    return said('{name} did not come to the front', { name: target || said('the app') });
  }
  log.info(`"${target}" is in front after ${ms}ms (${how})`);
  progress.completed++;
  return undefined;
}

async function takeStep(step: ActionStep, progress: Progress, watchesWindows: boolean): Promise<Stop> {
  if (isWindowWait(step)) return waitUntilInFront(step, progress);
  if (isOpenStep(step) && progress.group.opened) return undefined;
  const opensWindow = isOpenStep(step) || step.kind === 'url';
  if (opensWindow && watchesWindows) progress.before ??= { hwnd: (await getForegroundWindow())?.hwnd };

  const outcome = await runStep(step);
  if (!outcome.ok) {
    if (!isOpenStep(step)) return outcome.error ?? FAILURES[step.kind] ?? said('nothing happened');
    log.info(`${step.kind} "${step.target ?? ''}" did not apply — trying the next fallback`);
    return undefined;
  }
  progress.completed++;
  progress.label = outcome.label;
  if (isOpenStep(step)) progress.group.opened = true;
  if (opensWindow) {
    const aliases = outcome.process ? [outcome.process] : [];
    progress.lastOpened = { target: step.target, aliases, baselineHwnd: progress.before?.hwnd };
    progress.before = undefined;
  }
  return undefined;
}

async function takeSteps(
  { steps, precedingText }: ActionPlan,
  progress: Progress,
  startedAt: number,
): Promise<Stop> {
  const watchesWindows = steps.some(isWindowWait);
  for (const planned of steps) {
    if (Date.now() - startedAt > ACTION_DEADLINE_MS) return said('timed out');
    const step =
      planned.kind === 'note' && !planned.text?.trim() ? { ...planned, text: precedingText } : planned;
    const stop = enterGroup(step, progress) ?? (await takeStep(step, progress, watchesWindows));
    if (stop !== undefined) return stop;
  }
  return steps.some(isOpenStep) && !progress.group.opened ? said('nothing could be opened') : undefined;
}

/** Never rejects. */
export async function runAction(plan: ActionPlan): Promise<ActionResult> {
  await dictationKeyIsUp();
  const startedAt = Date.now();
  const progress: Progress = { completed: 0, group: { opened: false } };
  const error = await takeSteps(plan, progress, startedAt).catch(errorMessage);
  const noteLabel = plan.kind === 'note' && progress.label;
  const result = {
    label: noteLabel || plan.label,
    ...(plan.words && !noteLabel && { words: plan.words }),
    kind: plan.kind,
    completed: progress.completed,
    ms: Date.now() - startedAt,
  };
  return error === undefined ? { ok: true, ...result } : { ok: false, ...result, error };
}

/** For the log: "ok", or "FAILED", then `subject`, the time and any error. */
export function describeOutcome({ ok, ms, error }: ActionResult, subject = ''): string {
  return `${ok ? 'ok' : 'FAILED'}${subject && ` — ${inQuotes(subject)}`} in ${ms}ms${error ? ` (${fillPlaceholders(error)})` : ''}`;
}

export function failureReason({ error }: ActionResult): Said {
  return asSaid(error || said('nothing happened'));
}

/** The plan's label would say that it was done. */
export function failureLine(result: ActionResult): Said {
  return said("That didn't work — {reason}.", { reason: failureReason(result) });
}
