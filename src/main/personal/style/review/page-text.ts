// What an assistant's settings page says: whether it shows the memory, and which of its lines are the memory.
import { ASSISTANT_LABELS, type Assistant } from '../../../../shared/memory/items.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { type OutsideName, outsideAddress } from '../../../core/net/addresses.ts';

interface MemoryPage {
  address: OutsideName;
  path: string;
  /** The way there, as a person would take it. */
  what: string;
}

export const MEMORY_PAGES: Readonly<Record<Assistant, MemoryPage>> = {
  chatgpt: {
    address: 'chatgptSite',
    path: '/#settings/Personalization',
    what: 'Settings › Personalization › Manage memories',
  },
  claude: {
    address: 'claudeSite',
    path: '/settings/profile',
    what: 'Settings › Profile › what Claude remembers',
  },
};

export function memoryPageUrl(source: Assistant): string {
  const { address, path } = MEMORY_PAGES[source];
  return outsideAddress(address) + path;
}

const CHALLENGE = new RegExp(
  either(
    "captcha|verify you are human|verify you'?re human|i'?m not a robot|are you a robot|checking your browser",
    'just a moment|security check|unusual activity',
  ),
  'i',
);
const RATE_LIMIT = /too many requests|rate limit|try again later/i;
const SIGN_UP = /continue with (?:google|apple|microsoft)|create an account|sign up for free|welcome back/i;
const SIGN_IN = wholeWords('log ?in|sign ?in');
/** A longer page that speaks of signing in is about something else. */
const SIGN_IN_PAGE_CHARS = 1500;

interface PageProblem {
  kind: 'challenge' | 'rate-limited' | 'signed-out';
  message: string;
}

/** Why the page does not show the memory, or null. */
export function pageProblem(text: string, source: Assistant): PageProblem | null {
  const label = ASSISTANT_LABELS[source];
  if (CHALLENGE.test(text))
    return {
      kind: 'challenge',
      message: `${label} is showing a "prove you're human" check. Dorvane will not click through that for you — finish it in the browser and start the import again.`,
    };
  if (RATE_LIMIT.test(text))
    return {
      kind: 'rate-limited',
      message: `${label} is asking us to slow down. Try again in a few minutes.`,
    };
  if (SIGN_UP.test(text) || (text.length < SIGN_IN_PAGE_CHARS && SIGN_IN.test(text)))
    return {
      kind: 'signed-out',
      message: `Sign in to ${label} in the browser window. Dorvane will carry on as soon as you are in — it never types your password for you.`,
    };
  return null;
}

/** The page's own words, which are no memory. */
const CHROME = new Set(
  [
    'settings, general, notifications, personalization, personalisation, speech, data controls, builder profile',
    'connected apps, connectors, security, account, profile, appearance, subscription, billing, privacy, memory',
    'memories, saved memories, manage memories, manage, reference saved memories, reference chat history',
    'what claude remembers, personal preferences, custom instructions, close, done, cancel, save, edit, delete',
    'delete all, forget, clear, new chat, log out, sign out, upgrade, help, back, on, off, enabled, disabled',
  ].flatMap((labels) => labels.split(', ')),
);
const BULLET = /^(?:[-*•·]|\d+[.)])\s+/;
const DATE_LINE = /^(?:updated|added|created|last used)\b/i;

function isMemory(line: string): boolean {
  if (line.length < 8 || CHROME.has(line.toLowerCase().replace(/[.:]$/, ''))) return false;
  return line.length >= 40 || !DATE_LINE.test(line);
}

export function stripPageChrome(text: string): string {
  return text
    .split('\n')
    .map((line) => line.trim().replace(BULLET, '').trim())
    .filter(isMemory)
    .join('\n');
}
