// The level curve. It became steeper on a fixed day, and that never took a level away.

const LEVEL_STEP_XP = 40;
const LEGACY_LEVEL_STEP_XP = 25;
const LEVEL_CURVE_FROM = '2026-10-05';

export interface LevelView {
  level: number;
  /** The XP at which this level starts, and the next. */
  from: number;
  to: number;
  into: number;
  need: number;
  progress: number;
}

export function levelStepOn(day: string): number {
  return day < LEVEL_CURVE_FROM ? LEGACY_LEVEL_STEP_XP : LEVEL_STEP_XP;
}

export function levelStart(level: number, step = LEVEL_STEP_XP): number {
  const whole = Math.max(1, Math.floor(level));
  return (step * (whole - 1) * (whole + 2)) / 2;
}

export function levelOf(total: number, reached = 1, step = LEVEL_STEP_XP): LevelView {
  const xp = Math.max(0, Math.floor(total));
  let onCurve = 1;
  while (levelStart(onCurve + 1, step) <= xp) onCurve++;
  const level = Math.max(onCurve, reached);
  const from =
    level > onCurve ? Math.min(xp, levelStart(level, LEGACY_LEVEL_STEP_XP)) : levelStart(level, step);
  const to = levelStart(level + 1, step);
  return { level, from, to, into: xp - from, need: to - xp, progress: (xp - from) / (to - from) };
}
