// People say which tools they want for a kind of work ("always use PowerShell", "don't open Chrome"). This reads
// such choices out of a request and words them for the model.
import { occurrences, phrases } from '../../../../shared/agent/safety/phrases.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';

const MAX_REQUEST_CHARS = 2000;
const MAX_CHOICES = 24;
export const MAX_SAID_CHARS = 160;
/** How much of the text before a tool's name is looked at for "use" or "don't use". */
const LEAD_IN_CHARS = 40;

export const AREA_LABELS = {
  coding: 'code',
  spreadsheets: 'spreadsheets',
  slides: 'slides',
  documents: 'documents',
  mail: 'email',
  files: 'files and folders',
  web: 'the web',
  general: 'everything',
} as const;
type WorkArea = keyof typeof AREA_LABELS;

export interface ToolChoice {
  /** An id of `TOOL_NAMES`. */
  tool: string;
  area: WorkArea;
  /** False: never use it. */
  use: boolean;
  /** The start of the request that it came from. */
  said: string;
  at: number;
}

interface ToolName {
  id: string;
  label: string;
  words: RegExp;
  /** Null for a tool of all trades, whose area is that of the request. */
  area: WorkArea | null;
}

/** These ask for Quillet without naming it, and need no "use" before them. */
const BY_ITSELF = '(?:build|write) it yourself|you (?:build|write|code) it';
const ASKS_BY_ITSELF = phrases([BY_ITSELF]);

function named(id: string, label: string, area: WorkArea | null, english: string, arabic?: string): ToolName {
  return { id, label, area, words: phrases([english], arabic ? [arabic] : []) };
}

export const TOOL_NAMES: readonly ToolName[] = [
  named('powershell', 'PowerShell', null, 'power ?shell|pwsh', 'باور ?شيل'),
  named('cmd', 'the command prompt', null, String.raw`cmd(?:\.exe)?|command prompt`),
  named('cli', 'the command line', null, '(?:the )?(?:cli|command line|terminal)', 'سطر الأوامر|التيرمينال'),
  named('chrome', 'Chrome', null, 'chrome', 'كروم'),
  named('excel', 'Excel', 'spreadsheets', 'excel', '[إا]كسل'),
  named(
    'word',
    'Word',
    'documents',
    'ms ?word|(?:microsoft|in|use) word|word (?:app|doc|document|file)',
    'وورد',
  ),
  named('powerpoint', 'PowerPoint', 'slides', 'power ?point|pptx?', 'باوربوينت'),
  named('outlook', 'Outlook', 'mail', 'outlook', '[أا]وتلوك'),
  named('gmail', 'Gmail', 'mail', 'gmail', 'جيميل'),
  named('google-sheets', 'Google Sheets', 'spreadsheets', 'google sheets?'),
  named('google-docs', 'Google Docs', 'documents', 'google docs?'),
  named('claude', 'Claude Code', 'coding', 'claude(?: code)?', 'كلود'),
  named('codex', 'Codex', 'coding', 'codex', 'كودكس'),
  named('gemini', 'Gemini CLI', 'coding', 'gemini(?: cli)?'),
  named('quillet', 'Quillet', 'coding', `quillet|${BY_ITSELF}`, 'كويليت'),
  named('vscode', 'VS Code', 'coding', 'vs ?code|visual studio code'),
  named('explorer', 'File Explorer', 'files', '(?:file )?explorer'),
];

/** The first row that matches decides. */
const AREAS: readonly [WorkArea, RegExp][] = [
  [
    'coding',
    phrases(
      [
        'code|coding|script|program|app|website|bug|debug|refactor|repo|function|api',
        'build (?:me )?(?:an? )?(?:site|tool|extension|bot)',
      ],
      ['كود|برمج|سكربت|تطبيق|موقع'],
    ),
  ],
  [
    'spreadsheets',
    phrases(['spreadsheet|sheet|excel|xlsx|csv|table|cells?|formula|budget'], ['شيت|جدول|[إا]كسل']),
  ],
  ['slides', phrases(['slides?|deck|presentation|pptx?|powerpoint'], ['عرض تقديمي|سلايد'])],
  [
    'documents',
    phrases(['document|docx?|report|letter|word file|pdf|cv|resume'], ['مستند|ملف وورد|تقرير|خطاب']),
  ],
  ['mail', phrases(['(?:e-?)?mail|inbox|outlook|gmail|reply to'], ['[إا]يميل|بريد'])],
  [
    'files',
    phrases(
      ['files?|folders?|disk|drive|rename|move|copy|delete|zip|downloads?|desktop'],
      ['ملف|فولدر|مجلد'],
    ),
  ],
  ['web', phrases(['web|browser|online|page|search|google|youtube'], ['متصفح|بحث'])],
];

