// Channels of the reader and of the document folders.
import type { PlaybackCommand } from '../../agent/listening.ts';
import type { OkResult } from '../../basics/errors.ts';
import type { FailedResult } from '../../basics/failures.ts';
import { asRecord } from '../../basics/records.ts';
import type {
  AddedEntry,
  AddPathsResult,
  FolderPartText,
  FolderSearchResult,
  FolderSummary,
  FolderView,
  NewFolder,
  RefreshCounts,
} from '../../folders/folder.ts';
import { readSayable, type Sayable } from '../../language/said.ts';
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
  open: call('read:open', 'path').typed<[path: string], ReaderState | FailedResult>(),
  pick: call('read:pick').typed<[], ReaderState | FailedResult | null>(),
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
  resumeLast: call('read:resume-last').typed<[], ReaderState | FailedResult | null>(),
  find: call('read:find', 'query').typed<[query: string], FoundBook[] | FailedResult>(),
  fetch: call('read:fetch', 'book').typed<[book: FoundBook], ReaderState | FailedResult>(),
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
    .as((error) => [readSayable(asRecord(error).message)])
    .typed<[error: { message: Sayable }]>(),
};

export const knowledge = {
  list: call('knowledge:list').typed<[], FolderSummary[]>(),
  get: call('knowledge:get', 'folderId').typed<[folder: string], FolderView | FailedResult>(),
  create: call('knowledge:create', 'folder').typed<[fields: NewFolder], FolderSummary | FailedResult>(),
  update: call('knowledge:update', 'folderId', 'patch').typed<
    [folder: string, patch: Partial<NewFolder>],
    FolderSummary | FailedResult
  >(),
  remove: call('knowledge:remove', 'folderId').typed<[folder: string], OkResult<Sayable>>(),
  pickFiles: call('knowledge:pick-files', 'folder', ifNullish('sub', '')).typed<
    [folder: string, sub: string],
    AddPathsResult | FailedResult
  >(),
  addDropped: call('knowledge:add-paths', 'folder', 'paths', 'sub')
    .from((page, folder: string, files: object[], sub?: string | null) => [
      folder,
      Array.from(files, (file) => page.pathForFile(file)).filter(Boolean),
      sub ?? '',
    ])
    .typed<[folder: string, paths: string[], sub: string], AddPathsResult | FailedResult>(),
  addLink: call('knowledge:add-link', 'folder', 'url', ifNullish('sub', '')).typed<
    [folder: string, address: string, sub: string],
    AddedEntry | FailedResult
  >(),
  addText: call('knowledge:add-text', 'folderId', 'entry').typed<
    [folder: string, fields: { title: string; text: string; sub: string }],
    AddedEntry | FailedResult
  >(),
  removeEntry: call('knowledge:remove-entry', 'folderId', 'entryId').typed<
    [folder: string, id: string],
    OkResult<Sayable>
  >(),
  refresh: call('knowledge:refresh', 'folderId').typed<
    [folder: string],
    ({ ok: true } & RefreshCounts) | FailedResult
  >(),
  refreshLink: call('knowledge:refresh-link', 'folderId', 'entryId').typed<
    [folder: string, id: string],
    { ok: true; outcome: 'same' | 'changed' } | FailedResult
  >(),
  search: call('knowledge:search', 'query', ifNullish('folder', '')).typed<
    [query: string, folder: string],
    FolderSearchResult | FailedResult
  >(),
  read: call('knowledge:read', 'folderId', 'entryId', 'partNumber').typed<
    [folder: string, id: string, part: number],
    FolderPartText | FailedResult
  >(),
  open: call('knowledge:open', 'folder', ifNullish('entry', ''), ifNullish('format', 'md')).typed<
    [folder: string, id: string, what: string],
    OkResult<Sayable>
  >(),
  onChanged: subscription('knowledge:changed').typed<[folder: string]>(),
};
