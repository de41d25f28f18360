// Progress for one user: the day counts of their uploaded events, and the goals and wagers that they chose.
import path from 'node:path';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { asStrings, isRecord } from '../../src/shared/basics/records.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import { cleanOffset, localDayAt } from '../../src/shared/grow/counts.ts';
import { hasUse, packDay } from '../../src/shared/grow/day-rows.ts';
import { byDay, isDay } from '../../src/shared/grow/days.ts';
import {
  mergeGoals,
  readGoalEntries,
  readGoalEntry,
  type GoalEntry,
} from '../../src/shared/grow/play/goals.ts';
import { play } from '../../src/shared/grow/play/play.ts';
import type { ServerGrowState } from '../../src/shared/grow/view.ts';
import type { ServerContext } from '../context.ts';
import { hostedOnly, json, refuse, type ApiRequest, type Reply, type Route } from '../http/route.ts';
import { readDayCounts } from '../telemetry/day-counts.ts';

/** Each with the count that has to have begun. A task that failed is no milestone. */
const FIRST_MILESTONES = { first_dictation: 'dictations', first_agent_task: 'agentDone' } as const;

interface Choices {
  goals: GoalEntry[];
  wagers: string[];
}

const choicesPath = (recordsFolder: string) => path.join(recordsFolder, 'progress.json');

function readChoices(recordsFolder: string): Choices {
  const stored = readStoredJson(choicesPath(recordsFolder), isRecord) ?? {};
  return { goals: readGoalEntries(stored.goals), wagers: asStrings(stored.wagers).filter(isDay) };
}

function growState(recordsFolder: string, offset: number): ServerGrowState {
  const choices = readChoices(recordsFolder);
  const days = [...readDayCounts(recordsFolder)]
    .map(([day, counts]) => ({ day, active: hasUse(counts), ...counts }))
    .sort(byDay);
  const { streak, firsts } = play({ days, ...choices, today: localDayAt(Date.now(), offset) });
  return {
    streak,
    days: days.filter(({ active }) => active).map(({ day }) => day),
    play: { rows: days.map(packDay), ...choices },
    // Only the day of a first use is kept, so it is dated by that day's start.
    milestones: Object.entries(FIRST_MILESTONES).flatMap(([id, count]) => {
      const first = days.find((row) => row[count] > 0);
      return first ? [{ id, at: Date.parse(first.day) - offset * MINUTE_MS }] : [];
    }),
    next: [],
    emails: false,
    used: Object.keys(firsts),
  };
}

async function savePrefs(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const { emails, dailyGoal, goalDay } = await request.json();
  if (emails === true)
    return refuse(501, 'Emails need a hosted Dorvane service. This copy runs on your computer alone.');
  if (dailyGoal !== undefined) {
    const entry = readGoalEntry({ day: goalDay, goal: dailyGoal });
    if (!entry) return refuse(400, 'A daily goal needs a known goal and a day.');
    const choices = readChoices(recordsFolder);
    writeStoredJson(choicesPath(recordsFolder), { ...choices, goals: mergeGoals(choices.goals, [entry]) });
  }
  return json({ emails: false });
}

// Whether a freeze was there to stake is left to the play rules: the latest events may not be uploaded yet.
async function saveWager(request: ApiRequest, { recordsFolder }: ServerContext): Promise<Reply> {
  const { day, tzOffsetMin } = await request.json();
  const offset = cleanOffset(tzOffsetMin);
  if (!isDay(day)) return refuse(400, 'A wager needs a day.');
  if (day > localDayAt(Date.now(), offset)) return refuse(409, 'That day has not begun.');
  const choices = readChoices(recordsFolder);
  writeStoredJson(choicesPath(recordsFolder), {
    ...choices,
    wagers: [...new Set([...choices.wagers, day])].sort(),
  });
  return json(growState(recordsFolder, offset));
}

export const GROW_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: '/api/grow',
    access: 'signed-in',
    answer: ({ url }, { recordsFolder }) =>
      json(growState(recordsFolder, cleanOffset(Number(url.searchParams.get('tz'))))),
  },
  { method: 'POST', path: '/api/grow/prefs', access: 'signed-in', answer: savePrefs },
  { method: 'POST', path: '/api/grow/wager', access: 'signed-in', answer: saveWager },
  hostedOnly('/api/grow/board*', 'The leaderboard'),
];
