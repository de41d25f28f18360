// The agent's voice and the reader in the built program, with real processes and voices that are only tones.
import { execFileSync } from 'node:child_process';
import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { writeArchive } from '../../../src/main/core/archive/zip.ts';
import type { ReaderState } from '../../../src/shared/reader/reader.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS } from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { installToyVoices } from '../../support/speech/toy-voices.ts';

/** One sentence a paragraph. */
const CHAPTER = Array.from(
  { length: 40 },
  (_, index) =>
    `<p>Sentence ${index + 1} tells of a long walk by the river, and of the people on its other side.</p>\n\n`,
).join('');

test('speaks a reply in two languages, and reads a book from the place where it was killed', async ({
  desktop,
  launch,
  provider,
}) => {
  test.slow();
  installToyVoices(desktop.userData, 'ar');
  answerSideCalls(provider);
  provider.chat.next(done('It is done. مرحبا بكم في البيت.'));
  const settings = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentVoice: true };
  const app = await launch({ signedIn: true, settings });
  const page = await app.page();
  expect(await page.evaluate('dorvane.agent.warmVoice()')).toMatchObject({ ok: true });
  const card = await app.page('notch');
  await card.evaluate('window.clips = []; dorvane.agent.onAudio((wav) => window.clips.push(wav))');
  await page.evaluate('dorvane.agent.start("say hello")');
  const clips = () => card.evaluate<string[]>('window.clips');
  await expect.poll(async () => (await clips()).length, { timeout: 60_000 }).toBe(2);
  const formats = (await clips()).map((wav, index) => {
    const file = path.join(desktop.home, `${index}.wav`);
    writeFileSync(file, Buffer.from(wav, 'base64'));
    const show = 'stream=codec_name,sample_rate,channels';
    return execFileSync('ffprobe', ['-v', 'error', '-show_entries', show, '-of', 'csv=p=0', file])
      .toString()
      .trim();
  });
  expect(formats).toEqual(['pcm_s16le,24000,1', 'pcm_s16le,22050,1']);

  const folder = path.join(desktop.home, 'Documents');
  const book = path.join(folder, 'book.epub');
  mkdirSync(folder, { recursive: true });
  writeFileSync(book, writeArchive([{ name: 'one.xhtml', data: Buffer.from(CHAPTER) }]));
  await showRoute(page, 'reader');
  await page.evaluate(
    'window.moves = []; dorvane.read.onPosition(() => window.moves.push(performance.now()))',
  );
  await page.evaluate(`dorvane.read.open(${JSON.stringify(book)})`);
  const lit = page.locator('[aria-current="true"]');
  await expect(lit).toContainText('Sentence');
  /** How long one of the next sentences takes: the middle one, since a busy machine holds some of them up. */
  async function pace(): Promise<number> {
    await page.evaluate('window.moves.length = 0');
    const moves = () => page.evaluate<number[]>('window.moves');
    await expect.poll(async () => (await moves()).length).toBeGreaterThan(7);
    const [first = 0, ...others] = await moves();
    const lengths = others.map((at, index) => at - (others[index - 1] ?? first));
    return lengths.toSorted((one, other) => one - other)[lengths.length >> 1] ?? 0;
  }
  const usual = await pace();
  await page.getByRole('combobox').selectOption('2');
  const quick = await pace();
  expect(quick).toBeLessThan(usual * 0.75);

  // The key pauses and goes on.
  await desktop.xdotool('key', 'ctrl+alt+shift+k');
  await expect(page.getByRole('button', { name: 'Carry on' })).toBeVisible();
  await desktop.xdotool('key', 'ctrl+alt+shift+k');
  await page.getByRole('button', { name: 'Pause' }).click();
  await expect(page.getByRole('button', { name: 'Carry on' })).toBeVisible();
  const place = (await lit.textContent()) ?? '';
  await app.quit('SIGKILL');

  const renamed = path.join(folder, 'renamed.epub');
  renameSync(book, renamed);
  const again = await launch();
  const next = await again.page();
  await showRoute(next, 'reader');
  const state = await next.evaluate<ReaderState>(`dorvane.read.open(${JSON.stringify(renamed)})`);
  expect(state).toMatchObject({ title: 'book', speed: 2 });
  await expect(next.locator('[aria-current="true"]')).toHaveText(place);

  await next.evaluate('dorvane.read.close()');
  await next.getByRole('button', { name: 'Rename' }).click();
  await next.getByRole('textbox', { name: 'Rename' }).fill('Sailing');
  await next.keyboard.press('Enter');
  await expect(next.getByText('Sailing', { exact: true })).toBeVisible();
});
