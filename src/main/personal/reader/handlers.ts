// What the reader's page can ask.
import { platform } from '../../../platform/current.ts';
import { orFailed } from '../../../shared/basics/failures.ts';
import { asNumber, asRecord, asString, requireString } from '../../../shared/basics/records.ts';
import type { ReaderState } from '../../../shared/reader/reader.ts';
import { handle } from '../../core/bridge/handle.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import { chooseFiles, type NamedFiles } from '../../core/windows/system-dialogs.ts';
import { defaultLibraryFolder, fetchBook, searchBooks } from './library/catalogue.ts';
import { clearProgress, forgetBook, listBooks, renameBook } from './library/library.ts';
import { openForReading, resumeLast } from './session/open.ts';
import { noteReaderReady } from './session/present.ts';
import {
  again,
  close,
  finished,
  pageContent,
  pause,
  readerState,
  refreshBook,
  seek,
  setSpeed,
  setVoice,
  start,
  startIfAsked,
  turnPage,
} from './session/session.ts';

const FILTERS: NamedFiles[] = [
  { name: 'Books and documents', extensions: ['pdf', 'epub', 'txt', 'md', 'docx', 'rtf', 'html', 'htm'] },
  { name: 'All files', extensions: ['*'] },
];

const positionOf = (page: unknown, piece: unknown) => ({ page: asNumber(page), piece: asNumber(piece) });

async function openFile(file: string): Promise<ReaderState> {
  const state = await openForReading(file);
  await startIfAsked();
  return state;
}

async function pick(): Promise<ReaderState | null> {
  const [file] = await chooseFiles({
    title: 'Read aloud',
    pick: 'file',
    filters: FILTERS,
    parent: mainWindow(),
  });
  return file ? openFile(file) : null;
}

async function fetchAndOpen(found: unknown): Promise<ReaderState> {
  const { title, author, url, extension } = asRecord(found);
  const chosen = getSettings().readLibraryFolder.trim();
  const folder = chosen || defaultLibraryFolder(platform().app.paths.documents);
  const file = await fetchBook(
    { title: asString(title), author: asString(author), url: asString(url), extension: asString(extension) },
    folder,
  );
  if (!chosen) setSettings({ readLibraryFolder: folder });
  return openFile(file);
}

/** A page that is new while reading goes on has replaced the one that was playing. */
function answerState(): ReaderState | null {
  if (!noteReaderReady() && readerState()?.reading) pause();
  return readerState();
}

export function registerReaderHandlers(): void {
  handle('read:open', (file) => orFailed(() => openFile(requireString(file, 'a file'))));
  handle('read:pick', () => orFailed(pick));
  handle('read:state', answerState);
  handle('read:page', (index) => pageContent(asNumber(index)));
  handle('read:start', () => start());
  handle('read:pause', pause);
  handle('read:close', close);
  handle('read:seek', (page, piece) => seek(positionOf(page, piece)));
  handle('read:turn-page', (step) => turnPage(asNumber(step)));
  handle('read:again', again);
  handle('read:speed', setSpeed);
  handle('read:voice', (voice) => setVoice(requireString(voice, 'a voice')));
  handle('read:finished', (page, piece) => finished(positionOf(page, piece)));
  handle('read:resume-last', () => orFailed(() => resumeLast()));
  handle('read:find', (query) => orFailed(() => searchBooks(asString(query))));
  handle('read:fetch', (book) => orFailed(() => fetchAndOpen(book)));
  handle('read:books', listBooks);
  handle('read:forget', (id) => forgetBook(asString(id)));
  handle('read:restart', (id) => clearProgress(asString(id)));
  handle('read:rename', (id, title) => {
    renameBook(asString(id), asString(title));
    refreshBook();
  });
}
