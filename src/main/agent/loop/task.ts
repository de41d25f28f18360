// What a run is given: the request, where it comes from, and the ways to reach the person.
import type { AgentImage, ToolCall } from '../../../shared/agent/action.ts';
import type { ConfirmCard } from '../../../shared/agent/confirm-card.ts';
import type { CriterionProof, GoalPhase } from '../../../shared/agent/proof.ts';
import type { AgentRun, ThreadExchange } from '../../../shared/agent/run.ts';
import type { ApprovalLevel, RunMode } from '../../../shared/agent/safety/approval-levels.ts';
import type { RunBounds, RunScopes } from '../../../shared/agent/safety/run-bounds.ts';
import type { Said, Sayable } from '../../../shared/language/said.ts';
import type { RunGoal } from '../reasoning/goal/goal.ts';
import type { CheckpointStore, RunCheckpoint } from './checkpoints/store.ts';
import type { LongSetup } from './long-run.ts';

/** What the person was pointing at when they spoke. */
export interface ScreenContext {
  summary: string;
  /** The person asks about what they see, whatever their words. */
  isAskedAbout?: boolean;
  image?: AgentImage;
  /** The part of the screen around the pointer. */
  closeUp?: AgentImage;
}

/** The exchange that a follow-up, an answered question or a routine's run continues. */
export interface FollowUpContext {
  task: string;
  result: string;
  /** The same as a page translates it, where Dorvane itself speaks in it. */
  closing?: Said;
  earlier?: ThreadExchange[];
  failed?: boolean;
  /** The run ended in a question, so its task is still to be done. */
  asked?: boolean;
  /** The answers that the question offered. "The first one" means one of them. */
  options?: readonly string[] | null;
  /** The id of the run that it continues. */
  from?: string;
  /** What that run found and changed. */
  leftBehind?: string;
  conversation?: string;
  /** Of the named agent that the continued run belonged to. */
  scopes?: RunScopes | null;
  /** Its task was not in the person's words. */
  wordsGrantNothing?: boolean;
}

export interface FailedAttempt {
  /** The id of its run. */
  from?: string;
  /** Its closing words. */
  result: string;
}

/** A completion condition that a job hands in. */
export interface GivenCriterion {
  text: string;
  proof?: CriterionProof | null;
  phase?: GoalPhase;
  origin?: string;
}

export interface AgentTask extends RunBounds {
  id: string;
  /** The request, with its secrets masked. */
  task: string;
  /**
   * What is to be done, by which the run is judged and briefed: the request, or a job's own words for this run. It has
   * the person's answers, and not the agent's questions, whose words say nothing of what is wanted.
   */
  about: string;
  /** What the person said of it themselves. Absent when the request was written by anything else. */
  userWords?: string;
  /** Nothing in the request was said by the person, so its words grant and choose nothing. */
  quotes?: boolean;
  /** What the person asked for, where the request says more than that. Nothing but this gives leave. */
  sentence?: string;
  /** Other runs carry out the rest of the sentence, or have carried out the same one before. */
  isPartOfMore?: boolean;
  /** The ids of the runs before it, where the task itself tells what they found. */
  earlierRuns?: readonly string[];
  /** What the person has answered to earlier runs of the same work. */
  answers?: readonly string[];
  /** The routine that the run belongs to. */
  taskId: string | null;
  /** Nobody is watching. */
  unattended: boolean;
  /** The person asked from Telegram, and gets the answer there. */
  fromPhone?: boolean;
  /** Chosen for this one task; null leaves it to the settings. */
  approval: ApprovalLevel | null;
  scopes: RunScopes | null;
  mode: RunMode;
  screen: ScreenContext | null;
  follows: FollowUpContext | null;
  spokenLanguage: string | null;
  resume: RunCheckpoint | null;
  /** The attempt at the same task that failed, and is made good by this run. */
  retryOf?: FailedAttempt;
  /** Null for the run of a job, which keeps its own place. */
  checkpoints: CheckpointStore | null;
  /** Given, they take the place of the conditions that the request's words imply. */
  criteria?: readonly GivenCriterion[];
  /** Files that the person has allowed this run to write before it began. */
  mayWrite?: readonly string[];
  /** When the work began that this run takes up again, where that was before the run itself. */
  since?: number;
  long: LongSetup | null;
  /** Raised by Stop. */
  signal: AbortSignal;
  /** One for each step, raised when the person tells the run to stop while it goes on. */
  stepSignal(): AbortSignal;

  onView(view: AgentRun): void;
  speak(line: Sayable): void;
  /** Hands over what the person has said or typed to the run, and forgets it. */
  takeMessages(): string[];
  userSpeaking(): boolean;
  /** They have just stopped, and are still to be understood. */
  wordsToCome(): boolean;
  /** What it would hand over. */
  messagesWaiting(): readonly string[];
  /** `keep` is called with each message that comes. */
  onMessage(keep: () => void): void;
  /** Waits for the answer to a card; false once the run is stopped. */
  requestConfirm(card: ConfirmCard): Promise<boolean>;
  onGoal?(goal: RunGoal): void;
  /** Steps that need no card, as the person agreed to them before. */
  allows?(call: ToolCall): boolean;
}
