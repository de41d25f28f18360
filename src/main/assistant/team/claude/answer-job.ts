// Answers what an outside assistant asks of this computer, within what the user allows. Everything comes from `sources`.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isFiniteNumber, isOneOf, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import type { Note } from '../../../../shared/notes/note.ts';
import {
  CLAUDE_JOB_KINDS,
  type ClaudeJobKind,
  type JobAnswer,
  TASKS_OFF,
  TOOL_OFF,
  toolOfKind,
} from '../../../../shared/team/claude-tools.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { MemoryFactInput } from '../../../agent/memory/sections/save.ts';
import { oneLine, textArgument } from './find-text.ts';
import {
  type FactOfLife,
  getNote,
  LIFE_CHARS,
  listNotes,
  listRecentTasks,
  matchLife,
  refusal,
  searchDictations,
  searchMemoryFacts,
  type TaskRow,
} from './searches.ts';

const FACT_CHARS = 300;
const TASK_CHARS = 4000;
const LEAST_CHARS = 3;

export interface ClaudeJob {
  id: string;
  kind: string;
  args: UnknownRecord;
}

type Answered = JobAnswer | Promise<JobAnswer>;

export interface JobSources {
  dictations(): readonly TranscriptEntry[];
  notes(): readonly Note[];
  /** Newest first, as `recentRuns` are. */
  facts?(): readonly FactOfLife[];
  /** The names of the parts of the user's life, without "Shared". */
  lives?(): readonly string[];
  recentRuns?(): readonly TaskRow[];
  /** The new note's id, or null. */
  saveNote?(title: string, text: string): string | null;
  remember?(fact: string, life: string | null): Answered;
  scheduleTask?(args: UnknownRecord): Answered;
  toolOff?(tool: string): boolean;
  allowTasks(): boolean;
  /** Resolves when the run ends. */
  runTask(task: string): Answered;
}

function scheduleArgs(args: UnknownRecord): UnknownRecord {
  const given = (name: string, length: number) => {
    const text = textArgument(args, name, length);
    return text && { [name]: text };
  };
  const days = textArgument(args, 'days', 20);
  const everyMinutes = args.every_minutes;
  return {
    instruction: textArgument(args, 'instruction', TASK_CHARS),
    ...given('name', 60),
    schedule: {
      kind: textArgument(args, 'kind', 10),
      ...given('date', 10),
      ...given('time', 5),
      ...(days && {
        days: days
          .split(/[\s,]+/)
          .filter(Boolean)
          .map(Number),
      }),
      ...(isFiniteNumber(everyMinutes) && { everyMinutes }),
    },
  };
}

/** Nothing sensitive is taken from an assistant: the user has not said it themselves. */
export function rememberInput(fact: string): MemoryFactInput {
  return { text: oneLine(fact, FACT_CHARS), source: 'claude', sensitiveOk: false };
}

function saveNote(args: UnknownRecord, sources: JobSources): JobAnswer {
  const text = textArgument(args, 'text', 20_000);
  if (!text) return refusal('The note was empty.');
  const id = sources.saveNote?.(textArgument(args, 'title', 120), text);
  if (!id) return refusal('The note could not be saved.');
  return { ok: true, text: `Saved as a note in Dorvane (id ${id}).`, data: { id } };
}

function remember(args: UnknownRecord, sources: JobSources): Answered {
  const fact = textArgument(args, 'fact', FACT_CHARS);
  if (fact.length < LEAST_CHARS) return refusal('There was nothing to remember.');
  const named = textArgument(args, 'life', LIFE_CHARS);
  const life = named ? matchLife(named, sources.lives?.() ?? []) : null;
  if (named && !life) return refusal(`No part of the user's life is called "${named}".`);
  return sources.remember?.(fact, life) ?? refusal('Dorvane cannot remember things on this computer yet.');
}

/** A task for later is a task too. */
function scheduleTask(args: UnknownRecord, sources: JobSources): Answered {
  if (!sources.allowTasks()) return refusal(TASKS_OFF);
  return (
    sources.scheduleTask?.(scheduleArgs(args)) ??
    refusal('Dorvane cannot schedule tasks on this computer yet.')
  );
}

function startTask(args: UnknownRecord, sources: JobSources): Answered {
  if (!sources.allowTasks()) return refusal(TASKS_OFF);
  const task = textArgument(args, 'task', TASK_CHARS);
  return task.length < LEAST_CHARS ? refusal('The task was empty.') : sources.runTask(task);
}

const ANSWERS: Record<ClaudeJobKind, (args: UnknownRecord, sources: JobSources) => Answered> = {
  search_dictations: (args, { dictations }) => searchDictations(dictations(), args),
  list_notes: (args, { notes }) => listNotes(notes(), args),
  get_note: (args, { notes }) => getNote(notes(), args),
  search_memory: (args, { facts, lives }) => searchMemoryFacts(facts?.() ?? [], lives?.() ?? [], args),
  list_recent_tasks: (args, { recentRuns }) => listRecentTasks(recentRuns?.() ?? [], args),
  save_note: saveNote,
  remember,
  schedule_task: scheduleTask,
  agent_task: startTask,
};

/** Never throws. A refusal is an answer too, which the assistant reads. */
export async function answerJob(
  { kind, args }: Omit<ClaudeJob, 'id'>,
  sources: JobSources,
): Promise<JobAnswer> {
  try {
    if (sources.toolOff?.(toolOfKind(kind))) return refusal(TOOL_OFF);
    if (isOneOf(kind, CLAUDE_JOB_KINDS)) return await ANSWERS[kind](args, sources);
    return refusal(`This version of Dorvane cannot do "${cutText(kind, 40)}". Update Dorvane.`);
  } catch (error) {
    return refusal(`Dorvane could not do that: ${cutText(errorMessage(error), 200)}`);
  }
}
