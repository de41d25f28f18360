// Channels of the reader and of the document folders.
import { asRecord, asString } from '../../basics/records.ts';
import { call, ifNullish, signal, subscription } from '../member.ts';

export const read = {
  open: call('read:open', 'path'),
  pick: call('read:pick'),
  state: call('read:state'),
  page: call('read:page', 'pageIndex'),
  start: call('read:start'),
  pause: call('read:pause'),
  close: call('read:close'),
  seek: call('read:seek', 'page', 'piece'),
  turnPage: call('read:turn-page', 'step'),
  again: call('read:again'),
  setSpeed: call('read:speed', 'speed'),
  setVoice: call('read:voice', 'voiceId'),
  finished: call('read:finished', 'page', 'piece'),
  resumeLast: call('read:resume-last'),
  find: call('read:find', 'query'),
  fetch: call('read:fetch', 'book'),
  books: call('read:books'),
  forget: call('read:forget', 'bookId'),
  restart: call('read:restart', 'bookId'),
  rename: call('read:rename', 'bookId', 'newTitle'),
  onClip: subscription('read:clip'),
  onState: subscription('read:state'),
  onPosition: subscription('read:at'),
  onPlayback: subscription('read:playback'),
  onDone: signal('read:done'),
  onError: subscription('read:error').as((error) => [asString(asRecord(error).message)]),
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
