// Reads Google's AI Mode page: an answer that is written while the page is watched, with its sources under it.
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { either, openingWords, wholeText } from '../../../../shared/text/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { isGoogleHost, listSources, type SourceLink } from './sources.ts';

export const AI_MODE_BUDGET_MS = 14_000;
export const AI_MODE_POLL_MS = 800;
const MIN_ANSWER_CHARS = 160;
const MAX_ANSWER_CHARS = 5000;
/** A line of fewer is a mark or a number of the page's own. */
const MIN_LINE_CHARS = 3;
/** A longer page says more than that something is missing. */
const REFUSAL_PAGE_CHARS = 1500;

const AI_MODE = '50';

type BlockKind = 'consent' | 'captcha' | 'signin' | 'unavailable';

export interface Block {
  kind: BlockKind;
  /** For the log. */
  why: string;
}

export interface PageRead {
  url: string;
  text: string;
}

export interface AiModeRead {
  state: 'blocked' | 'answer' | 'streaming' | 'empty';
  answer: string;
  /** The page says that the answer is finished. */
  done: boolean;
  /** The page says that it is still at work. */
  working: boolean;
  blocked?: BlockKind;
  why: string;
}

/** What Google prints under a finished answer. */
const DISCLAIMER =
  'ai responses may include mistakes|ai-generated responses may|generative ai is experimental';
const DONE = new RegExp(either(DISCLAIMER), 'i');

/** Lines of the page around the answer. */
const INTERFACE_LABEL = wholeText(
  'ai mode|all|(?:short )?videos|images|news|shopping|forums|web|books|maps|flights|finance|more|tools|sign in',
  'search labs|google apps|google account.*|(?:quick )?settings|filters and topics',
  'accessibility (?:help|feedback|links)|skip to (?:main )?content|ask anything|ask a follow[\\s-]up.*|learn more',
  '(?:send )?feedback|share|copy|copied|(?:good|bad) response|thumbs (?:up|down)|show (?:more|all|less)',
  'view (?:more|all|related links)|privacy|terms|help|delete|new (?:thread|chat|search)|start new search|history',
  'upload (?:an? )?(?:image|file)|microphone|search (?:by|with) (?:your )?(?:voice|image)|dismiss',
  String.raw`opens in (?:a )?new (?:tab|window)|\d+ sites?|\+\s*\d+|(?:all )?sources|source`,
  'related (?:links|searches)|people also ask',
  `.*(?:${DISCLAIMER}).*`,
);

const ELLIPSIS = String.raw`(?:\.\.\.|…)`;
const PROGRESS_LINE = wholeText(
  String.raw`(?:thinking|searching|generating|working on it|just a sec(?:ond)?)\s*${ELLIPSIS}?`,
  String.raw`(?:looking (?:at|for|through|into)|reading|kicking off|analy[sz]ing|searching for)\b.{0,50}${ELLIPSIS}`,
);

const CONSENT = /before you continue to google/i;
const ROBOT_CHECK = /unusual traffic from your computer network/i;
const SIGN_IN = new RegExp(either('sign in to (?:use|try|access|continue(?: to)?) ai mode'), 'i');
const NOT_OFFERED = new RegExp(
  either("ai mode (?:is not|isn'?t) (?:(?:currently )?available|supported)"),
  'i',
);
const NOT_HERE = new RegExp(either('not available in your (?:country|region|language)'), 'i');
const NAMES_AI_MODE = /\bAI Mode\b/i;

const REST_MINUTES: Partial<Record<string, number>> = {
  unavailable: 360,
  consent: 30,
  signin: 30,
  captcha: 30,
};
const REST_AFTER_TWO_FAILURES = 10;

export function aiModeUrl(question: string): string {
  return `${outsideAddress('googleSearch')}?udm=${AI_MODE}&q=${encodeURIComponent(question.trim())}`;
}

/** Null when nothing stands between the program and the answer. */
export function aiModeBlocked(url: string, text: string, question = ''): Block | null {
  const { hostname = '', pathname = '', searchParams } = URL.parse(url) ?? {};
  const isOn = (label: string) =>
    hostname.startsWith(`${label}.google.`) && isGoogleHost(hostname.slice(label.length + 1));
  // An answer about these very words, or with them in it, is no refusal.
  const says = (words: RegExp) => words.test(text) && !words.test(question) && !DONE.test(text);

  if (isOn('consent') || says(CONSENT))
    return { kind: 'consent', why: 'Google is showing its cookie consent page' };
  if (pathname.split('/').includes('sorry') || says(ROBOT_CHECK))
    return { kind: 'captcha', why: 'Google is asking to prove this is not a robot' };
  if (isOn('accounts') || says(SIGN_IN))
    return { kind: 'signin', why: 'AI Mode wants the user signed in to Google' };
  if (says(NOT_OFFERED) || (text.length < REFUSAL_PAGE_CHARS && says(NOT_HERE)))
    return { kind: 'unavailable', why: 'AI Mode is not available for this account or region' };
  const isSearch = isGoogleHost(hostname) && /^\/search(?:\/|$)/.test(pathname);
  if (isSearch && !searchParams?.getAll('udm').includes(AI_MODE))
    return { kind: 'unavailable', why: 'Google redirected to its ordinary results page' };
  return null;
}

