// Documents in the built program: its workers with the libraries that they load, and its hidden pages.
import { execFileSync } from 'node:child_process';
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../support/agent/replies.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';

test('a run reads a PDF, prints another, and covers part of a picture', async ({
  launch,
  provider,
  desktop,
}) => {
  answerSideCalls(provider);
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false },
  });
  const path = join(desktop.home, 'report.pdf');
  copyFileSync(join(import.meta.dirname, '../../../src/main/abilities/documents/fixtures/report.pdf'), path);
  const picture = join(desktop.home, 'form.png');
  writeFileSync(picture, createCanvas(200, 100).toBuffer('image/png'));
  const printed = join(desktop.home, 'summary.pdf');
  provider.chat.next(
    step('files.read', { path }),
    step('pdf.fields', { path }),
    step('doc.write', { path: printed, markdown: '# ملخص\n\n## أولا\n\nوقعت الشركة عقد الإيجار.' }),
    step('image.markup', { image: picture, marks: [{ type: 'redact', at: [25, 25, 50, 50] }] }),
    done('It is the annual report.'),
  );

  await (await app.page()).evaluate('dorvane.agent.start("what is in my report")');
  const told = () => provider.chat.calls.map(({ user }) => user).join('\n');
  await expect.poll(told, { timeout: 60_000 }).toContain('has no fillable fields');
  expect(told()).toContain('وقعت الشركة عقد الإيجار');

  await expect.poll(told, { timeout: 60_000 }).toContain('Marked up form.png with 1 redact');
  expect(execFileSync('pdfinfo', [printed], { encoding: 'utf8' })).toMatch(/Tagged: +yes/);
  expect(execFileSync('pdftotext', ['-layout', printed, '-'], { encoding: 'utf8' })).toMatch(/1 ?\/ ?1/);
  const marked = await loadImage(readFileSync(join(desktop.home, 'form (marked).png')));
  const context = createCanvas(200, 100).getContext('2d');
  context.drawImage(marked, 0, 0);
  const alphaAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3];
  expect([alphaAt(49, 50), alphaAt(50, 25), alphaAt(149, 74), alphaAt(150, 74)]).toEqual([0, 255, 255, 0]);
});
