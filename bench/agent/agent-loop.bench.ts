// The program's own time for one turn of a run, with a provider that answers at once: from one call's arrival at
// the provider to the next one's. That includes the relay through the local API, and the checkpoint on disk.
import { unverified } from '../../src/main/agent/reasoning/goal/coverage.ts';
import { registerAgentRuns } from '../../src/main/agent/runs/register.ts';
import { startRun } from '../../src/main/agent/runs/start/start-run.ts';
import { registerTools } from '../../src/main/agent/tools/registry.ts';
import { secretMask } from '../../src/main/agent/runs/slots.ts';
import { pointerLink } from '../../src/main/agent/tools/surfaces/desktop-links.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../src/main/agent/tools/tool.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { sum } from '../../src/shared/basics/numbers.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../test/support/agent/replies.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import type { ScriptedProvider } from '../../test/support/local-api/scripted-provider.ts';
import { type Figure, median } from '../measure.ts';

const RUNS = 7;
const TURNS = 105;
const CHARS_PER_TOKEN = 4;
const PAGE = 'A line of what a tool might have read. '.repeat(25);

let reads = 0;

const shelfTool: Tool = {
  name: 'shelf.move',
  summary: 'Moves a book.',
  args: '{ "book": 1 }',
  step: 'do one more step',
  actionClass: 'write',
  verifier: unverified('nothing reads it back'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  run: async () => ({ ok: true, text: `${reads++}\n${PAGE}` }),
};

async function turnTimes(provider: ScriptedProvider): Promise<number[]> {
  const arrivals: number[] = [];
  provider.chat.always(({ messages }) => {
    const turn = arrivals.push(performance.now());
    // Told truly, so that the run compacts when a real one would.
    const tokens = Math.round(sum(messages.map(({ text }) => text.length)) / CHARS_PER_TOKEN);
    const usage = { prompt_tokens: tokens, prompt_cache_hit_tokens: tokens, completion_tokens: 20 };
    return {
      ...(turn > TURNS ? done() : step('shelf.move', { book: turn }, { say: 'Moving a book' })),
      usage,
    };
  });
  const finished = await startRun('tidy the shelf', {}, { trigger: 'typed' });
  if (finished?.steps.length !== TURNS) throw new Error(`The run ended early: ${finished?.result}`);
  provider.chat.calls.length = 0;
  return arrivals.slice(1).map((arrival, turn) => arrival - arrivals[turn]!);
}

export default async function measure(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const { provider, prompts, stop } = await installLocalApi(host);
  prompts.set('tool.line.shelf.move@1', shelfTool.summary);
  setSettings(SCRIPTED_RUN_SETTINGS);
  answerSideCalls(provider);
  const undos = [
    registerAgentRuns(),
    registerTools([shelfTool]),
    pointerLink.fill({ cursorAvailable: () => true }),
    secretMask.fill((text) => text),
  ];
  const print = console.log;
  console.log = () => {};
  try {
    await turnTimes(provider);
    const runs: number[][] = [];
    while (runs.length < RUNS) runs.push(await turnTimes(provider));
    const around = (turn: number) => median(runs.flatMap((times) => times.slice(turn - 2, turn + 1)));
    return [
      { name: 'one turn, median', value: median(runs.flat()), unit: 'ms', goal: 20 },
      { name: 'turn 5', value: around(5), unit: 'ms' },
      { name: 'turn 100', value: around(100), unit: 'ms' },
      { name: 'turn 100 against turn 5', value: around(100) / around(5), unit: 'times', goal: 2 },
    ];
  } finally {
    console.log = print;
    for (const undo of undos) undo();
    await stop();
    remove();
  }
}
