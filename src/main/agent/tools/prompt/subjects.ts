// What a request can be about, and what its opening turn is then given: extra rules, and the tools of families that the
// index names in one line only. How work of a kind is done well is told by the procedures, not here.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { either, joinedPattern } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { withoutNames } from '../../reasoning/goal/names.ts';
import { orderClauses } from '../../reasoning/goal/orders.ts';
import { PROGRAM_CODE } from '../../reasoning/research/coding-task.ts';
import { REPLICATE_TAG, REPLICATE_TASK } from '../../reasoning/research/replicate-task.ts';
import { triageSlots } from '../../reasoning/triage/slots.ts';
import { familyOf } from './tool-index.ts';

type Words = Pick<RegExp, 'test'>;

interface Subject {
  rules?: string;
  /** Only what the agent is told to do counts, and not what is asked, told or ruled out. */
  ofOrders?: true;
  /** Families of tools, or one tool of a family. */
  tools?: string;
  /** Tools that the work will surely need. They are described in full at once, which saves asking for it. */
  needs?: string;
  tags?: readonly string[];
  words?: Words;
  /** What must hold besides. */
  only?: Words;
}

const all = (...tests: readonly Words[]): Words => ({
  test: (text) => tests.every((words) => words.test(text)),
});
const any = (...tests: readonly Words[]): Words => ({
  test: (text) => tests.some((words) => words.test(text)),
});

const not = (words: Words): Words => ({ test: (text) => !words.test(text) });

/** A request about Dorvane itself. */
const ABOUT_DORVANE: Words = { test: (text) => Boolean(triageSlots.dorvaneIntent.current?.(text)) };

/** A request about code, or about the agent's coding work. */
const CODING_TASK = phrases(
  [
    PROGRAM_CODE,
    'claude code|code review|coding|codebase|repo|repository|programming|bug|refactor|compile|unit tests?',
    'codex|gemini cli|aider|copilot|grok|vscode|visual studio|cursor (?:ide|agent|editor)|windsurf',
    'terminal|powershell',
  ],
  ['كود|برمج|تيرمنال|الطرفية'],
);

/** Asked of Dorvane's own work and habits. */
const DORVANE_TASK = phrases(
  [
    'dorvane|automations?|every time|whenever|snippets?|dictionary|voice commands?',
    'what (?:are|were|have) you (?:been )?(?:working|doing)|what did you (?:do|change|build|make)',
    'show me (?:the )?(?:progress|what you)|how (?:is|are|did) (?:the|that|my) .{1,30}(?:going|go)',
  ],
  ['شو عم تعمل|شو عملت|ماذا تعمل|ماذا فعلت|كل ما |كل مر[ةه]'],
);

const WEEKDAY = '(?:mon|tues|wednes|thurs|fri|satur|sun)day';

/** What is made or wanted is new. */
const MAKES = '(?:make|create|design|build|need|want|like)(?: me| us)?';
const MAKES_AR = 'عمل|سو|جهز|صمم|عا[يو]ز|محتاج|بد|[أا]ب[يغ]|ريد';

/** Films and movies are watched. What is shown as a status or a story is best made as a video. */
const VIDEO = phrases(
  [
    'videos?|footage|vlogs?|reels?|clips?|recordings?|interviews?|(?<=\\.)(?:mp4|mov|mkv|webm)',
    'subtitles?|captions?|silences?|youtube|tik ?tok',
    '(?:whatsapp|instagram|facebook) (?:status(?:es)?|story|stories)',
  ],
  ['فيديو|كليب|مونتاج|سكتات|يوتيوب|ستوري|حال[ةه] (?:ال)?واتس'],
);
const SOUND = phrases(
  ['music|sounds?|songs?|audio|mixes|loud(?:er|ness)?|jingles?'],
  ['موسيقى|مزيكا|صوت|[أا]غني'],
);

/** Whoever finds, moves, plays or deletes a video works on the file, and not on what it shows. */
const HANDLES_FILE = joinedPattern(
  '^(?:ask\\b|',
  either(
    'find|search|list|sort|tidy|organi[sz]e|move|copy|rename|put|back up|delete|remove|open|play|watch|send|share',
    'upload|download|(?:دور|شوف|رتب|انقل|انسخ|حط|امسح|احذف|افتح|شغل|ابعت|نزل)(?:ي|وا)?',
  ),
  String.raw`(?:\s+(?!(?:on|under|over|in|into|to|from|of|with|من|في|على|بتاع)\s)\S+){0,3}?\s+(?:ال)?`,
  either(
    '(?:video|clip|recording|interview)s?|footage',
    String.raw`\S*\.(?:mp4|mov|mkv|webm)`,
    'فيديو(?:هات)?|تسجيل(?:ات)?',
  ),
  String.raw`(?![\p{L}'’]))`,
);

/** A thing of which the request has more done than with any file. */
const workedOn = (thing: Words): Words => ({
  test(text) {
    const orders = orderClauses(text).filter((order) => thing.test(order));
    return orders.length > 0 ? orders.some((order) => !HANDLES_FILE.test(order)) : thing.test(text);
  },
});

