import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { scanOf } from '../../../../test/support/agent/scans.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { answerOf } from '../../../shared/basics/failures.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import type { ReaderClip, ReaderState } from '../../../shared/reader/reader.ts';
import { setOcrRunner } from '../../abilities/documents/ocr/windows-ocr.ts';
import { stopDocuments } from '../../abilities/documents/register.ts';
import { writeArchive } from '../../core/archive/zip.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { setUsageSink } from '../../core/telemetry/usage.ts';
import { createMainWindow } from '../../core/windows/main-window.ts';
import { holdReading as holdReadingSlot } from '../../speech/quiet/own-sound.ts';
import { pauseMedia, resumeMedia } from '../../speech/quiet/quiet.ts';
import { readerClip } from '../../speech/synthesis/speaking/clips.ts';
import { registerReaderHandlers } from './handlers.ts';
import { safeFileName } from './library/catalogue.ts';
import { lastRead, listBooks, titleFrom } from './library/library.ts';
import { buildPages, clampPosition, nextPosition, plainPages } from './pages/reading-pages.ts';
import { openForReading, openSelectionForReading } from './session/open.ts';
import { close, holdReading, nudgeSpeed, readerState, setSpeed, shutdownReading } from './session/session.ts';

vi.mock('../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));

const host = useFakeHost();

type Page = ReturnType<ReturnType<typeof host>['openPage']>;
let page: Page;
let heard: string[];
let playback: string[];
let errors: string[];
/** Off, a clip plays until the test ends it. */
let playsThrough: boolean;

const file = (name: string) => path.join(host().app.paths.documents, name);

function put(name: string, text: string | Buffer): string {
  mkdirSync(host().app.paths.documents, { recursive: true });
  writeFileSync(file(name), text);
  return file(name);
}

const BOOK = 'The first sentence is here. \n\nThe second one follows. \n\nAnd a third.';

beforeEach(() => {
  [heard, playback, errors, playsThrough] = [[], [], [], true];
  vi.mocked(readerClip).mockImplementation(async (text) => ({ wav: text, seconds: 0.1 }));
  registerReaderHandlers();
  createMainWindow('/reader');
  const [window] = host().windows.all();
  vi.spyOn(window!, 'evaluate').mockResolvedValue('#/reader');
  page = host().openPage(window);
  page.read.onClip(({ wav, page: at, piece }: ReaderClip) => {
    heard.push(wav);
    if (playsThrough) void page.read.finished(at, piece);
  });
  page.read.onPlayback(({ type }) => playback.push(type));
  page.read.onError((message) => errors.push(fillPlaceholders(message)));
  onTestFinished(() => {
    close();
    setOcrRunner();
    return stopDocuments();
  });
});

function watchUses(): string[] {
  const uses: string[] = [];
  setUsageSink(({ feature }) => uses.push(feature));
  onTestFinished(() => setUsageSink(undefined));
  return uses;
}

describe('a reading', () => {
  it('goes through the book, and keeps its place over a restart and a rename', async () => {
    const book = put('The_Long_Road_pg12_images.txt', BOOK);
    const uses = watchUses();
    playsThrough = false;
    await page.read.open(book);
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    await page.read.finished(0, 0);
    await vi.waitFor(() => expect(heard).toHaveLength(2));
    expect(readerClip).toHaveBeenCalledWith('The second one follows.', 'af_heart', 1, expect.any(Function));
    await page.read.pause();
    shutdownReading();
    close();

    renameSync(book, file('other.txt'));
    const state = await openForReading(file('other.txt'));
    expect(state).toMatchObject({ title: 'The Long Road', at: { page: 0, piece: 1 }, reading: false });
    playsThrough = true;
    await page.read.start();
    await vi.waitFor(() => expect(heard.slice(2)).toEqual(['The second one follows.', 'And a third.']));
    await vi.waitFor(() => expect(readerState()?.reading).toBe(false));
    expect(lastRead()?.path).toBe(file('other.txt'));
    expect(uses).toEqual(['read_aloud', 'read_aloud']);
  });

  it('reads a text that Windows saved as UTF-16', async () => {
    await page.read.open(put('unicode.txt', Buffer.from('\uFEFFHello there.', 'utf16le')));
    await vi.waitFor(() => expect(heard).toEqual(['Hello there.']));
  });

  it('pauses behind each paragraph of a document, also without a mark or an empty line', async () => {
    await page.read.open(put('rules.html', '<p>Dear guests</p><p>Welcome</p><ul><li>No smoking</ul>'));
    await vi.waitFor(() => expect(heard).toEqual(['Dear guests', 'Welcome', 'No smoking']));
  });

  it.each([
    [
      'letter.docx',
      {
        'word/document.xml':
          '<w:p><w:t>Dear Sami.</w:t><w:commentReference w:id="0"/><w:ins><w:t> Yours, Nour.</w:t></w:ins></w:p>',
        'word/comments.xml': '<w:comment w:id="0"><w:p><w:t>Too short!</w:t></w:p></w:comment>',
        'word/header1.xml': '<w:p><w:t>From the desk of Nour</w:t></w:p>',
        'word/footer1.xml': '<w:p><w:t>Letter 1 / 1</w:t></w:p>',
      },
      ['Dear Sami. Yours, Nour.'],
    ],
    [
      'deck.pptx',
      {
        'ppt/slides/slide1.xml': '<a:p><a:t>The spring fair</a:t></a:p>',
        'ppt/slides/slide2.xml': '<a:p><a:t>It begins in May.</a:t></a:p>',
      },
      ['The spring fair', 'It begins in May.'],
    ],
  ])('reads of %s what it says itself, and nothing about it', async (name, parts, texts) => {
    const entries = Object.entries(parts).map(([part, xml]) => ({ name: part, data: Buffer.from(xml) }));
    expect(await openForReading(put(name, writeArchive(entries)))).toMatchObject({ pieces: texts.length });
    await page.read.start();
    await vi.waitFor(() => expect(heard).toEqual(texts));
  });

  it('drops the clip of a place that was left, and one that comes after a pause', async () => {
    playsThrough = false;
    const late = Promise.withResolvers<{ wav: string; seconds: number }>();
    vi.mocked(readerClip).mockReturnValueOnce(late.promise);
    await page.read.open(put('a.txt', BOOK));
    await page.read.seek(0, 2);
    await vi.waitFor(() => expect(heard).toEqual(['And a third.']));
    late.resolve({ wav: 'late', seconds: 1 });
    await page.read.pause();
    await page.read.start();
    await vi.waitFor(() => expect(heard).toEqual(['And a third.', 'And a third.']));
    expect(playback).toEqual(['stop', 'pause']);
  });

  it('pauses when its page or its window has gone, and then plays again', async () => {
    playsThrough = false;
    await page.read.open(put('a.txt', BOOK));
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    expect(await page.read.state()).toMatchObject({ reading: false });
    await page.read.start();
    await vi.waitFor(() => expect(heard).toHaveLength(2));
    host()
      .windows.all()
      .find(({ name }) => name === 'main-window')
      ?.close();
    expect(readerState()?.reading).toBe(false);
  });

  it('passes over what cannot be said, and stops at a failure with its reason', async () => {
    vi.mocked(readerClip)
      .mockRejectedValueOnce(new Error('nothing to say: "…"'))
      .mockResolvedValueOnce({ wav: 'second', seconds: 1 })
      .mockRejectedValue(new Error('There is no local voice for this language yet.'));
    const uses = watchUses();
    await page.read.open(put('a.txt', BOOK));
    await vi.waitFor(() => expect(errors).toEqual(['There is no local voice for this language yet.']));
    expect([heard, readerState()]).toMatchObject([['second'], { reading: false, at: { piece: 2 } }]);
    await openForReading(put('b.txt', BOOK));
    await page.read.start();
    await vi.waitFor(() => expect(errors).toHaveLength(2));
    expect(uses).toEqual(['read_aloud']);
  });

  it('makes way for a voice, and then says the sentence again that was cut off', async () => {
    onTestFinished(holdReadingSlot.fill(holdReading));
    playsThrough = false;
    await page.read.open(put('way.txt', BOOK));
    await vi.waitFor(() => expect(heard).toHaveLength(1));
    void pauseMedia(true, 'agent');
    void pauseMedia(true, 'agent-voice');
    void resumeMedia(true, 'agent');
    await page.read.finished(0, 0);
    expect([playback.at(-1), readerState()]).toMatchObject(['pause', { reading: true, at: { piece: 0 } }]);
    void resumeMedia(true, 'agent-voice');
    await vi.waitFor(() => expect(heard).toEqual([heard[0], heard[0]]));

    void pauseMedia(true, 'dictation');
    await page.read.start();
    await vi.waitFor(() => expect(heard).toHaveLength(3));
    void resumeMedia(true, 'dictation');
  });

  it('changes speed without a step the wrong way, and lets the page alone apply it', async () => {
    await openSelectionForReading('A text.');
    const steps = [1, 1.1, 2, 2.5, 0.75, 0.5].map((speed) => {
      const faster = (setSpeed(speed), nudgeSpeed(1));
      const slower = (setSpeed(speed), nudgeSpeed(-1));
      return [slower, faster];
    });
    expect(steps).toEqual([
      [0.75, 1.25],
      [1, 1.5],
      [1.75, 2],
      [2, 2.5],
      [0.75, 1],
      [0.5, 1],
    ]);
    expect(['fast', 10, 0.2].map(setSpeed)).toEqual([1, 3, 0.5]);
    expect(getSettings().readSpeed).toBe(0.5);
  });

  it('opens a text that leaves no trace, and says why something cannot be opened', async () => {
    expect(await openSelectionForReading('Hello there.', 'Mail')).toMatchObject({
      id: 'selection',
      title: 'Mail',
    });
    expect(listBooks()).toEqual([]);
    await expect(openSelectionForReading('🎉')).rejects.toThrow(
      'There is nothing in that selection to read.',
    );
    await expect(openForReading('/nowhere/a.txt')).rejects.toThrow('a.txt could not be opened.');
    await expect(openForReading('/nowhere/a.pdf')).rejects.toThrow('a.pdf could not be read — That file or');
    await expect(openForReading(put('a.xyz', 'x'))).rejects.toThrow('a.xyz is not a kind of file');
    await expect(openForReading(put('b.txt', '…'))).rejects.toThrow('There is no readable text in b.txt.');
    close();
    await expect(page.read.resumeLast().then(answerOf)).rejects.toThrow(
      'There is nothing on the shelf to carry on with.',
    );
  });

  it('starts on its own only when it should', async () => {
    setSettings({ readOnOpen: false });
    await page.read.open(put('a.txt', BOOK));
    expect([heard, readerState()?.reading]).toEqual([[], false]);
  });
});

it('finds its way over pages without words, and cuts paragraphs', async () => {
  const piece = { text: 'x', paragraph: 0 };
  const pages = [[], [piece, piece], [], [piece], []].map((pieces, index) => ({ index, pieces }));
  expect(nextPosition(pages, { page: 1, piece: 1 })).toEqual({ page: 3, piece: 0 });
  expect(nextPosition(pages, { page: 3, piece: 0 })).toBeNull();
  expect(clampPosition(pages, { page: 7, piece: 3 })).toEqual({ page: 3, piece: 0 });
  expect(clampPosition(pages, { page: 0, piece: 3 })).toEqual({ page: 1, piece: 0 });
  const [built] = await buildPages([
    '# One\nA line\nwrapped.\n- Milk\n- Bread\n## Two\nMore.\n\n| Tea | 3 |\n| --- | --- |\n| Milk | 1 |',
  ]);
  expect(built?.pieces.map(({ text, paragraph }) => `${paragraph} ${text}`)).toEqual([
    '0 # One',
    '1 A line wrapped.',
    '2 - Milk',
    '3 - Bread',
    '4 ## Two',
    '5 More.',
    '6 | Tea | 3 |',
    '7 | Milk | 1 |',
  ]);
  const [code] = await buildPages([
    'Run this:\n```sh\nnpm start\n```\nThen open the page.\n\n> It\n> works.',
  ]);
  expect(code?.pieces.map(({ text }) => text)).toEqual([
    'Run this: npm start Then open the page.',
    'It works.',
  ]);
  const lengths = plainPages([900, 900, 300].map((length) => 'x'.repeat(length)).join('\n\n'));
  expect(lengths.map(({ length }) => length)).toEqual([1802, 300]);
});

describe('the shelf', () => {
  const stored = () => path.join(host().app.paths.userData, 'library.json');

  it('renames, restarts and forgets, and sets a damaged file aside', async () => {
    writeFileSync(stored(), '{"books": [');
    setSettings({ readOnOpen: false });
    const { id } = answerOf(await page.read.open(put('a-b_c.txt', BOOK)));
    await page.read.seek(0, 1);
    await page.read.rename(id, '  ');
    expect(readerState()?.title).toBe('a b c');
    await page.read.rename(id, 'Mine');
    expect(readerState()?.title).toBe('Mine');
    shutdownReading();
    expect(
      readdirSync(path.dirname(stored())).filter((name) => name.startsWith('library.json.damaged')),
    ).toHaveLength(1);
    expect(JSON.parse(readFileSync(stored(), 'utf8'))).toMatchObject({
      version: 1,
      books: [{ title: 'Mine', position: { page: 0, piece: 1 } }],
    });
    await page.read.restart(id);
    expect(await page.read.books()).toMatchObject([{ position: null }]);
    await page.read.forget(id);
    expect([listBooks(), existsSync(file('a-b_c.txt'))]).toEqual([[], true]);
  });

  it('learns nothing in incognito, and loses what is taken off it', async () => {
    setIncognito(true);
    onTestFinished(() => void setIncognito(false));
    await page.read.open(put('a.txt', BOOK));
    shutdownReading();
    expect([listBooks(), existsSync(stored())]).toEqual([[], false]);

    setIncognito(false);
    const { id } = answerOf(await page.read.open(put('a.txt', BOOK)));
    setIncognito(true);
    await page.read.forget(id);
    expect(listBooks()).toEqual([]);
  });

  it('names books after their files', () => {
    const files = ['War_and-Peace.epub', 'The_Complete_Works_images.epub', 'pg1234-images-3.epub'];
    expect(files.map((name) => titleFrom(`/a/${name}`))).toEqual([
      'War and Peace',
      'The Complete Works',
      'pg1234-images-3',
    ]);
  });
});

describe('the catalogue', () => {
  it('finds books, fetches one, and stops a download without an end', async () => {
    let endless = false;
    const server = await serveOnLoopback(({ url = '' }, response) => {
      if (url.startsWith('/books')) {
        const formats = {
          'application/epub+zip': `${server.origin}/a.epub`,
          'text/plain; charset=utf-8': 'x',
        };
        const results = [
          {
            id: 1,
            title: 'Emma: A Novel?',
            authors: [{ name: 'Austen, Jane, 1775-1817' }],
            formats,
            download_count: 9,
          },
          { id: 2, title: 'Only pictures', formats: { 'image/jpeg': 'x' } },
        ];
        return response.end(JSON.stringify({ results }));
      }
      response.writeHead(200);
      if (!endless)
        return response.end(
          readFileSync(path.join(import.meta.dirname, '../../abilities/documents/fixtures/report.epub')),
        );
      const chunk = Buffer.alloc(4 * 1024 ** 2);
      const pour = (error?: unknown): unknown => error || response.write(chunk, pour);
      pour();
    });
    onTestFinished(() => server.close());
    vi.stubEnv('DORVANE_ADDRESS_BOOK_CATALOGUE', server.origin);

    const [found, ...others] = answerOf(await page.read.find('emma'));
    expect([found, others]).toMatchObject([{ author: 'Jane Austen', extension: '.epub' }, []]);
    expect(await page.read.find(' ')).toEqual([]);
    endless = true;
    await expect(page.read.fetch(found!).then(answerOf)).rejects.toThrow(
      'that file is far larger than a book should be',
    );
    const folder = path.join(host().app.paths.documents, 'Dorvane Books');
    expect([readdirSync(folder), getSettings().readLibraryFolder]).toEqual([[], '']);
    endless = false;
    expect(await page.read.fetch(found!)).toMatchObject({ kind: 'epub' });
    expect([readdirSync(folder), getSettings().readLibraryFolder]).toEqual([
      ['Emma A Novel — Jane Austen.epub'],
      folder,
    ]);
    await expect(page.read.fetch({ ...found!, extension: '/../../x.sh' }).then(answerOf)).rejects.toThrow(
      'not a kind of book',
    );
  });

  it('makes names that any system takes', () => {
    expect(safeFileName('A: "b"/..\\c?...', '', '.txt')).toBe('A b .. c.txt');
    expect([safeFileName('???', '', '.txt'), safeFileName('x'.repeat(300), '', '.txt').length]).toEqual([
      'book.txt',
      124,
    ]);
  });
});

it('reads a scan of thirty pages from its fourth on, and waits for the others', async () => {
  const words = (number: number) =>
    `This is what the reader finds on the page with the number ${number} of the book.`;
  const scan = file('scan.pdf');
  mkdirSync(path.dirname(scan), { recursive: true });
  writeFileSync(scan, await scanOf(Array.from({ length: 30 }, (_, index) => words(index + 1))));
  const asked: string[] = [];
  const rest = Promise.withResolvers<void>();
  setOcrRunner(async ({ DV_OCR_FIRST: first, DV_OCR_LAST: last, DV_OCR_OUT: out }) => {
    asked.push(`${first}-${last}`);
    if (first !== '1') await rest.promise;
    const pages = Array.from({ length: Number(last) - Number(first) + 1 }, (_, index) => {
      const page = Number(first) + index;
      return { page, text: words(page) };
    });
    writeFileSync(out!, JSON.stringify({ ok: true, pageCount: 30, pages }));
  });
  const done = vi.fn();
  page.read.onDone(done);
  const states: (ReaderState | null)[] = [];
  page.read.onState((state) => states.push(state));

  expect(await page.read.open(scan)).toMatchObject({ pages: 30, kind: 'pdf' });
  await vi.waitFor(() => expect(heard).toHaveLength(4));
  expect(readerState()?.reading).toBe(true);
  rest.resolve();
  await vi.waitFor(() => expect(done).toHaveBeenCalled(), { timeout: 40_000 });
  expect(asked).toEqual(['1-4', '5-24', '25-30']);
  expect(heard).toHaveLength(30);
  expect(heard[29]).toContain('the number 30 of the book');

  await page.read.close();
  await page.read.open(scan);
  expect(asked).toHaveLength(3);
});
