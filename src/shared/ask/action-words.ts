// Words that say what to do with the last answer: "make this into tasks", "email it to Sam".
import { normalizeForMatch } from '../language/arabic.ts';
import { requestIn } from '../notes/spoken/thoughts.ts';
import { collapseSpaces, splitWords } from '../text/strings.ts';
import type { AskAction } from './actions.ts';

const LONGEST = 160;
const CLOSING = /(?:,? please)?[.!?؟]*$/i;

const IT = '(?:this|that|it|these|those|the answer|them)';
const TASKS = '(?:to-?dos?(?: list)?|tasks?|tickets?|(?:a )?checklist)';
const GOOGLE_DOC = '(?:google docs?|gdocs?|google document)';

interface Form {
  kind: AskAction;
  pattern: RegExp;
  /** What the pattern's group holds is given in lower case. */
  lowered?: true;
  /** It may hold nothing but a time: "remind me about that meeting tomorrow" is about the meeting. */
  onlyTime?: true;
}

/** The first that matches counts. */
const ENGLISH: readonly Form[] = [
  {
    kind: 'gdoc',
    pattern: new RegExp(
      `^(?:please )?(?:save|put|add|copy|export|turn|make) ${IT} (?:to|into|in to|in|as) (?:(?:a|my) )?${GOOGLE_DOC}(?: (?:called|named|titled) (.+))?$`,
      'i',
    ),
  },
  {
    kind: 'todos',
    pattern: new RegExp(
      String.raw`^(?:(?:please|can you|could you) )?(?:make|turn|convert|break) ${IT} (?:(?:into|in to|in|to) )?(?:(?:a|some) )?${TASKS}\b`,
      'i',
    ),
  },
  {
    kind: 'todos',
    pattern: new RegExp(
      String.raw`^(?:please )?(?:create|make|open) ${TASKS} (?:from|for|out of) ${IT}\b`,
      'i',
    ),
  },
  {
    kind: 'note',
    pattern: new RegExp(
      [
        String.raw`^(?:please )?(?:save|make|turn|put|add|keep) ${IT} (?:(?:as|into|in|to) )?(?:(?:a|my) )?notes?\b`,
        // "Put this notes folder on my desktop"
        String.raw`(?! (?:folder|file|page|app)s?\b)`,
      ].join(''),
      'i',
    ),
  },
  // With a capital it is a request of its own, which the agent gets with the answer as its context.
  { kind: 'email', pattern: new RegExp(`^(?:please )?(?:email|e-mail|mail|send) ${IT} to (.+)$`) },
  {
    kind: 'email',
    pattern: new RegExp(
      `^(?:please )?(?:put|turn|make) ${IT} (?:in|into) an? (?:e-?mail|mail) to (.+)$`,
      'i',
    ),
  },
  { kind: 'email', pattern: /^(?:please )?e-?mail (.+) (?<!about |of |with |from )(?:this|that|it)$/i },
  {
    kind: 'calendar',
    pattern: new RegExp(
      String.raw`^(?:please )?(?:add|put) ${IT} (?:to|on|in) (?:(?:my|the) )?calendar\b(.*)$`,
      'i',
    ),
    lowered: true,
  },
  {
    kind: 'reminder',
    pattern: new RegExp(
      String.raw`^(?:please )?(?:remind me (?:about|of)|(?:set|create|make) a reminder (?:for|about)) ${IT}\b(.*)$`,
      'i',
    ),
    lowered: true,
    onlyTime: true,
  },
  {
    kind: 'agent',
    pattern: new RegExp(
      [
        String.raw`^(?:please )?(?:hand|give|pass|send) ${IT} (?:over )?to (?:the agent|dorvane)\b`,
        String.raw`^(?:please )?(?:do|handle) ${IT} for me\b`,
        String.raw`^go ahead and do ${IT}\b`,
      ].join('|'),
      'i',
    ),
  },
];

/** The answer, joined to the verb or after it. Without it other words may follow: «ابعت إيميل لسارة». */
const IT_AR = '(?:ها|ه|هم|هولي|هالي| ده| دي| دا| دول| هذا| هذه| الكلام ده| الرد ده)';
const NOTES_AR = '(?:في |[كل])?(?:ملاحظه|الملاحظات|نوت|النوتس)';
const CALENDAR_AR = '(?:في|علي|ع|ل) ?(?:ال|ل)?(?:كالندر|تقويم|كاليندر|نتيجه)(?: بتاعتي| بتاعي)?(?= |$)';
const DOCS_AR = '(?:في |[كل])?(?:جوجل دوكس|جوجل دوك|مستندات جوجل|مستند جوجل)';
const TASKS_AR = '(?:مهام|تاسكات|تاسك|تذاكر|تكتات|قايمه مهام|تشيك ليست)';

