// A quick look at the web, for a video about something that the user only named.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { aiModeSearch } from '../../../abilities/research/search/ai-mode-search.ts';
import { logger } from '../../../core/log/logger.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { lookUpBrowser } from '../slots.ts';

const log = logger('video');

const RESEARCH_BUDGET_MS = 25 * SECOND_MS;
const RESEARCH_MAX_CHARS = 9000;
/** A shorter answer says too little for a video. */
const MIN_CHARS = 200;
const MAX_SOURCES = 8;

const ADDRESS = /https?:\/\/[^\s)\]"'<>]+/g;
const ELEMENT_REFERENCE = /uid=\S*\s*/g;
/** What the browser shows in place of a page that did not open. */
const ERROR_PAGE = /\burl="chrome-error:/;
/** An element in a page's snapshot: its role, its name and its attributes. */
const NAMED_ELEMENT = /^(?:\w+ )?"(.*?)"(?: [\w-]+(?:="[^"]*")?)*$/;

export interface LookUp {
  text: string;
  sources: string[];
  via: 'a web lookup' | 'a web search';
}

function cleaned(text: string): string {
  const plain = text.replaceAll('\r', '').replace(/\n{3,}/g, '\n\n');
  return plain.trim().slice(0, RESEARCH_MAX_CHARS);
}

/** The first few different web addresses in a text. */
function addressesIn(text: string): string[] {
  const found = Array.from(text.matchAll(ADDRESS), ([address]) => address.replace(/[.,;]+$/, ''));
  return [...new Set(found)].slice(0, MAX_SOURCES);
}

async function askSearchEngine(topic: string, signal?: AbortSignal): Promise<LookUp | null> {
  const question = `${topic}: the key facts, numbers, names and dates`;
  const found = await aiModeSearch(question, signal, RESEARCH_BUDGET_MS);
  if (!found.ok || found.answer.trim().length <= MIN_CHARS) return null;
  const sources = addressesIn([...found.links, found.answer].join('\n'));
  return { text: cleaned(found.answer), sources, via: 'a web lookup' };
}

/** The words of a page, without what its snapshot says of them. A link repeats the text in it. */
function wordsOf(snapshot: string): string {
  const lines = snapshot.split('\n').map((line) => {
    const element = line.replace(ELEMENT_REFERENCE, '').trim();
    return NAMED_ELEMENT.exec(element)?.[1]?.trim() ?? element;
  });
  const words = lines.filter((line, at) => !line.startsWith('#') && (!line || line !== lines[at - 1]));
  return cleaned(words.join('\n'));
}

async function readResultsPage(topic: string): Promise<LookUp | null> {
  const browser = lookUpBrowser.current;
  if (!browser || !(await browser.backgroundAvailability()).ok) return null;
  const address = `${outsideAddress('webSearchPage')}/html/?q=${encodeURIComponent(topic)}`;
  const { ok, page } = await browser.openPage(address);
  if (!ok || !page) return null;
  try {
    const snapshot = (await browser.readPage(page)).text;
    const text = ERROR_PAGE.test(snapshot) ? '' : wordsOf(snapshot);
    return text.length > MIN_CHARS ? { text, sources: addressesIn(snapshot), via: 'a web search' } : null;
  } finally {
    await browser.closePage(page);
  }
}

/** Null when nothing answered. The video is then planned from the request alone. */
export async function leanResearch(topic: string, signal?: AbortSignal): Promise<LookUp | null> {
  const answer = await askSearchEngine(topic, signal).catch((error: unknown) => {
    log.warn(`AI Mode lookup threw: ${errorMessage(error)}`);
    return null;
  });
  if (answer || signal?.aborted) return answer;
  return readResultsPage(topic).catch((error: unknown) => {
    log.warn(`background lookup threw: ${errorMessage(error)}`);
    return null;
  });
}
