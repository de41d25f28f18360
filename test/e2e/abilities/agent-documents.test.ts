// Documents in the built program: its workers with the libraries that they load, and its hidden pages.
import { execFileSync } from 'node:child_process';
import { copyFileSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { setOcrRunner } from '../../../src/main/abilities/documents/ocr/windows-ocr.ts';
import { markUpPicture } from '../../../src/main/abilities/writing/markup/mark-up.ts';
import { contextOutsideRun } from '../../../src/main/agent/tools/tool.ts';
import { setPlatform } from '../../../src/platform/current.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS, step } from '../../support/agent/replies.ts';
import { startChromiumHost } from '../../support/e2e/hosts.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { asLibreOfficeReads } from '../../support/processes/libre-office.ts';

const FIXTURE = join(import.meta.dirname, '../../../src/main/abilities/documents/fixtures/report.pdf');

test('a run reads a PDF, prints another, covers part of a picture, and works without Office', async ({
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
  copyFileSync(FIXTURE, path);
  const picture = join(desktop.home, 'form.png');
  writeFileSync(picture, createCanvas(200, 100).toBuffer('image/png'));
  const printed = join(desktop.home, 'summary.pdf');
  const [plan, budget] = [join(desktop.home, 'plan.docx'), join(desktop.home, 'budget.xlsx')];
  const paragraphs = [
    { text: 'Moving house', style: 'Heading 1' },
    { text: 'Pack', style: 'List Number' },
    { text: 'Drive', style: 'List Number' },
  ];
  provider.chat.next(
    step('files.read', { path }),
    step('pdf.fields', { path }),
    step('doc.write', {
      path: printed,
      markdown: '# ملخص\n\nوقعت الشركة عقد الإيجار.\n\n\\newpage\n\n## ثانيا',
    }),
    step('image.markup', { image: picture, marks: [{ type: 'redact', at: [25, 25, 50, 50] }] }),
    step('office.word', { action: 'create', path: plan, paragraphs }),
    step('office.excel', { action: 'create', path: budget, sheets: ['Q3'] }),
    step('office.excel', { action: 'write', path: budget, range: 'A1', values: [['Rent', 420]] }),
    step('office.excel', { action: 'save', path: budget, as: join(desktop.home, 'budget.csv') }),
    step('office.excel', { action: 'chart', path: budget, range: 'A1:B1' }),
    done('It is the annual report.'),
  );

  await (await app.page()).evaluate('dorvane.agent.start("what is in my report")');
  const told = () => provider.chat.calls.map(({ user }) => user).join('\n');
  await expect.poll(told, { timeout: 60_000 }).toContain('has no fillable fields');
  expect(told()).toContain('وقعت الشركة عقد الإيجار');

  await expect.poll(told, { timeout: 60_000 }).toContain('Marked up form.png with 1 redact');
  expect(execFileSync('pdfinfo', [printed], { encoding: 'utf8' })).toMatch(/Tagged: +yes/);
  expect(execFileSync('pdftotext', ['-layout', printed, '-'], { encoding: 'utf8' })).toMatch(/2 ?\/ ?2/);
  const marked = await loadImage(readFileSync(join(desktop.home, 'form (marked).png')));
  const context = createCanvas(200, 100).getContext('2d');
  context.drawImage(marked, 0, 0);
  const alphaAt = (x: number, y: number) => context.getImageData(x, y, 1, 1).data[3];
  expect([alphaAt(49, 50), alphaAt(50, 25), alphaAt(149, 74), alphaAt(150, 74)]).toEqual([0, 255, 255, 0]);

  await expect.poll(told, { timeout: 60_000 }).toContain('so a chart needs Excel itself');
  expect(readFileSync(join(desktop.home, 'budget.csv'), 'utf8')).toBe('Rent,420');
  const read = asLibreOfficeReads(desktop.home, 'plan.docx', 'budget.xlsx');
  for (const text of ['Moving house', 'Pack', 'Drive', 'Rent', '420']) expect(read).toContain(text);
});

/** The text recognition of Windows, played by tesseract. It finds whole lines. */
async function recognise({ DV_OCR_IN, DV_OCR_OUT }: Record<string, string>) {
  const answer: Record<string, unknown> = { ok: true, pageCount: 1 };
  const words = execFileSync('tesseract', [DV_OCR_IN!, '-', 'tsv'], { encoding: 'utf8', stdio: 'pipe' });
  answer.boxes = words
    .split('\n')
    .map((line) => line.split('\t'))
    .filter(([level, , , , , , , , , , , text]) => level === '5' && text)
    .map(([, , , , , , x, y, w, h, , text]) => ({
      text,
      x: Number(x),
      y: Number(y),
      w: Number(w),
      h: Number(h),
    }));
  writeFileSync(DV_OCR_OUT!, JSON.stringify(answer));
}

test('a circle lands around named words on a page of a PDF', async ({ desktop }) => {
  const { host, stop } = await startChromiumHost(desktop);
  setPlatform(host);
  setOcrRunner(recognise);
  try {
    const pdf = join(desktop.home, 'report.pdf');
    copyFileSync(FIXTURE, pdf);
    const marks = [{ type: 'circle', around: 'hound' }];
    const result = await markUpPicture({ pdf, marks }, contextOutsideRun());
    expect(result.text).toContain('Marked up page 1 of report.pdf with 1 circle');
    const marked = result.file!.path;
    expect(marked).toBe(join(desktop.home, 'report p1 (marked).png'));
    const picture = await loadImage(readFileSync(marked));
    const context = createCanvas(picture.width, picture.height).getContext('2d');
    context.drawImage(picture, 0, 0);
    const { data } = context.getImageData(0, 0, picture.width, picture.height);
    const red = Array.from({ length: data.length / 4 }, (_, at) => at).filter(
      (at) => data[at * 4] === 0xe5 && data[at * 4 + 1] === 0x39,
    );
    const columns = red.map((at) => at % picture.width).toSorted((one, other) => one - other);
    const rows = red.map((at) => Math.floor(at / picture.width));
    const [left = 0, right = 0, top = 0, bottom = 0] = [columns[0], columns.at(-1), rows[0], rows.at(-1)];
    // What stands inside the circle is the word.
    const crop = createCanvas(right - left, bottom - top);
    crop.getContext('2d').drawImage(picture, -left, -top);
    const cut = join(desktop.home, 'cut.png');
    writeFileSync(cut, crop.toBuffer('image/png'));
    expect(
      execFileSync('tesseract', [cut, '-', '--psm', '8'], { encoding: 'utf8', stdio: 'pipe' }),
    ).toContain('ound');
  } finally {
    setOcrRunner();
    await stop();
  }
});
