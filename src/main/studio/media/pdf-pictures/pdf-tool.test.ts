import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { createCanvas } from '@napi-rs/canvas';
import { afterAll, expect, it } from 'vitest';
import { makePdf } from '../../../../../test/support/agent/pdf.ts';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { stopDocuments } from '../../../abilities/documents/register.ts';
import { pdfTool } from './pdf-tool.ts';

const host = useFakeHost();
afterAll(stopDocuments);
const jpeg = (side: number) => createCanvas(side, side).toBuffer('image/jpeg');

async function makeReport(): Promise<{ folder: string; pdf: string; fixed: string }> {
  const folder = host().app.paths.downloads;
  const pdf = path.join(folder, 'Report.PDF');
  const fixed = path.join(folder, 'fixed.jpg');
  const bytes = await makePdf(async (report) => {
    report.addPage().drawImage(await report.embedJpg(jpeg(40)), { x: 50, y: 50 });
  });
  writeFileSync(pdf, bytes);
  writeFileSync(fixed, jpeg(60));
  return { folder, pdf, fixed };
}

it('replaces a picture in a copy, and writes nothing that the user declines', async () => {
  const { folder, pdf, fixed } = await makeReport();
  const before = readFileSync(pdf);
  const ask = async (args: object, isAllowed = true) =>
    pdfTool.run(
      { pdf, action: 'replace', image: 1, with: fixed, ...args },
      toolContext({ confirmFile: async () => isAllowed }),
    );

  expect(await ask({}, false)).toMatchObject({ ok: false });
  expect(readdirSync(folder).toSorted()).toEqual(['Report.PDF', 'fixed.jpg']);
  const { ok, text, file } = await ask({});
  expect([ok, file?.name]).toEqual([true, 'Report.PDF (fixed).pdf']);
  expect(text).toMatch(/^picture #1 replaced \(40x40 → 60x60\); the fixed PDF is /);
  expect(readFileSync(pdf).equals(before)).toBe(true);
  expect(readdirSync(host().app.paths.temp).filter((name) => name.endsWith('.pdf'))).toEqual([]);

  const failures = [
    { image: 4 },
    { with: '' },
    { out: pdf.toLowerCase() },
    { pdf: fixed },
    { action: 'paint' },
  ];
  const texts = [];
  for (const args of failures) texts.push((await ask(args)).text);
  expect(texts).toEqual([
    `FAILED: pass "image": the picture's # from pdf.images list (it has 1).`,
    'FAILED: pass "with": the fixed picture to put in its place.',
    'FAILED: the fixed PDF is written as a new file; give "out" a different name.',
    String.raw`FAILED: which PDF? pass { "pdf": "C:\\…\\file.pdf" }`,
    'FAILED: "action" is list, extract or replace.',
  ]);
});