function leadIn(english: string, arabic: string): RegExp {
  return new RegExp(String.raw`(?:\b(?:${english})(?: the| my)?|${arabic}) *$`, 'i');
}

const USE_SHAPE = leadIn(
  'use|using|with|via|through|in|prefer|(?:switch|stick) to|have|let|get|ask|tell|(?:hand|give) (?:it|this) to',
  'استخدم|استعمل|خلّ?ي|دع|اطلب من|بـ?|عن طريق|من خلال|في|على',
);
/** "It's not Excel" and "Chrome does not open Gmail" refuse nothing. */
const REFUSAL = String.raw`(?:don['’]?t|never|avoid|no more|(?<!(?:\b(?:can|could|does|did|is|are|was)|['’]s) )not)`;
const WISH = '(?: (?:ever|(?:want|like|need)(?: you)? to))*';
const GOING = '(?:use|using|open|opening|go(?:ing)? (?:to|through))';
const AVOID_SHAPE = leadIn(
  `${REFUSAL}${WISH}(?: (?:${GOING}|let|get|ask))?|(?:stop|without) ${GOING}`,
  'بلاش|ما?تستخدمش|ما?تخليش|لا تخلّ?ي?|لا تدع|لا تستخدم|من غير|بدون|(?:مش|لا) \\S+ [أا]ستخدم',
);
/** "I don't have Codex" neither asks for it nor refuses it. */
const LACK = /\b(?:can(?:not| not|['’]?t)|do(?: not|n['’]?t)) (?:use|have|get)(?: the| my)? *$/i;
const STANDING = phrases(
  ['always|from (?:now|here) on|(?:next|every) time|by default|in future|instead|prefer|i like|remember'],
  ['دايما|دائما|من هنا ورايح|بعد كده|على طول|بدل'],
);

function areaOf(text: string): WorkArea {
  return AREAS.find(([, words]) => words.test(text))?.[0] ?? 'general';
}

/** "A Word file" names a kind of file, which any program may make. */
const IS_KIND = /\b(?:an?|my|the) $/i;

export function namesTool(request: string): boolean {
  return TOOL_NAMES.some(({ words, area }) =>
    occurrences(words, request).some(({ index }) => !area || !IS_KIND.test(request.slice(0, index))),
  );
}

/** An avoidance always counts, and so does a coding tool. Any other use needs a word like "always". */
export function readToolChoice(request: string, now = Date.now()): ToolChoice[] {
  const text = collapseSpaces(request);
  if (text.length > MAX_REQUEST_CHARS) return [];
  const standing = STANDING.test(text);

  return TOOL_NAMES.flatMap((name) => {
    for (const { 0: words, index } of occurrences(name.words, text)) {
      const before = text.slice(Math.max(0, index - LEAD_IN_CHARS), index);
      const avoided = AVOID_SHAPE.test(before);
      const used = (USE_SHAPE.test(before) && !LACK.test(before)) || ASKS_BY_ITSELF.test(words);
      const area = name.area ?? areaOf(text.replace(words, ' '));
      if (avoided || (used && (standing || area === 'coding'))) {
        return { tool: name.id, area, use: !avoided, said: text.slice(0, MAX_SAID_CHARS), at: now };
      }
    }
    return [];
  });
}

/** An area has one tool in use and any number that are avoided. Newest first. */
export function mergeChoices(old: readonly ToolChoice[], added: readonly ToolChoice[]) {
  let merged = [...old];
  for (const choice of added) {
    const replaced = ({ area, tool, use }: ToolChoice) =>
      area === choice.area && (tool === choice.tool || (use && choice.use));
    merged = [...merged.filter((earlier) => !replaced(earlier)), choice];
  }
  return merged.sort((one, other) => other.at - one.at).slice(0, MAX_CHOICES);
}

export function choicesFor(request: string, choices: readonly ToolChoice[]): ToolChoice[] {
  const area = areaOf(request);
  return choices.filter((choice) => choice.area === area || choice.area === 'general');
}

function labelOf(id: string): string {
  return TOOL_NAMES.find((name) => name.id === id)?.label ?? id;
}

export function preferenceLine(choices: readonly ToolChoice[]): string {
  if (choices.length === 0) return '';
  const items = choices.map(
    ({ area, use, tool }) => `for ${AREA_LABELS[area]} ${use ? 'use' : 'never use'} ${labelOf(tool)}`,
  );
  return `THE PERSON'S OWN TOOL CHOICES (they said so; follow them over the usual order): ${items.join('; ')}.`;
}

/** The person's standing coding agent. An editor is not one. */
export function codingChoice(choices: readonly ToolChoice[]): string | null {
  return choices.find(({ area, use, tool }) => area === 'coding' && use && tool !== 'vscode')?.tool ?? null;
}
