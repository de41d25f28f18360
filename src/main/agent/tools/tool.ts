// The records that every tool family shares: a tool, what it is run with, and what it answers.
import type { ReadBack } from '../../../shared/agent/proof.ts';
import type { RunBounds } from '../../../shared/agent/safety/run-bounds.ts';
import type { ToolFacts } from '../../../shared/agent/tool-facts.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { Said, Sayable } from '../../../shared/language/said.ts';
import type { FileConfirmRequest } from '../../core/files/guard.ts';
import type { CitedSource } from './cited-sources.ts';

export interface ToolFailure {
  /** Upper-case letters and underscores, such as BAD_ARGS. */
  code: string;
  /** Full sentences; they reach the model and the step list that the person sees. */
  message: string;
  hint?: string;
}

interface ToolFile {
  name: string;
  path: string;
  bytes: number;
}

export interface ToolResult {
  ok: boolean;
  /** The observation handed to the model. That of a failure begins with "FAILED". */
  text: string;
  error?: ToolFailure;
  durationMs?: number;
  images?: { dataUrl: string; detail: 'high' | 'low'; name?: string }[];
  /** A fresh description of the page or the screen. */
  state?: { surface: 'page' | 'screen'; text: string };
  /** The tool compared the screen before and after, and saw it change. */
  changedScreen?: true;
  /** Whether it has no effect to show: it only looked, or what it did was not found afterwards. */
  unconfirmed?: boolean;
  /** The click submitted a form that the agent had filled. */
  submitted?: true;
  /** The click opened another tab, and left its own page as it was. */
  openedTab?: true;
  /** A file that the tool made. */
  file?: ToolFile;
  /** The others, where one call makes several. */
  moreFiles?: readonly ToolFile[];
  /** Where the earlier version of that file is, as a sentence. */
  replaced?: string;
  /** A check that the tool made after acting. It counts as evidence only for a tool with a verifier. */
  readBack?: ReadBack;
  /** The documents whose marks stand in the answer. */
  cited?: readonly CitedSource[];
  /** The ids of the messages that stand whole in the answer, though it was not asked to read them. */
  shows?: readonly string[];
  /** A control's value, read back after the tool set it. */
  value?: { control: string; value: string };
}

export type FailedResult = ToolResult & { ok: false };

/** What a tool with a verifier answers: a success names what was found afterwards, or says whether anything was. */
export type CheckedResult =
  | FailedResult
  | (ToolResult & ({ readBack: ReadBack } | { file: ToolFile } | { unconfirmed: boolean }));

export interface ToolContext {
  /** Fires when the person stops the run. A tool that waits must wake on it. */
  signal: AbortSignal;
  /** Shows a status line on the run's card. */
  progress(status: Said): void;
  /** Adds a line to the run's notes, which survive compaction. */
  note(text: string): void;
  /** The whole text of an observation that was clipped. */
  recall(id: string): string | null;
  /** The tools whose details the model has before it. Absent outside a run. */
  described?: ReadonlySet<string>;
  /** The documents that the run's tools have shown so far. */
  cited: readonly CitedSource[];
  /** Absent outside a run, like `task`. */
  runId?: string;
  task?: string;
  /** What the person said or typed for the run. Absent when something else wrote its task. */
  userWords?: string;
  /** What work that the tool starts, or saves for later, is held to. Absent outside a run. */
  bounds?: RunBounds;
  /** Whether this step has the person's mouse and keyboard to itself. Absent outside a run. */
  holdsMachine?: boolean;
  elapsedMs(): number;
  /** Shows the run as waiting until a time; null clears that. */
  waitUntil(at: number | null, status?: Said): void;
  /** Asks by the run's own approval level. Absent, like `confirmFile`, where there is nothing to confirm with. */
  confirm?: (question: { title: Sayable; detail: string; confirmLabel: string }) => Promise<boolean>;
  confirmFile?: (request: FileConfirmRequest) => Promise<boolean>;
}

/** What the model is told of a tool, and how it runs. */
export interface ToolSpec {
  /** family.verb, unique in the registry. */
  name: string;
  /** Usually `serverPrompt('tool.<name in lower case>', version)`. */
  summary: string;
  /** An example of the arguments, shown to the model as it stands and never parsed as JSON. */
  args: string;
  /** The arguments are the model's: keys may be missing, misnamed or mistyped. */
  run(args: UnknownRecord, context: ToolContext): Promise<ToolResult>;
}

/** What a tool needs of the person's mouse, keyboard and screen. */
type ToolLane =
  /** Nothing, ever. */
  | 'quiet'
  /** Nothing while the agent works in the background; in the foreground it takes its turn at the machine. */
  | 'no-screen-in-background'
  /** It only looks at the screen. */
  | 'screen-read'
  /** It puts something in front of the person. */
  | 'present'
  /** It acts in the person's browser: behind their tab where the extension can, else on their screen. */
  | 'browser'
  /** It acts in the person's browser and may always do so behind their tab. */
  | 'quiet-browser'
  /** It acts in the app's own background browser. */
  | 'background-browser'
  /** All three. */
  | 'foreground';

/** A tool with everything that the rest of the agent needs to know about it. */
export interface Tool extends ToolSpec, ToolFacts {
  /** Only looks, changes the person's own things, or reaches outside. "unknown" is never taken to be safe. */
  actionClass: 'read' | 'write' | 'outward' | 'unknown';
  lane: ToolLane;
  /** For a quiet tool: whether this call takes the machine after all. */
  takesMachine?: (args: UnknownRecord) => boolean;
  /** What no other run may use at the same time: a name, or a function that gives it for a call. */
  lock: 'none' | 'clipboard' | ((args: UnknownRecord) => string | null);
  /** How long the run loop waits for it: a minute when left out, for ever when null. */
  timeoutMs?: number | null;
  /**
   * The names of all arguments that it reads. A call with another one is refused before anything is done: the model meant
   * something by it that would not happen. Left out, every name is let through.
   */
  takes?: readonly string[];
  /** A family of tools that its result is worked with. The model is given their details along with it. */
  leadsTo?: string;
  /** Left out, it is always there. Otherwise it is found and listed only while this says so. */
  available?: () => boolean;
  /** Where this says no, it still works, but other tools do the same better and it is in no list for the model. */
  listed?: () => boolean;
  /** A call that names a browser tab does not need the machine. */
  tabScoped?: boolean;
  /** A connected service's tool: introduced to the model only once connected, so it is not in the index. */
  integration?: boolean;
}

/** For a tool of which none of these is true. One that has something to say writes out all three. */
export const KEEPS_TO_ITSELF = { lock: 'none', app: 'none', sends: 'none' } as const;

const OUTSIDE_RUN_LIMIT_MS = 20_000;

/** The context for running one tool by itself, as a voice action does. */
export function contextOutsideRun(): ToolContext {
  const startedAt = Date.now();
  return {
    signal: AbortSignal.timeout(OUTSIDE_RUN_LIMIT_MS),
    progress() {},
    note() {},
    recall: () => null,
    cited: [],
    elapsedMs: () => Date.now() - startedAt,
    waitUntil() {},
  };
}
