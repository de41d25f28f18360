// Reads a schedule, and the steps of an instruction, from spoken words by fixed rules.
import type { RoutineStep, Schedule } from '../../../../shared/agent/routines/routine.ts';
import { hourMinute } from '../../../../shared/basics/time.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { type FoundTime, type SaidTime, timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { workingDays } from '../../../../shared/times/home.ts';
import { usualTimeOn } from '../../../../shared/times/moment.ts';
import { wholeMinutes } from '../schedule/next-run.ts';

const MONDAY = 1;
const MINUTES_PER_HOUR = 60;

const STEP_BREAK = new RegExp(
  [
    String.raw`[\r\n]+`,
    String.raw`(?<=^|\s)\d{1,2}[.)]\s+`,
    String.raw`\s(?:and\s+)?then\s`,
    String.raw`\.\s+(?=\p{L})`,
    String.raw`;\s`,
    String.raw`\safter\s+that,?\s`,
  ].join('|'),
  'iu',
);

function scheduleAt(said: SaidTime): Schedule | null {
  const { every, count = 1, weekdays } = said.rhythm ?? {};
  if (every === 'minute' || every === 'hour')
    return {
      kind: 'interval',
      everyMinutes: wholeMinutes(count * (every === 'hour' ? MINUTES_PER_HOUR : 1)),
    };
  const time = hourMinute(usualTimeOn(new Date(), said));
  if (every === 'workday') return { kind: 'weekly', time, days: workingDays() };
  if (weekdays) return { kind: 'weekly', time, days: weekdays.toSorted((one, other) => one - other) };
  if (every === 'day') return { kind: 'daily', time };
  return every === 'week' ? { kind: 'weekly', time, days: [MONDAY] } : null;
}

/** "Every day" and "at six" may stand apart. */
function scheduleTimes(text: string): readonly FoundTime[] {
  return timesIn(text).filter(
    ({ said, doubt }) => doubt === 'none' && (said.rhythm ?? said.clock ?? said.part),
  );
}

export function parseSpokenSchedule(text: string): Schedule | null {
  const said = scheduleTimes(text).reduce<SaidTime>((all, time) => ({ ...time.said, ...all }), {});
  return scheduleAt(said);
}

export function stripScheduleWords(text: string): string {
  const rest = scheduleTimes(text).reduceRight(
    (left, { start, end }) => `${left.slice(0, start)} ${left.slice(end)}`,
    text,
  );
  const instruction = collapseSpaces(rest.replace(/^\s*please\b/i, '')).replace(/^[\s,.:;-]+/, '');
  return upperFirst(instruction.replace(/ (?=[,.])/g, '') || text.trim());
}

export function splitSteps(text: string, lane: RoutineStep['lane'] = 'background'): RoutineStep[] {
  const whole = text.trim();
  if (!whole) return [];
  const pieces = whole
    .split(STEP_BREAK)
    .map((piece) =>
      piece
        .trim()
        .replace(/^[-•]\s*/, '')
        .replace(/[.,;]+$/, '')
        .trim(),
    )
    .filter(Boolean);
  return (pieces.length > 0 ? pieces : [whole]).map((piece, index) => ({
    id: `s${index + 1}`,
    text: upperFirst(piece),
    lane,
    enabled: true,
  }));
}
