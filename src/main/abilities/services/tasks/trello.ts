// Trello: boards, their lists, and the cards on them.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { trelloId } from '../formats/ids.ts';
import { dayOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_TEXT = 16_000;
const MAX_SHOWN = 8000;
const CARD_FIELDS = { fields: 'name,desc,due,shortUrl,idList,closed' };
const CHECK = 'trello.cards read';

function cardText(item: unknown): string {
  const { name, due, shortUrl, url, id } = asRecord(item);
  const when = due ? ` due ${dayOf(due)}` : '';
  return `"${str(name)}"${when} — ${str(shortUrl) || str(url)} — card ${str(id)}`;
}

function cardId(args: CallArguments): string {
  return args.read('card', trelloId, '"card" is required — its link or id');
}

async function boards(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const request = { path: '/members/me/boards', query: { filter: 'open', fields: 'name,url' } };
  const found = asList((await service.ask(request, 'listing boards')).body).map((item) => {
    const { name, url, id } = asRecord(item);
    return `- ${str(name)} — ${str(url)} — board ${str(id)}`;
  });
  return { ok: true, text: lines(`${found.length} board(s):`, found, 'No open boards.') };
}

async function lists(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('board');
  const board = args.read('board', trelloId, '"board" is required — its link or id');
  const request = { path: `/boards/${board}/lists`, query: { filter: 'open', fields: 'name' } };
  const found = asList((await service.ask(request, 'listing lists')).body)
    .map(asRecord)
    .map(({ name, id }) => `- ${str(name)} — list ${str(id)}`);
  return { ok: true, text: lines(`${found.length} list(s):`, found, 'No lists.') };
}

async function cards(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('list', 'board');
  const list = trelloId(args.values.list);
  const board = trelloId(args.values.board);
  if (!list && !board) refused('"list" or "board" is required');
  const path = list ? `/lists/${list}/cards` : `/boards/${board}/cards`;
  const request = { path, query: { fields: 'name,due,shortUrl,idList' } };
  const found = asList((await service.ask(request, 'listing cards')).body).map(
    (card) => `- ${cardText(card)}`,
  );
  return { ok: true, text: lines(`${found.length} card(s):`, found, 'No cards.') };
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('card');
  const request = { path: `/cards/${cardId(args)}`, query: CARD_FIELDS };
  const { body } = await service.ask(request, 'reading the card');
  return { ok: true, text: `${cardText(body)}\n\n${clip(str(asRecord(body).desc), MAX_SHOWN)}` };
}

async function create(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('list', 'name', 'text', 'due');
  const list = args.read('list', trelloId, '"list" is required — the list id from trello.cards lists');
  const name = args.requiredText('name', MAX_TEXT);
  const desc = args.text('text', MAX_TEXT);
  const due = args.text('due', 40);
  const body = { idList: list, name, ...(desc && { desc }), ...(due && { due }) };
  const made = await service.ask({ method: 'POST', path: '/cards', body }, 'adding the card');
  const id = str(asRecord(made.body).id);
  const found = id ? await service.peek({ path: `/cards/${id}`, query: CARD_FIELDS }) : null;
  const card = asRecord(found?.body);
  if (!found?.ok || str(card.name) !== name)
    return unconfirmed(`Added "${name}"`, 'reading the card back did not show the same name', CHECK);
  return proved(`Added the card "${name}", read back — ${str(card.shortUrl)}`, {
    claim: `the Trello card "${name}" exists, read back by id`,
    detail: str(card.shortUrl),
  });
}

async function move(args: CallArguments, service: Service): Promise<CheckedResult> {
  const card = cardId(args);
  args.takes('card', 'list');
  const list = args.read('list', trelloId, '"list" is required — where it goes');
  const path = `/cards/${card}`;
  await service.ask({ method: 'PUT', path, body: { idList: list } }, 'moving the card');
  const found = await service.peek({ path, query: CARD_FIELDS });
  const { idList, name } = asRecord(found?.body);
  if (!found?.ok || idList !== list)
    return unconfirmed('Moved the card', 'reading it back shows it in another list', CHECK);
  return proved(`Moved "${str(name)}", read back in its new list.`, {
    claim: `the card "${str(name)}" is in list ${list}, read back`,
    detail: `card ${card}`,
  });
}

async function comment(args: CallArguments, service: Service): Promise<CheckedResult> {
  const card = cardId(args);
  args.takes('card', 'text');
  const text = args.requiredText('text', MAX_TEXT);
  const request = { method: 'POST', path: `/cards/${card}/actions/comments`, body: { text } } as const;
  const id = str(asRecord((await service.ask(request, 'commenting')).body).id);
  const found = id ? await service.peek({ path: `/actions/${id}` }) : null;
  if (!found?.ok || !holds(str(asRecord(asRecord(found.body).data).text), text))
    return unconfirmed('Commented on the card', 'reading the comment back did not show the same text', CHECK);
  return proved('Commented on the card, read back.', {
    claim: 'the comment is on the Trello card, read back by id',
    detail: `action ${id}`,
    sent: true,
  });
}

export const trelloTool = serviceTool({
  name: 'trello.cards',
  service: 'trello',
  args: '{ "action": "boards" | "lists" | "cards" | "read" | "create" | "move" | "comment", "board"?: "link or id", "list"?: "id", "card"?: "link or id", "name"?: "…", "text"?: "…", "due"?: "2026-10-02" }',
  reads: ['boards', 'lists', 'cards', 'read'],
  actions: { boards, lists, cards, read, create, move, comment },
});
