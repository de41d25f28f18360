// The one import under way that ends in review: its record, and what its page is told.
import { randomUUID } from 'node:crypto';
import type { BlockedLine, ImportProgress, PastePreview } from '../../../../shared/memory/import-progress.ts';
import {
  type Assistant,
  type ImportRecord,
  type MemorySource,
  sourceForAssistant,
} from '../../../../shared/memory/items.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { draftsToItems, withoutKnown } from '../../../agent/memory/items/dedupe.ts';
import type { DroppedLine, ParsedFacts } from '../../../agent/memory/items/drafts.ts';
import { parseText } from '../../../agent/memory/items/parse-prose.ts';
import { addItems, listItems, recordImport, updateImport } from '../../../agent/memory/items/store.ts';
import { INCOGNITO_REFUSAL } from '../../../agent/memory/read-only.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { toMainWindow } from '../../../core/windows/main-window.ts';

type ImportMethod = 'guided' | 'paste' | 'file';

let current: ReviewImport | undefined;

function makeCurrent(run: ReviewImport): void {
  current = run;
}

const nowText = () => new Date().toISOString();
const reasonsOf = (dropped: readonly DroppedLine[]): BlockedLine[] =>
  dropped.map(({ reason }) => ({ text: '', reason }));

function blockedNotice(dropped: readonly { reason: string }[]): string | null {
  if (dropped.length === 0) return null;
  const reasons = [...Map.groupBy(dropped, ({ reason }) => reason)].map(([reason, { length }]) =>
    length > 1 ? `${length} × ${reason}` : reason,
  );
  return `${counted(dropped.length, 'line')} left out because Dorvane never stores passwords, keys or payment details: ${reasons.join(', ')}.`;
}

/** Of an item, where no assistant is known. */
const SOURCE_OF_METHOD: Record<ImportMethod, MemorySource> = {
  guided: 'user_told',
  paste: 'user_told',
  file: 'file_import',
};

export class ReviewImport {
  readonly source: Assistant | null;
  readonly #method: ImportMethod;
  readonly #stop = new AbortController();
  progress: ImportProgress;

  /** Takes the place of an import that is still under way. */
  constructor(source: Assistant | null, method: ImportMethod, message: string) {
    cancelImport();
    this.source = source;
    this.#method = method;
    const run: ImportRecord = {
      id: randomUUID(),
      sources: source ? [source] : [],
      method: source ? { [source]: method } : {},
      itemsFound: 0,
      itemsKept: 0,
      status: 'running',
      startedAt: nowText(),
      finishedAt: null,
      errors: {},
    };
    recordImport(run);
    makeCurrent(this);
    this.progress = { run, stage: 'opening', message, candidates: 0, blocked: [] };
    this.#push();
  }

  get signal(): AbortSignal {
    return this.#stop.signal;
  }

  /** A page follows only the latest import. */
  #push(): void {
    if (current === this) toMainWindow('memory:import-progress', this.progress);
  }

  #change(patch: Partial<ImportRecord>): ImportRecord {
    const run = { ...this.progress.run, ...patch };
    updateImport(run.id, patch);
    return run;
  }

  show(stage: ImportProgress['stage'], message: string, more: Partial<ImportProgress> = {}): void {
    this.progress = { ...this.progress, stage, message, ...more };
    this.#push();
  }

  fail(message: string): ImportRecord {
    const status = this.signal.aborted ? 'cancelled' : 'failed';
    const errors = this.source ? { [this.source]: message } : {};
    const run = this.#change({ status, finishedAt: nowText(), errors });
    this.show(status, message, { run });
    return run;
  }

  cancel(): void {
    if (['review', 'failed', 'cancelled'].includes(this.progress.stage)) return;
    this.#stop.abort();
    const run = this.#change({ status: 'cancelled', finishedAt: nowText() });
    this.show('cancelled', 'Import stopped.', { run });
  }

  /** Hands what was found to the user, who keeps or rejects it. */
  toReview({ items: drafts, dropped }: ParsedFacts): ImportRecord {
    // Nothing would be kept, also when incognito was switched on only while the user signed in.
    if (isIncognito()) return this.fail(INCOGNITO_REFUSAL);
    const source = this.source ? sourceForAssistant(this.source) : SOURCE_OF_METHOD[this.#method];
    const fresh = withoutKnown(
      drafts.map((draft) => ({ ...draft, source })),
      listItems(),
    );
    addItems(draftsToItems(fresh, this.progress.run.id));
    const run = this.#change({ itemsFound: fresh.length });
    const message = [outcome(fresh.length, drafts.length - fresh.length), blockedNotice(dropped)];
    this.show('review', message.filter(Boolean).join(' '), {
      run,
      candidates: fresh.length,
      blocked: reasonsOf(dropped),
    });
    return run;
  }
}

function outcome(found: number, known: number): string {
  if (found > 0) {
    const decided = known > 0 ? ` ${known} you had already decided about.` : '';
    return `${counted(found, 'thing')} to look through.${decided}`;
  }
  const were = known === 1 ? 'thing was' : 'things were';
  return known > 0 ? `Nothing new here. ${known} ${were} already in your memory.` : 'Nothing new here.';
}

export function currentImport(): ImportProgress | null {
  return current?.progress ?? null;
}

/** Does nothing once it has ended, or waits for the review. */
export function cancelImport(): null {
  current?.cancel();
  return null;
}

/** What a pasted text would give. Nothing is stored. */
export function parsePastedText(text: string): PastePreview {
  const { items, dropped } = parseText(text);
  const drafts = items.map((draft) => ({ ...draft, source: 'user_told' as const }));
  return {
    candidates: draftsToItems(drafts, 'preview'),
    blocked: reasonsOf(dropped),
    notice: blockedNotice(dropped),
  };
}
