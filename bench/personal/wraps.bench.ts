// Writing up a two-hour meeting, showing it, and finding one's way through 500 of them.
import { wholeNotebook } from '../../src/main/personal/notes/notebook/notebook.ts';
import { registerMeetings, stopMeetings } from '../../src/main/personal/meetings/register.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { buildWrap } from '../../src/main/personal/meetings/wraps/build-wrap.ts';
import { showRoute } from '../../test/support/e2e/routes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import { lineAt, participant, wrapOf } from '../../test/support/meetings/wraps.ts';
import { playWrapModel, turnsIn } from '../../test/support/meetings/wrap-model.ts';
import { longMeeting, sentence } from '../fixtures/records.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const MEETINGS = 500;
const SEGMENTS = 2000;
const VISITS = 9;
const HOLD_GOAL_MS = 50;

const PEOPLE = [0, 1, 2, 3].map((guest) => participant(`Guest ${guest}`, { personId: `p${guest}` }));

/** Two hours, in which somebody else speaks after every third line. */
function twoHours() {
  return Array.from({ length: SEGMENTS }, (_, at) => {
    const { name, personId } = PEOPLE[Math.floor(at / 3) % PEOPLE.length]!;
    return lineAt(at * 3600, at * 3600 + 3000, sentence(at), { speaker: name, personId });
  });
}

async function writingUp(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const { provider, stop } = await installLocalApi(host);
  const unregister = registerMeetings();
  try {
    playWrapModel(provider, {
      extract(call) {
        const turns = turnsIn(call);
        return {
          key: turns.map(({ turn, text }) => ({ turn, quote: text.slice(0, 60) })),
          tasks: turns.slice(0, 3).map(({ turn, speaker, text }) => ({
            turn,
            title: text.slice(0, 40),
            owner: speaker,
            when: 'by Friday',
            quote: text,
          })),
        };
      },
    });
    const segments = twoHours();
    const write = () =>
      buildWrap({
        meetingId: 'mtg_1',
        title: 'Weekly',
        platform: 'zoom',
        startedAt: new Date(),
        durationSec: 7200,
        roster: PEOPLE,
        segments,
        language: 'en',
        thoughts: '',
        signal: new AbortController().signal,
        progress: () => {},
      });
    const times = await timeRuns(3, write);
    const hold = await longestHold(write);
    return [
      {
        name: 'writing up two hours, with a model that answers at once',
        value: median(times),
        unit: 'ms',
        goal: 1000,
      },
      { name: 'its longest hold of the event loop', value: hold, unit: 'ms', goal: HOLD_GOAL_MS },
    ];
  } finally {
    stopMeetings();
    unregister();
    await stop();
    remove();
  }
}

async function manyMeetings(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const unregister = registerMeetings();
  try {
    for (let number = 0; number < MEETINGS; number++) saveWrap(longMeeting(number));
    const notebook = await longestHold(wholeNotebook);
    const person = await longestHold(() => host.openPage().meet.person('p1'));
    return [
      {
        name: 'the first notebook of 500 meetings: longest hold',
        value: notebook,
        unit: 'ms',
        goal: HOLD_GOAL_MS,
      },
      { name: "a person's page: longest hold", value: person, unit: 'ms', goal: HOLD_GOAL_MS },
    ];
  } finally {
    stopMeetings();
    unregister();
    remove();
  }
}

/** Runs in the page: from the change of address until so many elements have been drawn. */
async function openPage([route, selector, count]: [string, string, number]): Promise<number> {
  const start = performance.now();
  location.hash = `#/${route}`;
  while (document.querySelectorAll(selector).length < count) await new Promise(requestAnimationFrame);
  await new Promise((resolve) => setTimeout(resolve));
  return performance.now() - start;
}

function saveMeetings(): void {
  for (let number = 1; number < MEETINGS; number++) saveWrap(wrapOf({ meetingId: `mtg_${number}` }));
  saveWrap(wrapOf({ meetingId: 'mtg_long', participants: PEOPLE, segments: twoHours() }));
}

function pages(): Promise<Figure[]> {
  return withSignedInWindow(
    {},
    async (page) => {
      await page.evaluate("dorvane.meet.open('mtg_long')");
      async function visits(...target: [string, string, number]): Promise<number> {
        const times: number[] = [];
        for (let visit = 0; visit < VISITS; visit++) {
          await showRoute(page, 'snippets');
          times.push(await page.evaluate(openPage, target));
        }
        return median(times);
      }
      const wrap = await visits('wrap', '[data-segment]', 1);
      const whole = await visits('wrap', '[data-segment]', SEGMENTS);
      const list = await visits('meetings', 'main li', 1);
      return [
        { name: 'a Wrap of 2,000 lines shows', value: wrap, unit: 'ms', goal: 500 },
        { name: 'all its lines are there', value: whole, unit: 'ms' },
        { name: 'the list of 500 meetings shows', value: list, unit: 'ms', goal: 100 },
      ];
    },
    { fillStores: saveMeetings },
  );
}

export default async function measure(): Promise<Figure[]> {
  return [...(await writingUp()), ...(await manyMeetings()), ...(await pages())];
}
