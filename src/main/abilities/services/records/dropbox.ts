// Dropbox: its folders, and text files in them. Nothing is ever replaced.
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip } from '../../connections/services/texts.ts';
import { dropboxPath } from '../formats/ids.ts';
import { dayOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines, need, proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const TEXT_FILE = /\.(?:txt|md|markdown|csv|tsv|json|log|xml|html?|ya?ml|toml|ini|tsx?|jsx?|py|sql|css)$/i;
const DROPBOX_TEXT_LIMIT = 1_000_000;
const MAX_UPLOAD = 4_000_000;
const MAX_SHOWN = 30_000;
const LISTED = 200;

function entryLine(item: unknown): string {
  const { path_display: path, size, server_modified: modified, '.tag': kind } = asRecord(item);
  if (kind === 'folder') return `- ${str(path)}/ (folder)`;
  return `- ${str(path)} (${Math.max(1, kilobytes(size))} KB, ${dayOf(modified)})`;
}

function kilobytes(size: unknown): number {
  return Math.round((Number(size) || 0) / 1024);
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('path');
  const path = need(dropboxPath(args.values.path, { root: true }));
  const request = { method: 'POST', path: '/files/list_folder', body: { path, limit: LISTED } } as const;
  const { entries } = asRecord((await service.ask(request, 'listing the folder')).body);
  const found = asList(entries).map(entryLine);
  return {
    ok: true,
    text: lines(`${path || '/'} — ${found.length} item(s):`, found, 'That folder is empty.', LISTED),
  };
}

async function search(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query', 'limit');
  const query = args.requiredText('query', 200);
  const limit = args.limit(25, 100);
  const body = { query, options: { max_results: limit } };
  const answer = await service.ask({ method: 'POST', path: '/files/search_v2', body }, 'searching Dropbox');
  const found = asList(asRecord(answer.body).matches).map((match) =>
    entryLine(asRecord(asRecord(match).metadata).metadata),
  );
  const head = `${found.length} match(es) for "${query}":`;
  return { ok: true, text: lines(head, found, `Nothing in Dropbox matches "${query}".`, limit) };
}

function metadataRequest(path: string) {
  return { method: 'POST', path: '/files/get_metadata', body: { path } } as const;
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('path');
  const path = need(dropboxPath(args.values.path));
  const file = asRecord((await service.ask(metadataRequest(path), 'finding the file')).body);
  if (file['.tag'] === 'folder') failedWith(`"${path}" is a folder — use dropbox.files list with it.`);
  const shown = str(file.path_display);
  if (!TEXT_FILE.test(str(file.name) || shown) || Number(file.size) > DROPBOX_TEXT_LIMIT)
    return {
      ok: true,
      text: `"${shown}" is not a text file Dorvane can read here (${kilobytes(file.size)} KB). Open it at ${SITES.dropbox}.`,
    };
  const arg = { path: str(file.path_lower) || path };
  const { body } = await service.ask({ method: 'POST', path: '/files/download', arg }, 'reading the file');
  const text = typeof body === 'string' ? body : body === null ? '' : JSON.stringify(body, null, 2);
  return { ok: true, text: `"${shown}"\n\n${clip(text, MAX_SHOWN)}` };
}

async function upload(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('path', 'text');
  const path = need(dropboxPath(args.values.path));
  const text = args.requiredText('text', MAX_UPLOAD);
  const arg = { path, mode: 'add', autorename: true };
  const request = { method: 'POST', path: '/files/upload', arg, body: text } as const;
  const made = asRecord((await service.ask(request, 'saving the file')).body);
  const saved = str(made.path_display) || path;
  const renamed =
    saved.toLowerCase() === path.toLowerCase() ? '' : ` (${path} was taken, so it is saved as ${saved})`;

  const bytes = Buffer.byteLength(text);
  const found = await service.peek(metadataRequest(asString(made.id) || saved));
  if (!found?.ok || asRecord(found.body).size !== bytes)
    return unconfirmed(
      `Saved "${saved}" in Dropbox${renamed}`,
      'the file read back is not the size written',
      'dropbox.files read',
    );
  return proved(`Saved "${saved}" in Dropbox (${bytes} bytes, read back)${renamed}.`, {
    claim: `"${saved}" is in Dropbox at ${bytes} bytes, read back`,
    detail: saved,
  });
}

export const dropboxTool = serviceTool({
  name: 'dropbox.files',
  service: 'dropbox',
  args: '{ "action": "list" | "search" | "read" | "upload", "path"?: "/Documents/notes.txt", "query"?: "…", "text"?: "…", "limit"?: 25 }',
  reads: ['list', 'search', 'read'],
  actions: { list, search, read, upload },
});
