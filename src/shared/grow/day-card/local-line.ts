// The line about yesterday, written without a model.
import { ARABIC_MINUTES, countedArabic, type ArabicForms } from '../../language/counted-arabic.ts';
import type { UiLanguage } from '../../settings/settings.ts';
import { counted } from '../../text/strings.ts';
import { dayNumber } from '../days.ts';
import type { Bilingual } from '../tips/catalogue.ts';
import type { DayDigest } from './digest.ts';

const PHRASES_TOLD = 2;
const FEWEST_MINUTES_TOLD = 2;

const QUIET_LINES: readonly [Bilingual, ...Bilingual[]] = [
  {
    en: 'Yesterday was quiet, and quiet days count too. Start this one by saying the first thing on your mind.',
    ar: 'كان يوم أمس هادئًا، والأيام الهادئة لها قيمتها أيضًا. ابدأ يومك بقول أول ما يخطر لك.',
  },
  {
    en: 'A rested day yesterday. Today, try saying one message instead of typing it.',
    ar: 'يومٌ من الراحة أمس. اليوم، جرّب أن تقول رسالة واحدة بدل أن تكتبها.',
  },
  {
    en: 'Nothing asked of you yesterday. Today is a clean page: say what you want done.',
    ar: 'لم يُطلب منك شيء أمس. اليوم صفحة جديدة: قل ما تريد إنجازه.',
  },
  {
    en: 'A slow day yesterday is a good place to start from. One spoken sentence gets today moving.',
    ar: 'يومٌ بطيء أمس بداية جيدة. جملة واحدة تنطقها تكفي ليتحرك يومك.',
  },
];

const TIMES: ArabicForms = ['مرة واحدة', 'مرتين', 'مرات', 'مرة'];
const TASKS: ArabicForms = ['مهمة واحدة', 'مهمتين', 'مهام', 'مهمة'];
const MEETINGS: ArabicForms = ['اجتماعًا واحدًا', 'اجتماعين', 'اجتماعات', 'اجتماعًا'];
const NOTES: ArabicForms = ['ملاحظة واحدة', 'ملاحظتين', 'ملاحظات', 'ملاحظة'];

function phrasesOf({ dictations, agentFinished, agentTasks, meetings, notes }: DayDigest): Bilingual[] {
  return [
    {
      count: dictations,
      en: `you dictated ${counted(dictations, 'time')}`,
      ar: `أمليت ${countedArabic(dictations, TIMES)}`,
    },
    {
      count: agentFinished,
      en: `Dorvane finished ${counted(agentFinished, 'task')} for you`,
      ar: `أنجز لك Dorvane ${countedArabic(agentFinished, TASKS)}`,
    },
    {
      count: agentFinished > 0 ? 0 : agentTasks,
      en: `you handed Dorvane ${counted(agentTasks, 'task')}`,
      ar: `طلبت من Dorvane ${countedArabic(agentTasks, TASKS)}`,
    },
    {
      count: meetings,
      en: `you recorded ${counted(meetings, 'meeting')}`,
      ar: `سجّلت ${countedArabic(meetings, MEETINGS)}`,
    },
    { count: notes, en: `you saved ${counted(notes, 'note')}`, ar: `حفظت ${countedArabic(notes, NOTES)}` },
  ].filter(({ count }) => count > 0);
}

export function localLine(digest: DayDigest, language: UiLanguage): string {
  const phrases = phrasesOf(digest)
    .slice(0, PHRASES_TOLD)
    .map((phrase) => phrase[language]);
  const minutes = digest.minutesSaved;
  const tellsTime = minutes >= FEWEST_MINUTES_TOLD;
  if (language === 'ar') {
    const ending = tellsTime
      ? `وفّر لك ذلك نحو ${countedArabic(minutes, ARABIC_MINUTES)}.`
      : 'تابع من حيث توقفت.';
    return `أمس ${phrases.join('، و')}. ${ending}`;
  }
  const ending = tellsTime ? `That gave you back about ${minutes} minutes.` : 'Pick up where you left off.';
  return `Yesterday ${phrases.join(', and ')}. ${ending}`;
}

/** There was no day before it to speak of. It stands all day, whatever is done meanwhile. */
export const FIRST_LINE: Bilingual = {
  en: 'This is your first day with Dorvane. Tomorrow you can read here what came of it.',
  ar: 'هذا يومك الأول مع Dorvane. غدًا تقرأ هنا ما أنجزته فيه.',
};

export function quietLine(day: string, language: UiLanguage): string {
  return (QUIET_LINES[dayNumber(day) % QUIET_LINES.length] ?? QUIET_LINES[0])[language];
}
