// grow.json: what was counted and chosen on this computer, and the last answer of the product API.
// It is read once; from then on the memory is the truth and the file its copy.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { readCounts, type Counts } from '../../../shared/grow/counts.ts';
import { isDay } from '../../../shared/grow/days.ts';
import { cleanPrefs, type GrowPrefs } from '../../../shared/grow/notification-rules.ts';
import { readGoalEntry, type GoalEntry } from '../../../shared/grow/play/goals.ts';
import { KeptState } from '../../core/store/kept-state.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';

const SAVE_DELAY_MS = 3 * SECOND_MS;
/** How many of the latest entries each list keeps. */
const KEPT = { celebrated: 400, shown: 20, missedShown: 50 };

export interface GoalChoice extends GoalEntry {
  /** The server has it. */
  synced: boolean;
}

export interface WagerChoice {
  day: string;
  synced: boolean;
}

export interface GrowFile {
  /** As it came. */
  server: UnknownRecord | null;
  fetchedAt: number;
  prefs: GrowPrefs;
  seenTips: string[];
  /** The tip in hand, the day on which it was picked, and whether it went out as a notification. */
  current: { id: string; day: string; notified: boolean } | null;
  cardDismissedDay: string | null;
  celebrated: string[];
  /** When notifications were shown. */
  shown: number[];
  streakRemindedDay: string | null;
  missedShown: string[];
  /** The events counted here, by day. */
  local: Record<string, Counts>;
  goals: GoalChoice[];
  wagers: WagerChoice[];
  goalAsked: boolean;
}

const kept = new KeptState('grow.json', (stored) => trimLists(readContent(asRecord(stored))));
let pendingSave: Timer | undefined;

function readContent(stored: UnknownRecord): GrowFile {
  const { current } = stored;
  const countedDays = Object.entries(asRecord(stored.local)).filter(
    ([day, counts]) => isDay(day) && isRecord(counts),
  );
  return {
    server: isRecord(stored.server) ? stored.server : null,
    fetchedAt: asNumber(stored.fetchedAt),
    prefs: cleanPrefs(stored.prefs),
    seenTips: asStrings(stored.seenTips),
    current: isRecord(current)
      ? { id: asString(current.id), day: asString(current.day), notified: current.notified === true }
      : null,
    cardDismissedDay: asString(stored.cardDismissedDay) || null,
    celebrated: asStrings(stored.celebrated),
    shown: asList(stored.shown).filter(isFiniteNumber),
    streakRemindedDay: asString(stored.streakRemindedDay) || null,
    missedShown: asStrings(stored.missedShown),
    local: Object.fromEntries(countedDays.map(([day, counts]) => [day, readCounts(counts)])),
    goals: asList(stored.goals).flatMap((value) => {
      const entry = readGoalEntry(value);
      return entry ? [{ ...entry, synced: Boolean(asRecord(value).synced) }] : [];
    }),
    wagers: asList(stored.wagers)
      .map(asRecord)
      .flatMap(({ day, synced }) => (isDay(day) ? [{ day, synced: Boolean(synced) }] : [])),
    goalAsked: Boolean(stored.goalAsked),
  };
}

function trimLists(content: GrowFile): GrowFile {
  for (const name of ['celebrated', 'shown', 'missedShown'] as const)
    content[name].splice(0, content[name].length - KEPT[name]);
  return content;
}

/** The service's own record: change it, then save. */
export function growFile(): GrowFile {
  return kept.current;
}

export function saveGrowFile(): void {
  clearTimeout(pendingSave);
  pendingSave = undefined;
  kept.note(trimLists);
}

export function saveGrowFileSoon(): void {
  pendingSave ??= setTimeout(saveGrowFile, SAVE_DELAY_MS);
}

export function saveAndAnnounce(): void {
  saveGrowFile();
  toMainWindow('grow:changed');
}

/** Writes a save that is still waiting, and lets the record go. */
export function closeGrowFile(): void {
  if (pendingSave) saveGrowFile();
  kept.forget();
}
