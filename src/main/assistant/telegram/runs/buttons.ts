// What pressing a button in the chat does.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { agentDesk } from '../../../agent/runs/desk/desk.ts';
import { answerConfirm, cancelRun } from '../../../agent/runs/desk/confirmations.ts';
import { finishedRunContext } from '../../../agent/runs/routing/conversation.ts';
import { checkpointForRun } from '../../../agent/runs/routing/resume.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import type { ButtonEntry } from '../chat/button-book.ts';
import { customHandlers, loadButtons, saveButtons } from '../chat/buttons.ts';
import { chatState } from '../chat/person.ts';
import { unbutton } from '../relay/call.ts';
import { tell } from '../relay/say.ts';
import type { ButtonAction } from '../routing/button-data.ts';
import { continueTask } from '../routing/task-texts.ts';
import { line, type LineKey } from '../texts/lines.ts';
import { detailsText, liveDetailsText } from '../texts/overviews.ts';
import { filesOf } from './report.ts';
import { enqueue } from './run-task.ts';

const log = logger('telegram');

/** Takes the buttons off the message, and forgets them. */
function retireButtons({ key, messageId }: ButtonEntry): void {
  loadButtons().drop(key);
  saveButtons();
  unbutton(messageId);
}

export async function confirmPressed(key: string, approved: boolean, ar: boolean): Promise<void> {
  const chat = chatState();
  const answered = approved ? 'approved' : 'denied';
  if (chat.pendingConfirm?.key === key) {
    const { confirmId } = chat.pendingConfirm;
    chat.pendingConfirm = null;
    answerConfirm(confirmId, approved);
    await tell(line(answered, ar));
    return;
  }
  const entry = loadButtons().get(key);
  const { confirmId } = entry ?? {};
  if (!entry || !confirmId) return tell(line('nothingToConfirm', ar));
  retireButtons(entry);
  if (chat.deskConfirm?.key === key) chat.deskConfirm = null;
  const isOpen = agentDesk().runs.some(
    ({ phase, confirm }) => phase === 'confirm' && confirm?.id === confirmId,
  );
  if (!isOpen) return tell(line('staleButton', ar));
  answerConfirm(confirmId, approved);
  noteUse('telegram', `phone:${answered}`);
  await tell(line(answered, ar));
}

function liveRun({ runId }: ButtonEntry) {
  return agentDesk().runs.find(({ id, phase }) => id === runId && phase !== 'done' && phase !== 'error');
}

function details(entry: ButtonEntry, ar: boolean): string {
  const live = liveRun(entry);
  if (live) return liveDetailsText(live, ar);
  const stored = listRuns().find(({ id }) => id === entry.runId);
  if (!stored) return line('detailsGone', ar);
  // Its steps are not stored, but its card has them for a while.
  const card = agentDesk().runs.find(({ id }) => id === stored.id);
  return detailsText({ ...stored, steps: card?.steps ?? stored.steps, files: filesOf(stored.id) }, ar);
}

function stop(entry: ButtonEntry): LineKey {
  const live = liveRun(entry);
  if (!live) return 'alreadyDone';
  cancelRun(live.id);
  return chatState().running?.runId === live.id ? 'stopping' : 'stoppingDesk';
}

/** Null when the task goes on, which says so itself. */
function carryOn(entry: ButtonEntry, ar: boolean): LineKey | null {
  if (liveRun(entry)) return 'still';
  const { runId = '' } = entry;
  const resume = checkpointForRun(runId);
  const task = resume?.task ?? entry.task ?? listRuns().find(({ id }) => id === runId)?.task;
  if (!task) return 'nothingToContinue';
  retireButtons(entry);
  enqueue({
    task: resume ? task : continueTask(task),
    late: false,
    attachments: [],
    followFrom: !resume && finishedRunContext(runId) ? runId : null,
    ar,
    resume,
    bounds: resume ? undefined : entry.bounds,
  });
  return null;
}

async function runHandler(key: string, ar: boolean): Promise<void> {
  const handler = customHandlers.get(key);
  if (!handler) return tell(line('staleButton', ar));
  try {
    await handler();
  } catch (error) {
    log.warn("a button's handler failed:", errorMessage(error));
  }
}

export async function buttonPressed(action: ButtonAction, key: string, ar: boolean): Promise<void> {
  if (action === 'custom') return runHandler(key, ar);
  const entry = loadButtons().get(key);
  if (!entry) return tell(line('staleButton', ar));
  if (action === 'details') return tell(details(entry, ar));
  const answer = action === 'stop' ? stop(entry) : carryOn(entry, ar);
  if (answer) await tell(line(answer, ar));
}
