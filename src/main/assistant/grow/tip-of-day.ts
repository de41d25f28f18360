// The tip of the day. It shows until it is opened or dismissed, or does not fit any more. No other follows that day.
import type { Tip } from '../../../shared/grow/tips/catalogue.ts';
import { fittingTips, pickTip, tipById, tipText, type TipText } from '../../../shared/grow/tips/tips.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { getSettings } from '../../core/store/settings.ts';
import { noteUse } from '../../core/telemetry/usage.ts';
import { growFile, saveGrowFile } from './grow-file.ts';
import { dayAt, featuresUsed } from './progress.ts';
import { tipKeys } from './tip-keys.ts';

export function markTipSeen(id: string): void {
  const file = growFile();
  if (!file.seenTips.includes(id)) file.seenTips.push(id);
  saveGrowFile();
}

export function tipOfDay(today: string): Tip | null {
  const file = growFile();
  if (file.current?.day !== today) return nextTip(today);
  const tip = tipById(file.current.id);
  // What it is about may have been done since, or its key switched off.
  const fits = tip && fittingTips(featuresUsed(), tipKeys()).includes(tip);
  return fits && !file.seenTips.includes(tip.id) ? tip : null;
}

/** During the welcome nobody sees it, and what it is about may be done there. */
export function tipOnHome(today: string): Tip | null {
  const { prefs, cardDismissedDay } = growFile();
  const showsTips = prefs.tips && getSettings().onboarding.done !== false;
  return showsTips && cardDismissedDay !== today ? tipOfDay(today) : null;
}

/** In place of the one in hand, which has had its turn. */
export function nextTip(today: string): Tip | null {
  const file = growFile();
  if (file.current) markTipSeen(file.current.id);
  const next = pickTip(featuresUsed(), new Set(file.seenTips), tipKeys());
  file.current = next && { id: next.id, day: today, notified: false };
  if (next) saveGrowFile();
  return next;
}

/** In the user's language, with their keys. */
export function wordTip(tip: Tip): TipText {
  const settings = getSettings();
  return tipText(tip, uiLanguageOf(settings), tipKeys());
}

export function answerTipCard(id: unknown, outcome: unknown): void {
  const tip = tipById(id);
  if (!tip) return;
  if (outcome === 'dismissed') growFile().cardDismissedDay = dayAt();
  markTipSeen(tip.id);
  noteUse('tip', `${outcome === 'opened' ? 'card_opened' : 'dismissed'}:${tip.id}`);
}
