// Progress for tests, screenshots and benchmarks. Call these where a store can be written.
import { addDayCounts } from '../../server/telemetry/day-counts.ts';
import { LOCAL_API_FOLDER } from '../../src/main/core/account/local-api/files.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { packDay } from '../../src/shared/grow/day-rows.ts';
import { recordRun } from '../../src/main/agent/store/runs.ts';
import { readData, writeData } from '../../src/main/core/store/data/data-file.ts';
import { closeGrowFile, growFile, saveGrowFile } from '../../src/main/assistant/grow/grow-file.ts';
import { progressView } from '../../src/main/assistant/grow/progress.ts';
import { emptyAgentView } from '../../src/shared/agent/run.ts';
import { localDayKey, MINUTE_MS } from '../../src/shared/basics/time.ts';
import { addDays, localNoonOf } from '../../src/shared/grow/days.ts';
import { momentsOf } from '../../src/shared/grow/moments.ts';
import { transcript } from './dictation/transcripts.ts';

const HISTORY_LENGTH = 1500;
const DICTATIONS_A_DAY = 12;
const SENTENCES = [
  'Thanks Mona, the new numbers look right to me. Can we go through the forecast together on Thursday morning?',
  'Move the launch review to next week and tell the design team that the copy is final.',
  'سأرسل لك العرض المعدّل قبل نهاية اليوم، وأخبرني إن احتجت إلى أي تفاصيل أخرى.',
  'Remember to renew the domain before the end of the month.',
];

function changeProgress(change: (file: ReturnType<typeof growFile>) => void): void {
  change(growFile());
  saveGrowFile();
  closeGrowFile();
}

export function setGoalAsked(goalAsked: boolean): void {
  changeProgress((file) => (file.goalAsked = goalAsked));
}

export function celebrateEverything(): void {
  changeProgress((file) => file.celebrated.push(...momentsOf(progressView(), Date.now())));
}

function seedHistory(now: number): void {
  const today = localDayKey(new Date(now));
  const transcripts = Array.from({ length: HISTORY_LENGTH }, (_, index) => {
    const daysBack = Math.floor(index / DICTATIONS_A_DAY);
    const latest = daysBack === 0 ? now : localNoonOf(addDays(today, -daysBack)).getTime();
    const correctedText = SENTENCES[index % SENTENCES.length] ?? '';
    const timestamp = new Date(latest - (index % DICTATIONS_A_DAY) * MINUTE_MS).toISOString();
    return transcript(`t${index}`, {
      timestamp,
      correctedText,
      rawText: correctedText,
      wordCount: correctedText.split(' ').length,
      wpm: 140,
      appContext: 'work',
    });
  });
  writeData({ ...readData(), transcripts });
}

function seedRuns(now: number): void {
  const run = {
    taskId: null,
    ms: 94_000,
    ok: true,
    steps: [],
    usage: emptyAgentView().usage,
    savedMs: 25 * MINUTE_MS,
  };
  const startedAt = (minutesAgo: number) => new Date(now - minutesAgo * MINUTE_MS).toISOString();
  recordRun({
    ...run,
    id: 'r1',
    startedAt: startedAt(3.5),
    task: 'Find three venues for the offsite',
    result: 'I found two that are free on the 14th.',
    outcome: 'partly',
    outcomeLabel: 'Partly done',
  });
  recordRun({
    ...run,
    id: 'r2',
    startedAt: startedAt(1.5),
    task: 'Tidy my Downloads folder',
    result: 'Moved **42 files** into six folders.',
    outcome: 'done',
  });
}

function seedDays(now: number, days: number): void {
  const today = localDayKey(new Date(now));
  const counts = {
    dictations: 12,
    words: 340,
    savedMs: 370_000,
    agent: 1,
    agentDone: 1,
    xp: 27,
    features: {},
  };
  const rows = Array.from({ length: days }, (_, back) => ({
    day: addDays(today, -back - 1),
    active: true,
    ...counts,
  })).filter((_, back) => back % 150 < 145);
  addDayCounts(
    dataPath(LOCAL_API_FOLDER, 'records'),
    'seeded',
    new Map(rows.map(({ day }) => [day, counts])),
  );
  changeProgress((file) => {
    file.server = { streak: {}, play: { rows: rows.map(packDay) } };
    file.fetchedAt = now;
    file.goals = [{ day: addDays(today, -days), goal: 'serious', synced: false }];
    file.wagers = [{ day: addDays(today, -2), synced: false }];
  });
}

/** A full history, two runs today, and the server's rows for `days` days before today, with a week off now and then. */
export function seedLongUse(days: number): void {
  const now = Date.now();
  seedHistory(now);
  seedRuns(now);
  seedDays(now, days);
}
