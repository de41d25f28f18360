// The extra rules that a run's opening turn carries, chosen by the request's words and skill tags.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { REPLICATE_TAG, REPLICATE_TASK } from '../../reasoning/research/replicate-task.ts';
import { backgroundWork } from '../sharing/background-work.ts';

interface RuleBlock {
  block: string;
  tags: string[];
  words: Pick<RegExp, 'test'>;
}

/** A request about code, or about the agent's coding work. */
const CODING_TASK = phrases(
  [
    'code|coding|codebase|repo|repository|programming|bug|refactor|compile|unit tests?',
    'codex|gemini cli|aider|copilot|grok|vscode|visual studio|cursor (?:ide|agent|editor)|windsurf',
    'terminal|powershell',
    'what (?:are|were|have) you (?:been )?(?:working|doing)|what did you (?:do|change|build|make)',
    'show me (?:the )?(?:terminal|window|progress|what you)',
  ],
  ['كود|برمج|تيرمنال|الطرفية|شو عم تعمل|شو عملت|ماذا تعمل|ماذا فعلت'],
);

const WEEKDAY = '(?:mon|tues|wednes|thurs|fri|satur|sun)day';

const BLOCKS: readonly RuleBlock[] = [
  {
    block: serverPrompt('agent-block-media', 1),
    tags: ['media'],
    words: phrases(
      ['play|playing|pause|songs?|music|spotify|track|album|playlist|podcast|artist|volume'],
      ['[أا]غنية|[أا]غاني|موسيقى|سبوتيفاي'],
    ),
  },
  {
    block: serverPrompt('agent-block-documents', 1),
    tags: ['documents', 'pdf', 'excel', 'research', 'notion'],
    words: phrases(
      [String.raw`report|write[\s-]?up|deck|docx|documents?|spreadsheets?|google docs?|word doc`],
      ['تقرير|مستند'],
    ),
  },
  {
    block: serverPrompt('agent-block-google', 1),
    tags: ['mail', 'calendar'],
    words: phrases(['gmail|calendar|drive']),
  },
  {
    block: serverPrompt('agent-block-editing', 1),
    tags: [],
    words: phrases(
      [
        '(?:re-?)?(?:organi[sz]e|format)|tidy|clean up|restructure|rearrange|reorder',
        'edit|rewrite|fix up|tables?|headings?',
      ],
      ['رتب|نظم|نسق|عدل|جدول'],
    ),
  },
  {
    block: serverPrompt('agent-block-permission', 1),
    tags: [],
    words: phrases(
      [
        'delete|remove|erase|wipe|cancel|unsubscribe|close (?:my|the|this) account',
        'deactivate|terminate|shut down|uninstall|permission',
      ],
      ['امسح|احذف|[اأ]لغي|اقفل الحساب|صلاحي'],
    ),
  },
  {
    block: serverPrompt('agent-block-later', 1),
    tags: [],
    words: phrases(
      [
        String.raw`scheduled?|only once|no repeat\w*|daily|weekly`,
        `every (?:day|morning|evening|night|week|hour|${WEEKDAY})`,
        String.raw`(?:tomorrow|tonight)\b[^?]{0,60}\bat \d{1,2}(?!\d)\w*`,
      ],
      ['بكر[ةه].{0,30}الساع|كل يوم'],
    ),
  },
  {
    block: serverPrompt('agent-block-office', 1),
    tags: [],
    words: phrases(
      [
        '(?:ms|microsoft|in) word|word (?:docs?|documents?|files?)|excel|outlook|workbooks?|spreadsheets?',
        String.raw`inbox|(?:e-?)?mails?|(?<=\.)(?:docx|xlsx|xlsm)`,
      ],
      ['وورد|[إا]كسل|[أا]وتلوك|[اإ]يميل|البريد'],
    ),
  },
  {
    block: serverPrompt('agent-block-assistants', 1),
    tags: ['assistants'],
    words: phrases([String.raw`chat ?gpt|claude(?! code\b)|gemini`]),
  },
  { block: serverPrompt('agent-block-replicate', 1), tags: [REPLICATE_TAG], words: REPLICATE_TASK },
  { block: serverPrompt('agent-block-coding', 1), tags: ['coding', 'terminal'], words: CODING_TASK },
];

const BACKGROUND_BLOCK = serverPrompt('agent-block-background', 1);

/** Words about acting on the computer. */
const BACKGROUND_WORDS = phrases(
  [
    'open|click|type|fill|press|browser|chrome|edge|website|site|page|tab|link|app|window|desktop|screen',
    'word|excel|outlook|notepad|form|post|send|reply|book|order|sign ?up|log ?in|upload|download|search',
    'google|youtube|whatsapp|gmail|docs?|sheets?|slides|spreadsheet|document|file|folder',
  ],
  ['افتح|اضغط|اكتب|املأ|متصفح|موقع|صفحة|تطبيق|برنامج|شاشة|نافذة|ابعت|[أا]رسل|رد|حمّ?ل|ملف|مجلد|ابحث|دور'],
);

/**
 * The blocks that the person's document folders add for a request.
 */
export const knowledgeBlocks = new Slot<(request: string) => string[]>('knowledgeBlocks');

export function ruleBlocksFor(
  request: string,
  tags: readonly string[] = [],
  { background = backgroundWork().background } = {},
): string[] {
  const chosen = BLOCKS.filter(
    (row) => row.tags.some((tag) => tags.includes(tag)) || row.words.test(request),
  );
  return [
    ...chosen.map((row) => row.block),
    ...(knowledgeBlocks.current?.(request) ?? []),
    ...(background && BACKGROUND_WORDS.test(request) ? [BACKGROUND_BLOCK] : []),
  ];
}
