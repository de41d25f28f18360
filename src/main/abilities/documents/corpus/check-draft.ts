// Holds a draft to its sources: its quotations, its citations and its figures.
import { counted, escapeRegExp, splitWords } from '../../../../shared/text/strings.ts';
import type { Corpus } from './corpus.ts';
import { normalised, pagesToSearch } from './find.ts';

const MIN_QUOTE_WORDS = 4;
const CITATION_REACH = 200;
const SHOWN_QUOTE_CHARS = 120;

const PAGE_WORD = String.raw`(?:(?:page|pg|pp|p)\.?\s*)?`;
/** Where several folders were searched, each stands before the file: "[Acme, S1 p2]". */
const CITATION = new RegExp(String.raw`\[(?:[^\[\]]+,)?\s*(S\d+)(?:\s*,\s*|\s+)${PAGE_WORD}(\d+)\s*\]`, 'gi');
/** Short ones match too, so that their closing mark is not taken for an opening one. */
const QUOTATION = /["\u201C]([^"\u201D\r\n]{1,400})["\u201D]/g;
const FIGURE = /[$€£]?\d(?:[\d,]*\d)?(?:\.\d+)?\s?%?/g;
const RESULT = new RegExp(String.raw`[×x*+/÷−-]\s*${FIGURE.source}[^=\n]{0,40}=\s*(${FIGURE.source})`, 'g');
const THOUSANDS_COMMA = /(?<=\d),(?=\d{3}\b)/g;
const YEAR = /^(?:19|20)\d\d$/;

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
  citations: Citation[];
  quotes: QuoteCheck[];
  /** Citations of a source or a page that does not exist. */
  dangling: Citation[];
  ok: boolean;
  summary: string;
}

type Page = Omit<Citation, 'at'> & { text: string };

const sourceOf = (corpus: Corpus, id: string) => corpus.sources.find((source) => source.id === id);

function checkQuote(
  quote: string,
  at: number,
  citations: readonly Citation[],
  pages: readonly Page[],
): QuoteCheck {
  const near = citations.filter((citation) => Math.abs(citation.at - at) < CITATION_REACH);
  const cited = near.find((citation) => citation.at >= at) ?? near.at(-1) ?? null;
  const words = normalised(quote);
  const holding = pages.filter(({ text }) => text.includes(words));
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
  return { citations, quotes, dangling, ok, summary: summarise(citations.length, quotes, dangling.length) };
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

/** A short one needs its sign: the 3 of a clause, or of "3 months", is no "3%". In a table the sign may stand above. */
function isIn(known: string, figure: string, bare: string): boolean {
  const number = String.raw`(?<![\d.])${escapeRegExp(bare)}(?!\d)`;
  const [sign = ''] = /[%$€£]/.exec(figure) ?? [];
  if (!sign || bare.length >= 3) return new RegExp(number).test(known);
  const signs = sign === '%' ? String.raw`%|٪|per\s?cent` : escapeRegExp(sign);
  return new RegExp(
    String.raw`(?:${signs})\s?${number}|${number}\s?(?:${signs})|\|\s*${number}\s*(?:\||$)`,
    'im',
  ).test(known);
}

const bareFigure = (figure: string) => figure.replace(/[^\d.]/g, '');

/** Whoever shows the sum has worked the figure out, and what it is made of is tested by itself. */
function workedOut(draft: string): Set<string> {
  return new Set(Array.from(draft.matchAll(RESULT), ([, figure = '']) => bareFigure(figure)));
}

/**
 * The draft's figures, as it writes them, that no source has and that no sum gives. Small plain numbers and years are not
 * tested.
 */
export function unsupportedFigures(draft: string, corpus: Corpus): string[] {
  const known = corpus.sources
    .flatMap(({ pages }) => pages)
    .join('\n')
    .replace(THOUSANDS_COMMA, '');
  const tested = workedOut(draft);
  return (draft.replace(CITATION, ' ').match(FIGURE) ?? [])
    .map((figure) => figure.trim())
    .filter((figure) => {
      const bare = bareFigure(figure);
      if (!(bare.length >= 3 || /[.%$€£]/.test(figure)) || YEAR.test(bare) || tested.has(bare)) return false;
      tested.add(bare);
      return !isIn(known, figure, bare.replace(/\.0+$/, ''));
    });
}
