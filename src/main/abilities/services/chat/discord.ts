// Discord, as Dorvane's bot, in the one server that it was added to.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { isSameName, meantBy } from '../../../../shared/language/names.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

/** Text channels, and those for announcements. */
const TEXT_TYPES: readonly unknown[] = [0, 5];

/** By id, the channels that were read. A card asks by their names. */
const namesSeen = new Map<string, string>();

async function listChannels(service: Service): Promise<{ id: string; name: string }[]> {
  const { body } = await service.ask({ path: '/guilds/mine/channels' }, 'listing channels');
  const found = asList(body)
    .map(asRecord)
    .filter(({ type }) => TEXT_TYPES.includes(type))
    .map(({ id, name }) => ({ id: str(id), name: str(name) }));
  for (const { id, name } of found) namesSeen.set(id, `#${name}`);
  return found;
}

async function channels(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes();
  const found = (await listChannels(service)).map(({ id, name }) => `- #${name} — channel ${id}`);
  const head = `${found.length} text channel(s) in the server Dorvane was added to:`;
  return { ok: true, text: lines(head, found, 'No text channels the bot can see.') };
}

async function channelOf(args: CallArguments, service: Service): Promise<string> {
  const given = str(args.values.channel).trim();
  if (/^\d{15,25}$/.test(given)) return given;
  const wanted = given.replace(/^#/, '');
  const named = wanted ? await listChannels(service) : [];
  const [channel] = meantBy(named, wanted, ({ name }) => [name]);
  return channel && isSameName(channel.name, wanted)
    ? channel.id
    : refused('"channel" is required — a channel name or id from discord.messages channels');
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  const channel = await channelOf(args, service);
  args.takes('channel', 'limit');
  const request = { path: `/channels/${channel}/messages`, query: { limit: args.limit(20, 100) } };
  const { body } = await service.ask(request, 'reading the channel');
  const messages = asList(body)
    .toReversed()
    .map((item) => {
      const { timestamp, author, content } = asRecord(item);
      const { global_name: shownName, username } = asRecord(author);
      return `[${minuteOf(timestamp)}] ${str(shownName) || str(username)}: ${clip(str(content), 500)}`;
    });
  const none = 'No messages (or the bot is not allowed to read their text).';
  return { ok: true, text: lines('Oldest first:', messages, none) };
}

async function post(args: CallArguments, service: Service): Promise<CheckedResult> {
  const channel = await channelOf(args, service);
  args.takes('channel', 'text');
  const text = args.requiredText('text', 2000);
  const path = `/channels/${channel}/messages`;
  // Whatever names the text holds, nobody is notified.
  const body = { content: text, allowed_mentions: { parse: [] } };
  const id = str(asRecord((await service.ask({ method: 'POST', path, body }, 'posting')).body).id);
  const found = id ? await service.peek({ path: `${path}/${id}` }) : null;
  const posted = 'Posted to Discord as the Dorvane bot';
  if (!found?.ok || !holds(str(asRecord(found.body).content), text))
    return unconfirmed(posted, 'reading it back did not show the same text', 'discord.messages read');
  return proved(`${posted}, read back from the channel.`, {
    claim: 'the message is in the Discord channel, read back by id',
    detail: `message ${id}`,
    sent: true,
  });
}

export const discordTool = serviceTool({
  name: 'discord.messages',
  service: 'discord',
  args: '{ "action": "channels" | "read" | "post", "channel"?: "#general or id", "text"?: "…", "limit"?: 20 }',
  sends: {
    app: { id: 'discord', name: 'Discord' },
    actions: ['post'],
    textKey: 'text',
    toKeys: ['channel'],
    nameOf: (recipient) => namesSeen.get(recipient),
  },
  reads: ['channels', 'read'],
  actions: { channels, read, post },
});
