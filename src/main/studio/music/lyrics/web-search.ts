// Looks the words of a song up, in a background tab of the user's browser.
import { asList, asRecord, asString, asTrimmed, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { closeBackgroundTab, openBackgroundTab } from '../../../abilities/browser/bridge/background-tab.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { resultsAddress } from '../../../abilities/research/search/web-search.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { namedTexts, type SongMatch } from '../match.ts';
import { nameFromLinks } from './title-line.ts';

const OPEN_MS = 20_000;
const READ_MS = 12_000;
const MAX_PAGE_CHARS = 6000;
const MAX_LINKS = 12;
/** A shorter link is one of the results page's own. */
const MIN_LINK_CHARS = 9;
const PHRASE_WORDS = 9;

const TITLE_CONFIDENCE = 0.8;
const MIN_MODEL_CONFIDENCE = 0.55;
const MAX_MODEL_CONFIDENCE = 0.75;

const NAME_SYSTEM = serverPrompt('song-name', 1);

export type WebState = 'ready' | 'switched-off' | 'no-browser';

/** Asks the agent's model. Null when it has no answer. */
export type SongNameAsker = (system: string, user: string, signal?: AbortSignal) => Promise<string | null>;

interface SearchAnswer {
  match: SongMatch | null;
  /** For the log, so without the words themselves. */
  tried: string[];
}

interface SearchReading {
  links: string[];
  text: string;
}

export function webState(): WebState {
  if (getSettings().songWebLookup === false) return 'switched-off';
  return isBrowserConnected() ? 'ready' : 'no-browser';
}

/** From the middle of the words, where a recogniser errs least. */
export function searchablePhrase(text: string): string {
  const words = splitWords(text);
  const start = Math.max(0, Math.min(Math.floor(words.length / 3), words.length - PHRASE_WORDS));
  return words.slice(start, start + PHRASE_WORDS).join(' ');
}

async function linksOn(tabId: number): Promise<string[]> {
  const { ok, result } = await browserCommand('page.state', { tabId }, READ_MS);
  if (!ok) return [];
  return asList(asRecord(result).elements)
    .map(asRecord)
    .flatMap(({ role, name }) => (role === 'link' && asString(name) ? asString(name) : []));
}

/** Null when the page could not be opened, or the signal fired. The tab is closed either way. */
async function onResultsPage<Reading>(
  query: string,
  signal: AbortSignal | undefined,
  read: (tabId: number) => Promise<Reading | null>,
): Promise<Reading | null> {
  const { ok, tabId } = await openBackgroundTab(resultsAddress(query), {
    signal,
    timeoutMs: OPEN_MS,
    wait: true,
  });
  if (!ok || tabId === undefined) return null;
  try {
    return signal?.aborted ? null : await read(tabId);
  } finally {
    closeBackgroundTab(tabId);
  }
}

const fromTitle = ({ title, artist }: { title: string; artist?: string }): SongMatch => ({
  title,
  ...namedTexts({ artist }),
  source: 'lyrics',
  confidence: TITLE_CONFIDENCE,
});

export function askTheWeb(phrase: string, signal?: AbortSignal): Promise<SongMatch | null> {
  return onResultsPage(`"${phrase}" lyrics`, signal, async (tabId) => {
    const named = nameFromLinks(await linksOn(tabId));
    return named && fromTitle(named);
  });
}

function searchQueries(words: string): string[] {
  const wanted = collapseSpaces(words);
  return wanted ? [`"${wanted}" lyrics`, `what song has the lyrics ${wanted}`] : [];
}

function readSearch(query: string, signal?: AbortSignal): Promise<SearchReading | null> {
  return onResultsPage(query, signal, async (tabId) => {
    const links = (await linksOn(tabId)).filter(({ length }) => length >= MIN_LINK_CHARS);
    if (signal?.aborted) return null;
    const page = await browserCommand('page.read', { tabId, maxChars: MAX_PAGE_CHARS }, READ_MS);
    return { links: links.slice(0, MAX_LINKS), text: asTrimmed(asRecord(page.result).text) };
  });
}

/** The model's answer, unless it is a guess or only repeats what was asked. */
export function readNamed(
  answer: string | null,
  words: string,
): { title: string; artist?: string; confidence: number } | null {
  const { title, artist, confidence } = asRecord(embeddedJson(answer ?? ''));
  const name = asTrimmed(title);
  const performer = asTrimmed(artist);
  if (!name || name.toLowerCase() === 'unknown') return null;
  const sureness = typeof confidence === 'string' ? Number(confidence) : confidence;
  if (!isFiniteNumber(sureness) || sureness < MIN_MODEL_CONFIDENCE) return null;
  if (!performer && name.toLowerCase() === words.trim().toLowerCase()) return null;
  return { title: name, ...namedTexts({ artist: performer }), confidence: sureness };
}

async function askModel(
  ask: SongNameAsker,
  words: string,
  text: string,
  signal?: AbortSignal,
): Promise<string | null> {
  const question = `WORDS: ${words}\n\nSEARCH RESULTS:\n${cutText(text, MAX_PAGE_CHARS)}`;
  return ask(NAME_SYSTEM, question, signal).catch(() => null);
}

/** Two searches. Any page can be called "Songs about boats - a list", so a title names the song only where no model answers. */
export async function findSongOnline(
  words: string,
  ask: SongNameAsker | null,
  signal?: AbortSignal,
  onProgress: (text: Sayable) => void = () => {},
): Promise<SearchAnswer> {
  const tried: string[] = [];
  for (const [index, query] of searchQueries(words).entries()) {
    if (signal?.aborted) break;
    const note = (outcome: string) =>
      tried.push(`search ${index + 1} for ${words.trim().length} characters — ${outcome}`);
    onProgress(said('Searching for "{words}"…', { words }));
    const reading = await readSearch(query, signal);
    if (!reading) {
      note('the search tab did not answer');
      continue;
    }
    if (signal?.aborted) break;
    onProgress(said('Reading the results…'));
    const answer = ask && reading.text ? await askModel(ask, words, reading.text, signal) : null;
    const read = readNamed(answer, words);
    if (read) {
      note(`the model read "${read.title}" off the page (${read.confidence})`);
      const confidence = Math.min(MAX_MODEL_CONFIDENCE, read.confidence);
      return { match: { ...read, source: 'lyrics', confidence }, tried };
    }
    const named = answer === null && nameFromLinks(reading.links);
    if (named) {
      note(`named "${named.title}" from a result title`);
      return { match: fromTitle(named), tried };
    }
    note('the results did not name one song');
  }
  return { match: null, tried };
}
