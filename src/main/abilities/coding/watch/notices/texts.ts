// What the person reads about a job in a desktop notice or on the phone, in English and Arabic.
import { CODING_REASONS } from '../../../../../shared/agent/tasks/coding-reasons.ts';
import {
  type AnswerRoute,
  type JobWatchView,
  reasonsText,
  type VerdictWord,
} from '../../../../../shared/agent/tasks/coding-watch.ts';
import { fillPlaceholders, type Said } from '../../../../../shared/language/said.ts';
import { cutText } from '../../../../../shared/text/cut.ts';

/** What the person hears of. The other phases are only shown on the pages. */
export type NoticeKind = 'finished' | 'needs-input' | 'needs-you' | 'stuck';

const MAX_REASONS = 3;
const MAX_BUTTONS = 4;
const BUTTON_CHARS = 40;

/** In English, then in Arabic. */
type Both = readonly [english: string, arabic: string];

const VERDICT: Record<VerdictWord, Both> = {
  done: ['done — checked', 'انتهى — تم التحقق'],
  partly: ['partly done', 'أُنجز جزئيًا'],
  failed: ['did not finish', 'لم يكتمل'],
  'not-verified': ['finished, but nothing shows it worked yet', 'انتهى، لكن لا شيء يثبت أنه نجح بعد'],
};

function reasonAr({ text, values }: Said): string {
  return fillPlaceholders(CODING_REASONS[text] ?? text, values);
}

function reasonsLine({ reasons }: JobWatchView, arabic: boolean): string {
  const shown = reasons.slice(0, MAX_REASONS);
  return arabic ? shown.map(reasonAr).join('، ') : reasonsText(shown);
}

export interface JobNotice {
  title: string;
  body: string;
}

export function noticeText(kind: NoticeKind, view: JobWatchView, arabic = false): JobNotice {
  const { label, id, folder, question } = view;
  const say = ([english, inArabic]: Both) => (arabic ? inArabic : english);
  const job = `${label} (${id})`;
  const verdict = say(VERDICT[view.verdict ?? 'not-verified']);
  const reasons = reasonsLine(view, arabic);
  const why = reasons && ` — ${reasons}`;
  switch (kind) {
    case 'needs-input': {
      const asked = question?.text ?? say(['a question in its terminal', 'سؤال في الطرفية']);
      const secret = say([
        `It wants a password or code in ${folder} — type it in the terminal yourself.`,
        `يطلب كلمة سر أو رمزًا في ${folder} — اكتبه بنفسك في الطرفية.`,
      ]);
      return {
        title: say([`${job} needs your answer`, `${job} ينتظر إجابتك`]),
        body: question?.kind === 'secret' ? secret : `${folder}: ${asked}`,
      };
    }
    case 'needs-you': {
      const next = say([
        'The follow-up rounds are used up; tell me how to go on.',
        'انتهت جولات المتابعة؛ قل لي كيف أكمل.',
      ]);
      return {
        title: say([`${job} needs you`, `${job} يحتاجك`]),
        body: `${folder}: ${verdict}${why}. ${next}`,
      };
    }
    case 'stuck': {
      const silence = reasons || say(['no output for a while', 'لا مخرجات منذ مدة']);
      return {
        title: say([`${job} may be stuck`, `${job} قد يكون عالقًا`]),
        body: `${folder}: ${silence}. ${say(['Open the terminal to see.', 'افتح الطرفية لترى.'])}`,
      };
    }
    case 'finished':
      return { title: `${job}: ${verdict}`, body: `${folder}${why}` };
  }
}

function howToAnswer({ question }: JobWatchView): Both | null {
  if (question?.kind === 'secret') return null;
  if (question?.answerBy === 'terminal') {
    return [
      "I can't type into that terminal from here; answer it on the computer.",
      'لا أستطيع الكتابة في هذه الطرفية من هنا؛ أجب على الكمبيوتر.',
    ];
  }
  return question && question.kind !== 'text'
    ? ['Tap a button, or reply with your answer.', 'اضغط زرًا، أو رد بإجابتك.']
    : ["Reply with your answer and I'll pass it on.", 'رد بإجابتك وسأكتبها له.'];
}

const CONTINUING: Both = [
  "I'm checking it now and will continue what's left.",
  'أتحقق منه الآن وسأكمل ما بقي.',
];

/** `continuing`: a run is about to check the work and carry it on. */
export function telegramText(
  kind: NoticeKind,
  view: JobWatchView,
  arabic = false,
  { continuing = false } = {},
): string {
  const { title, body } = noticeText(kind, view, arabic);
  const more = kind === 'needs-input' ? howToAnswer(view) : kind === 'finished' && continuing && CONTINUING;
  return [title, body, more && more[arabic ? 1 : 0]].filter(Boolean).join('\n');
}

export interface JobButton {
  text: string;
  data: string;
}

/** `key` says which question a press answers. */
export function questionButtons(key: string, { question }: JobWatchView, arabic = false): JobButton[] {
  if (!question || question.answerBy === 'terminal') return [];
  const button = (code: string, [english, inArabic]: Both) => ({
    text: arabic ? inArabic : english,
    data: `j:${key}:${code}`,
  });
  const { kind, options } = question;
  if (kind === 'secret' || kind === 'text') return [];
  if (kind === 'enter') return [button('e', ['↵ Press Enter', '↵ إدخال'])];
  if (options.length >= 2) {
    return options.slice(0, MAX_BUTTONS).map((option, at) => {
      const text = cutText(`${at + 1}. ${option}`, BUTTON_CHARS);
      return button(String(at + 1), [text, text]);
    });
  }
  return [button('y', ['✅ Yes', '✅ نعم']), button('n', ['❌ No', '❌ لا'])];
}

const BUTTON_DATA = /^j:([\w-]{1,40}):([yne1-4])$/;
const ANSWERS = new Map([
  ['y', 'yes'],
  ['n', 'no'],
  ['e', ''],
]);

/** Null for a button that is not a job's. */
export function readJobButton(data: string): { key: string; answer: string } | null {
  const [, key, code] = BUTTON_DATA.exec(data) ?? [];
  return key && code ? { key, answer: ANSWERS.get(code) ?? code } : null;
}

const PASSED_ON: Partial<Record<AnswerRoute, Both>> = {
  typed: ['Typed your answer into its terminal.', 'كتبت إجابتك في الطرفية.'],
  resumed: ["Sent your answer to it; it's carrying on.", 'أرسلت إجابتك إليه؛ يكمل العمل الآن.'],
};
const NOT_PASSED_ON: Both = [
  "I couldn't pass that on — answer in the terminal on the computer.",
  'لم أستطع إيصالها — أجب في الطرفية على الكمبيوتر.',
];

/** The reply on the phone. */
export function answeredText({ ok, how }: { ok: boolean; how: AnswerRoute }, arabic = false): string {
  return ((ok && PASSED_ON[how]) || NOT_PASSED_ON)[arabic ? 1 : 0];
}
