// From one message of the chat to what it sets off.
import { boundsOfRun } from '../../../agent/runs/bounds-of-run.ts';
import { questionContext } from '../../../agent/runs/desk/follow-up.ts';
import { cancelRun } from '../../../agent/runs/desk/confirmations.ts';
import { agentDesk, dismissAgent } from '../../../agent/runs/desk/desk.ts';
import { messageRun } from '../../../agent/runs/desk/messages.ts';
import { finishedRunContext, wordsWithAnswer } from '../../../agent/runs/routing/conversation.ts';
import { listRuns } from '../../../agent/store/runs.ts';
import { listProcesses } from '../../../abilities/coding/records/processes.ts';
import { telegramAnswer } from '../../../abilities/coding/watch/live/phone.ts';
import { answeredTask } from '../../../../shared/agent/answered-task.ts';
import { spokenAnswer } from '../../../../shared/agent/spoken/answers.ts';
import { roughDuration } from '../../../../shared/agent/time-saved/human-time.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { logger } from '../../../core/log/logger.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { transcribeVideo } from '../../../studio/media/recordings/transcribe-video.ts';
import { jobHost } from '../../../work/jobs/register.ts';
import { customHandlers, loadButtons } from '../chat/buttons.ts';
import { chatState, person, rememberPerson, telegramArabic } from '../chat/person.ts';
import { call, whileListening } from '../relay/call.ts';
import { download } from '../relay/download.ts';
import { settleSent, tell } from '../relay/say.ts';
import { inboundRefusal } from '../routing/files.ts';
import type { TelegramMessage } from '../routing/message.ts';
import { routeMessage, type TelegramRoute, wasAsked } from '../routing/route-message.ts';
import { type Attachment, taskText } from '../routing/task-texts.ts';
import { isInArabic, preferredNameIn } from '../routing/words.ts';
import { line, type LineKey } from '../texts/lines.ts';
import { jobsText, statusText } from '../texts/overviews.ts';
import { freshStartText, helpText } from '../texts/replies.ts';
import { buttonPressed, confirmPressed } from './buttons.ts';
import { enqueue, type QueuedTask, queueLength } from './run-task.ts';

const log = logger('telegram');

const MAX_HANDLED = 500;
const DONE_ATTEMPTS = 3;

const handled = new Set<string>();

/** For the end of the chat's part in the program. */
export function forgetHandled(): void {
  handled.clear();
}

async function acknowledge({ id }: TelegramMessage, attempts = DONE_ATTEMPTS): Promise<void> {
  for (let attempt = 1; attempt <= attempts; attempt++) {
    const result = await call('done', { ids: [id] }).catch(() => null);
    if (result?.ok) return;
  }
}

async function transcriptOf(path: string): Promise<string> {
  try {
    return (await transcribeVideo(path)).segments
      .map(({ text }) => text)
      .join(' ')
      .trim();
  } catch (error) {
    log.warn('could not transcribe a voice note:', errorMessage(error));
    return '';
  }
}

async function fetchFile(message: TelegramMessage): Promise<Attachment[]> {
  const path = await download(message);
  if (!path) return [];
  const { kind } = message;
  if (kind !== 'voice' && kind !== 'audio') return [{ kind, path }];
  const transcript = await transcriptOf(path);
  return [{ kind, path, ...(transcript && { transcript }) }];
}

interface Received {
  attachments: Attachment[];
  /** Why the message goes no further. */
  refusal: LineKey | null;
}

async function receive(message: TelegramMessage): Promise<Received> {
  const { kind, file, text } = message;
  if (kind === 'callback' || !file) return { attachments: [], refusal: null };
  const refusal = inboundRefusal(message);
  if (refusal) return { attachments: [], refusal };
  const isRecording = kind === 'voice' || kind === 'audio';
  const attachments = await (isRecording ? whileListening(() => fetchFile(message)) : fetchFile(message));
  if (attachments.length === 0) return { attachments, refusal: 'fileFailed' };
  const isUnheard = isRecording && !attachments[0]?.transcript && !text.trim();
  return { attachments, refusal: isUnheard ? 'voiceFailed' : null };
}

/** False when the message does not answer a coding job. */
async function answeredJob({ kind, data, late, at }: TelegramMessage, text: string): Promise<boolean> {
  const { pendingConfirm, running, ar } = chatState();
  try {
    return await telegramAnswer({
      data: kind === 'callback' ? data : '',
      text,
      // The two clocks may differ, which matters only for what has waited.
      at: late ? Date.parse(at) : Date.now(),
      busy: Boolean(pendingConfirm ?? running),
      ar,
    });
  } catch (error) {
    log.warn("a coding job's answer failed:", errorMessage(error));
    return false;
  }
}

