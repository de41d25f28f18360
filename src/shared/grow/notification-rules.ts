// The user's notification preferences, and the choice of the one notification that may go out.
import { asRecord, oneOf, toText } from '../basics/records.ts';
import { HOUR_MS, MINUTE_MS } from '../basics/time.ts';
import { daysBetween } from './days.ts';
import type { Streak } from './play/state.ts';

const MIN_GAP_MS = 3 * HOUR_MS;
const SETTLE_AFTER_LAUNCH_MS = 10 * MINUTE_MS;
export const STREAK_REMINDER_HOUR = 18;
const MISSED_IDLE_DAYS = 3;
const SHORTEST_REMINDED_STREAK = 2;

export const HOURS: readonly number[] = Array.from({ length: 24 }, (_, hour) => hour);

export interface GrowPrefs {
  /** Gates every notification, not tips alone. */
  tips: boolean;
  perDay: number;
  quietFrom: number;
  quietTo: number;
  /** Gates the streak reminder and the missed-you note. */
  streakReminder: boolean;
}

export const DEFAULT_GROW_PREFS: GrowPrefs = {
  tips: true,
  perDay: 1,
  quietFrom: 21,
  quietTo: 9,
  streakReminder: true,
};

export interface NotifyMoment {
  prefs: GrowPrefs;
  /** When the latest notifications were shown. */
  shown: readonly number[];
  now: number;
  hour: number;
  launchedAt: number;
  busy: boolean;
}

export interface NotificationInput extends NotifyMoment {
  today: string;
  streak: Streak;
  streakRemindedDay: string | null;
  missedShown: readonly string[];
  tip?: string;
}

export type NotificationChoice =
  | { kind: 'tip'; id: string }
  | { kind: 'missed'; key: string; days: number }
  | { kind: 'streak'; days: number };

export function cleanPrefs(value: unknown): GrowPrefs {
  const given = asRecord(value);
  const flag = (name: 'tips' | 'streakReminder') =>
    oneOf(given[name], [true, false], DEFAULT_GROW_PREFS[name]);
  const hour = (name: 'quietFrom' | 'quietTo') => oneOf(given[name], HOURS, DEFAULT_GROW_PREFS[name]);
  return {
    tips: flag('tips'),
    perDay: oneOf(Number(toText(given.perDay)), [1, 2, 3], DEFAULT_GROW_PREFS.perDay),
    quietFrom: hour('quietFrom'),
    quietTo: hour('quietTo'),
    streakReminder: flag('streakReminder'),
  };
}

function inQuietHours(hour: number, from: number, to: number): boolean {
  return from <= to ? hour >= from && hour < to : hour >= from || hour < to;
}

export function mayNotify({ prefs, shown, now, hour, launchedAt, busy }: NotifyMoment): boolean {
  if (!prefs.tips || busy || now - launchedAt < SETTLE_AFTER_LAUNCH_MS) return false;
  if (inQuietHours(hour, prefs.quietFrom, prefs.quietTo) || now - Math.max(0, ...shown) < MIN_GAP_MS)
    return false;
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  return shown.filter((at) => at >= midnight).length < prefs.perDay;
}

/** The key names the absence, so each absence earns one note at most. */
function missedKey(streak: Streak, today: string): { key: string; days: number } | null {
  if (streak.activeToday) return null;
  if (streak.current === 0 && streak.lost)
    return { key: `lost:${streak.lost.day}`, days: streak.lost.length };
  const days = streak.lastActive ? daysBetween(streak.lastActive, today) : 0;
  return days >= MISSED_IDLE_DAYS ? { key: `idle:${streak.lastActive}`, days } : null;
}

export function chooseNotification(input: NotificationInput): NotificationChoice | null {
  const { prefs, streak, today, tip } = input;
  if (!mayNotify(input)) return null;
  if (prefs.streakReminder) {
    const missed = missedKey(streak, today);
    if (missed && !input.missedShown.includes(missed.key)) return { kind: 'missed', ...missed };
    const isDue = input.hour >= STREAK_REMINDER_HOUR && input.streakRemindedDay !== today;
    if (isDue && streak.atRisk && streak.current >= SHORTEST_REMINDED_STREAK)
      return { kind: 'streak', days: streak.current };
  }
  return tip ? { kind: 'tip', id: tip } : null;
}