/** Matched with the message as it is folded for matching. */
const ARABIC: readonly Form[] = [
  {
    kind: 'todos',
    pattern: new RegExp(
      // «اعمل مهام» has nothing else that it could be made of.
      `^(?:اعملي|اعمل|حول|خلي)(?:${IT_AR} (?:ل|الي )?${TASKS_AR}(?= |$)| (?:ل|الي )?${TASKS_AR}$)`,
    ),
  },
  { kind: 'note', pattern: new RegExp(`^(?:احفظ|سجل|خلي|اعمل|حط)${IT_AR}? ${NOTES_AR}$`) },
  {
    kind: 'email',
    pattern: new RegExp(`^(?:ابعت|ابعث|ارسل)${IT_AR} (?:(?:ايميل|في ايميل|بالايميل) )?(?:ل|الي )(.+)$`),
  },
  // «ابعت إيميل لسارة إني هتأخر» says what to write.
  { kind: 'email', pattern: /^(?:ابعت|ابعث|ارسل) (?:(?:ايميل|بالايميل) )?(?:ل|الي )(\S+)$/ },
  { kind: 'calendar', pattern: new RegExp(`^(?:ضيف|اضف|حط)${IT_AR} ${CALENDAR_AR}(.*)$`) },
  { kind: 'calendar', pattern: new RegExp(`^(?:ضيف|اضف|حط) ${CALENDAR_AR}(.*)$`), onlyTime: true },
  {
    kind: 'reminder',
    pattern: /^(?:فكرني|ذكرني) (?:بيها|بيه|بده|بدي|بكده|بها|به)(?= |$)(.*)$/,
    onlyTime: true,
  },
  {
    kind: 'agent',
    pattern: /^(?:نفذها|نفذه|اعملها انت|اعمله انت|خلي الوكيل يعملها|خلي دورفين يعملها)/,
  },
  {
    kind: 'gdoc',
    pattern: new RegExp(`^(?:احفظ|حط|انقل|اعمل)(?:${IT_AR} ${DOCS_AR}| ${DOCS_AR}$)`),
  },
];

const LEADS_AR = /^(?:(?:طب|طيب|لو سمحت|من فضلك|ممكن|و) )+/;

/** The agent is no one to write to. */
const AGENT_AS_RECIPIENT = /^(?:the agent|dorvane)$/i;

export interface AskedAction {
  kind: AskAction;
  /** Empty when none was named. */
  arg: string;
}

function firstMatch(forms: readonly Form[], message: string): AskedAction | null {
  for (const { kind, pattern, lowered, onlyTime } of forms) {
    const match = pattern.exec(message);
    const arg = (match?.[1] ?? '').trim();
    if (!match || (onlyTime && arg && requestIn(arg, 'reminder').what)) continue;
    if (kind === 'email' && AGENT_AS_RECIPIENT.test(arg)) return { kind: 'agent', arg: '' };
    return { kind, arg: lowered ? arg.toLowerCase() : arg };
  }
  return null;
}

/** Null for a text that is empty or too long for such a request. */
function shortRequest(message: string): string | null {
  const trimmed = message.trim();
  const request = collapseSpaces(trimmed.replace(CLOSING, ''));
  return request && trimmed.length <= LONGEST ? request : null;
}

export function actionFromWords(message: string): AskedAction | null {
  const request = shortRequest(message);
  if (!request) return null;
  return firstMatch(ENGLISH, request) ?? firstMatch(ARABIC, normalizeForMatch(request).replace(LEADS_AR, ''));
}

const READ = '^(?:(?:please|can you|could you) )?read(?: out to me| to me| out| aloud| me)? (?:me )?';
const A_DOC = '(?:google docs?|google document|gdoc|doc)';
const LATEST_DOC = new RegExp(
  `${READ}(?:(?:my|the) )?(?:latest|last|newest|most recent) ${A_DOC}(?: (?:from|in|on) (?:my )?(?:google )?drive)?(?: aloud)?$`,
  'i',
);
const NAMED_DOC = new RegExp(
  `${READ}my ${A_DOC} (?:(?:called|named|titled|about|on) )?(.+?)(?: aloud)?$`,
  'i',
);
const LATEST_DOC_AR = /^(?:اقرالي|اقراي|اقرا) (?:لي )?اخر (?:مستند|دوك|ملف)/;
const NAMED_DOC_AR = /^((?:اقرالي|اقرا) (?:لي )?(?:مستند|دوك)) \S/;
const NO_NAME = /^(?:aloud|out)?$/i;

export type AskedDocument = { latest: true } | { name: string };

/** Which Google Doc the user wants to have read aloud. */
export function readDocFromWords(message: string): AskedDocument | null {
  const request = shortRequest(message);
  if (!request) return null;
  if (LATEST_DOC.test(request)) return { latest: true };
  const named = NAMED_DOC.exec(request)?.[1]
    ?.replace(/^["“«]/, '')
    .replace(/["”»]$/, '')
    .trim();
  if (named !== undefined && !NO_NAME.test(named)) return { name: named };

  const folded = normalizeForMatch(request);
  if (LATEST_DOC_AR.test(folded)) return { latest: true };
  const lead = NAMED_DOC_AR.exec(folded)?.[1];
  // The name as it was typed, not as it was folded.
  const name = lead ? splitWords(request).slice(splitWords(lead).length).join(' ') : '';
  return name ? { name } : null;
}
