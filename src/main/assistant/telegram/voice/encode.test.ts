// A voice note made by a real page, and judged by the tools of others.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from '@playwright/test';
import { expect, onTestFinished, test } from 'vitest';
import { chromiumAtHand } from '../../../../../test/support/browser/chromium-at-hand.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { encodeInPage } from './encode.ts';

useFakeHost();

const RATE = 24_000;
const PITCH = 440;

function tone(seconds: number) {
  const samples = Float32Array.from(
    { length: seconds * RATE },
    (_, at) => 0.5 * Math.sin((2 * Math.PI * PITCH * at) / RATE),
  );
  return { samples, rate: RATE };
}

/** How often the sound passes through zero, for each second and in each direction. */
function pitchOf(file: string, seconds: number): number {
  const args = ['-v', 'error', '-i', file, '-f', 's16le', '-ac', '1', '-ar', String(RATE), '-'];
  const pcm = execFileSync('ffmpeg', args, { maxBuffer: 2 ** 26 });
  expect(pcm.length / 2 / RATE).toBeCloseTo(seconds, 1);
  let crossings = 0;
  for (let at = 2; at < pcm.length; at += 2)
    if (pcm.readInt16LE(at - 2) < 0 && pcm.readInt16LE(at) >= 0) crossings++;
  return crossings / seconds;
}

test('a tone comes back with its length and pitch, whichever encoder the page offers', async () => {
  const browser = await chromium.launch({ executablePath: chromiumAtHand() });
  onTestFinished(() => browser.close());
  const blank = path.join(dataPath(), 'blank.html');
  writeFileSync(blank, '<!doctype html>');
  for (const offers of ['an encoder', 'a recorder']) {
    const page = await browser.newPage();
    await page.goto(pathToFileURL(blank).href);
    if (offers === 'a recorder') await page.evaluate('void delete globalThis.AudioEncoder');
    const note = await encodeInPage((script) => page.evaluate(script), tone(2));
    const file = path.join(dataPath(), 'note.ogg');
    writeFileSync(file, note?.bytes ?? '');
    // The recorder's own head leaves out the encoder's delay, which opusinfo warns of.
    if (offers === 'an encoder')
      expect(execFileSync('opusinfo', [file]).toString()).not.toMatch(/warning|error/i);
    expect(Math.abs(pitchOf(file, 2) - PITCH)).toBeLessThan(PITCH / 20);
  }
});
