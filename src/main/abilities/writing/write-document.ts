// Writes a document from Markdown: as a Word file, as a page, or printed to PDF. Nothing here touches the user's files.
import { rm, writeFile } from 'node:fs/promises';
import { platform } from '../../../platform/current.ts';
import type { PrintWindow } from '../../../platform/studio.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { scratchPath } from '../../core/files/scratch.ts';
import { IdleWorker } from '../../core/workers/idle-worker.ts';
import type { DocOptions } from './design/draft.ts';
import type { DocumentWriterApi } from './document-writer.worker.ts';
import { printFitting } from './page/print.ts';

const LOAD_TIMEOUT_MS = MINUTE_MS;

const writer = new IdleWorker<DocumentWriterApi>('document-writer', {
  startMs: MINUTE_MS,
  answerMs: 2 * MINUTE_MS,
  idleMs: MINUTE_MS,
});

export const stopWriter = writer.stop;

export function describeDocument(markdown: string, options: DocOptions) {
  return writer.ask('describe', { markdown, options });
}

/** `pages` are the fewest and the most that it is likely to take, since only Word lays it out. */
export function writeDocx(
  markdown: string,
  options: DocOptions,
): Promise<{ bytes: Uint8Array; pages: [least: number, most: number] }> {
  return writer.ask('docx', { markdown, options });
}

export async function writeHtml(markdown: string, options: DocOptions): Promise<string> {
  return (await writer.ask('page', { markdown, options })).html;
}

function loaded(window: PrintWindow, file: string): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>();
  const fail = (reason: string) => reject(new Error(reason || 'the document could not be rendered'));
  const timer = setTimeout(fail, LOAD_TIMEOUT_MS, 'the document did not finish rendering');
  window.on('loaded', resolve);
  window.on('load-failed', fail);
  window.on('crashed', () => fail(''));
  window.load({ file });
  return promise.finally(() => clearTimeout(timer));
}

export async function markdownToPdf(markdown: string, options: DocOptions): Promise<Uint8Array> {
  const { studio } = platform();
  // From a file, since the page engine refuses an address that holds more than 2 MB.
  const file = scratchPath(`print-${crypto.randomUUID()}.html`);
  // It takes a moment to open, in which the page is written.
  const window = studio.openPrinter({ name: 'document-printer' });
  const pageFor = (closeness: number) => writer.ask('page', { markdown, options: { ...options, closeness } });
  let shown: number | undefined;
  async function print(closeness: number, footer?: string): Promise<Uint8Array> {
    const page = closeness > 0 ? await pageFor(closeness) : usual;
    if (shown !== closeness) {
      await writeFile(file, page.html, { mode: 0o600 });
      await loaded(window, file);
      shown = closeness;
    }
    return window.printToPdf({ landscape: page.landscape, footer });
  }
  let usual: Awaited<ReturnType<typeof pageFor>>;
  try {
    usual = await pageFor(0);
    return await printFitting(print, usual.footer, usual.most);
  } finally {
    window.close();
    await rm(file, { force: true });
  }
}
