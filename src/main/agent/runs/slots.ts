// Where other features take part before a run and after it, and what the registry asks of them.
// See docs/agent/agent-loop.md.
import type { ToolCall } from '../../../shared/agent/action.ts';
import type { ConfirmCard } from '../../../shared/agent/confirm-card.ts';
import type { RemoteOrigin } from '../../../shared/agent/safety/remote-runs.ts';
import type { Routine } from '../../../shared/agent/routines/routine.ts';
import type { ResumableRun, RunRecord } from '../../../shared/agent/run-record.ts';
import type { RunStarter } from '../../../shared/agent/run-trigger.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import { Guard, OrderedSlots, Slot } from '../../../shared/basics/slot.ts';
import type { Said } from '../../../shared/language/said.ts';
import type { LongSetup } from '../loop/long-run.ts';
import type { JobRunHooks, RunRequest, SpokenRequest } from './request.ts';

/** What was done with a sentence, for whoever waits for an answer. */
export interface TakenAnswer {
  ok: boolean;
  answer: string;
}

/**
 * True, or an answer, when it has taken the sentence, which then starts no run. What it starts instead gets
 * `authorityOf(request)`.
 */
export type Interceptor = (
  sentence: string,
  request: SpokenRequest,
) => boolean | TakenAnswer | Promise<boolean | TakenAnswer>;

/** Offered each fresh request, in this order. Voice commands are not offered one that came with screen context. */
export const interceptors = new OrderedSlots<'voice-command' | 'jobs' | 'song', Interceptor>('interceptors', [
  'voice-command',
  'jobs',
  'song',
]);

export interface EndedRun {
  /** As it is stored: under its job's label, when it has one. */
  record: RunRecord & { conversation?: string; savedMs: number };
  request: RunRequest;
  startedBy: RunStarter;
  cancelled: boolean;
  /** Its steps as they were given, up to a number. */
  calls: readonly ToolCall[];
}

/** After every run that returned a record. One that throws keeps none of the others from their turn. */
export const afterRun = new OrderedSlots<
  'recipe' | 'telemetry' | 'learning' | 'routine',
  (run: EndedRun) => unknown
>('afterRun', ['recipe', 'telemetry', 'learning', 'routine']);

/** Gives a request with the secrets in it masked. No run starts from words that it has not seen. */
export const secretMask = new Guard<(text: string) => string>('secretMask');

export const routinesLink = new Slot<{
  looksScheduled(text: string): boolean;
  asksAboutScreen(text: string): boolean;
  /** "now" for a request that only sounds like one for later, as "write my weekly report" does. */
  interpretTask(text: string): Promise<{ task: Routine; summary: Said } | 'now' | null>;
  /** Told of a routine that was saved from a sentence, and of the card that says so. */
  onSaved?(routine: Routine, runId: string): void;
  /** Whether that card asks about a routine. No run waits for the answer. */
  asksToSave?(runId: string): boolean;
  /** What was replied when the words answered such a question. `saidTo` is the card or the chat that they were said to. */
  takeAnswer?(text: string, saidTo?: string): string | null;
}>('routinesLink');

export const longTasksLink = new Slot<{
  longSetupFor(
    runId: string,
    task: string,
    facts: { resumeId: string | null; job: JobRunHooks | null; followUp: boolean },
  ): LongSetup | null;
  interruptLong(runId: string): void;
  /** A result without the ledger's report. */
  withoutReport(text: string): string;
}>('longTasksLink');

export const desktopLink = new Slot<{
  /** True when the agent now works on a virtual desktop of its own. */
  openAgentDesktop(): Promise<boolean>;
  leaveAgentDesktop(): Promise<void>;
  mediaStatus(): Promise<{ status: string } | null>;
}>('desktopLink');

export interface CodingSession {
  kind: string;
  label: string;
  cwd: string | null;
  runId: string;
  status: 'working' | 'done' | 'failed' | 'waiting' | 'rate-limited' | 'signed-out';
  question?: string;
}

export interface CodingAnswer {
  ok: boolean;
  output: string;
  code: number | null;
}

export const codingLink = new Slot<{
  waitingCodingSession(): CodingSession | null;
  noteCodingSession(session: CodingSession): void;
  resumeCodeAgent(
    kind: string,
    reply: string,
    options: { cwd: string | null; signal: AbortSignal; runId: string },
  ): Promise<CodingAnswer>;
  readCodingStatus(answer: CodingAnswer): Promise<Pick<CodingSession, 'status' | 'question'>>;
  codingView(runId: string): AgentRun['coding'] | null;
  /** Stops the run's terminals that are still starting or running. */
  stopProcessesOf(runId: string): void;
}>('codingLink');

/** Where the document folders of these names lie. */
export const folderPaths = new Slot<(names: readonly string[]) => Promise<string[]>>('folderPaths');

/** Sends a card to the person's phone. Gives the way to withdraw it, or null when no phone is linked. */
export const approvalRelay = new Slot<
  (card: ConfirmCard, origin: RemoteOrigin, task: string) => (() => void) | null
>('approvalRelay');

/** Spoken requests that need a run wait while the agent has no browser. Those that need none are done all the same. */
export const spokenTasks = new Slot<{
  mustWait(): boolean;
  /** Keeps the words, and tells the person what they wait for. */
  keep(words: string): void;
}>('spokenTasks');

/** The agent's card, its microphone and the sessions window. */
export const agentFront = new Slot<{
  showCard(): void;
  restCard(): void;
  hideSessions(): void;
  /** Closes the microphone without sending, and clears its watchdog. */
  endListening(): void;
  toggleListening(runId: string, reason: string): void;
  /** Shows the card with these runs to resume. */
  offerResumable(runs: ResumableRun[]): void;
}>('agentFront');
