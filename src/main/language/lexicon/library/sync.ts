// Keeps the served libraries current: from disk at start, then from the product API. A failure changes nothing.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asStrings } from '../../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { platform } from '../../../../platform/current.ts';
import { call } from '../../../core/account/api-call.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { isCommonWord } from '../../text/words/common-words.ts';
import { warmEnglishWords } from '../../text/words/english-list.ts';
import { readCopy, TIMEOUT_MS, writeCopy } from './cache.ts';
import { applyServedLibrary, resetServedRules, servedLibraryVersion, type LibraryReport } from './library.ts';
import { fetchRoutes, loadCachedRoutes } from './routes-sync.ts';
import { mergeServedLibraries, readServedLibrary, type ServedLibrary } from './served.ts';
import { isPromptSafeShape } from './term-shape.ts';

const log = logger('library');

const STALE_MS = 10 * MINUTE_MS;
/** The time of a check that nobody had agreed to: the first dictation after that makes up for it. */
const NOT_ALLOWED_YET = -Infinity;
const REFUSALS_SHOWN = 6;
const MAX_ARABIC_TERMS = 12;

type LibraryLanguage = 'en' | 'ar';

function copyName(language: LibraryLanguage): string {
  return `terms-${language}.json`;
}

function describeReport({ added, mishearings, retired, refused }: LibraryReport): string {
  const counts = `+${added} term(s), ${mishearings} mis-hearing(s), ${retired} retired`;
  const shown = refused.slice(0, REFUSALS_SHOWN).map((item) => JSON.stringify(item));
  return shown.length > 0 ? `${counts} — refused ${shown.join(', ')}` : counts;
}

class LibrarySync {
  readonly #onChange: () => void;
  readonly #languages: () => readonly string[];
  readonly #held: Partial<Record<LibraryLanguage, ServedLibrary>> = {};
  #stopWatching: Unsubscribe | undefined;
  /** Whether the Arabic library is among those in force. */
  #hasArabic = false;
  checkedAt = 0;

  constructor(onChange: () => void, languages: () => readonly string[]) {
    this.#onChange = onChange;
    this.#languages = languages;
  }

  get #wantsArabic(): boolean {
    return this.#languages().includes('ar');
  }

  get arabic(): ServedLibrary | undefined {
    return this.#wantsArabic ? this.#held.ar : undefined;
  }

  async start(): Promise<void> {
    this.#loadCopy('en');
    this.#loadCopy('ar');
    loadCachedRoutes();
    this.#stopWatching = platform().power.on('resume', () => void this.check({ withArabic: true }));
    // A library is vetted against the English words, and loading those on the spot would hold up the hotkeys.
    await warmEnglishWords();
    if (!this.#stopWatching) return;
    if (this.#applyHeld('disk')) this.#onChange();
    await this.check({ withArabic: true });
  }

  /** Arabic may have come, or gone. */
  async followLanguages(): Promise<void> {
    if (this.#wantsArabic === this.#hasArabic) return;
    await warmEnglishWords();
    if (!this.#stopWatching) return;
    if (this.#applyHeld('disk')) this.#onChange();
    if (this.#wantsArabic && !this.#held.ar) await this.check({ withArabic: true });
  }

  stop(): void {
    this.#stopWatching?.();
    this.#stopWatching = undefined;
  }

  async check({ withArabic }: { withArabic: boolean }): Promise<void> {
    this.checkedAt = hasAgreed() ? Date.now() : NOT_ALLOWED_YET;
    if (!hasAgreed()) return;
    const languages: LibraryLanguage[] = withArabic && this.#wantsArabic ? ['en', 'ar'] : ['en'];
    await Promise.all([...languages.map((language) => this.#fetch(language)), fetchRoutes()]);
  }

  #versionOf(language: LibraryLanguage): number {
    return this.#held[language]?.version ?? 0;
  }

  #loadCopy(language: LibraryLanguage): void {
    try {
      this.#held[language] = readServedLibrary(readCopy(copyName(language)));
    } catch (error) {
      log.warn(`the "${language}" copy on disk was unreadable — using the built-in list:`, error);
    }
  }

  /** Whether the version in force changed. */
  #applyHeld(source: string): boolean {
    const before = servedLibraryVersion();
    this.#hasArabic = this.#wantsArabic;
    const report = applyServedLibrary(mergeServedLibraries([this.#held.en, this.arabic]), isCommonWord);
    if (report.version === before) return false;
    const arabic = this.#wantsArabic ? `, ar v${this.#versionOf('ar')}` : '';
    log.info(`en v${this.#versionOf('en')}${arabic} from ${source}: ${describeReport(report)}`);
    return true;
  }

  async #fetch(language: LibraryLanguage): Promise<void> {
    const have = this.#versionOf(language);
    try {
      const response = await call(`/api/library/terms?lang=${language}&have=${have}`, {}, TIMEOUT_MS);
      const text = await response.text();
      if (!this.#stopWatching || response.status === 304 || response.status === 404) return;
      if (response.ok) this.#adopt(language, text);
      else log.warn(`the server answered ${response.status} — keeping v${have}`);
    } catch (error) {
      log.warn(`could not refresh — keeping v${have}:`, errorMessage(error));
    }
  }

  /** The answer is checked before it is held, or a malformed one would push the good library out of the next merge. */
  #adopt(language: LibraryLanguage, text: string): void {
    const library = readServedLibrary(JSON.parse(text));
    if (!library) throw new Error('the answer is not a term library');
    this.#held[language] = library;
    if (!this.#applyHeld(`the server (${language})`)) return;
    try {
      writeCopy(copyName(language), text);
    } catch (error) {
      log.warn('could not keep a copy on disk:', error);
    }
    this.#onChange();
  }
}

let sync: LibrarySync | undefined;

/** The cached routes are in force when this returns, and the cached terms a moment later. The promise ends with the first check; nobody need wait for it. */
export function startLibrarySync(
  onChange: () => void,
  languages: () => readonly string[] = () => ['en'],
): Promise<void> {
  sync?.stop();
  sync = new LibrarySync(onChange, languages);
  return sync.start();
}

export function stopLibrarySync(): void {
  sync?.stop();
  sync = undefined;
  resetServedRules();
}

export function followLibraryLanguages(): void {
  void sync?.followLanguages();
}

/** For the start of a dictation, which leaves the first check to the start of the program. Whether a check was started. */
export function refreshLibraryIfStale(now = Date.now()): boolean {
  if (!sync?.checkedAt || now - sync.checkedAt < STALE_MS) return false;
  void sync.check({ withArabic: sync.checkedAt === NOT_ALLOWED_YET });
  return true;
}

export function arabicPromptTerms(): string[] {
  const always = (sync?.arabic?.add ?? []).map(asRecord).filter(({ prompt }) => prompt === 'always');
  return asStrings(always.map(({ term }) => term))
    .filter((term) => isPromptSafeShape(term, isCommonWord))
    .slice(0, MAX_ARABIC_TERMS);
}
