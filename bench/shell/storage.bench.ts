// Reading the settings and the data file, and adding to a full history.
import { flushDataNow, readData, writeData } from '../../src/main/core/store/data/data-file.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { stampOf } from '../../src/main/core/store/file-stamp.ts';
import { HISTORY_LIMIT, upsertTranscript } from '../../src/main/core/store/data/history.ts';
import { getSettings, setSettings } from '../../src/main/core/store/settings.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { transcript } from '../../test/support/dictation/transcripts.ts';
import { longestHold, median, timeRuns, type Benchmark } from '../measure.ts';

/** Sixty words, in two scripts: a long dictation, and the costlier kind of string to write. */
const TEXT = 'please send the quarterly report to the whole team النهارده قبل الاجتماع '.repeat(5);

async function microseconds(work: () => unknown): Promise<number> {
  return median(await timeRuns(20_000, work)) * 1000;
}

function dictation(number: number) {
  return transcript(`transcript-${number}`, { rawText: TEXT, correctedText: TEXT, wordCount: 60 });
}

/** From the call until the background write has put the file in place. */
async function addAndSave(number: number): Promise<void> {
  const savedAt = () => stampOf(dataPath('flow-data.json'))?.mtimeMs;
  const before = savedAt();
  upsertTranscript(dictation(number));
  while (savedAt() === before) await sleep(10);
}

const benchmark: Benchmark = async () => {
  const { remove } = installFakeHost();
  setSettings({ uiLanguage: 'ar' });
  writeData({
    ...readData(),
    transcripts: Array.from({ length: HISTORY_LIMIT }, (_, number) => dictation(number)),
  });
  flushDataNow();

  const holds: number[] = [];
  for (let run = 0; run < 9; run++) holds.push(await longestHold(() => addAndSave(HISTORY_LIMIT + run)));
  const figures = [
    { name: 'getSettings, file unchanged', value: await microseconds(getSettings), unit: 'µs', goal: 20 },
    { name: 'readData, file unchanged', value: await microseconds(readData), unit: 'µs', goal: 20 },
    { name: 'Event loop held by adding to a full history', value: median(holds), unit: 'ms', goal: 25 },
  ];
  remove();
  return figures;
};

export default benchmark;
