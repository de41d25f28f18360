// Brings what the user's other assistants know about them into the memory: each is asked in turn, and each part of its
// answer is saved as soon as it is there.
import { sentenceOf } from '../../../../shared/basics/failures.ts';
import type { ChatSite } from '../../../../shared/browser/chat.ts';
import { fillPlaceholders, joined, type Said, said, type Sayable } from '../../../../shared/language/said.ts';
import type {
  AssistantImportResult,
  ImportCriterion,
  SourceImportReport,
} from '../../../../shared/memory/assistant-import.ts';
import { INCOGNITO_REFUSAL } from '../../../agent/memory/read-only.ts';
import { hasProvenance } from '../../../agent/memory/sections/recall.ts';
import type { MemoryFactInput, MemorySaveResult } from '../../../agent/memory/sections/save.ts';
import { logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { AnswerRound, AssistantReply } from './chat/ask-assistant.ts';
import { freeImportFile, importFileText, writeImportFile } from './import-file.ts';
import { FreshFacts, parseExport } from './parse-export.ts';
import { EXPORT_PROMPT, IMPORT_SOURCES } from './sources.ts';

const log = logger('memimport');

const HELPER_RELOAD_NOTE = said(
  'The Dorvane helper in your browser is older than this app: open the extensions page, press reload on Dorvane, so the next import can read answers through their copy button.',
);

/** Some disks keep the time of a file in whole seconds. */
const FILE_TIME_SLACK_MS = 1000;

interface MemoryImportOptions {
  /** The memory folder. */
  dir: string;
  sources: readonly ChatSite[];
  browserConnected: () => boolean;
  ask: (source: ChatSite, question: string, onRound: (round: AnswerRound) => void) => Promise<AssistantReply>;
  save: (facts: readonly MemoryFactInput[]) => MemorySaveResult[];
  signal: AbortSignal;
}

/** The import of one assistant. */
class SourceImport {
  readonly #source: ChatSite;
  readonly #options: MemoryImportOptions;
  readonly #startedAt: number;
  readonly #file: string;
  readonly #fresh = new FreshFacts();
  #rounds = 0;
  #facts = 0;
  #added = 0;
  #updated = 0;
  #refused = 0;
  helperOutdated = false;

  constructor(source: ChatSite, options: MemoryImportOptions, startedAt: number) {
    this.#source = source;
    this.#options = options;
    this.#startedAt = startedAt;
    this.#file = freeImportFile(options.dir, source, startedAt);
  }

  async run(): Promise<SourceImportReport> {
    const { label } = IMPORT_SOURCES[this.#source];
    const { signal, browserConnected } = this.#options;
    if (isIncognito()) return this.#report('failed', said(INCOGNITO_REFUSAL));
    if (signal.aborted)
      return this.#report('cancelled', said('{label} was not asked: the import was stopped.', { label }));
    if (!browserConnected())
      return this.#report(
        'no-browser',
        said('{label} was skipped: the browser helper is not connected.', { label }),
      );

    const reply = await this.#ask();
    this.helperOutdated = 'helperOutdated' in reply && reply.helperOutdated === true;
    switch (reply.status) {
      case 'cancelled':
        // What came before the stop is kept.
        return this.#report('cancelled', said('{label}: stopped.', { label }), this.#added + this.#updated);
      case 'not-signed-in':
        return this.#report(
          'not-signed-in',
          said(
            '{label} is not signed in, so nothing was imported from it. Sign in there and run the import again.',
            { label },
          ),
        );
      case 'failed':
        return this.#report(
          'failed',
          reply.refused
            ? reply.error
            : said('No complete answer from {label}: {why}', { label, why: reply.error }),
        );
      case 'answered':
        return this.#finish(reply);
    }
  }

  async #ask(): Promise<AssistantReply> {
    try {
      return await this.#options.ask(this.#source, EXPORT_PROMPT, (round) => this.#absorb(round));
    } catch (error) {
      return { status: 'failed', error: sentenceOf(error) };
    }
  }

  #absorb({ round, markdown }: AnswerRound): void {
    const found = parseExport(markdown, IMPORT_SOURCES[this.#source].provenance);
    const fresh = this.#fresh.take(found);
    const results = fresh.length > 0 ? this.#options.save(fresh) : [];
    const count = (wanted: MemorySaveResult['action']) =>
      results.filter(({ action }) => action === wanted).length;
    this.#rounds++;
    this.#facts += found.length;
    this.#added += count('added');
    this.#updated += count('updated');
    this.#refused += count('refused');
    log.info(`${this.#source}: part ${round} — ${this.#counts()}`);
  }

  #counts(): string {
    return `${this.#facts} facts, ${this.#added} added, ${this.#updated} updated, ${this.#refused} refused`;
  }

  #finish({ rounds, url }: AssistantReply & { status: 'answered' }): SourceImportReport {
    const { label } = IMPORT_SOURCES[this.#source];
    // Incognito may have been switched on while the assistant wrote.
    if (isIncognito()) return this.#report('failed', said(INCOGNITO_REFUSAL));
    try {
      writeImportFile(this.#file, importFileText(this.#source, url, rounds));
    } catch (error) {
      const why = sentenceOf(error);
      return this.#report(
        'failed',
        said('{label} answered, but the file could not be written: {why}', { label, why }),
      );
    }
    if (this.#rounds === 0) for (const round of rounds) this.#absorb(round);
    log.info(`${this.#source}: done — ${this.#counts()}`);

    const saved = this.#added + this.#updated;
    if (this.#facts === 0)
      return this.#report(
        'failed',
        said('{label} answered without any facts to keep — it may not have anything saved about you.', {
          label,
        }),
        saved,
      );
    if (!this.#criteria().every(({ met }) => met))
      return this.#report(
        'failed',
        said("{label}'s answer was saved, but nothing in it could be kept.", { label }),
        saved,
      );
    const known = this.#facts - saved - this.#refused;
    return this.#report(
      'imported',
      known > 0
        ? said(
            saved === 1
              ? '{label}: {n} new or updated fact, {known} already known.'
              : '{label}: {n} new or updated facts, {known} already known.',
            { label, n: saved, known },
          )
        : said(saved === 1 ? '{label}: {n} new or updated fact.' : '{label}: {n} new or updated facts.', {
            label,
            n: saved,
          }),
      saved,
    );
  }

  #criteria(): ImportCriterion[] {
    const source = this.#source;
    const { label, provenance } = IMPORT_SOURCES[source];
    const writtenAt = statOrNull(this.#file)?.mtimeMs ?? -Infinity;
    return [
      {
        source,
        kind: 'file',
        text: `${label}'s answer is saved to a file`,
        target: this.#file,
        met: writtenAt >= this.#startedAt - FILE_TIME_SLACK_MS,
      },
      {
        source,
        kind: 'provenance',
        text: `memory has at least one section from ${label}`,
        target: provenance,
        met: hasProvenance(this.#options.dir, provenance),
      },
    ];
  }

  #report(status: SourceImportReport['status'], message: Sayable, saved = 0): SourceImportReport {
    return { source: this.#source, status, file: this.#file, saved, criteria: this.#criteria(), message };
  }
}

function summaryOf(reports: readonly SourceImportReport[]): Said {
  const has = (wanted: SourceImportReport['status']) => reports.some(({ status }) => status === wanted);
  const nothingCame = reports.every(({ saved }) => saved === 0);
  if (has('cancelled') && !has('imported') && nothingCame) return said('Stopped. Nothing was imported.');
  const different = new Map(reports.map(({ message }) => [fillPlaceholders(message), message]));
  return joined([...different.values()], '\n');
}

/** Never rejects: whatever happens is in the reports. */
export async function runMemoryImport(options: MemoryImportOptions): Promise<AssistantImportResult> {
  const startedAt = Date.now();
  const reports: SourceImportReport[] = [];
  let helperOutdated = false;
  for (const source of options.sources) {
    const sourceImport = new SourceImport(source, options, startedAt);
    reports.push(await sourceImport.run());
    helperOutdated ||= sourceImport.helperOutdated;
  }
  const summary = summaryOf(reports);
  return {
    ok: reports.some(({ status }) => status === 'imported'),
    sources: reports,
    summary: helperOutdated ? joined([summary, HELPER_RELOAD_NOTE], '\n') : summary,
    ...(helperOutdated && { helperOutdated }),
  };
}
