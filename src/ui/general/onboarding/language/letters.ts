// The welcome letters, and the pace at which one types itself out.
import type { UiLanguage } from '../../../../shared/settings/settings.ts';

export interface Letter {
  name: string;
  role: string;
  lines: readonly string[];
  /** In place of the line about the key, where no keys reach the program. */
  withoutKeys: string;
  cta: string;
  skipHint: string;
}

export const WELCOME_LETTERS: Record<UiLanguage, Letter> = {
  en: {
    name: 'Dorvane',
    role: 'Your voice, put to work',
    lines: [
      'Hello.',
      'You think faster than you type. From today, you can simply say it.',
      "Hold a key and talk, and the words land wherever you are writing. Ask for something, and I'll do it, check it, and show you the proof.",
      "Give me a few minutes, and let's try it together.",
    ],
    withoutKeys:
      "Press the microphone on Home and talk, and your words are written down there. Ask for something, and I'll do it, check it, and show you the proof.",
    cta: "Let's begin",
    skipHint: 'Press Enter to read it all at once',
  },
  ar: {
    name: 'Dorvane',
    role: 'صوتك يعمل من أجلك',
    lines: [
      'أهلًا بك.',
      'أفكارك أسرع من أصابعك. ومن اليوم، يكفي أن تقولها.',
      'اضغط مفتاحًا وتكلّم، فتصل كلماتك إلى حيث تكتب. واطلب ما تريد، فأنجزه وأتحقق منه وأريك الدليل.',
      'امنحني دقائق قليلة، ولنجرّب ذلك معًا.',
    ],
    withoutKeys:
      'اضغط الميكروفون في الصفحة الرئيسية وتكلّم، فتُكتب كلماتك هناك. واطلب ما تريد، فأنجزه وأتحقق منه وأريك الدليل.',
    cta: 'لنبدأ',
    skipHint: 'اضغط Enter لتقرأها كاملة',
  },
};

/** The place of the line that tells of the key. */
const KEY_LINE = 2;

export function linesOf({ lines, withoutKeys }: Letter, hasKeys: boolean): readonly string[] {
  return hasKeys ? lines : lines.with(KEY_LINE, withoutKeys);
}

export const FIRST_GRAPHEME_MS = 650;

export function letterFor(first: string, uiLanguage: UiLanguage): UiLanguage {
  return uiLanguage === 'ar' || first === 'ar' ? 'ar' : 'en';
}

export function splitGraphemes(text: string): string[] {
  return Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment);
}

/** The pause after a grapheme. */
export function typingDelay(grapheme: string): number {
  if (/[.!?。！？।]/.test(grapheme)) return 380;
  if (/[,،;:：，、–—]/.test(grapheme)) return 170;
  return /^\s+$/.test(grapheme) ? 34 : 26;
}
