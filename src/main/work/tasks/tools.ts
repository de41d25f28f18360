// The tools with which a long run writes into its TASK.md, and splits its work.
import { randomUUID } from 'node:crypto';
import { asList, isOneOf, isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { said } from '../../../shared/language/said.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../agent/tools/tool.ts';
import { longRunFor, NOTE_KINDS } from './long-run.ts';
import {
  mergeSubJobs,
  planSubJobs,
  runSubJobs,
  type SplitPart,
  type SubJob,
  type SubJobParent,
  type SubJobResult,
} from './sub-jobs.ts';

const SPLIT_TIMEOUT_MS = 3 * HOUR_MS;

const NOT_LONG = 'this run has no TASK.md, as it is a part of other work. Go on without it.';

export const subJobStarter = new Slot<(job: SubJob, parent: SubJobParent) => Promise<SubJobResult>>(
  'subJobStarter',
);

const itemIn = ({ item }: UnknownRecord) => (typeof item === 'number' ? item : str(item));

function taskNote(args: UnknownRecord, runId?: string): ToolResult {
  const long = longRunFor(runId);
  if (!long) return failed(NOT_LONG);
  const kind = str(args.kind).trim().toLowerCase();
  if (!isOneOf(kind, NOTE_KINDS)) return failed('"kind" is decision, question, answer or evidence.');
  const [step, question] = [Number(str(args.step)), Number(str(args.question))];
  return long.note(kind, { text: str(args.text), item: itemIn(args), step, question });
}

function readPart(part: UnknownRecord): SplitPart {
  return { title: str(part.title), instruction: str(part.instruction ?? part.task), item: itemIn(part) };
}

async function taskSplit(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const long = longRunFor(context.runId);
  if (!long) return failed(NOT_LONG);
  const start = subJobStarter.current;
  if (!start) return failed('sub-jobs cannot be started here. Do the parts one after another in this run.');

  // The parts may name items of a to-do list that came in this same reply.
  long.sync();
  const planned = planSubJobs(long.ledger, asList(args.parts).filter(isRecord).map(readPart), randomUUID);
  if (!planned.ok) return failed(`${planned.why}.`);
  const { jobs } = planned;
  for (const { ledger } of jobs) long.store.save(ledger);
  long.persist();

  context.progress(said('working on {n} parts at once', { n: jobs.length }));
  let finished = 0;
  const { signal, bounds = {} } = context;
  const results = await runSubJobs(jobs, (job) => start(job, { task: long.ledger.task, bounds, signal }), {
    signal,
    onDone: () =>
      context.progress(said('{done} of {total} parts finished', { done: ++finished, total: jobs.length })),
  });
  const merged = mergeSubJobs(long.ledger, results);
  long.persist();

  const rows = long.ledger.children.filter((row) => results.some(({ id }) => id === row.id));
  const done = rows.filter(({ status }) => status === 'done').length;
  const lines = [
    `${done} of ${jobs.length} parts finished and verified; TASK.md updated with their evidence.`,
    ...merged,
  ];
  if (done < jobs.length)
    lines.push('Finish or retry the parts that are not done in this run, or say plainly which are not done.');
  return { ok: done > 0, text: lines.join('\n') };
}

export const workToolSpecs: readonly Tool[] = [
  {
    name: 'task.note',
    summary: serverPrompt('tool.task.note', 1),
    args: '{ "kind": "decision" | "question" | "answer" | "evidence", "text"?: "…", "item"?: 3, "step"?: 14, "question"?: 1 }',
    step: 'keep track of the work',
    actionClass: 'read',
    verifier: unverified("it only writes into this task's own TASK.md, which shows nothing about the work"),
    lane: 'quiet',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: async (args, { runId }) => taskNote(args, runId),
  },
  {
    name: 'task.split',
    summary: serverPrompt('tool.task.split', 1),
    args: '{ "parts": [{ "title": "Invoices A–M", "instruction": "…the whole instruction for this part…", "item"?: 2 }] }',
    step: 'keep track of the work',
    actionClass: 'write',
    verifier: unverified('each part is proved by its own steps, and TASK.md says which were'),
    lane: 'quiet',
    timeoutMs: SPLIT_TIMEOUT_MS,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: taskSplit,
  },
];
