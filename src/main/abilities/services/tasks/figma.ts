// Figma: what is in a file, and the comments on it.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { figmaKey } from '../formats/ids.ts';
import { dayOf, minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

function fileOf(args: CallArguments): { path: string; link: string } {
  const key = args.read('file', figmaKey, `"file" is required — the Figma file's link or key`);
  return { path: `/files/${key}`, link: `https://www.${SITES.figma}/design/${key}` };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  const { path, link } = fileOf(args);
  args.takes('file');
  const { body } = await service.ask({ path, query: { depth: 2 } }, 'reading the file');
  const { name, lastModified, document } = asRecord(body);
  const pages = asList(asRecord(document).children).map((item) => {
    const page = asRecord(item);
    const frames = asList(page.children)
      .map((frame) => str(asRecord(frame).name))
      .filter(Boolean)
      .join(', ');
    return `- ${str(page.name)}${frames && `: ${clip(frames, 600)}`}`;
  });
  const head = `"${str(name)}" — last changed ${minuteOf(lastModified)} — ${link}`;
  const shown = lines('Pages and their top-level frames:', pages, 'The file has no pages.');
  return { ok: true, text: `${head}\n${shown}` };
}

function commentLine(item: unknown): string {
  const comment = asRecord(item);
  const marks = `${comment.parent_id ? ' (reply)' : ''}${comment.resolved_at ? ' [resolved]' : ''}`;
  return `- ${str(asRecord(comment.user).handle)}${marks}: ${clip(str(comment.message), 400)} — ${dayOf(comment.created_at)} — comment ${str(comment.id)}`;
}

async function comments(args: CallArguments, service: Service): Promise<ToolResult> {
  const { path, link } = fileOf(args);
  args.takes('file');
  const { body } = await service.ask({ path: `${path}/comments` }, 'reading comments');
  const found = asList(asRecord(body).comments).map(commentLine);
  return {
    ok: true,
    text: lines(`${found.length} comment(s) on ${link}:`, found, 'No comments on this file.'),
  };
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  const file = fileOf(args);
  args.takes('file', 'text', 'replyTo');
  const message = args.requiredText('text', 5000);
  const reason = '"replyTo" must be a comment id from figma.files comments';
  const replyTo = args.isGiven('replyTo') ? args.matching('replyTo', /^\d{1,30}$/, reason) : '';
  const path = `${file.path}/comments`;
  const body = { message, ...(replyTo && { comment_id: replyTo }) };
  const id = str(asRecord((await service.ask({ method: 'POST', path, body }, 'commenting')).body).id);
  const found = await service.peek({ path });
  const isThere = asList(asRecord(found?.body).comments)
    .map(asRecord)
    .some((item) => str(item.id) === id && holds(str(item.message), message));
  if (!found?.ok || !isThere)
    return unconfirmed(
      'Commented on the Figma file',
      'reading the comments back did not show it',
      'figma.files comments',
    );
  return proved(`Commented on the Figma file, read back — ${file.link}`, {
    claim: 'the comment is on the Figma file, read back by id',
    detail: `comment ${id}`,
    sent: true,
  });
}

export const figmaTool = serviceTool({
  name: 'figma.files',
  service: 'figma',
  args: '{ "action": "read" | "comments" | "comment", "file": "link or key", "text"?: "…", "replyTo"?: "comment id" }',
  reads: ['read', 'comments'],
  actions: { read, comments, comment },
});
