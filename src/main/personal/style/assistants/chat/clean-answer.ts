// An assistant's answer without what stands around it, and what it turns out to be.
import { type Said, said } from '../../../../../shared/language/said.ts';
import { either } from '../../../../../shared/text/phrases.ts';
import { collapseSpaces, countMatches } from '../../../../../shared/text/strings.ts';

/** A shorter answer is read again, and may be a refusal. */
const SHORT_ANSWER_CHARS = 400;
const FEW_FACTS = 3;
const MAX_INTRO_CHARS = 400;
const MAX_NOTICE_CHARS = 160;

const HEADING = /^#{1,3}\s/m;
const FACT_LINE = /^\s*(?:[-*•]|\d+[.)])[^\S\n]+\S/gm;
const WHOLE_FENCE = /^```[a-z]*\n([^]*?)\n```\s*$/i;
const MARKDOWN_FENCE = /^```(?:markdown|md)?[^\S\n]*\n([^]*?)^```/im;
const SPEAKER = /^(?:chatgpt|claude|gemini) said:?\s*/i;

/** How many bullet lines there are. */
export function factLines(text: string): number {
  return countMatches(text, FACT_LINE);
}

/** A document that was wrapped in a code block. */
function unfenced(text: string): string {
  const whole = WHOLE_FENCE.exec(text)?.[1];
  if (whole !== undefined && !whole.includes('\n```')) return whole.trim();
  const inner = MARKDOWN_FENCE.exec(text)?.[1] ?? '';
  return HEADING.test(inner) && inner.length > 0.6 * text.length ? inner.trim() : text;
}

function withoutIntro(text: string): string {
  const heading = HEADING.exec(text)?.index ?? 0;
  return heading > 0 && heading < MAX_INTRO_CHARS ? text.slice(heading) : text;
}

export function cleanAnswer(text: string): string {
  const answer = unfenced(text.replace(/\r\n?/g, '\n').trim()).replace(SPEAKER, '');
  return withoutIntro(answer)
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

export function suspiciouslyShort(text: string): boolean {
  return text.trim().length < SHORT_ANSWER_CHARS && factLines(text) < FEW_FACTS;
}

const SITE_REFUSAL = new RegExp(
  either(
    String.raw`you['’]?ve (?:hit|reached|used up) (?:your|the|our) (?:\S+ )?(?:limit|cap|quota)`,
    '(?:usage|message|rate|daily|hourly|plan) (?:limit|cap)|limit (?:reached|exceeded)|too many (?:requests|messages)',
    String.raw`try again (?:later|tomorrow|after|in \d)|come back (?:later|tomorrow|(?:at|in) \d)`,
    'something went wrong|an error occurred|network error|error generating|error in (?:the )?message stream',
    '(?:at|over) capacity|capacity constraints|unusual activity|upgrade to|upgrade your plan',
  ),
  'i',
);

/** A notice that stands in place of an answer, such as that a limit was reached. */
export function siteRefusal(text: string): string | null {
  const notice = collapseSpaces(text);
  const isNotice = notice && notice.length <= SHORT_ANSWER_CHARS && factLines(text) < FEW_FACTS;
  return isNotice && SITE_REFUSAL.test(notice) ? notice : null;
}

export function refusalMessage(label: string, notice: string): Said {
  const words = notice.length > MAX_NOTICE_CHARS ? `${notice.slice(0, MAX_NOTICE_CHARS - 3)}…` : notice;
  return said('{label} did not answer — it said "{words}". Nothing was imported from it; try again later.', {
    label,
    words,
  });
}

interface PickedAnswer {
  markdown: string;
  via: 'copy' | 'page';
}

/** The copy button gives the site's own Markdown, but sometimes only a part of it. */
export function pickAnswer(pageText: string, copiedText: string | null): PickedAnswer {
  const page = pageText.trim();
  const copy = (copiedText ?? '').replace(/\r\n?/g, '\n').trim();
  const isWhole = factLines(copy) >= factLines(page) && copy.length >= 0.8 * page.length;
  return copy && (!page || isWhole) ? { markdown: copy, via: 'copy' } : { markdown: page, via: 'page' };
}
