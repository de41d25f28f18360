// The welcome letters, and the pace at which one types itself out.
import type { UiLanguage } from '../../../../shared/settings/settings.ts';

interface Letter {
  name: string;
  role: string;
  lines: readonly string[];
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
      'Your first sentence is a few steps away.',
    ],
    cta: "Let's begin",
    skipHint: 'Press Enter to read it all at once',
  },
  ar: {
    name: 'Dorvane',
    role: 'صوتك يعمل من أجلك',
    lines: ['أهلًا بك.', 'أفكارك أسرع من أصابعك. ومن اليوم، يكفي أن تقولها.', 'جملتك الأولى على بُعد خطوات.'],
    cta: 'لنبدأ',
    skipHint: 'اضغط Enter لتقرأها كاملة',
  },
};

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
