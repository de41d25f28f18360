// For showing an answer: its web addresses, its lead, and the figures worth highlighting.
import { isWebLink } from '../text/web-link.ts';

const LEAD_MAX = 120;

const DOMAINS = `com org net io ai co dev app gov edu int mil uk us ca de fr es it nl se no dk fi pl ru cn jp kr in
  au nz br mx ar za eg sa ae tr ch at be pt gr ie cz info biz me tv cc xyz tech online site shop blog cloud news`;
/** The last are marks that keep an address apart from the Arabic around it. */
const ADDRESS_CHARACTER = String.raw`[^\s<>()[\]{}"'\u2066-\u2069]`;
// Labels are bounded as real host names are, which keeps the search linear on a long word.
const LABEL = '[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?';
const BARE_HOST = String.raw`(?<![a-z0-9])(?:${LABEL}\.){1,32}(?:${DOMAINS.split(/\s+/).join('|')})\b`;
const ADDRESS = new RegExp(
  String.raw`(?:https?://|www\.)${ADDRESS_CHARACTER}+|${BARE_HOST}(?:/${ADDRESS_CHARACTER}*)?`,
  'gi',
);
const SENTENCE_PUNCTUATION = /[.,;:!?»]/;

const UNITS = 'hrs|hr|min|sec|ms|kg|km|cm|mm|mb|gb|tb|kb|am|pm';
const CLOCK_TIME = String.raw`\b\d{1,2}:\d{2}(?::\d{2})?(?: ?[apAP]\.?[mM]\b\.?)?`;
const AMOUNT = String.raw`[$£€¥₹]\s?\d[\d,]*(?:[.,]\d+)?`;
const UNIT = String.raw`%|(?:°[CF]|[A-Z]{3,4}|${UNITS}|${UNITS.toUpperCase()})\b`;
const NUMBER = String.raw`\b\d[\d,]*(?:\.\d+)?(?:\s?(?:${UNIT}))?`;
const VALUE = new RegExp(`(${CLOCK_TIME}|${AMOUNT}|${NUMBER})`);

export interface LinkRun {
  text: string;
  /** Null for plain text. */
  href: string | null;
}

/** The runs, joined, give the text back. */
export function linkify(source: string | null | undefined): LinkRun[] {
  const text = source ?? '';
  const runs: LinkRun[] = [];
  let done = 0;
  for (const match of text.matchAll(ADDRESS)) {
    let end = match.index + match[0].length;
    while (SENTENCE_PUNCTUATION.test(text.charAt(end - 1))) end--;
    const link = text.slice(match.index, end);
    if (match.index > done) runs.push({ text: text.slice(done, match.index), href: null });
    runs.push({ text: link, href: isWebLink(link) ? link : `https://${link}` });
    done = end;
  }
  if (done < text.length) runs.push({ text: text.slice(done), href: null });
  return runs;
}

/**
 * The first line, or the first sentence of a long first line, and everything after it.
 * @public Nothing calls it yet
 */
export function splitAnswer(text: string | null | undefined): { lead: string; rest: string } {
  const [firstLine = '', ...others] = (text ?? '').trim().split('\n');
  const lead = firstLine.trim();
  const rest = others.join('\n').trim();
  const sentenceEnd = lead.length > LEAD_MAX ? lead.search(/[.!?]\s/) : -1;
  if (sentenceEnd < 1) return { lead, rest };
  const remainder = lead.slice(sentenceEnd + 1).trim();
  return { lead: lead.slice(0, sentenceEnd + 1), rest: rest ? `${remainder}\n${rest}` : remainder };
}

/**
 * Marks clock times, amounts and numbers with their units. The runs, joined, give the text back.
 * @public Nothing calls it yet
 */
export function highlightValues(text: string | null | undefined): { text: string; value: boolean }[] {
  return (text ?? '')
    .split(VALUE)
    .map((piece, index) => ({ text: piece, value: index % 2 === 1 }))
    .filter((run) => run.text !== '');
}
