import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useDictation } from '../../../../../test/support/dictation/use-dictation.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { createMainWindow } from '../../../core/windows/main-window.ts';
import { captureSelection } from '../../../shell/delivery/selection.ts';
import { readerClip } from '../../../speech/synthesis/speaking/clips.ts';
import { registerReader } from '../register.ts';
import { openForReading, openSelectionForReading } from '../session/open.ts';
import { close, pageContent, pause, readerState, start } from '../session/session.ts';
import { readAloudFromHotkey } from './act.ts';
import { matchReadControl, matchReadTrigger } from './match.ts';

vi.mock('../../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));
vi.mock(import('../../../shell/delivery/selection.ts'), async (actual) => ({
  ...(await actual()),
  captureSelection: vi.fn(async () => ''),
}));

describe('a wish to read', () => {
  it.each([
    ['Read it aloud, please.', { kind: 'start', hint: '', before: '' }],
    ['I wrote the summary. Read it aloud', { kind: 'start', before: 'I wrote the summary.' }],
    ['Okay so continue where I left off', { kind: 'resume' }],
    ['Read aloud the second chapter', { kind: 'start', hint: 'the second chapter' }],
    ['Read aloud the second chapter of my new book', { kind: 'start' }],
    ['Read this page to me, please.', { kind: 'start', hint: 'to me' }],
    ['Read the rest aloud', { kind: 'start', hint: 'aloud' }],
    ['Continue reading The Old Man and the Sea.', { kind: 'resume' }],
    ['Keep reading, Sam. You are nearly done.', null],
    ['Continue reading the report before Friday', null],
    ['Reading aloud is the best thing you can do for a three-year-old. It builds words.', null],
    ['Read aloud, the poem is twice as good.', null],
    ['Read to me the way you did when I was small', null],
    ['Hey, can you read this aloud', null],
    ["I'll read it aloud", null],
    ['She said read it aloud', null],
    ['Read the rest of the thread by Monday', null],
    ['Start reading the contract tonight', null],
    ['Read it out loud to the class', null],
    ['read', null],
  ])('in "%s"', (text, trigger) => {
    const found = matchReadTrigger(text);
    if (trigger) expect(found).toMatchObject(trigger);
    else expect(found).toBeNull();
  });

  it('in a weak word only when there is something to read', () => {
    const kinds = [
      { readerOpen: true, hasLastBook: true },
      { readerOpen: false, hasLastBook: true },
    ].map((context) => matchReadTrigger('read', context)?.kind);
    expect(kinds).toEqual(['resume', 'start']);
  });
});

it.each([
  ['Please pause reading, thanks', { kind: 'pause' }],
  ['pause reading now', null],
  ['1.5 times speed', { kind: 'speed', rate: 1.5 }],
  ['Read at 1.5 times speed', null],
  ['half speed', { kind: 'speed', rate: 0.75 }],
  ['Last page.', { kind: 'page', delta: -1 }],
])('takes "%s" for a control or not', (text, control) => {
  expect(matchReadControl(text)).toEqual(control);
});

describe('while dictating', () => {
  const road = useDictation();
  const TEXT = Array.from({ length: 3 }, (_, page) => `Page ${page}. ${'word '.repeat(390)}`).join('\n\n');
  const statuses = () =>
    road()
      .bar.payloads('transcript:status')
      .map((status) => fillPlaceholders(Object(status).text));

  beforeEach(() => {
    setSettings({ correctionMode: 'instant' });
    vi.mocked(readerClip).mockResolvedValue({ wav: '', seconds: 1 });
    onTestFinished(registerReader());
    createMainWindow('/reader');
    const window = road()
      .api.host.windows.all()
      .find(({ name }) => name === 'main-window');
    vi.spyOn(window!, 'evaluate').mockResolvedValue('#/reader');
    onTestFinished(close);
  });

  it('turns the page in place of typing, but only while reading', async () => {
    await openSelectionForReading(TEXT);
    await road().dictate('Next page.');
    expect(readerState()?.at.page).toBe(0);
    expect(road().pasted.join()).toContain('Next page');

    const typed = road().pasted.length;
    await start();
    await road().dictate('Next page.');
    expect([readerState()?.at.page, road().pasted.length, statuses().at(-1)]).toEqual([
      1,
      typed,
      'Page 2 of 3',
    ]);
  });

  it('types the words before a request to read, and pauses and goes on by the key', async () => {
    await openSelectionForReading(TEXT);
    await road().dictate('We are done for today. Read it aloud.');
    expect(road().pasted.join()).toMatch(/We are done for today\.?\s*$/);
    await vi.waitFor(() => expect(readerState()?.reading).toBe(true));
    readAloudFromHotkey();
    await vi.waitFor(() => expect(statuses()).toContain('Paused'));
    readAloudFromHotkey();
    await vi.waitFor(() => expect(statuses()).toContain('Reading — page 1 of 3'));
  });

  it('reads by the key what is selected, and only with a book to carry on with passes over a few words', async () => {
    const open = async (selected: string) => {
      vi.mocked(captureSelection).mockResolvedValue(selected);
      readAloudFromHotkey();
      await vi.waitFor(() => expect(readerState()?.reading).toBe(true));
      const words = pageContent(0)?.pieces[0]?.text;
      pause();
      return words;
    };
    expect(await open('A short one.')).toBe('A short one.');
    expect(await open('And the next.')).toBe('And the next.');

    close();
    const book = path.join(road().api.host.app.paths.home, 'book.txt');
    writeFileSync(book, 'This is the book.');
    await openForReading(book);
    expect(await open(TEXT)).toBe('This is the book.');
    close();
    expect(await open('A short one.')).toBe('This is the book.');
    close();
    expect(await open(TEXT)).toContain('Page 0.');
  });
});
