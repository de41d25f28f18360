// The facts behind a report, kept in a small file beside it, so that a video is planned from them and not from the
// document again.
import { basename, dirname, extname, join, parse } from 'node:path';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import {
  asList,
  asRecord,
  asString,
  isFiniteNumber,
  isOneOf,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { KINDS, type Fact } from '../../../../shared/video/fact.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { isFolder, statOrNull } from '../../../core/store/file-facts.ts';
import { readJsonFile } from '../../../core/store/stored-json.ts';
import { REPORT_CONCLUSION } from '../facts/conclusions.ts';
import { splitFact } from '../facts/fact-lines.ts';
import { dedupeFacts, renumber, sourceName } from '../facts/fact-lists.ts';
import { factsFromText } from '../facts/from-text.ts';
import { formatPlain, numbersIn, sameNumber } from '../facts/numbers.ts';
import { clean, FACT_TEXT_MAX } from '../facts/one-line.ts';
import type { DigestOptions } from '../reading/digest.ts';
import { textToFacts } from '../reading/text-to-facts.ts';

const MAX_SOURCES = 12;
const MAX_SUMMARY_POINTS = 5;
const NAMED_SOURCES = 3;
const ENDING = '.research.json';
const FOLDER_FILE = 'research.json';

const FIRST_HEADING = /^#\s+(.+)$/m;
const ADDRESS = /https?:\/\/[^\s)>\]"']+/g;
const LINK = /\[([^[\]]*)\]\([^()]*\)/g;
const FOOTNOTE_MARK = /\[\^?\d+\]/g;

type SidecarFact = Pick<Fact, 'kind' | 'text' | 'value' | 'unit' | 'author'>;

interface SidecarEntity {
  /** "-" for statements about nothing in particular. */
  name: string;
  category?: string;
  facts: SidecarFact[];
}

export interface ResearchSidecar {
  v: 1;
  title: string;
  /** What it covers, such as "3 items". */
  scope?: string;
  /** "YYYY-MM-DD" */
  date?: string;
  sources: string[];
  entities: SidecarEntity[];
  summary_points: string[];
  /** The file name of the report that it describes. */
  report?: string;
}

type SidecarInfo = Pick<ResearchSidecar, 'title' | 'scope' | 'date' | 'report'> & { sources?: string[] };

export function factsToSidecar(
  facts: readonly Fact[],
  { title, scope, date, sources = [], report }: SidecarInfo,
): ResearchSidecar {
  const entities = new Map<string, SidecarEntity>();
  const points: string[] = [];
  for (const { kind, text, entity: about, tags, value, unit, author } of facts) {
    if (kind === 'meta') continue;
    if (tags?.includes('summary') || (about === '-' && REPORT_CONCLUSION.test(text))) {
      points.push(text);
      continue;
    }
    const name = about || '-';
    const entity = entities.get(name) ?? { name, facts: [] };
    entities.set(name, entity);
    entity.facts.push({
      kind,
      text,
      ...(value !== undefined && { value }),
      ...(unit && { unit }),
      ...(author && { author }),
    });
  }
  const fallback = facts.find(({ text }) => REPORT_CONCLUSION.test(text));
  if (points.length === 0 && fallback) points.push(fallback.text);
  return {
    v: 1,
    title,
    ...(scope && { scope }),
    ...(date && { date }),
    sources: sources.slice(0, MAX_SOURCES),
    entities: [...entities.values()],
    summary_points: points.slice(0, MAX_SUMMARY_POINTS),
    ...(report && { report }),
  };
}

export interface MarkdownInfo {
  title?: string;
  /** The path of the report. */
  report?: string;
  date?: string;
}

export function markdownToSidecar(
  markdown: string,
  { title, report, date }: MarkdownInfo = {},
): ResearchSidecar {
  const body = markdown.replace(LINK, '$1').replace(ADDRESS, '').replace(FOOTNOTE_MARK, '');
  const facts = factsFromText(body);
  const named = new Set(facts.map(({ entity }) => entity).filter((entity) => entity !== '-'));
  const heading = FIRST_HEADING.exec(markdown)?.[1]?.trim();
  return factsToSidecar(facts, {
    title: title ?? heading ?? (report === undefined ? 'Report' : parse(report).name),
    ...(named.size > 1 && { scope: `${named.size} items` }),
    date,
    sources: [...new Set(markdown.match(ADDRESS))],
    ...(report !== undefined && { report: basename(report) }),
  });
}

export async function sidecarFromResearch(
  title: string,
  text: string,
  sources: string[],
  options: DigestOptions = {},
): Promise<ResearchSidecar> {
  const { facts } = await textToFacts(text, options);
  return factsToSidecar(facts, { title, date: utcDayKey(Date.now()), sources });
}

