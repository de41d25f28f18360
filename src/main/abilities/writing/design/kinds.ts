// What kind of document a text is. Each kind has a look of its own. What was asked for decides, then the title, then
// the text's own form: a greeting, or a CV's chapters. Words in the running text say nothing about its kind.
import { splitWords } from '../../../../shared/text/strings.ts';
import { anyOf, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';

const DOC_KINDS = ['report', 'plan', 'letter', 'cv', 'notes', 'notice'] as const;
export type DocumentKind = (typeof DOC_KINDS)[number];

const word = (english: string, arabic: string) =>
  new RegExp(
    `${WORD_START}${anyOf(english)}${WORD_END}|${WORD_START}(?:ال)?${anyOf(arabic)}${WORD_END}`,
    'iu',
  );

/** The first row that the title names decides. */
const TITLES: readonly [DocumentKind, RegExp][] = [
  ['cv', word('cv, curriculum vitae, résumé', 'سيرة الذاتية, سيرة ذاتية, سيرتي الذاتية')],
  // "Work will resume on Monday" is none.
  ['cv', /^resume\b|\bresume$/i],
  [
    'report',
    word(
      'report, analysis, review, proposal, minutes, brief, executive summary, findings, recommendation, recommendations, assessment, white paper, whitepaper, case study',
      'تقرير, تحليل, محضر, ملخص تنفيذي, توصيات',
    ),
  ],
  ['letter', word('letter', 'خطاب, رسالة')],
  ['letter', /^(?:dear|hi|hello|to whom)\b/i],
  [
    'notes',
    word(
      'notes, flashcard, flashcards, revision, exam, lecture, chapter, quiz, lesson',
      'ملخص, مذاكرة, ملاحظات, امتحان, فصل, درس',
    ),
  ],
  [
    'plan',
    word(
      'plan, roadmap, schedule, itinerary, checklist, timeline, launch, milestone, milestones',
      'خطة, جدول, خارطة, برنامج',
    ),
  ],
  ['plan', /\b(?:week|day) \d/i],
];

/** It hangs on a wall, or is handed out. What is long is read at a table, whatever it is called. */
const NOTICE = word(
  [
    'notice, announcement, poster, flyer, flier, invitation, invited, menu, price list, opening hours, certificate',
    'Aushang, Bekanntmachung, Einladung, Speisekarte, Preisliste, Öffnungszeiten, Urkunde, Urkunden',
  ].join(),
  'إعلان, اعلان, ملصق, لافتة, دعوة, قائمة الطعام, قائمة الأسعار, شهادة',
);
const LONGEST_NOTICE = 200;

export const isShort = (text: string) => splitWords(text).length <= LONGEST_NOTICE;

const INVITATION = word('invitation, invited, Einladung', 'دعوة');

export const isInvitation = (title: string) => INVITATION.test(title);

const GREETING_WORDS = [
  'dear, hi, hello, to whom it may concern',
  'sehr geehrte, sehr geehrter, liebe, lieber, hallo, guten tag',
  'cher, chère, chers, madame, monsieur, bonjour, estimado, estimada, estimados, querido, querida, hola',
  'gentile, egregio, egregi, caro, cara, prezado, prezada, prezados, geachte, beste, sayın, szanowny, szanowna, szanowni',
].join();
const GREETING = new RegExp(
  `^(?:${anyOf(GREETING_WORDS)}${WORD_END}.*[,:،!]|${anyOf('عزيزي, عزيزتي, السيد, السيدة, السادة, حضرة, سعادة, تحية طيبة, السلام عليكم')}${WORD_END}.*)$`,
  'iu',
);
const LONGEST_GREETING = 60;
/** An address and a date may stand before it. */
const LINES_BEFORE_GREETING = 15;

const chapter = (names: string) => new RegExp(`^#{1,2}\\s*${anyOf(names)}\\s*$`, 'imu');
/** A report on a town may have one on education. */
const CV_CHAPTER = chapter(
  'experience, work experience, professional experience, employment, skills, الخبرة العملية, الخبرات, الخبرة, المؤهلات, المهارات',
);

export const isGreeting = (line: string) => line.length <= LONGEST_GREETING && GREETING.test(line.trim());

/** What stands above the name of whoever writes. */
const CLOSING = new RegExp(
  `^${anyOf('kind regards, best regards, sincerely, yours sincerely, yours faithfully, مع خالص التحية, وتفضلوا بقبول')}${WORD_END}[^.]{0,40}$`,
  'imu',
);

function isLetter(text: string): boolean {
  const lines = text.split('\n').filter((line) => line.trim());
  return lines.slice(0, LINES_BEFORE_GREETING).some(isGreeting);
}

/** `asked` is the kind that was asked for. A word that names none is ignored. `name` is what the file is called. */
export function detectKind(text: string, title = '', asked = '', name = ''): DocumentKind {
  const wanted = asked.trim().toLowerCase();
  const known =
    DOC_KINDS.find((kind) => kind === wanted) ?? TITLES.find(([, sign]) => sign.test(title.trim()))?.[0];
  if (known) return known;
  if (isLetter(text)) return 'letter';
  if (CV_CHAPTER.test(text)) return 'cv';
  if (NOTICE.test(`${title}\n${name}`) && isShort(text)) return 'notice';
  return CLOSING.test(text) ? 'letter' : 'report';
}
