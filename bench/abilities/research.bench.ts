// What research costs a run: its share of set-up, keeping and ranking what was found, an answer in the browser, and a
// long certificate log.
import {
  startBrowserBridge,
  stopBrowserBridge,
  bridgePort,
} from '../../src/main/abilities/browser/bridge/bridge.ts';
import { bridgeToken } from '../../src/main/abilities/browser/pairing/stored.ts';
import { newResearchLedger } from '../../src/main/abilities/research/ledger/ledger.ts';
import { rankFindings } from '../../src/main/abilities/research/ledger/ranking.ts';
import { checkReplicateAnswer } from '../../src/main/abilities/research/precedents/answer-checks.ts';
import { replicateIntent } from '../../src/main/abilities/research/precedents/intent.ts';
import {
  noteReplicateSource,
  startReplicate,
} from '../../src/main/abilities/research/precedents/source-store.ts';
import { domainLookup } from '../../src/main/abilities/research/records/domain-lookup.ts';
import { recogniseReplication } from '../../src/main/abilities/research/run/first-look.ts';
import { aiModeSearch } from '../../src/main/abilities/research/search/ai-mode-search.ts';
import { buildQueries } from '../../src/main/abilities/research/search/web-query.ts';
import { newSession } from '../../src/main/agent/loop/new-session.ts';
import { needsCodingAgent } from '../../src/main/agent/reasoning/research/coding-task.ts';
import { researchQuery } from '../../src/main/agent/reasoning/research/how-to.ts';
import { contextOutsideRun } from '../../src/main/agent/tools/tool.ts';
import { getSettings } from '../../src/main/core/store/settings.ts';
import { ScriptedHelper } from '../../test/support/browser/scripted-helper.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { serveOnLoopback } from '../../test/support/local-api/loopback-server.ts';
import { type Benchmark, type Figure, longestHold, median, timeRuns } from '../measure.ts';

const LOG_BYTES = 11_900_000;

const words = (count: number, seed: number) =>
  Array.from({ length: count }, (_, at) => `word${(seed * 7919 + at * at * 7 + at) % 30_000}`).join(' ');

const taskOf = (task: string) => ({
  id: 'bench',
  task,
  about: task,
  taskId: null,
  unattended: false,
  approval: null,
  scopes: null,
  mode: 'agent' as const,
  screen: null,
  follows: null,
  spokenLanguage: null,
  resume: null,
  checkpoints: null,
  long: null,
  signal: new AbortController().signal,
  onView() {},
  speak() {},
  takeMessages: () => [],
  stepSignal: () => new AbortController().signal,
  userSpeaking: () => false,
  wordsToCome: () => false,
  messagesWaiting: () => [],
  onMessage() {},
  requestConfirm: async () => false,
});

async function setUp(): Promise<Figure> {
  const times = await timeRuns(50, async () => {
    const run = newSession(getSettings(), taskOf('Please tidy the pictures in my downloads folder by month'));
    recogniseReplication(run);
  });
  return { name: 'set-up of a run that needs no look-up', value: median(times), unit: 'ms', goal: 2 };
}

async function findings(): Promise<Figure[]> {
  const found = Array.from({ length: 60 }, (_, at) => ({
    title: words(8, at),
    url: `https://a.test/${words(300, at).replaceAll(' ', '/')}`.slice(0, 2000),
  }));
  const question =
    'find the interview with the designer Kurzgezakt about typography and independent publishing';
  const ranking = await timeRuns(50, () => rankFindings(found, question));

  const ledger = newResearchLedger();
  startReplicate(ledger);
  let source = 0;
  const recording = await timeRuns(7, () =>
    noteReplicateSource(ledger, 'page.read', words(7000, source++).slice(0, 60_000), true),
  );
  while (ledger.sources!.shingles.size < 80_000)
    noteReplicateSource(ledger, 'page.read', words(7000, source++), true);
  const answer = words(800, 999_983);
  const checking = await timeRuns(50, () => checkReplicateAnswer(answer, ledger, new Set()));
  return [
    { name: 'ranking 60 findings with long addresses', value: median(ranking), unit: 'ms', goal: 10 },
    { name: 'recording a source of 60,000 characters', value: median(recording), unit: 'ms', goal: 20 },
    { name: 'checking an answer against 80,000 shingles', value: median(checking), unit: 'ms', goal: 5 },
  ];
}

