// Builds a word-for-word Google search with its site, dates and language.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';

const MAX_PAGE = 10;
const RESULTS_PER_PAGE = 10;
const [FIRST_YEAR, LAST_YEAR] = [1990, 2100];
const LANGUAGE = /^[a-z]{2,3}(?:-[a-z]{2})?$/i;

export interface ExactSearch {
  query: string;
  site: string;
  after: string;
  before: string;
  lang: string;
  page: number;
}

type ExactPlan = { ok: true; query: string; url: string; page: number } | { ok: false; why: string };

/** The trimmed text when it is a year, a month or a day that there is, else null. */
export function searchDate(text: string): string | null {
  const date = text.trim();
  const [, year = '', month = '01', day = '01'] = /^(\d{4})(?:-(\d\d)(?:-(\d\d))?)?$/.exec(date) ?? [];
  if (Number(year) < FIRST_YEAR || Number(year) > LAST_YEAR) return null;
  const written = `${year}-${month}-${day}`;
  const parsed = new Date(`${written}T00:00:00Z`);
  // A day past the month's end is carried into the next month.
  return !Number.isNaN(parsed.getTime()) && parsed.toISOString().startsWith(written) ? date : null;
}

/** The bare host and path. */
function siteOperand(text: string): string {
  return text
    .trim()
    .replace(/^site:/i, '')
    .replace(/^[a-z]+:\/\//i, '')
    .replace(/[?#].*$/s, '')
    .replace(/(?<!\/)\/+$/, '');
}

function dateProblem({ after, before }: ExactSearch): string | null {
  for (const [name, value] of Object.entries({ after, before })) {
    if (value.trim() && !searchDate(value))
      return `"${name}" must be a date written YYYY-MM-DD (or YYYY, YYYY-MM), not "${value}"`;
  }
  const [from, to] = [after.trim(), before.trim()];
  return from && to && from > to ? `"after" (${from}) is later than "before" (${to})` : null;
}

function languageCode(lang: string): string {
  const [language = '', region = ''] = lang.toLowerCase().split('-');
  return language === 'zh' && region ? `zh-${region.toUpperCase()}` : language.slice(0, 2);
}

export function buildExactSearch(request: ExactSearch): ExactPlan {
  const asked = collapseSpaces(request.query);
  if (!asked) return { ok: false, why: 'what should I search for?' };
  const terms = [asked];
  const holds = (operand: string) => asked.toLowerCase().includes(operand.toLowerCase());

  if (request.site.trim()) {
    const site = siteOperand(request.site);
    if (!site || /\s/.test(site))
      return { ok: false, why: `"${request.site}" is not a site — pass a domain like linkedin.com` };
    if (!holds(`site:${site}`)) terms.push(`site:${site}`);
  }
  const problem = dateProblem(request);
  if (problem) return { ok: false, why: problem };
  for (const name of ['after', 'before'] as const) {
    const date = request[name].trim();
    if (date && !holds(`${name}:`)) terms.push(`${name}:${date}`);
  }

  const lang = request.lang.trim();
  if (lang && !LANGUAGE.test(lang))
    return { ok: false, why: `"lang" is a language code like "ar" or "en", not "${lang}"` };
  const query = terms.join(' ');
  const page = clamp(Math.floor(request.page) || 1, 1, MAX_PAGE);
  const options = [
    `q=${encodeURIComponent(query)}`,
    'tbs=li:1&hl=en&pws=0',
    ...(lang ? [`lr=lang_${languageCode(lang)}`] : []),
    ...(page > 1 ? [`start=${(page - 1) * RESULTS_PER_PAGE}`] : []),
  ];
  return { ok: true, query, page, url: `${outsideAddress('googleSearch')}?${options.join('&')}` };
}
