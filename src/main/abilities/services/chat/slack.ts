// Slack, as the user: their conversations, searching them, and posting.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { HOUR_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { isSameName, meantBy, nameKey } from '../../../../shared/language/names.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import type { ConnectorRequest } from '../../connections/calls/service-call.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { localMinute } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const SLACK_CHANNELS_SHOWN = 60;
const PEOPLE_SHOWN = 50;
const LIST_PAGES = 4;
const LIST_SIZE = 500;
const MAX_HOURS = 2160;

type People = ReadonlyMap<string, string>;

/** By id, the people and conversations that were read. A card asks by their names. */
const namesSeen = new Map<string, string>();

/** Slack says in the body whether it did what was asked. */
async function ask(service: Service, request: ConnectorRequest, what: string): Promise<UnknownRecord> {
  const body = asRecord((await service.ask(request, what)).body);
  return body.ok === false ? refused(`${what}: Slack said ${str(body.error) || 'no'}`) : body;
}

async function listPeople(service: Service): Promise<People> {
  const request = { path: '/users.list', query: { limit: LIST_SIZE } };
  const { members } = await ask(service, request, 'listing people');
  const present = asList(members)
    .map(asRecord)
    .filter(({ deleted }) => deleted !== true);
  return new Map(
    present.map((member) => {
      const name = str(asRecord(member.profile).real_name) || str(member.real_name) || str(member.name);
      namesSeen.set(str(member.id), name);
      return [str(member.id), name];
    }),
  );
}

async function listConversations(service: Service): Promise<UnknownRecord[]> {
  const found: UnknownRecord[] = [];
  let cursor: string | undefined;
  for (let page = 0; page < LIST_PAGES; page++) {
    const types = 'public_channel,private_channel,mpim,im';
    const query = { types, exclude_archived: true, limit: LIST_SIZE, cursor };
    const answer = await ask(service, { path: '/conversations.list', query }, 'listing channels');
    found.push(...asList(answer.channels).map(asRecord));
    cursor = str(asRecord(answer.response_metadata).next_cursor);
    if (!cursor) break;
  }
  return found;
}

function slackUnescape(text: string): string {
  return text.replaceAll('&lt;', '<').replaceAll('&gt;', '>').replaceAll('&amp;', '&');
}

function slackTime(timestamp: unknown): string {
  const seconds = Number(str(timestamp));
  return seconds > 0 ? localMinute(new Date(seconds * SECOND_MS)) : '?';
}