function linesOf(text: string): string[] {
  return text.split(/\r?\n/).map(collapseSpaces);
}

/** The page's text without everything that is not the answer. */
export function aiAnswerText(text: string, question = ''): string {
  const asked = plainWords(question);
  const isAnswer = (line: string) =>
    line.length >= MIN_LINE_CHARS &&
    !INTERFACE_LABEL.test(line) &&
    !PROGRESS_LINE.test(line) &&
    !(asked && plainWords(line) === asked);
  return linesOf(text)
    .filter((line) => !line || isAnswer(line))
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function readAiMode({ url, text }: PageRead, question = ''): AiModeRead {
  const block = aiModeBlocked(url, text, question);
  if (block)
    return { state: 'blocked', answer: '', done: false, working: false, blocked: block.kind, why: block.why };

  const working = linesOf(text).some((line) => PROGRESS_LINE.test(line));
  const answer = aiAnswerText(text, question);
  if (answer.length >= MIN_ANSWER_CHARS) {
    const isFinished = DONE.test(text);
    const why = isFinished ? 'finished' : 'still writing';
    return { state: 'answer', answer, done: isFinished && !working, working, why };
  }
  const found = { answer, done: false, working };
  return working || NAMES_AI_MODE.test(text)
    ? { ...found, state: 'streaming', why: 'AI Mode has not written enough yet' }
    : { ...found, state: 'empty', why: 'the page has nothing that looks like an answer' };
}

/** Also once the answer stands still between two readings. */
export function answerIsFinal({ state, done, working, answer }: AiModeRead, previousAnswer: string): boolean {
  return state === 'answer' && (done || (!working && answer === previousAnswer));
}

/** How long AI Mode is left alone after so many failures in a row. */
export function aiModeCooldownMs(kind: string, failures = 1): number {
  return (REST_MINUTES[kind] ?? (failures > 1 ? REST_AFTER_TWO_FAILURES : 0)) * MINUTE_MS;
}

/**
 * Whether Google has listed pages instead of writing an answer: the text begins with the title of one, and lacks what
 * stands under an answer.
 */
export function listsPages({ answer, done }: AiModeRead, sources: readonly SourceLink[]): boolean {
  if (done) return false;
  const titles = new Set(sources.map(({ title }) => title));
  const lines = linesOf(answer);
  const first = lines.findIndex((line) => titles.has(line));
  return first >= 0 && lines.slice(0, first).join(' ').length < MIN_OVERVIEW_CHARS;
}

/** The research ledger reads the sources from this text, so its form is fixed. */
export function renderAiAnswer(
  question: string,
  answer: string,
  sources: readonly SourceLink[],
  partial = false,
): string {
  const unfinished = partial ? ' (it was still writing when read — the end may be missing)' : '';
  const isLong = answer.length > MAX_ANSWER_CHARS;
  return [
    `Google AI Mode answered "${question}"${unfinished}, written from the sources listed under it:`,
    isLong ? `${cutText(answer, MAX_ANSWER_CHARS).trimEnd()} …` : answer,
    sources.length > 0 ? listSources(sources) : '(no source links could be read from the page)',
    "This is Google's AI summary. For a figure the user will act on — a price, a date, a setting — page.read the source before relying on it. For HOW to do something, follow these steps in the user's own app or browser.",
  ].join('\n\n');
}

const OVERVIEW_HEAD = wholeText('ai overview|(?:search )?assist');
const OVERVIEW_END = wholeText(
  'show (?:more|all)|people also ask|learn more|feedback|sources?|web results|top stories|videos|related searches',
);
const OVERVIEW_DISCLAIMER = openingWords('ai responses may include mistakes|generative ai is experimental');
const MIN_OVERVIEW_CHARS = 80;
const OVERVIEW_CHARS = 1500;

/** The summary that an ordinary results page may carry, or the empty text. */
export function aiOverviewIn(text: string): string {
  const lines = linesOf(text);
  const start = lines.findIndex((line) => OVERVIEW_HEAD.test(line));
  if (start < 0) return '';
  const taken: string[] = [];
  let chars = 0;
  for (const line of lines.slice(start + 1)) {
    if (chars >= OVERVIEW_CHARS || OVERVIEW_END.test(line) || OVERVIEW_DISCLAIMER.test(line)) break;
    if (line.length < MIN_LINE_CHARS) continue;
    taken.push(line);
    chars += line.length + 1;
  }
  const overview = cutText(taken.join('\n'), OVERVIEW_CHARS).trim();
  return overview.length < MIN_OVERVIEW_CHARS ? '' : overview;
}
