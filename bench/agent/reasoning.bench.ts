// The agent's reasoning runs on the main thread before and between model calls, so it must cost next to nothing.
import { compact } from '../../src/main/agent/reasoning/history/compact.ts';
import { toRecord } from '../../src/main/agent/reasoning/history/records.ts';
import { classifyByRules } from '../../src/main/agent/reasoning/triage/rules.ts';
import type { AgentTurn } from '../../src/shared/agent/action.ts';
import { rankUserSkills } from '../../src/shared/agent/skills/ranking.ts';
import { buildSkill, type UserSkill } from '../../src/shared/agent/skills/user-skill.ts';
import { median, timeRuns, type Benchmark } from '../measure.ts';

const REQUESTS = [
  'Please, could you open Spotify for me.',
  'Can you send the report to my boss',
  'What time is it in London',
  'افتح الإكسل واعمل جدول بمصاريف الشهر',
  'the quarterly figures from the finance folder '.repeat(8),
];

/** Text from a vocabulary of 3,000 words, the same at every run. */
const words = (count: number, seed: number) =>
  Array.from({ length: count }, (_, index) => `word${(seed * 31 + index * index * 7) % 3000}`).join(' ');

async function slowestClassification(): Promise<number> {
  const medians: number[] = [];
  for (const request of REQUESTS) medians.push(median(await timeRuns(2000, () => classifyByRules(request))));
  return Math.max(...medians) * 1000;
}

async function compaction(): Promise<number> {
  const records = Array.from({ length: 250 }, (_, step) => {
    const args = { url: `https://example.com/${step}`, text: words(40, step), options: { wait: true } };
    return toRecord({ step, action: 'page.read', args, text: words(900, step), ok: step % 9 > 0, ms: 1200 });
  });
  const steps = records.map(({ action, ok, result }) => ({ tool: action, summary: result, ok, ms: 1200 }));
  const turns: AgentTurn[] = records.flatMap(({ result, detail = '' }) => [
    { role: 'assistant', text: result },
    { role: 'user', text: detail },
  ]);
  return median(
    await timeRuns(100, () => compact([...turns], steps, [], { keepRecent: 4, records, task: 'check' })),
  );
}

function storedSkills(): UserSkill[] {
  return Array.from({ length: 300 }).flatMap((_, seed) => {
    const built = buildSkill(
      { title: words(4, seed), when: words(15, seed + 1), body: words(170, seed + 2) },
      new Set(),
      0,
    );
    return built.ok ? [built.skill] : [];
  });
}

const benchmark: Benchmark = async () => {
  const skills = storedSkills();
  const task = words(20, 5);
  const ranking = async (candidates: () => UserSkill[]) =>
    median(await timeRuns(50, () => rankUserSkills(candidates(), task)));
  return [
    {
      name: 'Classifying by rules, slowest kind of request',
      value: await slowestClassification(),
      unit: 'µs',
      goal: 100,
    },
    { name: 'Compacting 250 records', value: await compaction(), unit: 'ms', goal: 10 },
    { name: 'Ranking 300 skills of 1.5 kB', value: await ranking(() => skills), unit: 'ms', goal: 10 },
    {
      name: 'Ranking them when freshly loaded',
      value: await ranking(() => skills.map((skill) => ({ ...skill }))),
      unit: 'ms',
      goal: 10,
    },
  ];
};

export default benchmark;