/** Mentions and links as people read them. */
function readable(text: unknown, people: People): string {
  return slackUnescape(
    str(text)
      .replace(/<@([UW][A-Z\d]+)(?:\|[^<>]*)?>/g, (_mention, id: string) => `@${people.get(id) || id}`)
      .replace(/<#[CG][A-Z\d]+\|([^<>]+)>/g, '#$1')
      .replace(/<(https?:[^<>|]+)\|([^<>]+)>/g, '$2 ($1)')
      .replace(/<(https?:[^<>|]+)>/g, '$1')
      .replace(/<!(here|channel|everyone)(?:\|[^<>]*)?>/g, '@$1'),
  );
}

async function people(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query');
  const wanted = searchFor(args.text('query'));
  const found = [...(await listPeople(service))]
    .filter(([, name]) => wanted.isIn(searchForm(name)))
    .slice(0, PEOPLE_SHOWN)
    .map(([id, name]) => `- ${name} — user ${id}`);
  return { ok: true, text: lines(`${found.length} person(s):`, found, 'Nobody matches.') };
}

function labelOf({ id, is_im: isDirect, user, name }: UnknownRecord, known: People): string {
  const person = known.get(str(user)) ?? '';
  namesSeen.set(str(id), isDirect ? person : `#${str(name)}`);
  return isDirect ? `DM with ${person}` : `#${str(name)}`;
}

async function channels(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query');
  const query = args.text('query').replace(/^#/, '');
  const wanted = searchFor(query);
  const [known, conversations] = await Promise.all([listPeople(service), listConversations(service)]);
  const matches = conversations
    .filter((item) => !item.is_im || known.has(str(item.user)))
    .map((item) => ({
      id: str(item.id),
      label: labelOf(item, known),
      isMember: Boolean(item.is_im || item.is_mpim || item.is_member),
    }))
    .filter(({ label }) => wanted.isIn(searchForm(label)))
    .sort((one, other) => Number(other.isMember) - Number(one.isMember));

  const matching = query && ` matching "${query}"`;
  const shown = matches
    .slice(0, SLACK_CHANNELS_SHOWN)
    .map(({ id, label, isMember }) => `- ${label}${isMember ? '' : ' (not a member)'} — channel ${id}`);
  const more = matches.length - shown.length;
  if (more > 0) shown.push(`… ${more} more — pass "query" to narrow`);
  const none = query ? `No conversation matches "${query}".` : 'No conversations.';
  return { ok: true, text: lines(`${matches.length} conversation(s)${matching}:`, shown, none) };
}

async function search(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query', 'limit');
  const query = args.requiredText('query', 300);
  const count = args.limit(20, 50);
  const request = { path: '/search.messages', query: { query, count, sort: 'timestamp' } };
  const { messages } = await ask(service, request, 'searching Slack');
  const found = asList(asRecord(messages).matches).map((item) => {
    const { ts, channel, username, text, permalink } = asRecord(item);
    const place = asRecord(channel);
    const where = place.is_im ? 'DM' : `#${str(place.name)}`;
    return `- [${slackTime(ts)}] ${where} ${str(username)}: ${clip(readable(text, new Map()), 300)} — ${str(permalink)}`;
  });
  const head = `${found.length} message(s) for "${query}", newest first:`;
  return { ok: true, text: lines(head, found, `Nothing in Slack matches "${query}".`, count) };
}

async function channelNamed(service: Service, channel: string, isReading: boolean): Promise<string> {
  const wanted = channel.replace(/^#/, '');
  const named = (await listConversations(service))
    .filter((item) => !item.is_im)
    .map((item) => ({ id: str(item.id), name: str(item.name) }));
  const [meant, ...others] = meantBy(named, wanted, ({ name }) => [name]);
  if (meant && others.length === 0 && isSameName(meant.name, wanted)) return meant.id;
  const like = named.filter(({ name }) => wanted && nameKey(name).includes(nameKey(wanted)));
  // What is only read may be found by a part of its name. What is written goes nowhere by a guess.
  if (isReading && like.length === 1 && like[0]) return like[0].id;
  const names = like.slice(0, 8).map(({ name }) => `#${name}`);
  return refused(
    like.length > 0
      ? `there is no channel called exactly "${channel}"; the ones like it are ${names.join(', ')}`
      : `there is no channel called "${channel}" — list them with slack.messages channels`,
  );
}

async function personNamed(known: People, user: string): Promise<string> {
  // "Ali" is no word to Sara Ali.
  const matches = meantBy([...known], user, ([, name]) => [name]).filter(([, name]) =>
    nameKey(name).startsWith(nameKey(user)),
  );
  const [first] = matches;
  if (first && matches.length === 1) return first[0];
  return refused(
    matches.length > 1
      ? `"${user}" matches ${matches.length} people — use their user id from slack.messages people`
      : `nobody called "${user}" in this Slack`,
  );
}

/** The conversation that "channel" or "user" names. */
async function conversation(
  args: CallArguments,
  service: Service,
  peopleList: () => Promise<People>,
  isReading: boolean,
): Promise<string> {
  const channel = args.text('channel');
  if (channel) {
    return /^[CDG][A-Z\d]{6,}$/.test(channel) ? channel : channelNamed(service, channel, isReading);
  }
  const user = args.text('user') || refused('"channel" or "user" is required');
  const id = /^[UW][A-Z\d]{6,}$/.test(user) ? user : await personNamed(await peopleList(), user);
  const request = { method: 'POST', path: '/conversations.open', body: { users: id } } as const;
  const opened = await ask(service, request, 'opening the DM');
  return str(asRecord(opened.channel).id);
}

function threadOf(args: CallArguments): string {
  if (!args.isGiven('thread')) return '';
  const reason = '"thread" must be a message timestamp like 1727261234.123456';
  return args.matching('thread', /^\d{9,11}\.\d{1,8}$/, reason);
}

function hoursOf({ values }: CallArguments): number {
  const hours = Number(values.hours ?? 0);
  return hours >= 0 && hours <= MAX_HOURS
    ? hours
    : refused(`"hours" must be a number of hours back, up to ${MAX_HOURS}`);
}

function messageLine(item: unknown, known: People, inThread: boolean): string {
  const message = asRecord(item);
  const { ts, user, username, bot_id: bot, files, reply_count: replies } = message;
  const name = known.get(str(user)) || str(username) || str(bot) || str(user) || 'someone';
  const fileCount = asList(files).length;
  return [
    `[${slackTime(ts)}] ${name}: ${clip(readable(message.text, known), 500)}`,
    fileCount > 0 && ` [${fileCount} file(s)]`,
    !inThread && Number(replies) > 0 && ` [${str(replies)} replies — thread ${str(ts)}]`,
  ]
    .filter(Boolean)
    .join('');
}

async function history(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('channel', 'user', 'thread', 'hours', 'limit');
  const thread = threadOf(args);
  const hours = hoursOf(args);
  const loading = listPeople(service);
  const [channel, known] = await Promise.all([conversation(args, service, () => loading, true), loading]);
  const limit = args.limit(20, 100);
  const oldest = hours > 0 ? String(Math.floor((Date.now() - hours * HOUR_MS) / SECOND_MS)) : undefined;
  const answer = thread
    ? await ask(
        service,
        { path: '/conversations.replies', query: { channel, ts: thread, limit } },
        'reading the thread',
      )
    : await ask(
        service,
        { path: '/conversations.history', query: { channel, limit, oldest } },
        'reading the channel',
      );
  const messages = asList(answer.messages);
  const shown = (thread ? messages : messages.toReversed()).map((item) =>
    messageLine(item, known, thread !== ''),
  );
  if (shown.length > 0 && answer.has_more === true)
    shown.push('(older messages exist — raise "limit" or narrow with "hours")');
  const none = hours > 0 ? `No messages in the last ${hours} hour(s).` : 'No messages.';
  return { ok: true, text: lines(thread ? 'The thread, oldest first:' : 'Oldest first:', shown, none) };
}

async function send(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('channel', 'user', 'text', 'thread');
  const text = args.requiredText('text', 40_000);
  const thread = threadOf(args);
  const channel = await conversation(args, service, () => listPeople(service), false);
  const body = { channel, text, ...(thread && { thread_ts: thread }) };
  const posted = await ask(service, { method: 'POST', path: '/chat.postMessage', body }, 'posting');

  const ts = str(posted.ts);
  const at = { channel, latest: ts, inclusive: true, limit: 1 };
  const found = await service.peek(
    thread
      ? { path: '/conversations.replies', query: { ...at, ts: thread } }
      : { path: '/conversations.history', query: at },
  );
  const isThere = asList(asRecord(found?.body).messages)
    .map(asRecord)
    .some((message) => str(message.ts) === ts && holds(slackUnescape(str(message.text)), text));
  if (!found?.ok || !isThere)
    return unconfirmed(
      'Posted to Slack',
      'reading it back from the channel did not show the same text',
      'slack.messages history',
    );
  return proved(`Posted to Slack as you, read back from the channel (ts ${ts}).`, {
    claim: 'the message is in the Slack conversation, read back by its timestamp',
    detail: `${channel} ${ts}`,
    sent: true,
  });
}

export const slackTool = serviceTool({
  name: 'slack.messages',
  service: 'slack',
  version: 2,
  args: '{ "action": "channels" | "history" | "search" | "send" | "people", "channel"?: "#general", "user"?: "Sara", "hours"?: 24, "text"?: "…", "thread"?: "1727261234.123456", "query"?: "…", "limit"?: 20 }',
  sends: {
    app: { id: 'slack', name: 'Slack' },
    actions: ['send'],
    textKey: 'text',
    toKeys: ['channel', 'user'],
    nameOf: (recipient) => namesSeen.get(recipient),
    answers: { to: 'thread', readBy: 'history' },
  },
  reads: ['channels', 'history', 'search', 'people'],
  actions: { channels, history, search, send, people },
});
