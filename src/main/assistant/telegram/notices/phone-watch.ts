// Tells the phone of tasks that did not come from it: when they need an OK, ask something, or end.
import type { RunOutcomeStatus } from '../../../../shared/agent/run-record.ts';
import type { TaskState, TaskStateEvent } from '../../../../shared/agent/tasks/task-state.ts';
import { roughDuration } from '../../../../shared/agent/time-saved/human-time.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isOneOf } from '../../../../shared/basics/records.ts';
import { boundsOfRun } from '../../../agent/runs/bounds-of-run.ts';
import { agentDesk, deskEntry } from '../../../agent/runs/desk/desk.ts';
import { onConversationTaken } from '../../../agent/runs/routing/conversation.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { taskState } from '../../../agent/store/task-state/live.ts';
import { outputsOf } from '../../../agent/store/work-tally.ts';
import { logger } from '../../../core/log/logger.ts';
import { chatState, person } from '../chat/person.ts';
import { reportActions } from '../texts/buttons.ts';
import { reportText } from '../texts/report.ts';
import { confirmText, fromComputerText } from '../texts/replies.ts';
import { checkHeld, forgetNotices, notifyPhone, takeButtonsAway } from './notify.ts';
import { followPresence } from './presence.ts';
import { kindForOutcome, worthTelling } from './rules.ts';

const log = logger('telegram');

const MAX_TOLD = 200;
/** The run's record is stored by then. */
const REPORT_AFTER_MS = 1500;
const OUTCOMES = ['done', 'partly', 'unfinished', 'limit', 'stopped', 'asked', 'handed-off'] as const;

/** By task, the card that the phone was last told of. */
const asked = new Map<string, string>();
const told = new Set<string>();
/** The runs whose questions were answered at the computer, so that the phone asks nothing twice. */
const answeredHere = new Set<string>();

function keepNewest(runIds: Set<string>): void {
  const [oldest] = runIds;
  if (runIds.size > MAX_TOLD && oldest) runIds.delete(oldest);
}

function cardOf(confirmId: string) {
  return agentDesk().runs.find(({ phase, confirm }) => phase === 'confirm' && confirm?.id === confirmId)
    ?.confirm;
}

/** The card is still up. */
export const isWaiting = (confirmId: string) => cardOf(confirmId) !== undefined;

function tellOfCard({ id, task, confirm }: TaskState): void {
  if (!confirm) return;
  asked.set(id, confirm.id);
  const { ar, name } = person();
  const card = cardOf(confirm.id) ?? { title: confirm.title, confirmLabel: confirm.label };
  void notifyPhone(
    {
      kind: 'approval',
      text: `${fromComputerText(task, ar)}\n\n${confirmText(card, ar, name)}`,
      confirmId: confirm.id,
      confirmLabel: card.confirmLabel,
      runId: id,
      task,
      voice: true,
    },
    { still: () => isWaiting(confirm.id) },
  );
}

function outcomeOf(state: TaskState): RunOutcomeStatus {
  const run = listRuns().find(({ id }) => id === state.id);
  if (run) return isOneOf(run.outcome, OUTCOMES) ? run.outcome : run.ok ? 'done' : 'unfinished';
  return state.phase === 'stopped' || state.phase === 'done' ? state.phase : 'unfinished';
}

function filesLine(count: number, ar: boolean): string {
  if (count === 0) return '';
  if (count === 1)
    return ar ? '\n\nصنعت ملفًا — «التفاصيل» يعرض أين.' : '\n\nIt made a file — Show details says where.';
  return ar
    ? `\n\nصنعت ${count} ملفات — «التفاصيل» يعرض أين.`
    : `\n\nIt made ${count} files — Show details says where.`;
}

function tellOfEnd(state: TaskState): void {
  const { id, task, source, startedAt, endedAt = Date.now() } = state;
  const run = listRuns().find((each) => each.id === id);
  const outcome = outcomeOf(state);
  const files = outputsOf(id).length;
  const ms = run?.ms ?? Math.max(0, endedAt - startedAt);
  if (!worthTelling(source, outcome, ms, files) || answeredHere.has(id)) return;

  const result = run?.result ?? (state.result || state.error || '');
  const { ar, name } = person();
  const { options } = deskEntry(id)?.view ?? {};
  const { closing } = run ?? state;
  const summary = { outcome, ok: run?.ok ?? state.phase === 'done', result, closing, ms, options };
  const text = reportText(summary, { saved: roughDuration(run?.savedMs ?? 0) }, ar, name);
  const notice = {
    kind: kindForOutcome(outcome),
    text: `${fromComputerText(task, ar)}\n\n${text}${filesLine(files, ar)}`,
    runId: id,
    task,
    ended: { runId: id, task, asked: outcome === 'asked' ? result : null, bounds: boundsOfRun(id) },
    buttons: reportActions(outcome),
    voice: true,
    important: source === 'schedule',
  };
  void notifyPhone(notice, { still: () => !answeredHere.has(id) });
}

/** What the user writes in the chat from now on is no answer to that run. */
function noteAnswered(runId: string): void {
  answeredHere.add(runId);
  keepNewest(answeredHere);
  const { last } = chatState();
  if (last?.runId === runId) last.asked = null;
}

function onTaskEvent({ kind, state }: TaskStateEvent): void {
  const { id, source, phase, confirm } = state;
  if (source === 'telegram' || chatState().running?.runId === id) return;
  const earlier = asked.get(id);
  if (earlier && (phase !== 'confirming' || confirm?.id !== earlier)) {
    asked.delete(id);
    takeButtonsAway(earlier);
  }
  if (kind === 'confirming') tellOfCard(state);
  if ((kind !== 'finished' && kind !== 'asking') || told.has(id)) return;
  told.add(id);
  keepNewest(told);
  setTimeout(() => {
    try {
      tellOfEnd(state);
    } catch (error) {
      log.warn('could not tell the phone a run finished:', errorMessage(error));
    }
  }, REPORT_AFTER_MS).unref();
}

export function startPhoneWatch(): Unsubscribe {
  const undos = [
    followPresence(() => void checkHeld()),
    onConversationTaken(noteAnswered),
    taskState.subscribe((event) => {
      try {
        onTaskEvent(event);
      } catch (error) {
        log.warn('the phone watch failed on an event:', errorMessage(error));
      }
    }),
  ];
  return () => {
    undos.forEach((undo) => undo());
    asked.clear();
    told.clear();
    answeredHere.clear();
    forgetNotices();
  };
}
