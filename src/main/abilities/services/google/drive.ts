// Google Drive: the files that Google lets Dorvane see, and sharing one.
import { asList, asRecord, isOneOf } from '../../../../shared/basics/records.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { googleFileId } from '../formats/ids.ts';
import { minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const VISIBILITY = `Google lets Dorvane see only the files it made or opened, not the rest of the Drive. For another file, find its link with history.search (e.g. the file's name) or in ${SITES.drive} in the user's Chrome, then pass the link to google.docs or google.sheets.`;

const ALL_LOOKED_THROUGH = 1000;

const KINDS: readonly [ending: string, kind: string][] = [
  ['.spreadsheet', 'Sheet'],
  ['.document', 'Doc'],
  ['.presentation', 'Slides'],
  ['.folder', 'folder'],
  ['application/pdf', 'PDF'],
];

function driveKind(mimeType: string): string {
  const kind = KINDS.find(([ending]) => mimeType.endsWith(ending))?.[1];
  return kind ?? (mimeType.split('/').at(-1) || 'file');
}

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query', 'limit');
  const wanted = args.text('query', 120);
  const named = wanted && ` and name contains '${wanted.replace(/[\\']/g, String.raw`\$&`)}'`;
  const limit = args.limit(30, 100);
  const listed = async (condition: string, pageSize: number) => {
    const query = {
      q: `trashed = false${condition}`,
      pageSize,
      orderBy: 'modifiedTime desc',
      fields: 'files(id,name,mimeType,webViewLink,modifiedTime)',
    };
    const { body } = await service.ask({ api: 'drive', path: '/files', query }, 'listing Drive');
    return asList(asRecord(body).files).map(asRecord);
  };
  let found = await listed(named, limit);
  if (wanted && found.length === 0) {
    // Google finds a name only as it is spelt.
    const words = searchFor(wanted);
    const all = await listed('', ALL_LOOKED_THROUGH);
    found = all.filter(({ name }) => words.isIn(searchForm(str(name)))).slice(0, limit);
  }
  const files = found.map(({ id, name, mimeType, webViewLink, modifiedTime }) => {
    return `- "${str(name)}" (${driveKind(str(mimeType))}) — ${minuteOf(modifiedTime)} — ${str(webViewLink)} — id ${str(id)}`;
  });
  if (files.length === 0) {
    const which = wanted ? `No file named like "${wanted}"` : 'No file';
    return { ok: true, text: `${which} among the ones Dorvane made or opened. ${VISIBILITY}` };
  }
  const like = wanted && ` named like "${wanted}"`;
  const head = `${files.length} file(s)${like} that Dorvane made or opened in your Drive:`;
  return { ok: true, text: `${lines(head, files, '', limit)}\n(${VISIBILITY})` };
}

async function share(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('file', 'email', 'role');
  const id = args.read('file', googleFileId, `"file" is required — the file's link or id`);
  const [email = ''] = args.emails('email', true);
  const role = str(args.values.role) || 'reader';
  if (!isOneOf(role, ['reader', 'commenter', 'writer']))
    refused('"role" must be reader, commenter or writer');
  const path = `/files/${id}/permissions`;
  const query = { sendNotificationEmail: true, fields: 'id,emailAddress,role' };
  const body = { type: 'user', role, emailAddress: email };
  await service.ask({ api: 'drive', method: 'POST', path, query, body }, 'sharing the file');

  const fields = 'permissions(id,emailAddress,role)';
  const found = await service.peek({ api: 'drive', path, query: { fields } });
  const isShared = asList(asRecord(found?.body).permissions)
    .map(asRecord)
    .some((entry) => str(entry.emailAddress).toLowerCase() === email && entry.role === role);
  if (!found?.ok || !isShared)
    return unconfirmed(
      `Asked Google to share the file with ${email} as ${role}`,
      "the file's sharing list read back does not show them",
      'google.drive list',
    );
  return proved(
    `Shared with ${email} as ${role}; Google emailed them. Read back from the file's sharing list.`,
    { claim: `the file is shared with ${email} as ${role}, read back`, detail: `file ${id}`, sent: true },
  );
}

export const driveTool = serviceTool({
  name: 'google.drive',
  service: 'drive',
  version: 2,
  args: '{ "action": "search" | "list" | "share", "query"?: "Budget", "limit"?: 30, "file"?: "link or id", "email"?: "sara@example.com", "role"?: "reader" | "commenter" | "writer" }',
  reads: ['list', 'search'],
  actions: { list, search: list, share },
});
