// Notion: finding pages, reading them with what lies within, and writing new text.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { notionId } from '../formats/ids.ts';
import {
  notionBlocks,
  notionBlockText,
  notionLines,
  notionTitle,
  notionWantsChildren,
} from '../formats/notion.ts';
import { dayOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const NOTION_READ_PAGES = 4;
const NOTION_NESTED_READS = 20;
const COLUMN_READS = 8;
const PAGE_SIZE = 100;
const MAX_TEXT = 100_000;
const MAX_SHOWN = 20_000;
const NOTHING_FOUND =
  "Nothing found. Notion shows Dorvane only the pages the user shared with it when connecting — they can share more from the page's ••• → Connections.";

async function search(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query', 'limit');
  const limit = args.limit(20, 50);
  const body = { query: args.text('query', 200), page_size: limit };
  const answer = await service.ask({ method: 'POST', path: '/search', body }, 'searching Notion');
  const results = asList(asRecord(answer.body).results).map((item) => {
    const { object, id, url, last_edited_time: edited } = asRecord(item);
    return `- ${str(object)} "${notionTitle(item)}" — edited ${dayOf(edited)} — ${str(url)} — id ${str(id)}`;
  });
  return { ok: true, text: lines(`${results.length} result(s):`, results, NOTHING_FOUND, limit) };
}

function childrenOf(id: string, cursor?: string) {
  return { path: `/blocks/${id}/children`, query: { page_size: PAGE_SIZE, start_cursor: cursor } };
}

/** Reads what lies within these blocks, and keeps it by the id of each. */
async function readWithin(
  service: Service,
  blocks: readonly unknown[],
  children: Map<string, unknown[]>,
): Promise<void> {
  await Promise.all(
    blocks.map(async (block) => {
      const id = str(asRecord(block).id);
      const answer = await service.peek(childrenOf(id));
      if (answer?.ok) children.set(id, asList(asRecord(answer.body).results));
    }),
  );
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  const id = args.read('page', notionId, `"page" is required — the page's link or id`);
  args.takes('page');
  const [page, first] = await Promise.all([
    service.ask({ path: `/pages/${id}` }, 'reading the page'),
    service.ask(childrenOf(id), "reading the page's content"),
  ]);

  let listing = asRecord(first.body);
  const blocks = asList(listing.results);
  for (let pages = 1; pages < NOTION_READ_PAGES && listing.has_more === true; pages++) {
    const next = await service.peek(childrenOf(id, str(listing.next_cursor)));
    if (!next?.ok) break;
    listing = asRecord(next.body);
    blocks.push(...asList(listing.results));
  }

  const children = new Map<string, unknown[]>();
  await readWithin(service, blocks.filter(notionWantsChildren).slice(0, NOTION_NESTED_READS), children);
  const columns = [...children.values()]
    .flat()
    .filter((block) => asRecord(block).type === 'column' && notionWantsChildren(block));
  await readWithin(service, columns.slice(0, COLUMN_READS), children);

  const text = clip(notionLines(blocks, children).join('\n'), MAX_SHOWN) || '(the page has no text)';
  const goesOn = listing.has_more === true;
  return {
    ok: true,
    text: [
      `"${notionTitle(page.body)}" — ${str(asRecord(page.body).url)}`,
      '',
      text,
      ...(goesOn ? ['[the page goes on — it is longer than Dorvane reads in one go]'] : []),
    ].join('\n'),
  };
}

function cutWarning(cut: string): string {
  return `the text was too long for Notion in one go: ${cut}`;
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  const parent = args.read(
    'parent',
    notionId,
    '"parent" is required — the page to put the new page under (its link or id)',
  );
  const text = args.text('text', MAX_TEXT);
  args.takes('parent', 'title', 'text');
  const title = args.requiredText('title', 2000);
  const { blocks, cut } = notionBlocks(text);
  const properties = { title: { title: [{ type: 'text', text: { content: title } }] } };
  const body = { parent: { page_id: parent }, properties, children: blocks };
  const made = asRecord(
    (await service.ask({ method: 'POST', path: '/pages', body }, 'creating the page')).body,
  );

  const id = str(made.id);
  const [page, listing] = id
    ? await Promise.all([service.peek({ path: `/pages/${id}` }), service.peek(childrenOf(id))])
    : [];
  const url = str(made.url);
  const created = `Created "${title}" in Notion — ${url}`;
  if (cut) return unconfirmed(created, cutWarning(cut), 'notion.pages read');
  const [firstLine = ''] = text.split('\n');
  const isThere = page?.ok && notionTitle(page.body) === title;
  if (!isThere || (text && !holds(notionBlockText(listing?.body), withoutMark(firstLine))))
    return unconfirmed(
      created,
      'reading the page back did not show the same title and text',
      'notion.pages read',
    );
  return proved(`Created "${title}" in Notion and read it back — ${url}`, {
    claim: `the Notion page "${title}" exists, read back by id`,
    detail: url,
  });
}

function withoutMark(line: string): string {
  return line.trim().replace(/^[-*#] /, '');
}

async function append(args: CallArguments, service: Service): Promise<CheckedResult> {
  const id = args.read('page', notionId, `"page" is required — the page's link or id`);
  const text = args.requiredText('text', MAX_TEXT);
  args.takes('page', 'text');
  const { blocks, cut } = notionBlocks(text);
  const adding = { method: 'PATCH', path: `/blocks/${id}/children`, body: { children: blocks } } as const;
  await service.ask(adding, 'adding to the page');

  const found = await service.peek(childrenOf(id));
  const added = 'Added to the Notion page';
  if (cut) return unconfirmed(added, cutWarning(cut), 'notion.pages read');
  const lastLine = text.trimEnd().split('\n').at(-1) ?? '';
  if (!found?.ok || !holds(notionBlockText(found.body), withoutMark(lastLine)))
    return unconfirmed(added, 'the page read back does not end with the text added', 'notion.pages read');
  return proved(`${added} and read it back.`, {
    claim: 'the text was added to the Notion page, read back',
    detail: `page ${id}`,
  });
}

export const notionTool = serviceTool({
  name: 'notion.pages',
  service: 'notion',
  version: 2,
  args: '{ "action": "search" | "read" | "create" | "append", "query"?: "…", "page"?: "link or id", "parent"?: "link or id", "title"?: "…", "text"?: "…", "limit"?: 20 }',
  reads: ['search', 'read'],
  actions: { search, read, create, append },
});
