// From process start to the end of the start-up pass, which arms the hotkeys, against a bare host's one empty window.
import path from 'node:path';
import { build, mergeConfig } from 'vite';
import { mainConfig, outputFolder, ROOT } from '../../scripts/build/configs.ts';
import { platform } from '../../src/platform/current.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { seed } from '../../test/support/e2e/seed.ts';
import { seedSignIn } from '../../test/support/local-api/data-folder.ts';
import { ARMED, timeUntil } from '../fixtures/start-times.ts';
import { median, type Benchmark } from '../measure.ts';

const RUNS = 7;
const BARE_FOLDER = path.join(ROOT, '.cache/bare-host');
const LIBRARY_FETCHED = /\[library] .* from the server/;
const PROGRAM = path.join(outputFolder('chromium'), 'main.js');

async function buildBareHost(): Promise<void> {
  const config = mergeConfig(mainConfig('chromium'), { build: { outDir: BARE_FOLDER } });
  config.build.rolldownOptions.input = { main: path.join(ROOT, 'bench/fixtures/bare-host.ts') };
  await build(config);
}

export default (async () => {
  await buildBareHost();
  const desktop = await Desktop.start();
  const [bare, program]: [number[], number[]] = [[], []];
  try {
    // The starts that count are a returning user's: signed in, with what a first start has left on disk.
    await seed(desktop, () => seedSignIn(desktop.userData, platform().encryption));
    await timeUntil(LIBRARY_FETCHED, desktop, [PROGRAM]);
    for (let run = 0; run < RUNS; run++) {
      bare.push(await timeUntil(/the window is open/, desktop, [path.join(BARE_FOLDER, 'main.js'), ROOT]));
      program.push(await timeUntil(ARMED, desktop, [PROGRAM]));
    }
  } finally {
    await desktop.stop();
  }
  return [
    { name: 'bare host to one empty window', value: median(bare), unit: 'ms' },
    { name: 'process start to hotkeys armed', value: median(program), unit: 'ms' },
    { name: 'start-up against the bare host', value: median(program) / median(bare), unit: '×', goal: 1.5 },
  ];
}) satisfies Benchmark;
