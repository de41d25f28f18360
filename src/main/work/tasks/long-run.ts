// A run's hold on its ledger: keeps TASK.md in step with the run, and tells the model what it must know of it.
import { orElse } from '../../../shared/basics/attempt.ts';
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import type { TodoItem } from '../../../shared/agent/run.ts';
import { joinNotes } from '../../agent/loop/channels.ts';
import type { LongOutcome, LongRun, LongRunSource, StepFact } from '../../agent/loop/long-run.ts';
import { isObservation } from '../../agent/reasoning/goal/coverage.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { attachEvidence, syncLedger } from './ledger/evidence.ts';
import { type LongProgress, progressOf } from './ledger/progress.ts';
import {
  addDecision,
  addQuestion,
  answerQuestion,
  joinSession,
  markInterrupted,
  newLongTask,
  noteCheckpoint,
} from './ledger/record.ts';
import { finalReport } from './ledger/report.ts';
import { carriedTurn, selfCheckDue, selfCheckTurn, startTurn, verifyTurn } from './ledger/turns.ts';
import { oneLine } from './ledger/words.ts';
import { longLimitOptions } from './sizing.ts';
import { hashOf, type LongTaskStore } from './store.ts';
import { mergeFromDisk } from './task-md/merge.ts';
import { parseTaskMd } from './task-md/parse.ts';
import { renderTaskMd } from './task-md/render.ts';

export const NOTE_KINDS = ['decision', 'question', 'answer', 'evidence'] as const;
type NoteKind = (typeof NOTE_KINDS)[number];

interface NoteArguments {
  text: string;
  item: number | string;
  /** Counted from 1, like `question`. */
  step: number;
  question: number;
}

interface LongRunOptions {
  store: LongTaskStore;
  carried: LongTask | null;
  life: string | null;
  /** After every write. */
  onChange(ledger: LongTask, progress: LongProgress): void;
}

const handles = new Map<string, LongRunHandle>();

export class LongRunHandle implements LongRun {
  readonly ledger: LongTask;
  readonly store: LongTaskStore;
  readonly source: LongRunSource;
  readonly #options: LongRunOptions;
  readonly #startedAt: number;
  readonly #updatedBeforeJoining: number;
  /** Evidence that waits for an item to be ticked. */
  readonly #pool = new Set<string>();
  #stepsTaken: number;
  #taskMd = '';
  /** Of the file as this run last wrote or saw it. Any other content is another writer's. */
  #diskHash: string;

  constructor(source: LongRunSource, options: LongRunOptions, now: number) {
    const { store, carried, life } = options;
    const { id, task } = source.task;
    this.ledger = carried ?? newLongTask(id, task, now);
    this.ledger.life ??= life;
    this.store = store;
    this.source = source;
    this.#options = options;
    this.#startedAt = now;
    this.#updatedBeforeJoining = this.ledger.updatedAt;
    // The steps that a resumed run brings along have proved their items already, and must not prove the next.
    this.#stepsTaken = carried ? source.steps().length : 0;
    this.#diskHash = hashOf(store.readText(this.ledger.id) ?? '');
    if (carried) joinSession(carried, id, now);
  }

