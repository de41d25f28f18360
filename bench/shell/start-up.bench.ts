// From process start to the end of the start-up pass, which arms the hotkeys, against a bare host's one empty window.
import path from 'node:path';
import { build, mergeConfig } from 'vite';
import { mainConfig, outputFolder, ROOT } from '../../scripts/build/configs.ts';
import { platform } from '../../src/platform/current.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { endProcess, spawnTied } from '../../test/support/e2e/processes.ts';
import { testChromiumArgs } from '../../test/support/e2e/running-app.ts';
import { seed } from '../../test/support/e2e/seed.ts';
import { seedSignIn } from '../../test/support/local-api/data-folder.ts';
import { median, type Benchmark } from '../measure.ts';

const RUNS = 7;
const BARE_FOLDER = path.join(ROOT, '.cache/bare-host');
const ARMED = /\[app\] Dorvane \S+ started/;
const LIBRARY_FETCHED = /\[library] .* from the server/;
const PROGRAM = path.join(outputFolder('chromium'), 'main.js');

async function buildBareHost(): Promise<void> {
  const config = mergeConfig(mainConfig('chromium'), { build: { outDir: BARE_FOLDER } });
  config.build.rolldownOptions.input = { main: path.join(ROOT, 'bench/fixtures/bare-host.ts') };
  await build(config);
}

async function timeUntil(printed: RegExp, desktop: Desktop, args: string[]): Promise<number> {
  const env = {
    ...desktop.env,
    DORVANE_CHROMIUM_ARGS: testChromiumArgs(),
    DORVANE_OUTSIDE_ORIGIN: 'http://127.0.0.1:9',
  };
  const startedAt = performance.now();
  const child = spawnTied(process.execPath, args, { env, stdio: ['ignore', 'pipe', 'ignore'] });
  try {
    return await new Promise((resolve, reject) => {
      child.stdout!.on(
        'data',
        (chunk) => printed.test(String(chunk)) && resolve(performance.now() - startedAt),
      );
      child.once('exit', () => reject(new Error(`${args[0]} exited before it printed ${printed}`)));
    });
  } finally {
    await endProcess(child);
  }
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
