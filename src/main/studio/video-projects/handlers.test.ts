import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { registerVideoIpc } from './handlers.ts';
import { footageEdits } from './slots.ts';

const host = useFakeHost();

beforeEach(registerVideoIpc);

test('a page plays, shows, opens and copies a video, and nothing else', async () => {
  const file = path.join(host().app.paths.videos, 'cut.mp4');
  writeFileSync(file, 'a video');
  const cancelExport = vi.fn(async () => true);
  const edl = { output: { format: '9:16' }, exports: { '9:16': file, '1:1': `${file}.gone` } };
  onTestFinished(
    footageEdits.override({ loadEdl: async (id) => (id === 'edit01' ? edl : null), cancelExport }),
  );
  const { video } = host().openPage();

  const bytes = await video.media('footage', 'edit01');
  expect(Buffer.from(bytes ?? []).toString()).toBe('a video');
  expect(await video.media('footage', 'edit02')).toBeNull();
  expect(await video.media('clip', 'edit01')).toBeNull();

  expect(await video.act('footage', 'edit01', 'reveal')).toEqual({ ok: true });
  expect(await video.act('footage', 'edit01', 'open')).toEqual({ ok: true });
  expect(host().shell).toMatchObject({ revealed: [file], openedPaths: [file] });
  const copied = { ok: true, message: 'Copied. Paste it into a chat or an email.' };
  expect(await video.act('footage', 'edit01', 'copy')).toEqual(copied);
  expect(await host().clipboard.readText()).toBe(file);
  expect(await video.act('footage', 'edit01', 'cancel')).toEqual({ ok: true });
  expect(cancelExport).toHaveBeenCalledWith('edit01');

  vi.spyOn(host().shell, 'openPath').mockRejectedValue(new Error('no player'));
  const notOpened = { ok: false, message: 'The video could not be opened.' };
  expect(await video.act('footage', 'edit01', 'open')).toEqual(notOpened);
  const gone = { ok: false, message: 'The video file is not there any more.' };
  expect(await video.act('video', 'v0000000', 'open')).toEqual(gone);
  expect(await video.act('video', 'v0000000', 'cancel')).toEqual({ ok: true });
  for (const refused of [
    video.act('video', '../x/../y', 'open'),
    video.act('footage', 'edit01', JSON.parse('"delete"')),
  ])
    expect(await refused).toEqual({ ok: false });
});
