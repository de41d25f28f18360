// The tip in hand. It lasts until it is opened or dismissed, stops fitting, or the day ends.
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
  if (file.current?.id === id) file.current = null;
  saveGrowFile();
}

export function tipOfDay(today: string): Tip | null {
  const file = growFile();
  if (file.current && file.current.day !== today) markTipSeen(file.current.id);
  const used = featuresUsed();
  const inHand = tipById(file.current?.id);
  // Its key may have been switched off since.
  const fits = inHand && fittingTips(used, tipKeys()).includes(inHand);
  if (fits && !file.seenTips.includes(inHand.id)) return inHand;

  const next = pickTip(used, new Set(file.seenTips), tipKeys());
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
