// What the model is told about yesterday, and which of its answers are good enough to show.
import { asRecord, asString } from '../../basics/records.ts';
import { ARABIC_CHARACTER } from '../../language/arabic.ts';
import type { UiLanguage } from '../../settings/settings.ts';
import { collapseSpaces } from '../../text/strings.ts';
import type { Tip } from '../tips/catalogue.ts';
import { type DayDigest } from './digest.ts';

const QUOTE_CHARS = { fewest: 12, most: 280 };
const MAX_TIP_CHARS = 220;
const MAX_SENTENCES = 2;
const MAX_ARABIC_SHARE_OF_ENGLISH = 0.25;

const QUOTATION_MARKS = /^["'“”«»„]+|["'“”«»„]+$/g;
const SENTENCE_END = /[.!?؟。]+(?=\s|$)/g;
const CLICHE = /\b(?:crushed it|rock ?star|you['’]?ve got this|keep shining|every journey|slay|hustle)\b/i;
const LINK_OR_CODE = /https?:|```|[{}]/;

export interface ModelWords {
  quote: string;
  tip: string;
  /** Empty unless the model named one of the tips that it was offered. */
  tipId: string;
}

function factsOf(digest: DayDigest) {
  return {
    yesterday: digest.weekday,
    ...(digest.dictations > 0 && { dictations: digest.dictations, words_dictated: digest.words }),
    ...(digest.where.length > 0 && { dictated_into: digest.where }),
    ...(digest.arabicDictations > 0 && { dictations_in_arabic: digest.arabicDictations }),
    ...(digest.agentTasks > 0 && {
      tasks_handed_to_agent: digest.agentTasks,
      tasks_finished: digest.agentFinished,
      task_kinds: digest.agentKinds,
    }),
    ...(digest.notes > 0 && { notes_saved: digest.notes }),
    ...(digest.meetings > 0 && {
      meetings_recorded: digest.meetings,
      meeting_minutes: digest.meetingMinutes,
    }),
    ...(digest.minutesSaved > 0 && { minutes_saved: digest.minutesSaved }),
    ...(digest.busiest && { busiest: digest.busiest }),
  };
}

export function modelRequest(digest: DayDigest, language: UiLanguage, tips: readonly Tip[]): string {
  return JSON.stringify({
    language: language === 'ar' ? 'Arabic (Modern Standard)' : 'English',
    day: factsOf(digest),
    tips: tips.map(({ id, title, body }) => ({
      id,
      about: `${title.en}. ${body.en}`.replaceAll('{key}', 'its shortcut'),
    })),
  });
}

/** A text over the limit is refused, not shortened. */
function cleaned(value: unknown, limit: number): string {
  const text = collapseSpaces(asString(value)).replace(QUOTATION_MARKS, '').trim();
  return text.length > limit ? '' : text;
}

function isWrittenIn(language: UiLanguage, quote: string): boolean {
  const arabic = quote.split(ARABIC_CHARACTER).length - 1;
  return language === 'ar' ? arabic > 0 : arabic <= quote.length * MAX_ARABIC_SHARE_OF_ENGLISH;
}

export function readModelCard(
  answer: unknown,
  language: UiLanguage,
  tips: readonly Tip[],
): ModelWords | null {
  const given = asRecord(answer);
  const quote = cleaned(given.quote, QUOTE_CHARS.most);
  const tip = cleaned(given.tip, MAX_TIP_CHARS);
  if (quote.length < QUOTE_CHARS.fewest || !tip) return null;
  if ((quote.match(SENTENCE_END)?.length ?? 1) > MAX_SENTENCES || CLICHE.test(quote)) return null;
  if (LINK_OR_CODE.test(`${quote} ${tip}`) || !isWrittenIn(language, quote)) return null;
  return { quote, tip, tipId: tips.find(({ id }) => id === given.tip_id)?.id ?? '' };
}
