// The day card: one line about yesterday and one tip for today, from a model or from fixed sentences.
import type { UiLanguage } from '../../settings/settings.ts';
import { dayNumber } from '../days.ts';
import { TIPS, type Tip } from '../tips/catalogue.ts';
import { fittingTips, tipById, tipText, type HotkeyMap } from '../tips/tips.ts';
import { isQuietDay, type DayDigest } from './digest.ts';
import { FIRST_LINE, localLine, quietLine } from './local-line.ts';
import type { ModelWords } from './model-text.ts';

/** As many as the model gets to choose from. */
const CANDIDATES = 4;

export interface DayCard {
  /** The day that it tells of, and the day on which it was made. */
  day: string;
  madeFor: string;
  lang: UiLanguage;
  quote: string;
  /** It says nothing of yesterday. */
  isFirst?: boolean;
  /** Only a local card has one. */
  tipTitle?: string;
  tip: string;
  tipRoute?: string;
  tipAction?: string;
  source: 'model' | 'fallback';
  quiet: boolean;
  counts: Record<'dictations' | 'tasks' | 'notes' | 'meetings' | 'minutesSaved', number>;
}

export interface DayState {
  card: DayCard | null;
  /** The model is making its first attempt at today's card. */
  writing: boolean;
}

function countsOf({
  dictations,
  agentFinished,
  notes,
  meetings,
  minutesSaved,
}: DayDigest): DayCard['counts'] {
  return { dictations, tasks: agentFinished, notes, meetings, minutesSaved };
}

/** The tips that fit somebody who has `used` these, without the tip of the day, which stands on Home by itself. */
function otherTips(used: ReadonlySet<string>, hotkeys: HotkeyMap, tipOfDay?: string): Tip[] {
  return fittingTips(used, hotkeys).filter(({ id }) => id !== tipOfDay);
}

/** Those for the day card, starting from another one each day. */
export function candidateTips(
  digest: DayDigest,
  used: ReadonlySet<string>,
  hotkeys: HotkeyMap = {},
  tipOfDay?: string,
): Tip[] {
  const tips = otherTips(used, hotkeys, tipOfDay);
  const start = dayNumber(digest.day) % Math.max(1, tips.length);
  return [...tips.slice(start), ...tips.slice(0, start)].slice(0, CANDIDATES);
}

function toldTip(tip: Tip, lang: UiLanguage, hotkeys: HotkeyMap) {
  const { title, body, action } = tipText(tip, lang, hotkeys);
  return { tipTitle: title, tip: body, tipRoute: tip.route, tipAction: action };
}

/** A local card lasts all day. Meanwhile its tip can have been followed or become the tip of the day, and its key have changed. */
export function withTipOfNow(
  card: DayCard,
  used: ReadonlySet<string>,
  hotkeys: HotkeyMap,
  tipOfDay?: string,
): DayCard {
  const told = TIPS.find(({ title }) => title[card.lang] === card.tipTitle);
  if (card.source !== 'fallback' || !told) return card;
  const fitting = otherTips(used, hotkeys, tipOfDay);
  const tip = fitting.includes(told) ? told : fitting.at(-1);
  return tip ? { ...card, ...toldTip(tip, card.lang, hotkeys) } : card;
}

export function fallbackCard(
  digest: DayDigest,
  lang: UiLanguage,
  madeFor: string,
  used: ReadonlySet<string> = new Set(),
  hotkeys: HotkeyMap = {},
): DayCard {
  const quiet = isQuietDay(digest);
  const quietQuote = digest.isFirstDay ? FIRST_LINE[lang] : quietLine(digest.day, lang);
  const quote = quiet ? quietQuote : localLine(digest, lang);
  const tip = candidateTips(digest, used, hotkeys)[0] ?? TIPS[dayNumber(digest.day) % TIPS.length] ?? TIPS[0];
  return {
    day: digest.day,
    madeFor,
    lang,
    quote,
    ...(digest.isFirstDay && { isFirst: true }),
    ...toldTip(tip, lang, hotkeys),
    source: 'fallback',
    quiet,
    counts: countsOf(digest),
  };
}

export function modelCard(digest: DayDigest, lang: UiLanguage, madeFor: string, words: ModelWords): DayCard {
  const named = tipById(words.tipId);
  return {
    day: digest.day,
    madeFor,
    lang,
    quote: words.quote,
    tip: words.tip,
    ...(named && { tipRoute: named.route, tipAction: named.action[lang] }),
    source: 'model',
    quiet: false,
    counts: countsOf(digest),
  };
}
