// Which model reads a chunk, and when a reading that looks like misheard Arabic is made again by the full model.
import { ARABIC_MODEL, isoLanguage } from '../../../speech/transcription/language/arabic-model.ts';

/** What the recogniser takes Arabic for. */
const CONFUSED_WITH_ARABIC = ['fa', 'ur', 'ps', 'he', 'mt', 'ku', 'sd'];

/** How often each language was heard, in the order of first hearing. */
export type LanguageTally = ReadonlyMap<string, number>;

export interface LanguageContext {
  /** The language that the user chose for the meeting. */
  pinned: string | null;
  tally: LanguageTally;
  /** The languages that the user dictates in. */
  userLanguages: readonly string[];
  liveModel: string;
}

export interface SecondPassPlan {
  model: string;
  language: 'ar';
  reason: string;
}

/** The language heard most often, and the first heard among equals. Empty when nothing was counted. */
export function dominantLanguage(tally: LanguageTally): string {
  let leader = '';
  let highest = 0;
  for (const [language, count] of tally) {
    if (count <= highest) continue;
    leader = language;
    highest = count;
  }
  return leader;
}

function leadsInArabic({ tally }: LanguageContext): boolean {
  return isoLanguage(dominantLanguage(tally)) === 'ar';
}

export function firstPassModel(context: LanguageContext): string {
  const arabic = isoLanguage(context.pinned) === 'ar' || leadsInArabic(context);
  return arabic ? ARABIC_MODEL : context.liveModel;
}

function again(reason: string): SecondPassPlan {
  return { model: ARABIC_MODEL, language: 'ar', reason };
}

export function secondPass(
  heardLanguage: string,
  modelUsed: string,
  context: LanguageContext,
): SecondPassPlan | null {
  const [heard, pinned] = [isoLanguage(heardLanguage), isoLanguage(context.pinned)];
  if (pinned && pinned !== 'ar') return null;
  if (heard === 'ar') {
    if (modelUsed === ARABIC_MODEL) return null;
    return again(`heard as Arabic by ${modelUsed} — the full model is better at dialects`);
  }
  if (!CONFUSED_WITH_ARABIC.includes(heard)) return null;
  if (leadsInArabic(context)) return again(`heard as ${heard} in an Arabic meeting`);
  const spoken = context.userLanguages.map(isoLanguage);
  const speaksArabic = spoken.includes('ar') && !spoken.includes(heard);
  return speaksArabic || pinned === 'ar'
    ? again(`heard as ${heard} in a meeting held by an Arabic speaker`)
    : null;
}
