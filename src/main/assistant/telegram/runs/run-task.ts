// Tasks from the chat run one at a time; later ones wait in a short line.
import { readFile } from 'node:fs/promises';
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import { ONLY_SETTINGS, readBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { recalledContext } from '../../../agent/runs/routing/conversation.ts';
import { agentDesk, deskEntry, onAgentDesk } from '../../../agent/runs/desk/desk.ts';
import { startRun } from '../../../agent/runs/start/start-run.ts';
import type { RunCheckpoint } from '../../../agent/loop/checkpoints/store.ts';
import type { FollowUpContext, ScreenContext } from '../../../agent/loop/task.ts';
import { taskState } from '../../../agent/store/task-state/live.ts';
import { noteSyncActivity, syncSoon } from '../../../core/account/sync-poll.ts';
import { logger } from '../../../core/log/logger.ts';
import { setInFlight } from '../chat/in-flight.ts';
import { chatState, person } from '../chat/person.ts';
import { callQuietly } from '../relay/call.ts';
import { say } from '../relay/say.ts';
import type { Attachment } from '../routing/task-texts.ts';
import { line } from '../texts/lines.ts';
import { onItText } from '../texts/replies.ts';
import { report } from './report.ts';
import { RunWatch } from './run-watch.ts';

const log = logger('telegram');

const MAX_QUEUED = 5;
const MAX_REMEMBERED_RUNS = 100;
const MAX_PHOTO_BYTES = 8 * 1024 * 1024;
const SYNC_AFTER_RUN_MS = 500;

export interface QueuedTask {
  task: string;
  /** What the person wrote in the chat for it. */
  userWords?: string;
  late: boolean;
  attachments: readonly Attachment[];
  /** The run that this continues, and what it had come to. */
  followFrom: string | null;
  follows?: FollowUpContext | null;
  ar: boolean;
  resume?: RunCheckpoint | null;
  /** What the run that this continues was held to. */
  bounds?: RunBounds;
}

const queue: QueuedTask[] = [];
const telegramRuns = new Set<string>();

export function queueLength(): number {
  return queue.length;
}

export function isBusy(): boolean {
  return chatState().running !== null || queue.length > 0;
}

export function isTelegramRun(runId: string): boolean {
  return telegramRuns.has(runId);
}

/** For the end of the program, which the line does not outlast. */
export function clearQueue(): void {
  queue.length = 0;
}

function noteInFlight(bounds: RunBounds = {}): void {
  const { running, ar } = chatState();
  setInFlight(running && { ...running, startedAt: Date.now(), ar, queued: queue.length, bounds });
}

export function enqueue(task: QueuedTask): void {
  const { running, ar } = chatState();
  if (!running) return void runTask(task);
  if (queue.length >= MAX_QUEUED) return void say(line('queueFull', ar));
  queue.push(task);
  noteInFlight(runningBounds);
  void say(line('queued', ar));
}

function next(): void {
  const task = queue.shift();
  if (task) void runTask(task);
}

/** A photo from the phone takes the place of the screen. */
async function photoContext(attachments: readonly Attachment[]): Promise<ScreenContext | null> {
  const photo = attachments.find(({ kind }) => kind === 'photo');
  const bytes = photo && (await readFile(photo.path).catch(() => null));
  if (!photo || !bytes || bytes.length > MAX_PHOTO_BYTES) return null;
  const type = /\.png$/i.test(photo.path) ? 'image/png' : 'image/jpeg';
  return {
    summary: `With their request the person sent a photo from their phone on Telegram, saved at ${photo.path}. It is shown here, and words like "this" and "it" may mean what is in it.`,
    image: { dataUrl: `data:${type};base64,${bytes.toString('base64')}`, detail: 'high' },
  };
}

let runningBounds: RunBounds | undefined;

function rememberRun(runId: string): void {
  telegramRuns.add(runId);
  const [oldest] = telegramRuns;
  if (telegramRuns.size > MAX_REMEMBERED_RUNS && oldest) telegramRuns.delete(oldest);
}

async function start(task: string, queued: QueuedTask): Promise<RunRecord | null> {
  const { userWords, attachments, followFrom, resume = null } = queued;
  const bounds = resume ? readBounds(resume) : (queued.bounds ?? ONLY_SETTINGS);
  const follows = queued.follows ?? (followFrom ? recalledContext(followFrom) : null);
  taskState.expect({ source: 'telegram', task });
  try {
    return await startRun(task, bounds, {
      trigger: 'chat',
      origin: 'telegram',
      userWords,
      taskId: resume?.taskId ?? null,
      unattended: resume?.unattended ?? false,
      screen: await photoContext(attachments),
      resume,
      follows,
    });
  } catch (error) {
    log.warn('the run failed to start:', errorMessage(error));
    return null;
  }
}

/** From its first word to its report. */
async function runTask(queued: QueuedTask): Promise<void> {
  const chat = chatState();
  if (chat.running) return void queue.unshift(queued);
  const { late, ar, resume } = queued;
  const task = resume?.task ?? queued.task;
  const startedAt = Date.now();
  const running: { runId: string | null; task: string } = { runId: null, task };
  chat.running = running;
  runningBounds = queued.bounds;
  noteInFlight(runningBounds);
  void say(onItText(late, ar, person().name));
  callQuietly('typing');

  const earlier = new Set(agentDesk().runs.map(({ id }) => id));
  const watch = new RunWatch(ar);
  const unfollow = onAgentDesk(({ runs }) => {
    // Only one task from here runs at a time, so the new one from Telegram is it.
    const own = runs.find(({ id }) =>
      running.runId ? id === running.runId : !earlier.has(id) && deskEntry(id)?.request.origin === 'telegram',
    );
    if (!own) return;
    if (!running.runId) {
      running.runId = own.id;
      rememberRun(own.id);
      noteInFlight(runningBounds);
    }
    try {
      watch.follow(own);
    } catch (error) {
      log.warn('watching the run failed:', errorMessage(error));
    }
  });

  const result = await start(task, queued);
  unfollow();
  watch.closeCard();
  chat.running = null;
  syncSoon(SYNC_AFTER_RUN_MS);
  noteSyncActivity();
  const { runId } = running;
  try {
    await report(result, ar, runId ? { runId, view: watch.view, startedAt } : null, watch.runKey);
  } catch (error) {
    log.warn('the report could not be sent:', errorMessage(error));
  } finally {
    noteInFlight();
    next();
  }
}
