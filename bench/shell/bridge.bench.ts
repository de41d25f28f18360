// The bridge in real Chromium, timed from the page; and how long a window takes to open.
import { asList, asNumber } from '../../src/shared/basics/records.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { loadedWindow, startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { type Figure, median, percentile, timeRuns } from '../measure.ts';

function roundTrips(runs: number, argument: string): string {
  return `(async () => {
    const argument = ${argument};
    const times = [];
    for (let run = 0; run < ${runs}; run++) {
      const start = performance.now();
      await dorvane.clipboard.write(argument);
      times.push(performance.now() - start);
    }
    return times;
  })()`;
}

export default async function (): Promise<Figure[]> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop);
  try {
    host.bridge.serve({ call: async (_sender, _channel, args) => args[0], send: () => {} });
    const open = () => loadedWindow(host, { name: 'bench', kind: 'floating' });
    const openings = await timeRuns(5, async () => (await open()).close());
    const window = await open();
    const timed = async (script: string) =>
      asList(await window.evaluate(script)).map((time) => asNumber(time));
    const small = await timed(roundTrips(2000, '{ text: "hello", count: 1 }'));
    const audio = await timed(roundTrips(50, 'new Float32Array(160_000)'));
    return [
      { name: 'round trip, median', value: median(small), unit: 'ms', goal: 2 },
      { name: 'round trip, 99th percentile', value: percentile(small, 99), unit: 'ms' },
      { name: '10 s of samples there and back, median', value: median(audio), unit: 'ms' },
      { name: 'opening a panel, median', value: median(openings), unit: 'ms' },
    ];
  } finally {
    await stop();
    await desktop.stop();
  }
}
