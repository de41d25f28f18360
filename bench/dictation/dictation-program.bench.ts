// The wait from the key to the delivered text in the built program, with its recorder and real keys, as the program's
// own timing lines give it. Here "deliver" ends after the paste keystroke, not at it.
import path from 'node:path';
import { markAiReviewed } from '../../src/main/core/store/data/markers.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { FELT_STAGES } from '../../src/main/dictation/timing/records.ts';
import { platform } from '../../src/platform/current.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { openEditor } from '../../test/support/e2e/editor.ts';
import { Outside } from '../../test/support/e2e/outside.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { SETTLED_IN } from '../../test/support/e2e/routes.ts';
import { RunningApp } from '../../test/support/e2e/running-app.ts';
import { seed } from '../../test/support/e2e/seed.ts';
import { spoken, writeWav } from '../../test/support/e2e/sound.ts';
import { Speaker } from '../../test/support/e2e/speaker.ts';
import { seedProviders, seedSignIn } from '../../test/support/local-api/data-folder.ts';
import { startScriptedProvider } from '../../test/support/local-api/scripted-provider.ts';
import { median, percentile, type Benchmark, type Figure } from '../measure.ts';

const WARM_UPS = 2;
const RUNS = 20;
const SENTENCE = 'we should buy three new computers for the office';

function figuresOf(lines: string[]): Figure[] {
  const numbers = (pattern: string) => lines.map((line) => Number(new RegExp(pattern).exec(line)?.[1] ?? 0));
  const felt = numbers(String.raw`(\d+)ms felt`);
  return [
    { name: 'key to delivered text, median', value: median(felt), unit: 'ms', goal: 80 },
    { name: 'key to delivered text, p95', value: percentile(felt, 95), unit: 'ms', goal: 150 },
    ...FELT_STAGES.map((stage) => ({
      name: `${stage}, median`,
      value: median(numbers(`${stage} (\\d+)ms`)),
      unit: 'ms',
    })),
  ];
}

async function dictateOften(app: RunningApp, desktop: Desktop): Promise<string[]> {
  const speaker = await Speaker.at(app, desktop);
  const editor = await openEditor(desktop);
  const timingLines = () => app.output.match(/^\[timing] .*/gm) ?? [];
  for (let run = 1; run <= WARM_UPS + RUNS; run++) {
    await speaker.dictate(2);
    await until('the dictation', () => timingLines().length === run);
    await speaker.finished();
  }
  await editor.close();
  return timingLines().slice(WARM_UPS);
}

const dictationProgram: Benchmark = async () => {
  const [desktop, outside, provider] = await Promise.all([
    Desktop.start(),
    Outside.start(),
    startScriptedProvider(),
  ]);
  provider.speech.always(SENTENCE);
  await seed(desktop, () => {
    seedProviders(desktop.userData, provider, { language: false });
    seedSignIn(desktop.userData, platform().encryption);
    markAiReviewed();
    setSettings({ ...SETTLED_IN, transcription: 'cloud' });
  });
  const microphone = writeWav(path.join(desktop.folder, 'microphone.wav'), spoken(SENTENCE));
  const app = new RunningApp(desktop, { microphone, env: { DORVANE_OUTSIDE_ORIGIN: outside.origin } });
  try {
    return figuresOf(await dictateOften(app, desktop));
  } finally {
    await app.quit();
    outside.stop();
    await Promise.all([provider.close(), desktop.stop()]);
  }
};

export default dictationProgram;
