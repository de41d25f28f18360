// The desk: every run that is going on or has just ended, published whole after each change.
import { randomUUID } from 'node:crypto';
import {
  type AgentDesk,
  type AgentRun,
  byDeskOrder,
  emptyAgentView,
  type VideoCard,
} from '../../../../shared/agent/run.ts';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { speechLink } from '../../loop/links.ts';
import type { FollowUpContext } from '../../loop/task.ts';
import { taskState } from '../../store/task-state/live.ts';
import { feedView } from '../../store/task-state/patches.ts';
import type { RunRequest } from '../request.ts';
import { rememberFinished, threadOf } from './follow-up.ts';

const log = logger('taskstate');

const LINGER_MS = MINUTE_MS;
const LINGER_PER_CHAR_MS = 60;
const LINGER_MAX_MS = 5 * MINUTE_MS;
const VIDEO_LINGER_MS = 10 * MINUTE_MS;
const NON_REQUEST_MS = 4000;
const RECHECK_MS = 1000;
const MAX_VIDEOS = 50;

export const SOMETHING_BROKE = said('Something went wrong on my side, so I stopped. Try again?');

export interface DeskEntry {
  view: AgentRun;
  /** Aborting it cancels the run. */
  controller: AbortController;
  /** Aborting it ends the step that is going on, and not the run. */
  step: AbortController;
  /** What the person has said to the run that it has not taken yet. */
  readonly messages: string[];
  onMessage?(): void;
  /** Null while the run is live; afterwards, when its card may leave. */
  retireAt: number | null;
  endedAt: number;
  /** When it last told the person something that a "yes" could be said to. */
  toldAt: number;
  /** Laid over every view that the run publishes. */
  readonly conversation: Pick<AgentRun, 'follows' | 'thread' | 'heard' | 'conversation' | 'background'>;
  readonly request: RunRequest;
  /** The run that set this work going. What is said to the card goes on from there. */
  readonly partOf: DeskEntry | undefined;
  /** It speaks no more. */
  quiet: boolean;
}

const entries = new Map<string, DeskEntry>();
const videos = new Map<string, VideoCard>();
const changed = new Emitter<[desk: AgentDesk]>();

export const onAgentDesk = changed.on;

export function agentDesk(): AgentDesk {
  return { runs: Array.from(entries.values(), ({ view }) => view).sort(byDeskOrder) };
}

function publishDesk(): void {
  changed.emit(agentDesk());
}

export function deskEntry(runId: string): DeskEntry | undefined {
  return entries.get(runId);
}

export function deskEntries(): DeskEntry[] {
  return [...entries.values()];
}

export function isLiveEntry(entry: DeskEntry | undefined): boolean {
  return entry?.retireAt === null;
}

export function isAgentRunning(): boolean {
  return deskEntries().some(isLiveEntry);
}

/** The routines that have a run going on. */
export function liveRoutineIds(): string[] {
  return deskEntries()
    .filter(isLiveEntry)
    .flatMap(({ view }) => view.taskId ?? []);
}

/** What a job does by itself is not in front: what the person says meanwhile is not said to it. */
export function foregroundRunId(): string | null {
  const isInFront = ({ phase, background }: AgentRun) => phase !== 'done' && phase !== 'error' && !background;
  return agentDesk().runs.find(isInFront)?.id ?? null;
}

/**
 * What a yes or a no answers that was said to no run in particular: what the person was told last, which a job's question
 * makes way for. That is more than one run where other questions wait too, and null where it came up only while they spoke
 * or where the card still shows a question from before.
 */
export function toldLast(saidAt: number): AgentRun[] | null {
  const told = deskEntries().toSorted((first, second) => second.toldAt - first.toldAt);
  const [last] = told;
  if (!last?.toldAt || last.toldAt > saidAt) return null;
  const { phase, background } = last.view;
  const asking = told.filter(({ view }) => view.phase === 'confirm' || view.phase === 'ask');
  const isOnlyOwn = !background && asking.every((entry) => entry === last || entry.view.background);
  if (phase === 'ask' || isOnlyOwn) return [last.view];
  return phase === 'confirm' ? asking.map(({ view }) => view) : null;
}

function addEntry(fields: Partial<AgentRun>, request: RunRequest = {}, partOf?: DeskEntry): DeskEntry {
  const { follows, job } = request;
  const thread = follows ? threadOf(follows) : [];
  const conversation = {
    ...(fields.conversation && { conversation: fields.conversation }),
    ...(follows && { follows: follows.task }),
    ...(thread.length > 0 && { thread }),
    ...(job?.quiet && !job.long && { background: true as const }),
  };
  const view = {
    ...emptyAgentView(),
    id: randomUUID(),
    startedAt: Date.now(),
    ...fields,
    ...conversation,
    ...(partOf && { partOf: partOf.view.id }),
  };
  const quiet = job?.quiet === true;
  const entry: DeskEntry = {
    view,
    controller: new AbortController(),
    step: new AbortController(),
    messages: [...(request.resume?.waiting ?? [])],
    retireAt: null,
    endedAt: Infinity,
    toldAt: 0,
    conversation,
    request,
    partOf,
    quiet,
  };
  entries.set(view.id, entry);
  return entry;
}

/** Puts a live card on the desk, in place of the finished ones that it continues. End it with `retire`. */
export function openCard(fields: Partial<AgentRun>, request: RunRequest = {}, partOf?: DeskEntry): DeskEntry {
  const from = request.follows?.from;
  const isContinued = ({ view, partOf }: DeskEntry) => view.id === from || partOf?.view.id === from;
  if (from) for (const entry of finishedEntries().filter(isContinued)) takeOff(entry);
  const entry = addEntry(fields, request, partOf);
  publishDesk();
  return entry;
}

