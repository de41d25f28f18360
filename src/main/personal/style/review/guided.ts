// Reads an assistant's memory from its own settings page, in a new tab in front, where the user can sign in.
import { asList, asRecord, asString, asTrimmed, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { CommandResult } from '../../../../shared/browser/protocol.ts';
import { ASSISTANT_LABELS, type Assistant, type ImportRecord } from '../../../../shared/memory/items.ts';
import { wholeText } from '../../../../shared/text/phrases.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { parseText } from '../../../agent/memory/items/parse-prose.ts';
import { INCOGNITO_REFUSAL } from '../../../agent/memory/read-only.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { MEMORY_PAGES, memoryPageUrl, pageProblem, stripPageChrome } from './page-text.ts';
import { ReviewImport } from './runs.ts';

const MIN_PAGE_CHARS = 200;
const MAX_PAGE_CHARS = 20_000;
const NAVIGATE_TIMEOUT_MS = 20_000;
const READ_TIMEOUT_MS = 10_000;

const POLL_EVERY_MS = 1200;
const READ_FOR_MS = 30_000;
const SIGN_IN_FOR_MS = 180_000;

/** What opens the list of memories on a settings page. */
const OPENERS = wholeText('manage memor(?:y|ies)|saved memories|view memories|memory|manage');

/** Ends the import with a sentence for the user. */
class Failed extends Error {}

class GuidedImport {
  readonly #run: ReviewImport;
  readonly #source: Assistant;
  readonly #label: string;
  /** Named in every command, so that no other tab is ever touched or read. */
  #tabId = 0;

  constructor(source: Assistant) {
    this.#source = source;
    this.#label = ASSISTANT_LABELS[source];
    this.#run = new ReviewImport(source, 'guided', `Opening ${this.#label}…`);
  }

  async start(): Promise<ImportRecord> {
    try {
      await this.#open();
      const text = await this.#readMemory();
      this.#run.show('parsing', 'Sorting what it found…');
      const found = parseText(stripPageChrome(text));
      if (found.items.length === 0 && found.dropped.length === 0)
        throw new Failed(
          `${this.#label} has nothing saved about you on that page, so there is nothing to import. Paste a bio instead, or add facts as you go.`,
        );
      return this.#run.toReview(found);
    } catch (error) {
      if (error instanceof Failed) return this.#run.fail(error.message);
      if (this.#run.signal.aborted) return this.#run.fail('Cancelled.');
      throw error;
    }
  }

  async #open(): Promise<void> {
    if (isIncognito()) throw new Failed(INCOGNITO_REFUSAL);
    if (!isBrowserConnected())
      throw new Failed(
        `Chrome is not connected, so Dorvane cannot open ${this.#label} for you. Pair the extension in Settings, or paste the list instead.`,
      );
    const url = memoryPageUrl(this.#source);
    const opened = await browserCommand(
      'tabs.open',
      { url, active: true, background: false },
      NAVIGATE_TIMEOUT_MS,
    );
    this.#checkCancelled();
    const { tabId } = asRecord(opened.result);
    if (!opened.ok || !isFiniteNumber(tabId)) {
      const why = opened.error?.replace(/ \(tab \d+\)$/, '') || 'no reason given';
      throw new Failed(`Dorvane could not open ${MEMORY_PAGES[this.#source].what}: ${why}`);
    }
    this.#tabId = tabId;
  }

  async #readMemory(): Promise<string> {
    const { what } = MEMORY_PAGES[this.#source];
    this.#run.show('reading', `Reading ${what}…`);
    await this.#openMemoryList();
    let signingIn = false;
    let deadline = Date.now() + READ_FOR_MS;
    for (;;) {
      const text = await this.#read();
      const problem = pageProblem(text, this.#source);
      if (problem && problem.kind !== 'signed-out') throw new Failed(problem.message);
      if (problem && !signingIn) {
        signingIn = true;
        deadline = Date.now() + SIGN_IN_FOR_MS;
        this.#run.show('signing-in', problem.message);
      } else if (!problem && signingIn) {
        signingIn = false;
        await this.#command('page.navigate', { url: memoryPageUrl(this.#source) }, NAVIGATE_TIMEOUT_MS);
        await this.#openMemoryList();
        deadline = Date.now() + READ_FOR_MS;
        this.#run.show('reading', `Reading ${what}…`);
        continue;
      } else if (!problem && text.length >= MIN_PAGE_CHARS) return text;
      if (Date.now() > deadline)
        throw new Failed(
          signingIn
            ? `Still not signed in to ${this.#label}. Sign in and start the import again.`
            : `Dorvane opened ${what} but found nothing to read there. ${this.#label} may have moved it — copy the list and paste it instead.`,
        );
      await this.#pause();
    }
  }

  /** The memories may be behind a button. */
  async #openMemoryList(): Promise<void> {
    const { ok, result } = await this.#command('page.state');
    if (!ok) return;
    const opener = asList(asRecord(result).elements)
      .map(asRecord)
      .find(
        ({ role, name }) => /button|link|menuitem/i.test(asString(role)) && OPENERS.test(asTrimmed(name)),
      );
    if (!opener) return;
    await this.#command('page.click', { ref: opener.ref });
    await this.#pause();
  }

  async #read(): Promise<string> {
    const { ok, result, error } = await this.#command('page.read', { maxChars: MAX_PAGE_CHARS });
    if (!ok) throw new Failed(`Dorvane could not read the page: ${error || 'the page could not be read'}.`);
    return asTrimmed(asRecord(result).text);
  }

  async #command(name: string, params = {}, timeoutMs = READ_TIMEOUT_MS): Promise<CommandResult> {
    this.#checkCancelled();
    const answer = await browserCommand(name, { ...params, tabId: this.#tabId }, timeoutMs);
    this.#checkCancelled();
    return answer;
  }

  #pause(): Promise<void> {
    return sleep(POLL_EVERY_MS, this.#run.signal);
  }

  #checkCancelled(): void {
    this.#run.signal.throwIfAborted();
  }
}

/** Gives the run's record once there is something to review, or the import has ended. */
export function startGuidedImport(source: Assistant): Promise<ImportRecord> {
  return new GuidedImport(source).start();
}
