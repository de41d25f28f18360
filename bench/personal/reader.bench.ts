// Opening a long book, and what the program adds to the voice's own time. The voice is a toy that answers at once.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { registerReaderHandlers } from '../../src/main/personal/reader/handlers.ts';
import { openForReading } from '../../src/main/personal/reader/session/open.ts';
import { close, readerState, start } from '../../src/main/personal/reader/session/session.ts';
import { createMainWindow } from '../../src/main/core/windows/main-window.ts';
import { loadKokoro } from '../../src/main/speech/synthesis/models/kokoro-model.ts';
import { shutdownVoice } from '../../src/main/speech/synthesis/register.ts';
import { readerClip } from '../../src/main/speech/synthesis/speaking/clips.ts';
import { speakNumbers } from '../../src/main/speech/synthesis/numbers/speak-numbers.ts';
import { spokenForm } from '../../src/main/speech/synthesis/text/spoken-form.ts';
import type { FakeHost } from '../../test/support/fake-host/fake-host.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installToyVoices } from '../../test/support/speech/toy-voices.ts';
import { type Benchmark, longestHold, median, timeRuns } from '../measure.ts';

const BOOK_CHARS = 1_500_000;
const SENTENCE = 'On 5 May the price rose by 2.5% to $1,234.50, she said, and **nobody** knew why.';
const HOSTILE = ['00 ', '$1-', '[a](', '***a ', '1,111', '``` '];
const HOSTILE_CHARS = 100_000;
const SENTENCES = 15;

/** From the report that a sentence has ended to the clip of the next. */
async function gaps(page: ReturnType<FakeHost['openPage']>): Promise<number[]> {
  const window = createMainWindow('/reader');
  window.evaluate = async () => '#/reader';
  const found: number[] = [];
  const enough = Promise.withResolvers<void>();
  let endedAt = 0;
  const send = window.send.bind(window);
  window.send = (channel, args) => {
    send(channel, args);
    if (channel !== 'read:clip') return;
    if (endedAt) found.push(performance.now() - endedAt);
    if (found.length >= SENTENCES) return enough.resolve();
    // The next clip is made while this one plays.
    setTimeout(() => {
      endedAt = performance.now();
      const { at } = readerState() ?? {};
      if (at) void page.read.finished(at.page, at.piece);
    }, 300);
  };
  await start();
  await enough.promise;
  return found;
}

const bench: Benchmark = async () => {
  const { host, remove } = installFakeHost();
  const { userData, documents } = host.app.paths;
  registerReaderHandlers();
  installToyVoices(userData);
  mkdirSync(documents, { recursive: true });
  const book = path.join(documents, 'book.txt');
  const paragraph = `${Array(6).fill(SENTENCE).join(' ')}\n\n`;
  writeFileSync(book, paragraph.repeat(Math.ceil(BOOK_CHARS / paragraph.length)));
  try {
    const opening = await timeRuns(3, () => openForReading(book));
    const held = await longestHold(() => openForReading(book));
    const hostile = await timeRuns(3, () => {
      for (const part of HOSTILE) {
        const text = part.repeat(HOSTILE_CHARS / part.length);
        speakNumbers(text);
        spokenForm(text);
      }
    });
    await loadKokoro(true);
    const clips = await timeRuns(15, () => readerClip('A short first sentence.', 'af_heart', 1));
    return [
      { name: 'opening a book of 1,500,000 characters', value: median(opening), unit: 'ms', goal: 2000 },
      { name: 'event loop held meanwhile', value: held, unit: 'ms', goal: 50 },
      { name: 'a clip, beyond the model’s own time', value: median(clips), unit: 'ms', goal: 50 },
      {
        name: 'from one sentence to the next',
        value: median(await gaps(host.openPage())),
        unit: 'ms',
        goal: 100,
      },
      { name: 'spoken forms of 600,000 hostile characters, twice', value: median(hostile), unit: 'ms' },
    ];
  } finally {
    close();
    await shutdownVoice();
    remove();
  }
};

export default bench;
