// Holds a draft to its sources: its quotations and its citations.
import { searchForm } from '../../../../shared/language/search.ts';
import { counted, splitWords } from '../../../../shared/text/strings.ts';
import { CITATION } from './citations.ts';
import type { Corpus } from './corpus.ts';
import { pagesToSearch } from './find.ts';

const MIN_QUOTE_WORDS = 4;
const CITATION_REACH = 200;
const SHOWN_QUOTE_CHARS = 120;

/** Short ones match too, so that their closing mark is not taken for an opening one. */
const QUOTATION = /["\u201C]([^"\u201D\r\n]{1,400})["\u201D]/g;

interface Citation {
  source: string;
  page: number;
  /** Its offset in the draft. */
  at: number;
}

interface QuoteCheck {
  quote: string;
  cited: Citation | null;
  found: Citation | null;
  verdict: 'verified' | 'wrong-page' | 'uncited' | 'not-found';
}

export interface DraftReport {
  quotes: QuoteCheck[];
  /** Citations of a source or a page that does not exist. */
  dangling: Citation[];
  ok: boolean;
  summary: string;
}

type Page = Omit<Citation, 'at'> & { text: string };

const sourceOf = (corpus: Corpus, id: string) => corpus.sources.find((source) => source.id === id);

const LEFT_OUT = /\s*\[?(?:…|\.{3})\]?\s*/;

/** Without the words that "…" leaves out, and the comma or full stop of the draft's own sentence. */
function quotedWords(quote: string): string[] {
  const pieces = searchForm(quote).split(LEFT_OUT);
  return pieces.map((piece) => piece.replace(/[.,;:!?]$/, '')).filter(Boolean);
}

function checkQuote(
  quote: string,
  at: number,
  citations: readonly Citation[],
  pages: readonly Page[],
): QuoteCheck {
  const near = citations.filter((citation) => Math.abs(citation.at - at) < CITATION_REACH);
  const cited = near.find((citation) => citation.at >= at) ?? near.at(-1) ?? null;
  const words = quotedWords(quote);
  const holding = pages.filter(({ text }) => words.every((piece) => text.includes(piece)));
  // Words that stand on several pages may be cited to any of them.
  const asCited = holding.find(({ source, page }) => source === cited?.source && page === cited.page);
  const where = asCited ?? holding[0];
  if (!where) return { quote, cited, found: null, verdict: 'not-found' };
  const verdict = asCited ? 'verified' : cited ? 'wrong-page' : 'uncited';
  return { quote, cited, found: { source: where.source, page: where.page, at }, verdict };
}

function summarise(citations: number, quotes: readonly QuoteCheck[], dangling: number): string {
  const having = (verdict: QuoteCheck['verdict']) =>
    quotes.filter((quote) => quote.verdict === verdict).length;
  const fault = (count: number, one: string, many: string, rest: string) =>
    count > 0 ? [`${counted(count, one, many)} ${rest}`] : [];
  const faults = [
    ...fault(
      having('not-found'),
      'quotation does',
      'quotations do',
      'not appear in any source — that text was not in the documents.',
    ),
    ...fault(dangling, 'citation points', 'citations point', 'at a source or page that does not exist.'),
    ...fault(having('wrong-page'), 'quotation is', 'quotations are', 'real but cited to the wrong page.'),
    ...fault(having('uncited'), 'quotation has', 'quotations have', 'no citation near them.'),
  ];
  const counts = `${counted(citations, 'citation')}, ${counted(quotes.length, 'checkable quotation')}.`;
  const sound =
    quotes.length > 0
      ? 'Everything quoted was found where it was cited.'
      : 'It quotes nothing, so no wording could be checked.';
  return `${counts} ${faults.join(' ') || sound}`;
}

export function checkDraft(draft: string, corpus: Corpus): DraftReport {
  const citations = Array.from(draft.matchAll(CITATION), ({ 1: source = '', 2: page, index }) => ({
    source: source.toUpperCase(),
    page: Number(page),
    at: index,
  }));
  const dangling = citations.filter(
    ({ source, page }) => page < 1 || page > (sourceOf(corpus, source)?.pages.length ?? 0),
  );
  const pages = corpus.sources.flatMap((source) =>
    pagesToSearch(source).map((text, index) => ({ source: source.id, page: index + 1, text })),
  );
  const quotes = [...draft.matchAll(QUOTATION)]
    .filter(([, quote = '']) => splitWords(quote).length >= MIN_QUOTE_WORDS)
    .map(({ 1: quote = '', index }) => checkQuote(quote.trim(), index, citations, pages));
  const ok = dangling.length === 0 && quotes.every(({ found }) => found);
  return { quotes, dangling, ok, summary: summarise(citations.length, quotes, dangling.length) };
}

function quoteFinding({ quote, found, verdict }: QuoteCheck, corpus: Corpus): string {
  const shown = `"${quote.length > SHOWN_QUOTE_CHARS ? `${quote.slice(0, SHOWN_QUOTE_CHARS)}…` : quote}"`;
  if (!found)
    return `- NOT IN ANY SOURCE: ${shown} — remove it, or replace it with words that are actually in the documents.`;
  const place = `${found.source} p${found.page}`;
  if (verdict === 'uncited') return `- NEEDS A CITATION: ${shown} is on ${place}. Add [${place}] after it.`;
  const name = sourceOf(corpus, found.source)?.name || found.source;
  return `- WRONG CITATION: ${shown} is on ${place} (${name}), not where you cited it. Fix the citation.`;
}

export function describeReport({ summary, quotes, dangling }: DraftReport, corpus: Corpus): string {
  const missingPages = dangling.map(({ source, page }) => {
    const pages = sourceOf(corpus, source)?.pages;
    return `- NO SUCH PAGE: [${source} p${page}] — ${pages ? `that source only has ${pages.length} pages.` : 'there is no such source.'}`;
  });
  const faulty = quotes.filter(({ verdict }) => verdict !== 'verified');
  return [summary, ...faulty.map((quote) => quoteFinding(quote, corpus)), ...missingPages].join('\n');
}
