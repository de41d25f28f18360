// What it costs every request to see whether it is about Dorvane, and what such a request is then told.
import { dorvaneIntent } from '../../src/main/assistant/own-settings/intents/dorvane-intent.ts';
import { stateForTask } from '../../src/main/assistant/own-settings/state.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Figure, median, timeRuns } from '../measure.ts';

/** So many calls at a time that the clock can tell them. */
const CALLS = 100;

const ORDINARY = 'Find the cheapest flight to Lisbon next Friday and put it in my calendar';
/** Each begins a pattern again and again, and never ends it. */
const HOSTILE = ['add ', 'forget x ', 'show my ', 'your ', 'clean up it up ', 'make the bar '].map((words) =>
  words.repeat(300).slice(0, 299),
);

async function perCall(text: string): Promise<number> {
  const recognise = () => {
    for (let call = 0; call < CALLS; call++) dorvaneIntent(text);
  };
  return median(await timeRuns(50, recognise)) / CALLS;
}

export default async function ownSettings(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  const hostile = [];
  for (const text of HOSTILE) hostile.push(await perCall(text));
  const figures = [
    { name: 'recognise an ordinary request', value: (await perCall(ORDINARY)) * 1000, unit: 'µs', goal: 50 },
    { name: 'recognise the worst of 300 characters', value: Math.max(...hostile), unit: 'ms', goal: 1 },
    {
      name: 'the state for a change of a setting',
      value: median(await timeRuns(200, () => stateForTask('make dictation faster'))),
      unit: 'ms',
      goal: 2,
    },
  ];
  remove();
  return figures;
}
