// The moments worth celebrating. Each has a key, such as "level:7", and a key is celebrated once.
import { DAY_MS } from '../basics/time.ts';
import { addDays } from './days.ts';
import type { GrowView } from './view.ts';

const CELEBRATE_WINDOW_MS = 2 * DAY_MS;
const MAX_MOMENTS = 4;
export const FIRST_MILESTONES: readonly string[] = ['first_dictation', 'first_agent_task', 'first_service'];

const MOMENT_ORDER = [
  'level',
  'goal',
  'wager',
  'wagerlost',
  'tier',
  'first_service',
  'first_agent_task',
  'first_dictation',
  'daily',
  'weekly',
  'streak',
  'freeze',
];

export function momentKind(key: string): string {
  return key.startsWith('first_') ? key : (key.split(':')[0] ?? key);
}

export function momentsOf({ play, milestones }: GrowView, now: number): string[] {
  const { today, streak, wager } = play;
  const yesterday = addDays(today, -1);
  const isFresh = ({ day }: { day: string }) => day >= yesterday;
  const challengesDone = play.awards.filter(
    ({ kind, day }) => day === today && (kind === 'daily' || kind === 'weekly'),
  );
  const firsts = milestones.filter(
    ({ id, at }) => FIRST_MILESTONES.includes(id) && now - at <= CELEBRATE_WINDOW_MS,
  );
  const isWagerFresh = wager?.settledOn && isFresh({ day: wager.settledOn });
  return [
    ...play.levelUps.filter(isFresh).map(({ level }) => `level:${level}`),
    play.goal.reached && `goal:${today}`,
    isWagerFresh && `${wager.status === 'won' ? 'wager' : 'wagerlost'}:${wager.start}`,
    ...play.tierUps.filter(isFresh).map(({ id, tier }) => `tier:${id}:${tier}`),
    ...challengesDone.map(({ key }) => key),
    streak.activeToday && `streak:${today}`,
    streak.activeToday && streak.frozen.includes(yesterday) && `freeze:${yesterday}`,
    ...firsts.map(({ id }) => id),
  ].filter((key) => typeof key === 'string');
}

function placeOf(key: string): number {
  const place = MOMENT_ORDER.indexOf(momentKind(key));
  return place < 0 ? MOMENT_ORDER.length : place;
}

/** "level:7" and "tier:explorer:2" stand in a series, each higher than the one before. */
function stepOf(key: string): { series: string; rank: number } | null {
  const [, series, rank] = /^(level|tier:\w+):(\d+)$/.exec(key) ?? [];
  return series ? { series, rank: Number(rank) } : null;
}

/** A page that says "Level 3" is no place to celebrate level 2. */
function isPassed(key: string, keys: readonly string[]): boolean {
  const step = stepOf(key);
  return keys.some((other) => {
    const reached = stepOf(other);
    return step !== null && reached?.series === step.series && reached.rank > step.rank;
  });
}

/** `queue` is shown now. The caller records `quiet` as celebrated, so that a busy day leaves no backlog. */
export function planMoments(keys: readonly string[], celebrated: ReadonlySet<string>) {
  const pending = [...new Set(keys)].filter((key) => !celebrated.has(key));
  const ordered = pending.sort().sort((first, second) => placeOf(first) - placeOf(second));
  const queue = ordered.filter((key) => !isPassed(key, keys)).slice(0, MAX_MOMENTS);
  return { queue, quiet: ordered.filter((key) => !queue.includes(key)) };
}
