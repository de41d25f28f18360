// What kind of document a text is. Each kind has a look of its own.
import { cutText } from '../../../../shared/text/cut.ts';
import { anyOf, anyPhrase, WORD_END, WORD_START } from '../../../../shared/text/word-sets.ts';

const DOC_KINDS = ['report', 'plan', 'letter', 'cv', 'notes'] as const;
export type DocumentKind = (typeof DOC_KINDS)[number];

const TESTED_CHARS = 1500;

/** Latin words count as whole words, Arabic ones anywhere. */
function words(latin: string, arabic: string): string {
  return `${WORD_START}${anyOf(latin, ' ')}${WORD_END}|${anyOf(arabic, ' ')}`;
}

const GREETING = `^\\s*${anyOf('dear, hi, hello, to whom')}${WORD_END}`;
/** A report may well speak of "السيد أحمد" (Mr Ahmed). */
const ARABIC_GREETING = `(?:^|\\n)\\s*(?:(?:إلى|الى|حضرة|سعادة) )?${anyOf('عزيزي, السيد')}`;
const CV_HEADING = `^##?\\s*${anyPhrase(['experience', 'work experience', 'education', 'skills'])}\\s*$`;
const DATED = `${WORD_START}(?:week|day) \\d`;

/** The first row that finds something decides. */
const SIGNS: readonly [DocumentKind, RegExp][] = [
  [
    'letter',
    new RegExp(
      `${GREETING}|${ARABIC_GREETING}|${words('kind regards, best regards, sincerely, yours faithfully', 'مع خالص التحية, وتفضلوا بقبول')}`,
      'u',
    ),
  ],
  [
    'cv',
    new RegExp(
      `${words('cv, curriculum vitae, resume, résumé', 'السيرة الذاتية, سيرة ذاتية, سيرتي الذاتية, الخبرات')}|${CV_HEADING}`,
      'mu',
    ),
  ],
  [
    'report',
    new RegExp(
      words(
        'executive summary, brief, analysis, findings, recommendation, recommendations, review, assessment, proposal, white paper, whitepaper, case study',
        'ملخص تنفيذي, تحليل, توصيات, تقرير',
      ),
      'u',
    ),
  ],
  [
    'notes',
    new RegExp(
      words(
        'study, revision, exam, lecture, chapter, flashcard, flashcards, quiz, lesson, notes',
        'مذاكرة, ملخص, امتحان, الفصل, درس, مراجعة',
      ),
      'u',
    ),
  ],
  [
    'plan',
    new RegExp(
      `${words('plan, roadmap, timeline, schedule, itinerary, checklist, launch, milestone, milestones', 'خطة, جدول, خارطة')}|${DATED}`,
      'u',
    ),
  ],
];

/** `kind` is the one that was asked for. A word that names none is ignored. */
export function detectKind(text: string, title = '', kind = ''): DocumentKind {
  const asked = kind.trim().toLowerCase();
  const tested = `${title}\n${cutText(text, TESTED_CHARS)}`.toLowerCase();
  return (
    DOC_KINDS.find((known) => known === asked) ?? SIGNS.find(([, sign]) => sign.test(tested))?.[0] ?? 'report'
  );
}

const LABELS: Record<DocumentKind, [english: string, arabic: string]> = {
  report: ['Report', 'تقرير'],
  plan: ['Plan', 'خطة'],
  letter: ['Letter', 'خطاب'],
  cv: ['CV', 'السيرة الذاتية'],
  notes: ['Study notes', 'ملخص مذاكرة'],
};

export function kindLabel(kind: DocumentKind, arabic: boolean): string {
  return LABELS[kind][arabic ? 1 : 0];
}
