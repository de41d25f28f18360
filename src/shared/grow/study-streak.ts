// The run of days on which the user studied. It has no freezes and no XP, and the page keeps its days itself.
import { asStrings } from '../basics/records.ts';
import { DAY_SHAPE } from '../basics/time.ts';
import { addDays } from './days.ts';

const STUDY_DAYS_KEPT = 400;

const dayKeysOf = (days: readonly unknown[]) => new Set(asStrings(days).filter((day) => DAY_SHAPE.test(day)));

export function recordStudyDay(days: readonly unknown[], day: string): string[] {
  return [...dayKeysOf([...days, day])].sort().slice(-STUDY_DAYS_KEPT);
}

export function studyStreak(
  days: readonly unknown[],
  today: string,
): { current: number; studiedToday: boolean } {
  const studied = dayKeysOf(days);
  const studiedToday = studied.has(today);
  let current = 0;
  for (let day = studiedToday ? today : addDays(today, -1); studied.has(day); day = addDays(day, -1))
    current++;
  return { current, studiedToday };
}
