// The short English wordings of times and sums in the list of past runs.
import { DAY_MS, MINUTE_MS, SECOND_MS } from '../../basics/time.ts';

const JUST_NOW_SECONDS = 45;
const DAYS_A_WEEK = 7;

export function agoLabel(at: number, now: number): string {
  const seconds = Math.round((now - at) / SECOND_MS);
  if (seconds < JUST_NOW_SECONDS) return 'just now';
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return `${minutes}m ago`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return `${hours}h ago`;
  const days = Math.round(hours / 24);
  return days < DAYS_A_WEEK ? `${days}d ago` : `${Math.round(days / DAYS_A_WEEK)}w ago`;
}

export function durationLabel(ms: number): string {
  if (ms < SECOND_MS) return `${Math.max(0, Math.round(ms))}ms`;
  if (ms < 10 * SECOND_MS) return `${(ms / SECOND_MS).toFixed(1)}s`;
  const seconds = Math.round(ms / SECOND_MS);
  if (ms < MINUTE_MS) return `${seconds}s`;
  const minutes = Math.floor(seconds / 60);
  if (minutes >= 60) return `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
  return seconds % 60 === 0 ? `${minutes}m` : `${minutes}m ${seconds % 60}s`;
}

/** @public Nothing calls it yet */
export function moneyLabel(dollars: number): string {
  if (!(dollars > 0)) return '$0';
  if (dollars < 0.01) return '<1¢';
  if (dollars < 1) return `${Math.round(dollars * 100)}¢`;
  return `$${dollars < 100 ? dollars.toFixed(2) : Math.round(dollars)}`;
}

export function dayLabel(at: number, now: number): string {
  const midnight = (time: number) => new Date(time).setHours(0, 0, 0, 0);
  const days = Math.round((midnight(now) - midnight(at)) / DAY_MS);
  if (days <= 0) return 'Today';
  if (days === 1) return 'Yesterday';
  if (days < DAYS_A_WEEK) return `${days} days ago`;
  return new Date(at).toLocaleDateString(undefined, { day: 'numeric', month: 'short' });
}
