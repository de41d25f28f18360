// Channels of the reader and of the document folders.
import type { PlaybackCommand } from '../../agent/listening.ts';
import { asRecord, asString } from '../../basics/records.ts';
import type {
  FoundBook,
  LibraryBook,
  PageContent,
  ReaderClip,
  ReaderState,
  ReadingPosition,
} from '../../reader/reader.ts';
import { call, ifNullish, signal, subscription } from '../member.ts';

export const read = {
  open: call('read:open', 'path').typed<[path: string], ReaderState>(),
  pick: call('read:pick').typed<[], ReaderState | null>(),
  state: call('read:state').typed<[], ReaderState | null>(),
  page: call('read:page', 'pageIndex').typed<[index: number], PageContent | null>(),
  start: call('read:start').typed<[], void>(),
  pause: call('read:pause').typed<[], void>(),
  close: call('read:close').typed<[], void>(),
  seek: call('read:seek', 'page', 'piece').typed<[page: number, piece: number], void>(),
  turnPage: call('read:turn-page', 'step').typed<[step: number], void>(),
  again: call('read:again').typed<[], void>(),
  setSpeed: call('read:speed', 'speed').typed<[speed: number], number>(),
  setVoice: call('read:voice', 'voiceId').typed<[voiceId: string], void>(),
  finished: call('read:finished', 'page', 'piece').typed<[page: number, piece: number], void>(),
  resumeLast: call('read:resume-last').typed<[], ReaderState | null>(),
  find: call('read:find', 'query').typed<[query: string], FoundBook[]>(),
  fetch: call('read:fetch', 'book').typed<[book: FoundBook], ReaderState>(),
  books: call('read:books').typed<[], LibraryBook[]>(),
  forget: call('read:forget', 'bookId').typed<[bookId: string], void>(),
  restart: call('read:restart', 'bookId').typed<[bookId: string], void>(),
  rename: call('read:rename', 'bookId', 'newTitle').typed<[bookId: string, title: string], void>(),
  onClip: subscription('read:clip').typed<[clip: ReaderClip]>(),
  onState: subscription('read:state').typed<[state: ReaderState | null]>(),
  onPosition: subscription('read:at').typed<[at: ReadingPosition]>(),
  onPlayback: subscription('read:playback').typed<[command: PlaybackCommand]>(),
  onDone: signal('read:done'),
  onError: subscription('read:error')
    .as((error) => [asString(asRecord(error).message)])
    .typed<[error: { message: string }]>(),
};

export const knowledge = {
  list: call('knowledge:list'),
  get: call('knowledge:get', 'folderId'),
  create: call('knowledge:create', 'folder'),
  update: call('knowledge:update', 'folderId', 'patch'),
  remove: call('knowledge:remove', 'folderId'),
  pickFiles: call('knowledge:pick-files', 'folder', ifNullish('sub', '')),
  addDropped: call('knowledge:add-paths', 'folder', 'paths', 'sub').from(
    (page, folder: string, files: object[], sub?: string | null) => [
      folder,
      Array.from(files, (file) => page.pathForFile(file)).filter(Boolean),
      sub ?? '',
    ],
  ),
  addLink: call('knowledge:add-link', 'folder', 'url', ifNullish('sub', '')),
  addText: call('knowledge:add-text', 'folderId', 'entry'),
  removeEntry: call('knowledge:remove-entry', 'folderId', 'entryId'),
  refresh: call('knowledge:refresh', 'folderId'),
  refreshLink: call('knowledge:refresh-link', 'folderId', 'entryId'),
  search: call('knowledge:search', 'query', ifNullish('folder', '')),
  read: call('knowledge:read', 'folderId', 'entryId', 'partNumber'),
  open: call('knowledge:open', 'folder', ifNullish('entry', ''), ifNullish('format', 'md')),
  onChanged: subscription('knowledge:changed'),
};