function sidecarPathFor(report: string): string {
  const { dir, name } = parse(report);
  return join(dir, `${name}${ENDING}`);
}

/** What its fields hold is read with care: anyone may have written the file. */
export function isSidecar(value: unknown): value is ResearchSidecar {
  return isRecord(value) && typeof value.title === 'string' && Array.isArray(value.entities);
}

export function readSidecar(path: string): ResearchSidecar | null {
  const reading = readJsonFile(path, isSidecar);
  return reading.state === 'ok' ? reading.value : null;
}

const isJson = (path: string) => extname(path).toLowerCase() === '.json';

/** `target` is a report, a folder, or the file itself. Gives the path that was written. */
export function writeSidecar(target: string, sidecar: ResearchSidecar): string {
  const path = isJson(target)
    ? target
    : isFolder(target)
      ? join(target, FOLDER_FILE)
      : sidecarPathFor(target);
  writeFileAtomic(path, JSON.stringify(sidecar, null, 2));
  return path;
}

/** A sidecar of "sales.docx" says nothing of "sales.xlsx", nor of what was written into the report since. */
function describes(sidecar: string, report: string): boolean {
  const named = asString(readSidecar(sidecar)?.report);
  const written = statOrNull(sidecar)?.mtimeMs ?? 0;
  const changed = statOrNull(report)?.mtimeMs ?? 0;
  return written >= changed && (!named || named.toLowerCase() === basename(report).toLowerCase());
}

/** The research behind a report, or null when there is none that still holds. */
export function findSidecar(report: string): string | null {
  const beside = sidecarPathFor(report);
  if (statOrNull(beside) && describes(beside, report)) return beside;
  const shared = join(dirname(report), FOLDER_FILE);
  return readSidecar(shared) && describes(shared, report) ? shared : null;
}

function metaTexts(sidecar: ResearchSidecar): string[] {
  const title = clean(sidecar.title);
  const scope = clean(sidecar.scope);
  const both = [title, scope].filter(Boolean).join(': ');
  const date = clean(sidecar.date);
  const sources = asList(sidecar.sources).map(clean).filter(Boolean).slice(0, NAMED_SOURCES);
  const entities = sidecar.entities.length;
  return [
    both.length > FACT_TEXT_MAX ? scope || title : both,
    date && `Date: ${date}`,
    sources.length > 0 ? `Source: ${sources.map(sourceName).join(', ')}` : '',
    entities > 1 ? `Covers ${entities} items` : '',
  ];
}

function storedFact(stored: unknown, entity: string, category: string): Fact {
  const { kind: given, value, ...fields } = asRecord(stored);
  const kind = isOneOf(given, KINDS) ? given : 'claim';
  const [unit, author] = [clean(fields.unit), clean(fields.author)];
  let text = clean(fields.text);
  if (kind === 'num' && isFiniteNumber(value) && !numbersIn(text).some((number) => sameNumber(number, value)))
    text = [text, `${formatPlain(value)}${unit && ` ${unit}`}`].filter(Boolean).join(': ');
  return {
    id: '',
    entity,
    kind,
    text,
    ...(isFiniteNumber(value) && { value }),
    ...(unit && { unit }),
    ...(author && { author }),
    ...(category && { tags: [`category:${category}`] }),
  };
}

function entityFacts(entity: unknown): Fact[] {
  const { name: written, category: given, facts } = asRecord(entity);
  const name = clean(written) || '-';
  const category = clean(given);
  const definition: Fact = {
    id: '',
    entity: name,
    kind: 'def',
    text: `Category: ${category}`,
    tags: [`category:${category}`],
  };
  return [
    ...(category ? [definition] : []),
    ...asList(facts).map((fact) => storedFact(fact, name, category)),
  ];
}

function summaryFacts(points: readonly string[]): Fact[] {
  return points.map((text, at) => ({
    id: '',
    entity: '-',
    kind: numbersIn(text).length > 0 ? 'num' : 'claim',
    text,
    tags: at === points.length - 1 ? ['summary', 'common_thread'] : ['summary'],
  }));
}

export function sidecarToFacts(sidecar: ResearchSidecar): Fact[] {
  const facts = [
    ...metaTexts(sidecar).map((text): Fact => ({ id: '', entity: '-', kind: 'meta', text })),
    ...sidecar.entities.flatMap(entityFacts),
    ...summaryFacts(asList(sidecar.summary_points).map(clean).filter(Boolean)),
  ];
  return renumber(dedupeFacts(facts.flatMap(splitFact)));
}
