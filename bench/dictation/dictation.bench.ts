// How long the user waits between letting go of the key and the paste keystroke, with a provider that answers at once.
// The main process is timed here as it runs on Windows; the recorder's share is in dictation-program.bench.ts.

// First, as in the program: else V8 doubles its young space during a dictation, and that is the longest hold.
import '../../src/main/app/launch/young-space.ts';
import { flushDataNow, readData, writeData } from '../../src/main/core/store/data/data-file.ts';
import { HISTORY_LIMIT } from '../../src/main/core/store/data/history.ts';
import { isContextAvailable, setHelperCommand, startWinContext } from '../../src/main/core/win32/helper.ts';
import { registerDictation } from '../../src/main/dictation/register.ts';
import { FELT_STAGES, keptTimings } from '../../src/main/dictation/timing/records.ts';
import { registerLexicon } from '../../src/main/language/lexicon/register.ts';
import { localCorrect, shutdownLocalCorrect } from '../../src/main/language/text/grammar/local-correct.ts';
import { warmEmojiNames } from '../../src/main/language/text/format/emoji-names.ts';
import { warmWords } from '../../src/main/language/text/words/warm.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { AUDIO_TYPE, audioOf, DictationRoad } from '../../test/support/dictation/dictation-road.ts';
import { until } from '../../test/support/e2e/processes.ts';
import type { FakeHost } from '../../test/support/fake-host/fake-host.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { HelperPeer } from '../../test/support/helper-peer/helper-peer.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import { heard } from '../../test/support/speech/clips.ts';
import { longestHold, median, percentile, type Benchmark, type Figure } from '../measure.ts';

const SHORT_RUNS = 40;
const LONG_RUNS = 8;
/** Two minutes of speech. */
const PIECES = 24;
const PIECE_MS = 5000;
/** Far less than a speaker leaves between two pieces. */
const BETWEEN_PIECES_MS = 40;
/** Less than any sentence takes to say. A paste that came sooner would wait until the last one has been read. */
const SHORTEST_DICTATION_MS = 1000;

const WHO = [
  'My brother',
  'The new manager',
  'Our neighbour',
  'The night nurse',
  'Your accountant',
  'A young teacher',
];
const WHAT = [
  'wants to buy three computers for the office before the spring',
  'will call the bank about the loan at the end of the week',
  'is going to drive everybody to the airport on Monday morning',
  'found many good books on the top shelf of the school library',
];
const sentence = (number: number) =>
  `${WHO[number % WHO.length]} ${WHAT[Math.floor(number / WHO.length) % WHAT.length]}.`;

async function openRoad(host: FakeHost): Promise<DictationRoad> {
  host.app.os = 'win32';
  const peer = new HelperPeer();
  setHelperCommand(await peer.listen());
  startWinContext();
  registerLexicon();
  registerDictation();
  const road = new DictationRoad(await installLocalApi(host), peer);
  road.api.provider.chat.always(({ body, user }) => (body.stream ? user : { json: { fixes: [] } }));
  await until('the helper', isContextAvailable);
  // As start-up does, and then a history that is full.
  await warmWords();
  warmEmojiNames();
  const entry = await road.dictate(heard('english', sentence(0)));
  road.api.provider.speech.always(({ audio }) => heard('english', sentence(audio[0] ?? 0)));
  const transcripts = Array.from({ length: HISTORY_LIMIT }, (_, number) =>
    entry ? [{ ...entry, id: `${number}` }] : [],
  );
  writeData({ ...readData(), transcripts: transcripts.flat() });
  flushDataNow();
  await until('the grammar checker', async () => (await localCorrect(sentence(0), 'en', [])).ms > 0);
  return road;
}

/** The milliseconds from each stop to its paste. */
async function timeDictations(road: DictationRoad, runs: number, pieces: number): Promise<number[]> {
  let pastedAt = 0;
  road.peer.always('pasteinto', () => ((pastedAt = performance.now()), { ok: true }));
  const times: number[] = [];
  for (let run = 0; run < runs; run++) {
    const id = pieces > 1 ? crypto.randomUUID() : undefined;
    await road.begin();
    for (let index = 0; index < pieces; index++) {
      if (id && index < pieces - 1)
        await road.recording.chunk(id, index, audioOf(PIECE_MS, index), AUDIO_TYPE, PIECE_MS, false);
      await sleep(BETWEEN_PIECES_MS);
    }
    await sleep(SHORTEST_DICTATION_MS);
    const stoppedAt = performance.now();
    await road.finish(
      audioOf(PIECE_MS, pieces - 1),
      AUDIO_TYPE,
      pieces * PIECE_MS,
      '',
      id,
      pieces - 1,
      false,
    );
    if (pastedAt < stoppedAt) throw new Error('Nothing was pasted.');
    times.push(pastedAt - stoppedAt);
  }
  return times;
}

function figuresOf(what: string, times: number[], goalFactor: number): Figure[] {
  const records = keptTimings().slice(-times.length);
  const stages = FELT_STAGES.filter(
    (stage) => stage !== 'encode' && records.some((record) => stage in record.stages),
  );
  return [
    { name: `${what}: stop to paste, median`, value: median(times), unit: 'ms', goal: 80 * goalFactor },
    { name: `${what}: stop to paste, p95`, value: percentile(times, 95), unit: 'ms', goal: 150 * goalFactor },
    ...stages.map((stage) => ({
      name: `${what}: ${stage}, median`,
      value: median(records.map((record) => record.stages[stage] ?? 0)),
      unit: 'ms',
    })),
  ];
}

const dictation: Benchmark = async () => {
  const { host, remove } = installFakeHost();
  const road = await openRoad(host);
  const figures: Figure[] = [];
  const held = await longestHold(async () => {
    figures.push(...figuresOf('one sentence', await timeDictations(road, SHORT_RUNS, 1), 1));
    figures.push(...figuresOf('two minutes', await timeDictations(road, LONG_RUNS, PIECES), 2));
    road.configure({ correctionMode: 'fast' });
    figures.push(...figuresOf('two minutes, cleaned', await timeDictations(road, LONG_RUNS, PIECES), 2));
  });
  shutdownLocalCorrect();
  road.peer.close();
  remove();
  return [...figures, { name: 'event loop held, longest', value: held, unit: 'ms', goal: 50 }];
};

export default dictation;
