// Reads the connected apps for a question, each by its own tool, all at the same time.
import { ASK_SERVICES, type AskService } from '../../../../shared/ask/services.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import {
  DAY_MS,
  localDayKey,
  midnightAfter,
  SECOND_MS,
  unlessAborted,
} from '../../../../shared/basics/time.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import { findTool } from '../../../agent/tools/registry.ts';
import { contextOutsideRun } from '../../../agent/tools/tool.ts';
import { logger } from '../../../core/log/logger.ts';
import type { DateRange } from '../../index/question/date-range.ts';
import { searchWords } from '../../index/question/services.ts';
import { type AppPassage, MAX_PASSAGE_CHARS, numberPassages, passagesFrom } from './passages.ts';
import type { AppSearchPlan } from './plan.ts';

const log = logger('meet:ask');

const PER_SERVICE_MS = 6 * SECOND_MS;
const MONTH_MS = 30 * DAY_MS;
const MAX_EVENTS = 12;
const GOOGLE_DOC = /^https:\/\/docs\.google\.com\/document\//;
const NOTION_ID = /\bid ([\da-f-]{32,36})/i;
const HAS_DATES = /\b(?:after|before|newer_than|older_than):/;

/** Those that a question can be looked up in now. */
export function connectedAskServices(): AskService[] {
  return ASK_SERVICES.filter(
    (service) => isConnected(service) || (service === 'drive' && isConnected('docs')),
  );
}

interface Search {
  plan: AppSearchPlan;
  range: DateRange | null;
  signal: AbortSignal;
}

/** Empty when the tool is missing or did not succeed. */
async function runTool(name: string, args: UnknownRecord, signal: AbortSignal): Promise<string> {
  const tool = findTool(name);
  if (!tool) return '';
  const { ok, text } = await tool.run(args, { ...contextOutsideRun(), signal });
  return ok ? text : '';
}

/** The first day after the period, which "last night" ends in the middle of. */
const dayAfter = ({ to }: DateRange) => localDayKey(midnightAfter(new Date(to), 1));
const gmailDay = (day: string) => day.replaceAll('-', '/');

function gmailQuery({ gmail, query }: AppSearchPlan, range: DateRange | null): string {
  const asked = gmail || query;
  // No mail has come on the days that a question about plans speaks of.
  const dates =
    range && range.from <= Date.now() && !HAS_DATES.test(asked)
      ? ` after:${gmailDay(localDayKey(new Date(range.from)))} before:${gmailDay(dayAfter(range))}`
      : '';
  return `${asked}${dates}`.trim() || 'in:inbox';
}

async function readGmail({ plan, range, signal }: Search): Promise<AppPassage[]> {
  const query = gmailQuery(plan, range);
  return passagesFrom('gmail', await runTool('gmail.messages', { action: 'list', query, limit: 6 }, signal));
}

async function readCalendar({ plan, range, signal }: Search): Promise<AppPassage[]> {
  const now = Date.now();
  const eventsFrom = (from: number, query = '') => {
    const period = {
      timeMin: localDayKey(new Date(range?.from ?? from)),
      timeMax: range ? dayAfter(range) : localDayKey(new Date(now + MONTH_MS)),
    };
    const args = { ...period, maxResults: MAX_EVENTS, ...(query && { query }) };
    return runTool('calendar.list', args, signal);
  };
  const query = searchWords(plan.query);
  let found = query && (await eventsFrom(now - MONTH_MS, query));
  // Without words to go by, the question is about what comes next.
  if (!query || found.trim().startsWith('No events')) found = await eventsFrom(now);
  return passagesFrom('calendar', found, MAX_EVENTS);
}

async function readSlack({ plan: { query }, signal }: Search): Promise<AppPassage[]> {
  if (!query) return [];
  return passagesFrom(
    'slack',
    await runTool('slack.messages', { action: 'search', query, limit: 6 }, signal),
  );
}

/** The passage with a whole document in place of its listing. */
function withContent(passage: AppPassage, content: string): AppPassage {
  if (!content.trim()) return passage;
  return { ...passage, text: cutText(`${passage.title}: ${content}`, MAX_PASSAGE_CHARS) };
}

async function readNotion({ plan: { query }, signal }: Search): Promise<AppPassage[]> {
  const found = passagesFrom(
    'notion',
    await runTool('notion.pages', { action: 'search', query, limit: 5 }, signal),
  );
  const reads = found.map(async (passage, at) => {
    const page = at < 2 ? NOTION_ID.exec(passage.text)?.[1] : undefined;
    if (!page) return passage;
    const content = await runTool('notion.pages', { action: 'read', page }, signal).catch(() => '');
    return withContent(passage, content);
  });
  return Promise.all(reads);
}

async function readDrive({ plan, signal }: Search): Promise<AppPassage[]> {
  const listing = await runTool('google.drive', { action: 'list', limit: 40 }, signal);
  const wanted = searchFor(searchWords(plan.query));
  const all = passagesFrom('drive', listing, Infinity);
  const isNamed = ({ title }: AppPassage) => wanted.countIn(searchForm(title)) > 0;
  const [first, ...others] = wanted.words.length > 0 ? all.filter(isNamed).slice(0, 4) : all.slice(0, 3);
  if (!first) return [];
  if (!first.url || !GOOGLE_DOC.test(first.url)) return [first, ...others];
  const content = await runTool('google.docs', { action: 'read', document: first.url }, signal).catch(
    () => '',
  );
  return [withContent(first, content), ...others];
}

const READERS: Record<AskService, (search: Search) => Promise<AppPassage[]>> = {
  gmail: readGmail,
  calendar: readCalendar,
  drive: readDrive,
  notion: readNotion,
  slack: readSlack,
};

/** None when it fails, is stopped or takes too long. */
async function readService(service: AskService, search: Omit<Search, 'signal'>, stop?: AbortSignal) {
  const startedAt = Date.now();
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), PER_SERVICE_MS);
  const signal = eitherSignal(limit.signal, stop);
  try {
    const found = await unlessAborted(READERS[service]({ ...search, signal }), signal, []);
    log.info(`${service}: ${found.length} item(s) in ${Date.now() - startedAt}ms`);
    return found;
  } catch (error) {
    log.warn(`${service} could not be read:`, error);
    return [];
  } finally {
    clearTimeout(timer);
  }
}

/** Never fails. */
export async function searchConnected(
  plan: AppSearchPlan,
  range: DateRange | null,
  signal?: AbortSignal,
): Promise<AppPassage[]> {
  const found = await Promise.all(
    plan.services.map((service) => readService(service, { plan, range }, signal)),
  );
  return numberPassages(found.flat());
}
