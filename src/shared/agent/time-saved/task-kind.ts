// What kind of task a run was, from its request and from the work that it did.
import type { WorkUnits } from './work-units.ts';

/** Of two kinds that score the same, the earlier wins. */
const TASK_KINDS = [
  'research',
  'writing',
  'outreach',
  'data',
  'scheduling',
  'browsing',
  'coding',
  'files',
  'quick',
] as const;
export type TaskKind = (typeof TASK_KINDS)[number];
type WorkKind = Exclude<TaskKind, 'quick'>;

export interface DoneWork {
  task: string;
  /** The tools of the steps that succeeded. */
  tools: readonly string[];
  units: WorkUnits;
}

/** Arabic words take prefixes, so they may stand anywhere. «المستندات» is the Documents folder. */
const says = (english: string, arabic: string) => new RegExp(String.raw`\b(?:${english})\b|${arabic}`, 'i');

const SAYS: Record<WorkKind, RegExp> = {
  coding: says(
    'code|coding|bug|repo|repository|function|refactor|compile|deploy|pull request|unit tests?|script that|claude code|codex|cursor',
    'كود|برمج',
  ),
  outreach: says(
    'outreach|reach out|cold (?:email|message|dm)s?|email (?:each|every|all|them)|message (?:each|every|all)|send (?:it |this )?to (?:each|every|all)|follow[ -]?ups?|newsletter|leads?',
    String.raw`تواصل مع|ابعت ل\s*(?:ال)?كل|ايميلات`,
  ),
  scheduling: says(
    'schedule|reschedule|meeting|calendar|book (?:an? )?(?:call|slot|meeting|appointment)|invite|appointment|availability',
    'ميعاد|اجتماع|معاد|كالندر|تقويم',
  ),
  data: says(
    'spreadsheet|sheet|csv|excel|xlsx|table|rows?|columns?|data entry|dataset|airtable|pivot',
    'جدول|شيت|اكسل|إكسل|بيانات',
  ),
  research: says(
    String.raw`research|find out|look into|compare|comparison|investigate|analy[sz]e|analysis|market|competitors?|sources|literature|report on|summari[sz]e (?:the|these|what)|what do (?:people|experts)|best \w+ for`,
    'ابحث|بحث|دوّر|دور على|قارن|تحليل|منافس',
  ),
  writing: says(
    'write|draft|document|doc|essay|article|report|proposal|blog|post|script|letter|memo|brief|outline|cover letter|bio|caption|newsletter|copy',
    'اكتب|إكتب|مقال|تقرير|مستند(?!ات)|سكريبت|بوست|منشور',
  ),
  browsing: says(
    'buy|order|shop|shopping|cart|checkout|price|cheapest|deal|book (?:a )?(?:flight|hotel|ticket|table)|reserve|amazon|noon|flight|hotel',
    'اشتري|اطلب|سعر|أرخص|ارخص|حجز|احجز',
  ),
  files: says(
    'organi[sz]e|tidy|clean up|rename|move (?:my|the|these|all)|sort (?:my|the) (?:files|folder|downloads)|folders?|downloads|desktop files|declutter',
    'رتب|نظّم|نظم|ملفات|فولدر',
  ),
};
const SAID_SCORE = 2;
const COUNTED_WORDS = 80;

/** Two points for doing it at all, and up to four more for how much. */
const forAmount = (applies: boolean, amount: number) => (applies ? 2 + Math.min(4, Math.floor(amount)) : 0);

function workScores({ tools, units }: DoneWork): Record<WorkKind, number> {
  const used = (...beginnings: string[]) =>
    tools.some((tool) => beginnings.some((start) => tool.startsWith(start)));
  return {
    coding: (used('code.') ? 4 : 0) + (units.codeJobs > 0 ? 2 : 0),
    outreach: forAmount(units.messagesSent >= 2, units.messagesSent),
    scheduling: units.events > 0 || used('calendar.create', 'calendar.update') ? 3 : 0,
    data: forAmount(units.rows > 0 || used('sheet.', 'google.sheets', 'airtable.'), units.rows / 10),
    research: forAmount(units.searches >= 2 || units.pagesRead >= 3, units.searches + units.pagesRead / 2),
    writing: forAmount(units.wordsWritten >= 150, units.wordsWritten / 400),
    files: forAmount(units.filesMoved >= 3, units.filesMoved / 10),
    browsing: used('page.', 'background.', 'tabs.') && !used('web.search') ? 1 : 0,
  };
}

function didCountedWork({
  searches,
  pagesRead,
  messagesSent,
  rows,
  events,
  filesWritten,
  filesMoved,
  codeJobs,
  wordsWritten,
}: WorkUnits): boolean {
  return (
    searches + pagesRead + messagesSent + rows + events + filesWritten + filesMoved + codeJobs > 0 ||
    wordsWritten >= COUNTED_WORDS
  );
}

export function classifyTask(work: DoneWork): TaskKind {
  const scores = workScores(work);
  let best: TaskKind = 'quick';
  // The request's words alone do not lift a run that did nothing much.
  let bar = didCountedWork(work.units) ? 1 : 3;
  for (const kind of TASK_KINDS) {
    if (kind === 'quick') continue;
    const score = scores[kind] + (SAYS[kind].test(work.task) ? SAID_SCORE : 0);
    if (score <= bar) continue;
    best = kind;
    bar = score;
  }
  return best;
}