/** Where one card has its answer, those that still wait are seen again. */
function bringBackCards(answered: DeskEntry): void {
  answered.toldAt = 0;
  for (const entry of deskEntries()) if (entry.view.confirm) entry.toldAt = Date.now();
}

/** Does nothing once the card has left the desk. */
export function showView(entry: DeskEntry, view: AgentRun): void {
  if (entries.get(view.id) !== entry) return;
  const { video: _earlier, ...rest } = view;
  const video = videos.get(view.id);
  const hasAnswer = entry.view.confirm !== null && !view.confirm;
  if (view.confirm && view.confirm.id !== entry.view.confirm?.id) entry.toldAt = Date.now();
  entry.view = { ...rest, ...entry.conversation, ...(video && { video }) };
  if (hasAnswer) bringBackCards(entry);
  try {
    feedView(taskState, entry.view);
  } catch (error) {
    log.warn('a view could not be recorded:', errorMessage(error));
  }
  publishDesk();
}

export function updateCard(entry: DeskEntry, patch: Partial<AgentRun>): void {
  showView(entry, { ...entry.view, ...patch });
}

/** What has not ended otherwise, such as a run with a question, is under way until its card goes. */
function takeOff({ view: { id, phase } }: DeskEntry): void {
  entries.delete(id);
  const hasEnded = phase === 'done' || phase === 'error';
  if (!hasEnded && taskState.get(id)) taskState.upsert({ id, phase: 'done' });
}

function removeWhenDue(entry: DeskEntry, delayMs: number): void {
  setTimeout(() => {
    if (entries.get(entry.view.id) !== entry || entry.retireAt === null) return;
    if (entry.retireAt > Date.now() || speechLink.current?.isSpeaking())
      return removeWhenDue(entry, RECHECK_MS);
    takeOff(entry);
    publishDesk();
  }, delayMs).unref();
}

function linger(entry: DeskEntry, ms: number): void {
  entry.retireAt = Date.now() + ms;
  removeWhenDue(entry, ms);
  publishDesk();
}

/** Takes back a card that had nothing to say. */
export function withdrawCard(entry: DeskEntry): void {
  takeOff(entry);
  publishDesk();
}

/** What a card's run came to, as a follow-up sees it. */
export function exchangeOf({ view, request, partOf }: DeskEntry): FollowUpContext {
  const { result, question, error, closing, status, phase, options } = view;
  const { task, thread, id } = partOf?.view ?? view;
  const { scopes, wordsGrantNothing } = partOf?.request ?? request;
  return {
    task: task.trim(),
    from: id,
    result: (result || question || error || fillPlaceholders(status)).trim(),
    ...(closing && { closing }),
    ...(thread?.length && { earlier: thread }),
    ...(phase === 'error' && { failed: true }),
    ...(phase === 'ask' && { asked: true, options }),
    ...(scopes && { scopes }),
    ...(wordsGrantNothing && { wordsGrantNothing }),
  };
}

/** The most urgent run is in front. What had failed before this one was asked for would hide that it succeeded. */
function takeOffOldFailures({ view: { phase, startedAt } }: DeskEntry): void {
  if (phase !== 'done') return;
  const isOld = ({ view, endedAt }: DeskEntry) =>
    view.phase === 'error' && !view.taskId && endedAt <= startedAt;
  for (const entry of deskEntries().filter(isOld)) takeOff(entry);
}

/** Ends a card. It stays long enough to be read, and its run becomes the one that a follow-up continues. */
export function retire(entry: DeskEntry): void {
  const { id, phase, result, error, taskId } = entry.view;
  rememberFinished({ id, ...exchangeOf(entry), scheduled: taskId !== null });
  entry.endedAt = Date.now();
  // What works by itself reports elsewhere, and is heard here only when it asks.
  if (phase === 'ask' || (!entry.request.job && !taskId)) entry.toldAt = entry.endedAt;
  takeOffOldFailures(entry);
  const toRead = Math.min(LINGER_MS + (result || error || '').length * LINGER_PER_CHAR_MS, LINGER_MAX_MS);
  linger(entry, videos.has(id) ? VIDEO_LINGER_MS : toRead);
}

/** A finished card with one line, for a moment. Whoever typed `task` finds it there. */
export function flashCardLine(text: string, { isError = false, task = '' } = {}): void {
  const ending: Partial<AgentRun> = isError ? { phase: 'error', error: text } : { phase: 'done' };
  linger(addEntry({ ...ending, status: text, result: text, task }), NON_REQUEST_MS);
}

const finishedEntries = () => deskEntries().filter((entry) => !isLiveEntry(entry));

function removeFinished(runId?: string | null): boolean {
  const going = finishedEntries().filter(({ view }) => !runId || view.id === runId);
  for (const entry of going) takeOff(entry);
  return going.length > 0;
}

/** Stops the voice and removes that finished card, or every one. A live run is never removed. */
export function dismissAgent(runId?: string | null): void {
  speechLink.current?.stopSpeaking();
  removeFinished(runId);
  publishDesk();
}

export function setRunVideo(runId: string, video: VideoCard | null): void {
  if (!runId) return;
  if (video) setKeepingLast(videos, runId, video, MAX_VIDEOS);
  else videos.delete(runId);
  const entry = entries.get(runId);
  if (entry) updateCard(entry, {});
}