  openingNote(): string {
    if (!this.#options.carried) return startTurn(this.ledger);
    return carriedTurn(this.ledger, this.#taskMd, this.#startedAt, this.#updatedBeforeJoining);
  }

  limits(budget: number) {
    return longLimitOptions(budget);
  }

  afterTurn(
    turn: number,
    todo: readonly TodoItem[],
    steps: readonly StepFact[],
    now = Date.now(),
  ): string | null {
    const { ledger } = this;
    const changes = this.sync(todo, steps, now);
    ledger.turnsUsed++;
    noteCheckpoint(ledger, this.source.task.id, steps.findLast(({ ok }) => ok)?.summary ?? '', now);
    this.persist();

    const notes =
      changes.length > 0 ? [`TASK.md CHANGED on disk since your last turn: ${changes.join('; ')}.`] : [];
    if (selfCheckDue(ledger, turn, now)) {
      const actions = steps.map(({ summary }) => summary);
      notes.push(selfCheckTurn(ledger, turn, actions, this.#taskMd, now));
      this.persist();
    }
    return joinNotes(notes) || null;
  }

  /** Brings the ledger up to date with the disk and with the run, and gives what another writer had changed. */
  sync(
    todo = this.source.todo(),
    steps: readonly StepFact[] = this.source.steps(),
    now = Date.now(),
  ): string[] {
    const changes = this.#reread();
    syncLedger(this.ledger, todo, steps.slice(this.#stepsTaken), now, this.#pool);
    this.#stepsTaken = steps.length;
    return changes;
  }

  note(kind: NoteKind, args: NoteArguments, now = Date.now()): ToolResult {
    this.#reread();
    const result = kind === 'evidence' ? this.#noteEvidence(args, now) : this.#noteText(kind, args, now);
    if (result.ok) this.persist();
    return result;
  }

  doneGate(todo: readonly TodoItem[], steps: readonly StepFact[], now = Date.now()): string | null {
    this.sync(todo, steps, now);
    this.persist();
    return verifyTurn(this.ledger, this.#taskMd);
  }

  /** When the write fails the run goes on with the ledger in memory. */
  persist(): void {
    this.#taskMd = renderTaskMd(this.ledger);
    this.#diskHash = this.store.save(this.ledger) ?? this.#diskHash;
    try {
      this.#options.onChange(this.ledger, this.progress());
    } catch {
      // Showing the progress is no part of making it.
    }
  }

  progress(): LongProgress {
    return progressOf(this.ledger);
  }

  report(outcome: LongOutcome, now = Date.now()): string {
    this.#reread();
    const text = finalReport(this.ledger, outcome, now);
    this.#close();
    return text;
  }

  interrupt(now = Date.now()): void {
    markInterrupted(this.ledger, now);
    this.#close();
  }

  #close(): void {
    this.persist();
    forgetLongRun(this.source.task.id);
  }

  #reread(): string[] {
    const text = orElse(() => this.store.readText(this.ledger.id), null);
    if (text === null || hashOf(text) === this.#diskHash) return [];
    this.#diskHash = hashOf(text);
    const fromDisk = parseTaskMd(text);
    return fromDisk ? mergeFromDisk(this.ledger, fromDisk) : [];
  }

  #noteText(kind: Exclude<NoteKind, 'evidence'>, { text, question }: NoteArguments, now: number): ToolResult {
    if (kind === 'answer') {
      return answerQuestion(this.ledger, question, text, now)
        ? { ok: true, text: `Answer to question ${question} written to TASK.md.` }
        : failed('give "question" (its number in TASK.md) and the answer in "text"');
    }
    if (!oneLine(text)) return failed(`give the ${kind} in "text"`);
    if (kind === 'decision') {
      addDecision(this.ledger, text, now);
      return { ok: true, text: 'Decision written to TASK.md.' };
    }
    return {
      ok: true,
      text: `Open question ${addQuestion(this.ledger, text, now)} written to TASK.md. Carry on with what does not depend on it; ask the person only if nothing else can be done.`,
    };
  }

  #noteEvidence({ item, step }: NoteArguments, now: number): ToolResult {
    const fact = this.source.steps()[step - 1] ?? null;
    const attached = attachEvidence(this.ledger, item, fact, fact !== null && isObservation(fact.tool), now);
    if (!attached.ok) return failed(`${attached.why}.`);
    const { text, proof } = attached.item;
    return { ok: true, text: `Evidence for "${text}" written to TASK.md: ${proof.at(-1)}` };
  }
}

/** A new long task has its TASK.md from this moment. */
export function startLongRun(
  source: LongRunSource,
  options: LongRunOptions,
  now = Date.now(),
): LongRunHandle {
  const handle = new LongRunHandle(source, options, now);
  handle.persist();
  handles.set(source.task.id, handle);
  return handle;
}

export function longRunFor(runId = ''): LongRunHandle | null {
  return handles.get(runId) ?? null;
}

function forgetLongRun(runId: string): void {
  handles.delete(runId);
}
