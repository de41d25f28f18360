// Writing a long document, changing a large workbook, and building a script that writes in Excel.
import { createWorkbook } from '../../src/main/abilities/documents/workbook/new/create.ts';
import { editWorkbook } from '../../src/main/abilities/documents/workbook/edit.ts';
import { toRef } from '../../src/main/abilities/documents/workbook/references.ts';
import { excelScript } from '../../src/main/abilities/office/excel/excel-script.ts';
import { markdownToHtml } from '../../src/main/abilities/writing/page/html.ts';
import { markdownToDocx } from '../../src/main/abilities/writing/word/docx.ts';
import { markdownToPdf, stopWriter } from '../../src/main/abilities/writing/write-document.ts';
import { setPlatform } from '../../src/platform/current.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { type Figure, median, timeRuns } from '../measure.ts';

const WORDS = 10_000;
const PRINTS = 5;
const ENGINE_ENDS_MS = 2000;
const ROWS = 10_000;
const COLUMNS = 10;
const CELLS_IN_EXCEL = 5000;
const MARKS = ['[', '](', '**', '`', '== a', '_a', '|'];

function report(): string {
  const word = (_: unknown, at: number) =>
    at % 100 === 0 ? `\n\n## Part ${at}\n\nIt` : at % 20 ? 'word' : '**bold**';
  return `# Report\n${Array.from({ length: WORDS }, word).join(' ')}`;
}

/** Each from the start: the page engine has ended since the one before. */
async function printing(text: string): Promise<Figure> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop);
  setPlatform(host);
  const times: number[] = [];
  for (let print = 0; print < PRINTS; print++) {
    const start = performance.now();
    await markdownToPdf(text, {});
    times.push(performance.now() - start);
    await sleep(ENGINE_ENDS_MS);
  }
  stopWriter();
  await stop();
  await desktop.stop();
  return { name: '10,000 words to PDF', value: median(times), unit: 'ms', goal: 2000 };
}

async function figure(name: string, work: () => unknown, goal?: number): Promise<Figure> {
  return { name, value: median(await timeRuns(5, work)), unit: 'ms', goal };
}

export default async function measure(): Promise<Figure[]> {
  const text = report();
  const rows = Array.from({ length: ROWS }, (_, row) =>
    Array.from({ length: COLUMNS }, (__, column) => row * column),
  );
  const book = await createWorkbook([{ name: 'Numbers', rows }]);
  const edit = (count: number) => () =>
    editWorkbook(
      book,
      undefined,
      Array.from({ length: count }, (_, at) => ({ ref: toRef(2, at * 10 + 1), value: 'new' })),
    );
  const values = rows.slice(0, CELLS_IN_EXCEL / COLUMNS).map((row) => row.map((number) => `No. ${number}`));
  const write = { action: 'write', path: 'C:\\a.xlsx', range: 'A1', values } as const;
  const one = await figure('editing one of 100,000 cells', edit(1));
  const unmatched = (length: number) => () => MARKS.map((mark) => markdownToHtml(mark.repeat(length)));
  const short = await figure('unmatched marks, 5,000 of each', unmatched(5000));
  return [
    await figure('10,000 words to .docx', () => markdownToDocx(text), 50),
    await printing(text),
    await figure('the script for 5,000 cells in Excel', () => excelScript(write, 'C:\\a.json'), 20),
    one,
    await figure('editing 1,000 of 100,000 cells', edit(1000), one.value * 3),
    short,
    await figure('unmatched marks, 20,000 of each', unmatched(20_000), short.value * 6),
  ];
}