/** "Turn my notes into a video", «عايزين فيديو»: what is made or wanted is new, and any other video is there already. */
const IS_THERE = phrases(
  [
    String.raw`(?<=\.)(?:mp4|mov|mkv|webm)`,
    '(?:my|our|the|this|that|these) (?:(?!an? |into )[\\w-]+ ){0,3}(?:videos?|footage|vlogs?|clips?|recordings?|interviews?)',
  ],
  [
    String.raw`(?<!(?:عمل|سو|جهز|صمم|صنع|عا[يو]ز|حتاج|بد|[أا]ب[يغ]|ريد|ممكن)\S*(?: (?:ل\S+|دعو[ةه]|تهنئ[ةه]|[إا]علان))?) فيديو|الفيديو|الكليب`,
  ],
);

/** They are joined by the tool that makes videos. */
const SEVERAL = /\.(?:mp4|mov|mkv|webm)\b[^]*\.(?:mp4|mov|mkv|webm)\b/i;

/** Not "my sales workbook", which is there. */
const SHEET = String.raw`(?<!\b(?:my|our|the|this|that) (?:[\w-]+ )?)(?:excel|spreadsheet|workbook)`;

/** "An Excel sheet of my bills", "turn it into a spreadsheet". Any other work on one changes what is there. */
const NEW_SHEET = phrases(
  [
    String.raw`${MAKES} an? (?:[\w-]+ ){0,8}?${SHEET}`,
    String.raw`(?:into|to|as|in an?|on an?) (?:[\w-]+ ){0,2}?${SHEET}`,
    String.raw`(?:as|called|named|${MAKES}) \.xlsx?`,
  ],
  [
    String.raw`(?:${MAKES_AR})\S*(?: (?!ال)\S+)? (?:جدول|شيت|ملف|[إا]كس)|(?<!\S)(?:في |ل ?)(?:(?:جدول|شيت|ملف) )?[إا]كس`,
  ],
);

/** "An invitation with some music", "a lesson that somebody reads out": what is new and is heard, or lasts, is a video. */
const IS_HEARD = all(
  phrases(
    [`${MAKES} an? (?!playlist|song)`],
    [String.raw`(?:${MAKES_AR})\S* (?!(?:[أا]غني|[أا]غاني|موسيق|مزيك))`],
  ),
  phrases(
    [
      String.raw`(?:with|and|add|put|use) (?:[\w-]+ ){0,4}music(?= (?:and|on|under)\b|[.,!]|$)`,
      String.raw`a (?:[\w-]+ )?voice(?= and\b|[.,!]|$)|\d+[ -]seconds?`,
      '(?:somebody|someone) (?:should |to )?(?:read|explain|tell|say)',
    ],
    [String.raw`(?:مع|حط|ضيف|[أا]ضف)\S* (?:\S+ )?(?:ال)?(?:موسيق|مزيك)|(?:حد|صوت) ي(?:قر|شرح|حك)`],
  ),
  not(VIDEO),
);

