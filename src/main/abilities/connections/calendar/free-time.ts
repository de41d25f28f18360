// Finds free time between the events of a calendar, in this computer's time.
import { asString } from '../../../../shared/basics/records.ts';
import { hourMinute, localDayKey, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { CalendarEvent } from '../../../../shared/connections/calendar.ts';
import { localBound } from '../../../../shared/connections/local-time.ts';

const MINUTES_IN_DAY = 1440;
const DEFAULT_START = '09:00';
const DEFAULT_END = '18:00';
const DEFAULT_LENGTH = 30;
const SHORTEST = 5;
const MAX_DAYS = 31;
const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];

interface Span {
  start: Date;
  end: Date;
}

export type FreeSlot = Span;

export interface WorkingHours {
  /** "H:MM" or "HH:MM". */
  dayStart?: unknown;
  dayEnd?: unknown;
  /** The shortest slot worth naming. */
  minutes?: unknown;
}

export function boundDate(value: unknown, fallback: Date): Date {
  const bound = new Date(asString(localBound(value)));
  return Number.isNaN(bound.getTime()) ? fallback : bound;
}

/** A time of day, with the text that names it. */
function clockTime(value: unknown, fallback: string): { text: string; minutes: number } {
  const read = (text: string) => {
    const [, hours, minutes] = /^(\d{1,2}):(\d{2})$/.exec(text) ?? [];
    return hours === undefined ? NaN : Number(hours) * 60 + Number(minutes);
  };
  const given = asString(value).trim();
  const minutes = read(given);
  return minutes <= MINUTES_IN_DAY ? { text: given, minutes } : { text: fallback, minutes: read(fallback) };
}

function hoursOf({ dayStart, dayEnd, minutes }: WorkingHours) {
  const length = Number(minutes) || DEFAULT_LENGTH;
  return {
    from: clockTime(dayStart, DEFAULT_START),
    to: clockTime(dayEnd, DEFAULT_END),
    shortest: Math.min(MINUTES_IN_DAY, Math.max(SHORTEST, length)),
  };
}

/** The events as blocks in order, those that touch joined into one. */
function busyBlocks(events: readonly CalendarEvent[]): Span[] {
  const blocks = events
    .filter(({ allDay, status }) => !allDay && status !== 'cancelled')
    .map(({ start, end }) => ({ start: new Date(start), end: new Date(end) }))
    .filter(({ start, end }) => end > start)
    .toSorted((first, second) => first.start.getTime() - second.start.getTime());
  const merged: Span[] = [];
  for (const block of blocks) {
    const last = merged.at(-1);
    if (!last || block.start > last.end) merged.push(block);
    else if (block.end > last.end) last.end = block.end;
  }
  return merged;
}

function later(first: Date, second: Date): Date {
  return first > second ? first : second;
}

export function freeSlots(
  events: readonly CalendarEvent[],
  options: WorkingHours & { from: Date; to: Date },
): FreeSlot[] {
  const { from, to } = options;
  const hours = hoursOf(options);
  const busy = busyBlocks(events);
  const slots: FreeSlot[] = [];
  const offer = (start: Date, end: Date) => {
    if (end.getTime() - start.getTime() >= hours.shortest * MINUTE_MS) slots.push({ start, end });
  };

  for (let day = 0; day < MAX_DAYS; day++) {
    // Built from the date each time, so that a change of the clocks moves no window.
    const at = (minutes: number) =>
      new Date(from.getFullYear(), from.getMonth(), from.getDate() + day, 0, minutes);
    if (at(0) >= to) break;
    const closing = at(hours.to.minutes);
    const end = closing < to ? closing : to;
    let free = later(from, at(hours.from.minutes));
    for (const block of busy.filter((span) => span.end > free && span.start < end)) {
      offer(free, block.start);
      free = later(free, block.end);
    }
    offer(free, end);
  }
  return slots;
}

function lengthText(slot: FreeSlot): string {
  const minutes = Math.round((slot.end.getTime() - slot.start.getTime()) / MINUTE_MS);
  if (minutes < 60) return `${minutes}m`;
  const rest = minutes % 60;
  return `${Math.floor(minutes / 60)}h${rest ? ` ${rest}m` : ''}`;
}

export function describeFree(slots: readonly FreeSlot[], options: WorkingHours): string {
  const { from, to, shortest } = hoursOf(options);
  const window = `${from.text}–${to.text}`;
  if (slots.length === 0)
    return `No free time of ${shortest} minutes or more between ${window} in that range.`;
  const lines = slots.map(
    (slot) =>
      `- ${WEEKDAYS[slot.start.getDay()]} ${localDayKey(slot.start)} ${hourMinute(slot.start)}–${hourMinute(slot.end)} (${lengthText(slot)})`,
  );
  return [`Free (working hours ${window}, this computer's time):`, ...lines].join('\n');
}
