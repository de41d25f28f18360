// Coding jobs: how soon the agent runs, and what a job with a log of 100 MB costs the event loop.
import { chmodSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { chooseAgent } from '../../src/main/abilities/coding/agents/choose-agent.ts';
import { startCodingJob } from '../../src/main/abilities/coding/jobs/coding-jobs.ts';
import { readLogEnd, tailLines } from '../../src/main/abilities/coding/records/log-text.ts';
import { listProcesses, resetProcesses } from '../../src/main/abilities/coding/records/processes.ts';
import { startCode } from '../../src/main/abilities/coding/tools/start.ts';
import { reportActivity } from '../../src/main/abilities/coding/tools/terminal.ts';
import { assess } from '../../src/main/abilities/coding/watch/signals/assess.ts';
import { judgeJob } from '../../src/main/abilities/coding/watch/verdict/judge.ts';
import { contextOutsideRun } from '../../src/main/agent/tools/tool.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { gitProject } from '../../test/support/processes/git-project.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const RUNS = 15;
const LOG_MB = 100;
/** As much as the watch reads of a log. */
const TAIL_BYTES = 16_000;

/** Notes when it began, in milliseconds. With a big log wanted, it prints one. */
const AGENT = `#!/bin/sh
case "$1" in --version) echo 1.0; exit;; update) exit;; esac
date +%s%3N > began.txt
[ -f big ] && yes 'a line of the log, as long as lines are' | head -c ${LOG_MB}000000
echo done
`;

const HOSTILE_CHARS = 200_000;
const HOSTILE_LOGS = ['# pass 1\n', 'ok 1 s\n', '\n \n', ' in 1.1', '? ', "couldn't ", '``` a '].map(
  (piece) => piece.repeat(HOSTILE_CHARS / piece.length),
);

async function timeToJudge(log: string): Promise<number> {
  const job = {
    status: 'done',
    exitCode: 0,
    log,
    goal: '- one\n- two',
    changed: ['a'],
    evidence: [],
    ending: { word: 'done', question: '' },
  } as const;
  return median(await timeRuns(RUNS, () => judgeJob(job)));
}

/** What a look at the newest job costs once its log has grown. */
async function timeToCheck(): Promise<number> {
  const [job] = listProcesses();
  if (!job) return NaN;
  return median(
    await timeRuns(RUNS, async () => {
      const tail = tailLines((await readLogEnd(job.logPath, TAIL_BYTES))?.text ?? '', 40);
      const now = Date.now();
      assess({ tool: 'codex', live: true, exit: undefined, tail, lastOutputAt: 0, lastActivityAt: now, now });
    }),
  );
}

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const programs = path.join(host.app.paths.temp, 'programs');
  mkdirSync(programs);
  writeFileSync(path.join(programs, 'codex'), AGENT);
  chmodSync(path.join(programs, 'codex'), 0o755);
  process.env.PATH = `${programs}${path.delimiter}${process.env.PATH}`;
  const files = Array.from({ length: 500 }, (_, at) => [`src/${at}.txt`, `file ${at}\n`]);
  const { folder: cwd } = gitProject(path.join(host.app.paths.documents, 'shop'), Object.fromEntries(files));

  // Finds the agent, and updates it for the day.
  await chooseAgent('codex');
  const waits: number[] = [];
  await timeRuns(RUNS, async () => {
    const start = Date.now();
    await startCode({ brief: 'add a page', cwd, agent: 'codex' }, contextOutsideRun());
    waits.push(Number(readFileSync(path.join(cwd, 'began.txt'), 'utf8')) - start);
  });

  writeFileSync(path.join(cwd, 'big'), '');
  const job = await longestHold(async () => {
    await (
      await startCodingJob({ kind: 'codex', prompt: 'add a page', cwd, exe: 'codex', onOutput() {} })
    ).done;
  });
  const report = await longestHold(() => reportActivity({}, contextOutsideRun()));
  const check = await timeToCheck();
  const judging: number[] = [];
  for (const log of HOSTILE_LOGS) judging.push(await timeToJudge(log));
  resetProcesses();
  remove();
  return [
    {
      name: "from code.start to the agent's first line, median",
      value: median(waits),
      unit: 'ms',
      goal: 300,
    },
    { name: `a job that prints ${LOG_MB} MB: longest hold`, value: job, unit: 'ms', goal: 50 },
    { name: `the report on it: longest hold`, value: report, unit: 'ms', goal: 50 },
    { name: 'one check of it while it is watched, median', value: check, unit: 'ms', goal: 2 },
    {
      name: 'judging 200,000 hostile characters, the slowest',
      value: Math.max(...judging),
      unit: 'ms',
      goal: 30,
    },
  ];
}
