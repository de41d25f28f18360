// When the phone hears of what happens on this computer, as the settings say.
import { isFiniteNumber, oneOf } from '../basics/records.ts';
import type { Settings } from '../settings/settings.ts';

const PHONE_PREFS = ['always', 'away', 'never'] as const;
export type PhonePref = (typeof PHONE_PREFS)[number];
const DEFAULT_PHONE_PREF: PhonePref = 'away';

/** What the settings page offers. */
export const AWAY_MINUTE_CHOICES = [2, 5, 10, 15, 30] as const;
const DEFAULT_AWAY_MINUTES = 5;
const MAX_AWAY_MINUTES = 240;

export function phonePref({ phoneNotify }: Partial<Settings>): PhonePref {
  return oneOf(phoneNotify, PHONE_PREFS, DEFAULT_PHONE_PREF);
}

/** How long nothing was touched when the user counts as away. */
export function awayMinutes({ phoneAwayMinutes }: Partial<Settings>): number {
  if (!isFiniteNumber(phoneAwayMinutes) || phoneAwayMinutes < 1) return DEFAULT_AWAY_MINUTES;
  return Math.min(Math.round(phoneAwayMinutes), MAX_AWAY_MINUTES);
}

/** Until it is chosen, it follows whether the agent speaks. */
export function telegramVoiceOn({
  telegramVoiceMode,
  telegramVoice,
  agentVoice,
}: Partial<Settings>): boolean {
  if (telegramVoiceMode === 'voice' || telegramVoiceMode === 'both') return true;
  return telegramVoice ?? agentVoice !== false;
}

/** Off only where the user wants reports as voice notes alone. */
export function telegramTextOn({ telegramVoiceMode }: Partial<Settings>): boolean {
  return telegramVoiceMode !== 'voice';
}
