// With no clean-up model, the text passes are all that stands between the transcript and its delivery.

// First, as in the program, whose young space does not grow.
import '../../src/main/app/launch/young-space.ts';
import { warmWords } from '../../src/main/language/text/words/warm.ts';
import { splitWords } from '../../src/shared/text/strings.ts';
import { ALL_PASSES, finishDictation, PROVOKING_PIECES } from '../../test/support/dictation/text-passes.ts';
import { longestHold, median, timeRuns, type Benchmark } from '../measure.ts';

const HOSTILE_LENGTH = 20_000;
/** Openings and endings that get a hostile text past the quick checks in front of the patterns. */
const FRAMES = [
  ['', ''],
  ['Make it caps polish name the file x dot one plus fire emoji كده ', 'x space enter y'],
];

const SPEECH = splitWords(`
  um so I spoke to Nadia about the the launch and we agreed to ship version two point one on Thursday. Please
  open index dot t s x, check the pitorch import, and send the summary to sales at example dot com. Their is a
  recieved invoice too, is that fifty percent? new line يعني هنخلص الشغل بكره ان شاء الله. Thanks thumbs up emoji`);

function dictation(words: number): string {
  return Array.from({ length: words }, (_, at) => SPEECH[at % SPEECH.length]).join(' ');
}

function timeOnce(work: () => unknown): number {
  const start = performance.now();
  work();
  return performance.now() - start;
}

function slowestHostileInput(): { name: string; ms: number } {
  let slowest = { name: '', ms: 0 };
  for (const piece of PROVOKING_PIECES) {
    for (const [opening, ending] of FRAMES) {
      const text = opening + piece.repeat(HOSTILE_LENGTH / piece.length) + ending;
      for (const [name, pass] of Object.entries(ALL_PASSES)) {
        if (timeOnce(() => pass(text)) <= slowest.ms) continue;
        // Timed again, so that a moment in which the machine was busy does not count.
        const ms = Math.min(...[1, 2].map(() => timeOnce(() => pass(text))));
        if (ms > slowest.ms) slowest = { name: `${name} on ${JSON.stringify(piece)}`, ms };
      }
    }
  }
  return slowest;
}

const benchmark: Benchmark = async () => {
  const hold = await longestHold(warmWords);
  const [shortText, longText] = [dictation(50), dictation(1500)];
  const short = median(await timeRuns(300, () => finishDictation(shortText)));
  const long = median(await timeRuns(30, () => finishDictation(longText)));
  const hostile = slowestHostileInput();
  return [
    { name: 'longest hold of the event loop by the warm-up', value: hold, unit: 'ms', goal: 50 },
    { name: 'all passes, 50 words', value: short, unit: 'ms', goal: 5 },
    { name: 'all passes, 1,500 words against 50', value: long / short, unit: 'times', goal: 45 },
    {
      name: `slowest on 20,000 hostile characters (${hostile.name})`,
      value: hostile.ms,
      unit: 'ms',
      goal: 100,
    },
  ];
};

export default benchmark;
