// What the notifications about progress say, in both languages.
import { countedArabic, type ArabicForms } from '../../language/counted-arabic.ts';
import type { UiLanguage } from '../../settings/settings.ts';

export interface NoticeText {
  title: string;
  body: string;
}

const DAYS: ArabicForms = ['يوم واحد', 'يومان', 'أيام', 'يومًا'];

type Wording = Record<UiLanguage, [title: string, body: string]>;

function say(wording: Wording, language: UiLanguage): NoticeText {
  const [title, body] = wording[language];
  return { title, body };
}

export function streakReminderText(days: number, language: UiLanguage): NoticeText {
  const wording: Wording = {
    en: [`Your ${days}-day streak`, 'One dictation today keeps it going.'],
    ar: [`سلسلتك ${countedArabic(days, DAYS)}`, 'إملاء واحد اليوم يُبقيها مستمرة.'],
  };
  return say(wording, language);
}

export function missedYouText(key: string, days: number, language: UiLanguage): NoticeText {
  const lost: Wording = {
    en: ['Tiko misses you', `Our ${days}-day streak ended. I'm not mad. One dictation starts a new one?`],
    ar: ['تيكو يفتقدك', `انتهت سلسلتنا (أيامها: ${days}). لستُ غاضبًا، وإملاء واحد يبدأ سلسلة جديدة.`],
  };
  const idle: Wording = {
    en: ['We missed you', "It's so quiet without you. Say something?"],
    ar: ['اشتقنا إليك', 'المكان هادئ جدًا من دونك. هل تقول شيئًا؟'],
  };
  return say(key.startsWith('lost:') ? lost : idle, language);
}