export async function handle(message: TelegramMessage): Promise<void> {
  if (handled.has(message.id)) return acknowledge(message, 1);
  handled.add(message.id);
  const [oldest] = handled;
  if (handled.size > MAX_HANDLED && oldest) handled.delete(oldest);

  const { kind, text, first, forwarded } = message;
  rememberPerson({ name: first, ar: isInArabic(text) });
  const { attachments, refusal } = await receive(message);
  await acknowledge(message);
  noteUse('telegram', `in:${kind}`);
  if (refusal) return tell(line(refusal, telegramArabic()));

  const task = kind === 'callback' ? '' : taskText(text, attachments);
  const name = forwarded ? '' : preferredNameIn(task);
  // The task may also hold words of ours, about the files.
  const said = [text, ...attachments.map(({ transcript = '' }) => transcript)].join(' ');
  rememberPerson({ ar: isInArabic(said), ...(name && { name, preferred: true }) });
  if (!forwarded && (await answeredJob(message, task))) return;

  const { pendingConfirm, deskConfirm } = chatState();
  // The question that this answers may be in the chat although nobody has said so.
  if ([pendingConfirm, deskConfirm].some((question) => question?.reachedAt === null)) await settleSent();
  const known = (key: string) => loadButtons().has(key) || customHandlers.has(key);
  const route = routeMessage(message, task, chatState(), Date.now(), known);
  await act(route, message, attachments);
}

function overview(type: 'status' | 'jobs'): string {
  const { ar } = chatState();
  const now = Date.now();
  if (type === 'jobs') return jobsText(jobHost()?.views() ?? [], listProcesses(), now, ar);
  const status = { runs: agentDesk().runs, history: listRuns(), waiting: queueLength(), now };
  return statusText(status, roughDuration, ar);
}

function stopRunning(): LineKey {
  const runId = chatState().running?.runId;
  if (!runId) return 'nothingRunning';
  cancelRun(runId);
  return 'stopping';
}

/** False when the words cannot go to the running task. */
function steer(text: string): boolean {
  const runId = chatState().running?.runId;
  return Boolean(runId && messageRun(runId, text));
}

async function act(
  route: TelegramRoute,
  message: TelegramMessage,
  attachments: readonly Attachment[],
): Promise<void> {
  const chat = chatState();
  const { ar } = chat;
  const { name } = person();
  const add = (task: string, more: Partial<QueuedTask> = {}) =>
    enqueue({
      task,
      userWords: task,
      late: message.late,
      attachments,
      followFrom: null,
      ar,
      ...more,
      ...(message.forwarded && {
        userWords: undefined,
        bounds: { ...more.bounds, wordsGrantNothing: true },
      }),
    });

  /** Whoever wrote the first task, these words are the person's own. */
  const goOn = (followFrom: string, text: string, bounds = boundsOfRun(followFrom)) =>
    add(text, { followFrom, bounds: { ...bounds, wordsGrantNothing: undefined } });

  switch (route.type) {
    case 'empty':
    case 'help':
      return tell(helpText(ar, name));
    case 'status':
    case 'jobs':
      return tell(overview(route.type));
    case 'new':
      chat.last = null;
      chat.deskConfirm = null;
      return tell(freshStartText(ar, name));
    case 'stop':
      return tell(line(stopRunning(), ar));
    case 'stale-button':
      return tell(line('staleButton', ar));
    case 'early-answer':
      return tell(line('nothingToConfirm', ar));
    case 'confirm':
      return confirmPressed(route.key, route.approved, ar);
    case 'button':
      return buttonPressed(route.action, route.key, ar);
    case 'steer': {
      const { pendingConfirm } = chat;
      // The run would take "yes please" for the answer to a question that its writer had not seen.
      const isEarly = pendingConfirm !== null && !wasAsked(pendingConfirm, message);
      if (isEarly && ['yes', 'no'].includes(spokenAnswer(route.text) ?? ''))
        return tell(line('nothingToConfirm', ar));
      if (steer(taskText(message.text, attachments, true))) return tell(line('steered', ar));
      // It has ended just now.
      return chat.running?.runId ? goOn(chat.running.runId, route.text) : add(route.text);
    }
    case 'answer': {
      const { fromRunId, task, question, text } = route;
      const follows = finishedRunContext(fromRunId) ?? questionContext({ id: fromRunId, task, question });
      const bounds = chat.last?.bounds;
      const userWords = wordsWithAnswer(fromRunId, text);
      dismissAgent(fromRunId);
      chat.last = null;
      return add(answeredTask(task, question, text), { userWords, followFrom: fromRunId, follows, bounds });
    }
    case 'follow':
      return goOn(route.fromRunId, route.text, chat.last?.bounds);
    case 'task':
      return add(route.text);
  }
}
