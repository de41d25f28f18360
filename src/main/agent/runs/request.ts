// What a run can be started with, besides its words.
import type { ToolCall } from '../../../shared/agent/action.ts';
import type { ConfirmCard } from '../../../shared/agent/confirm-card.ts';
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import type { RunReason } from '../../../shared/agent/routines/routine.ts';
import type { RunRecord } from '../../../shared/agent/run-record.ts';
import type { RunStarter } from '../../../shared/agent/run-trigger.ts';
import type { AgentRun } from '../../../shared/agent/run.ts';
import type { ApprovalLevel } from '../../../shared/agent/safety/approval-levels.ts';
import type { RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import type { RunCheckpoint } from '../loop/checkpoints/store.ts';
import type { FollowUpContext, GivenCriterion, ScreenContext } from '../loop/task.ts';
import type { RunGoal } from '../reasoning/goal/goal.ts';

/** What a background job, or a part of a long task, hands to `startRun`. */
export interface JobRunHooks {
  /** The id that the run is to have. */
  id?: string;
  /** Shown and stored in place of the request. */
  label?: string;
  /** What this run is to do, where the request also tells of the whole job. */
  about?: string;
  automation?: AgentRun['automation'];
  /** The run never speaks. */
  quiet?: boolean;
  /** The request quotes what programs have printed. None of it is the person's, so its words grant and choose nothing. */
  quotes?: boolean;
  /** What the person asked for, where the request adds what was found on the way. Nothing but this gives leave. */
  sentence?: string;
  /** Other runs carry out the rest of the sentence, or have carried out the same one before. */
  isPartOfMore?: boolean;
  /** The ids of the runs before it, where the request itself tells what they found. */
  earlierRuns?: readonly string[];
  /** What the person has answered to earlier runs of the same work. */
  answers?: readonly string[];
  /** Steps that the person has agreed to with the work that this run follows up on. */
  allows?(call: ToolCall): boolean;
  /** The ledger that a part of a long task carries. */
  long?: LongTask;
  criteria?: readonly GivenCriterion[];
  /** The files that the person has let an automation write, wherever they are when it runs. */
  mayWrite?: readonly string[];
  /** When the job began: what it has made since counts for this run too. */
  since?: number;
  onGoal?(goal: RunGoal): void;
  onView?(view: AgentRun): void;
  /** Called once for every run that got past the sign-in and update gates. */
  onFinished(record: RunRecord | null, error: string): void;
  /** The job asks in place of the card. An answer given on the desk then goes to `onCardAnswer`. */
  requestConfirm?(card: ConfirmCard): Promise<boolean>;
  onCardAnswer?(card: ConfirmCard, approved: boolean): void;
  /** The card was taken down by a Stop, unanswered. */
  onCardWithdrawn?(card: ConfirmCard): void;
  onQuestionAnswered?(text: string): void;
  /** True when the job has taken the words. */
  onSpokenWhileConfirming?(text: string): boolean;
}

/** Who set a run going and what they allowed it. It travels with the words, from the key press to the run. */
export interface RunAuthority {
  /** What the person did. Without it a run needs a job, a routine, a finished run or a checkpoint behind it. */
  trigger?: RunStarter;
  /** Chosen for this one run. */
  approval?: ApprovalLevel | null;
  /** Where the request came from, such as "telegram", for the history. */
  origin?: string;
  /** The language that the words were spoken in. */
  spokenLanguage?: string;
}

/** As the desk keeps it, with all that the run is held to. */
export interface RunRequest extends RunAuthority, RunBounds {
  /** The routine that the run belongs to. */
  taskId?: string | null;
  /** Nobody is watching. */
  unattended?: boolean;
  /**
   * What the person themselves said or typed for this run. Absent when the program, a routine or another run wrote its
   * task: then nothing in it is the person's leave.
   */
  userWords?: string;
  screen?: ScreenContext | null;
  resume?: RunCheckpoint | null;
  follows?: FollowUpContext | null;
  job?: JobRunHooks | null;
  /** Why a routine runs now, and which retry this is. */
  why?: RunReason;
  attempt?: number;
  /** Called once the run is on its way, past the gates that can refuse it. */
  onStarted?(runId: string): void;
}

/** `startRun` takes the bounds apart from the rest, so that nobody who starts a run can forget them. */
export type StartRequest = Omit<RunRequest, Exclude<keyof RunBounds, keyof RunAuthority>>;

/** The conversation that words were said in. */
interface SpokenOrigin {
  conversation?: string;
  runId?: string;
  chatId?: string;
}

/** A request in the person's words, before it is known what becomes of it. */
export interface SpokenRequest
  extends RunAuthority, RunBounds, Pick<RunRequest, 'screen' | 'follows' | 'onStarted'> {
  trigger: RunStarter;
  /** As it came from the recogniser, before anything was put right. */
  heard?: string;
  /** Kept when the words are saved as a routine. */
  saidIn?: SpokenOrigin | null;
}

/** What a run must be given when another part of the program starts it for these words. */
export function authorityOf({ trigger, approval, origin, spokenLanguage }: RunAuthority): RunAuthority {
  return { trigger, approval, origin, spokenLanguage };
}
