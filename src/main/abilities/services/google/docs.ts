// Google Docs as plain text: reading a document, making one, and adding to its end.
import { asRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, folded, holds } from '../../connections/services/texts.ts';
import { DOC_READ_FIELDS, docEndIndex, docText } from '../formats/google-files.ts';
import { googleFileId } from '../formats/ids.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_SHOWN = 20_000;
const MAX_TEXT = 200_000;

export function documentLink(id: string): string {
  return `https://${SITES.docs}/document/d/${id}/edit`;
}

function readRequest(id: string) {
  return { api: 'docs', path: `/documents/${id}`, query: { fields: DOC_READ_FIELDS } } as const;
}

function insertRequest(id: string, index: number, text: string) {
  const requests = [{ insertText: { location: { index }, text } }];
  return { api: 'docs', method: 'POST', path: `/documents/${id}:batchUpdate`, body: { requests } } as const;
}

function documentId(args: CallArguments): string {
  return args.read('document', googleFileId, `"document" is required — the document's link or id`);
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('document');
  const id = documentId(args);
  const { body } = await service.ask(readRequest(id), 'reading the document');
  const text = clip(docText(body), MAX_SHOWN) || '(the document is empty)';
  return { ok: true, text: `"${str(asRecord(body).title)}" — ${documentLink(id)}\n\n${text}` };
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('title', 'text');
  const title = args.requiredText('title', 300);
  const text = args.text('text', MAX_TEXT);
  const making = { api: 'docs', method: 'POST', path: '/documents', body: { title } } as const;
  const id = str(asRecord((await service.ask(making, 'creating the document')).body).documentId);
  if (!id) failedWith('Google made no document.');
  if (text) await service.ask(insertRequest(id, 1, text), 'writing into the new document');

  const found = await service.peek(readRequest(id));
  const link = documentLink(id);
  const isThere = found?.ok && str(asRecord(found.body).title) === title;
  if (!isThere || (text && !holds(docText(found.body), text)))
    return unconfirmed(
      `Created "${title}" — ${link}`,
      'reading the document back did not show the same title and text',
      'google.docs read',
    );
  return proved(`Created "${title}" and read it back — ${link}`, {
    claim: `the Google Doc "${title}" exists with the text asked for, read back by id`,
    detail: link,
  });
}

async function append(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('document', 'text');
  const id = documentId(args);
  const text = args.requiredText('text', MAX_TEXT);
  const { body: before } = await service.ask(readRequest(id), 'reading the document');
  const title = str(asRecord(before).title);
  await service.ask(insertRequest(id, docEndIndex(before), `\n${text}`), 'adding to the document');

  const found = await service.peek(readRequest(id));
  if (!found?.ok || !folded(docText(found.body)).endsWith(folded(text)))
    return unconfirmed(
      `Added text to "${title}"`,
      'the end of the document read back is not the text added',
      'google.docs read',
    );
  const link = documentLink(id);
  return proved(`Added to the end of "${title}" and read it back — ${link}`, {
    claim: `the text was added to the end of "${title}", read back`,
    detail: link,
  });
}

export const docsTool = serviceTool({
  name: 'google.docs',
  service: 'docs',
  version: 2,
  args: `{ "action": "read" | "create" | "append", "document"?: "https://${SITES.docs}/document/d/…", "title"?: "…", "text"?: "…" }`,
  reads: ['read'],
  actions: { read, create, append },
});