const RECOGNISERS: Record<string, (text: string) => unknown> = {
  researchQuery,
  needsCodingAgent,
  buildQueries,
  replicateIntent: (text) => replicateIntent(text, { ventures: ['Blue Bird'] }),
};
const HOSTILE = [
  'now ',
  'my ',
  ' ',
  'a',
  'script that ',
  'create a ',
  'in Aa',
  'in a.',
  'زيما',
  'شركة ',
  'for me, ',
  '"',
  "'",
  'Aa ',
  '-',
  'go ',
  'cold ',
  'ايميلات',
  'change my ',
  'connect ',
];

async function hostile(): Promise<Figure[]> {
  let slowest = { name: '', ms: 0, timeOf: async (_chars: number) => 0 };
  for (const [name, recognise] of Object.entries(RECOGNISERS)) {
    for (const piece of HOSTILE) {
      // The fastest of many, since a first touch of memory would look like growth.
      const timeOf = async (chars: number) =>
        Math.min(...(await timeRuns(30, () => recognise(piece.repeat(chars / piece.length)))));
      const ms = await timeOf(40_000);
      if (ms > slowest.ms) slowest = { name: `${name} on ${JSON.stringify(piece)}`, ms, timeOf };
    }
  }
  return [
    { name: `slowest on 40,000 hostile characters (${slowest.name})`, value: slowest.ms, unit: 'ms' },
    {
      name: 'the same against 10,000 (4 is linear, 16 quadratic)',
      value: slowest.ms / (await slowest.timeOf(10_000)),
      unit: 'times',
      goal: 8,
    },
  ];
}

async function answerInBrowser(): Promise<Figure> {
  process.env.DORVANE_BRIDGE_PORT = '0';
  await startBrowserBridge();
  const helper = await ScriptedHelper.paired(bridgePort(), bridgeToken());
  let shownAt = Infinity;
  const answer = `${'This is how it is done. '.repeat(20)}\nAI responses may include mistakes`;
  helper
    .on('tabs.open', () => ({ tabId: 1 }))
    .on('page.read', () => ({ text: performance.now() < shownAt ? 'AI Mode' : answer }))
    .on('page.links', () => ({ links: [] }));
  const waits: number[] = [];
  for (const delay of [100, 810, 1000, 1300]) {
    shownAt = performance.now() + delay;
    const { ok } = await aiModeSearch('how is it done');
    if (!ok) throw new Error('AI Mode did not answer');
    waits.push(performance.now() - shownAt);
  }
  await helper.close();
  stopBrowserBridge();
  return {
    name: 'from a finished AI answer to its return, longest',
    value: Math.max(...waits),
    unit: 'ms',
    goal: 1000,
  };
}

/** A server that sends one piece of the log again and again, so that it leaves this process's memory alone. */
async function certificates(): Promise<Figure> {
  const entries = Array.from({ length: 300 }, (_, at) => ({
    issuer_ca_id: at,
    issuer_name: "C=US, O=Let's Encrypt, CN=R3",
    common_name: 'a.test',
    name_value: 'a.test\nwww.a.test',
    not_before: '2020-01-01T00:00:00',
    serial_number: `0${at}`.repeat(5),
  }));
  const piece = Buffer.from(`${JSON.stringify(entries).slice(1, -1)},`);
  const pieces = Math.floor(LOG_BYTES / piece.length);
  const { origin, close } = await serveOnLoopback((request, response) => {
    if (!request.url?.startsWith('crt.sh', 1)) return response.writeHead(404).end('{}');
    let sent = 0;
    const send = () => {
      while (sent++ < pieces) if (!response.write(piece)) return void response.once('drain', send);
      response.end('{}]');
    };
    response.write('[');
    return send();
  });
  process.env.DORVANE_OUTSIDE_ORIGIN = origin;
  let text = '';
  const hold = await longestHold(async () => {
    ({ text } = await domainLookup({ domain: 'a.test' }, contextOutsideRun()));
  });
  delete process.env.DORVANE_OUTSIDE_ORIGIN;
  await close();
  if (!text.includes(`${pieces * entries.length + 1} certificates logged`)) throw new Error(text);
  return { name: 'event loop held by a certificate log of 12 MB', value: hold, unit: 'ms', goal: 50 };
}

const benchmark: Benchmark = async () => {
  const { remove } = installFakeHost();
  try {
    return [
      ...(await hostile()),
      await setUp(),
      ...(await findings()),
      await answerInBrowser(),
      await certificates(),
    ];
  } finally {
    remove();
  }
};

export default benchmark;