const SUBJECTS: readonly Subject[] = [
  {
    rules: serverPrompt('agent-block-editing', 1),
    ofOrders: true,
    // Files, folders and mail are tidied too. Only texts are rewritten, and only they have headings.
    words: any(
      phrases(['re-?write|headings?']),
      all(phrases(['edit'], ['عدل']), not(VIDEO), not(SOUND)),
      all(
        phrases(
          [
            '(?:re-?)?(?:organi[sz]e|format)|re-?(?:order|arrange)|tidy|clean up|restructure|fix up|move|shorten',
          ],
          ['رتب|نظم|نسق|صحح|اختصر'],
        ),
        phrases(
          [
            'documents?|google docs?|letters?|reports?|texts?|essays?|articles?|drafts?|thesis|cv',
            'chapters?|sections?|paragraphs?|tables?|notes|pages?',
            String.raw`(?<=\.)(?:docx|odt|md|txt)`,
          ],
          ['مستند|خطاب|تقرير|النص|مقال|فقر[ةه]|عنوان|جدول'],
        ),
      ),
    ),
  },
  {
    rules: serverPrompt('agent-block-permission', 1),
    ofOrders: true,
    words: all(
      phrases(
        [
          'delete|remove|erase|wipe|cancel|unsubscribe|close (?:my|the|this) account',
          'deactivate|terminate|shut down|uninstall',
        ],
        ['امسح|احذف|[اأ]لغي|اقفل الحساب'],
      ),
      // What is taken out of a video is still in the recording.
      not(workedOn(VIDEO)),
    ),
  },
  {
    rules: serverPrompt('agent-block-later', 1),
    // The others of its family are for long tasks, which describe them.
    tools: 'task.schedule',
    words: phrases(
      [
        String.raw`scheduled?|only once|no repeat\w*|daily|weekly|routines?|reminders?|stop reminding|asked you to remind`,
        `every (?:(?:week)?day|morning|evening|night|week(?:end)?|month|hour|${WEEKDAY})`,
        String.raw`(?:tomorrow|tonight)\b[^?]{0,60}\bat \d{1,2}(?!\d)\w*`,
      ],
      ['بكر[ةه].{0,30}الساع|كل يوم|التذكير|تذكيرات'],
    ),
  },
  {
    rules: serverPrompt('agent-block-assistants', 1),
    tags: ['assistants'],
    words: phrases([String.raw`chat ?gpt|claude(?! code\b)|gemini`]),
  },
  { rules: serverPrompt('agent-block-replicate', 1), tags: [REPLICATE_TAG], words: REPLICATE_TASK },
  { tools: 'code', tags: ['coding', 'website-build', 'build-product'], words: CODING_TASK },
  { tools: 'dorvane', words: any(ABOUT_DORVANE, DORVANE_TASK) },
  {
    // The changes that the first takes have the fields of the others.
    needs: 'footage.edit footage.cut footage.captions footage.audio',
    tags: ['footage-edit'],
    words: all(workedOn(VIDEO), IS_THERE),
  },
  { needs: 'video.make', words: any(IS_HEARD, all(workedOn(VIDEO), any(not(IS_THERE), SEVERAL))) },
  { needs: 'doc.write', tags: ['documents', 'msword', 'resume'] },
  { needs: 'sheet.create', tags: ['excel', 'msexcel'], only: NEW_SHEET },
  { needs: 'sheet.edit', tags: ['excel', 'msexcel'], only: not(NEW_SHEET) },
  {
    tools: 'sound',
    tags: ['sound-design'],
    words: any(
      // A new video chooses its own music.
      all(workedOn(VIDEO), IS_THERE, SOUND),
      phrases(['sound effects?|audio files?|bpm|loudness'], ['مؤثرات صوتي']),
    ),
  },
  {
    tools: 'pdf',
    words: all(
      phrases(['pdfs?'], ['بي ?دي ?اف']),
      phrases(
        ['fill|forms?|fields?|complete|enter|pictures?|images?|photos?'],
        ['[اإ]مل[اأ]|استمار|فورم|صور'],
      ),
    ),
  },
  {
    tools: 'memory',
    words: phrases(
      ["(?<!n't |not )remember|forget|(?:your|to|from|in) memory|know about me"],
      ['افتكر|(?<!لا [أا])تذكر(?![ةه])|احفظ (?:عندك|عني|في ذاكر|[اإأ]ن)|[اإ]نسى|ذاكر(?!ة (?:ال)?فلاش)'],
    ),
  },
  { tools: 'read', words: phrases(['read .{0,60}(?:aloud|out|to me)|audiobooks?'], ['[اإ]قر[أا] ?ل|بصوت']) },
  {
    tools: 'cursor',
    tags: ['desktop'],
    words: phrases(
      [
        'dialogs?|buttons?|mouse|pointer|drag|on (?:my|the) screen|(?:the|this|that) (?:\\w+ ){0,2}(?:window|program|app)',
      ],
      ['النافذ|الشباك|البرنامج|الزر'],
    ),
  },
];

/** The families that few requests need. The index has one line for each, whose prompt is named like a tool's. */
export const RARE_FAMILIES: ReadonlySet<string> = new Set([
  ...SUBJECTS.flatMap(({ tools = '' }) => splitWords(tools).map(familyOf)),
  ...splitWords('background clipboard docs folders footage signin video'),
]);

/**
 * The blocks that the person's document folders add for a request.
 */
export const knowledgeBlocks = new Slot<(request: string) => string[]>('knowledgeBlocks');

function subjectsOf(request: string, tags: readonly string[]): Subject[] {
  const said = withoutNames(request);
  const orders = orderClauses(said);
  return SUBJECTS.filter(
    ({ tags: known, words, ofOrders, only }) =>
      (known?.some((tag) => tags.includes(tag)) ||
        (ofOrders ? orders : [said]).some((text) => words?.test(text))) &&
      (!only || only.test(said)),
  );
}

export function ruleBlocksFor(request: string, tags: readonly string[] = []): string[] {
  return [
    ...subjectsOf(request, tags).flatMap(({ rules }) => rules ?? []),
    ...(knowledgeBlocks.current?.(request) ?? []),
  ];
}

/** The tools that a request is given in full at once. */
export function toolsNeededFor(request: string, tags: readonly string[]): string[] {
  return subjectsOf(request, tags).flatMap(({ needs = '' }) => splitWords(needs));
}

/** The rare families, and the tools of such, that a request is given at once. */
export function rareToolsFor(request: string, tags: readonly string[]): string[] {
  const families = subjectsOf(request, tags).flatMap(({ tools = '' }) => splitWords(tools));
  const hasFolders = (knowledgeBlocks.current?.(request) ?? []).length > 0;
  return [...new Set([...families, ...(hasFolders ? ['folders'] : [])])];
}
