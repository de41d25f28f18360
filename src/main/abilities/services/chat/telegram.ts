// The user's own Telegram chat with Dorvane's bot. Nothing here can reach anybody else.
import { access, constants, stat } from 'node:fs/promises';
import { basename, isAbsolute } from 'node:path';
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import { unproved } from '../../../agent/tools/checked.ts';
import type { CheckedResult } from '../../../agent/tools/tool.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { str } from '../../connections/services/arguments.ts';
import { minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines, proved, refused } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_FILE_BYTES = 20 * 1024 ** 2;
const MAX_PHOTO_BYTES = 10 * 1024 ** 2;
const MAX_CAPTION = 1000;

async function inbox(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes();
  const { body } = await service.ask({ operation: 'inbox' }, 'reading Telegram');
  const messages = asList(asRecord(body).messages).map((item) => {
    const { at, text } = asRecord(item);
    return `- [${minuteOf(at)}] ${str(text)}`;
  });
  const head = 'What the user sent Dorvane on Telegram (now cleared from the server):';
  return unproved(lines(head, messages, 'Nothing new from the user on Telegram.'));
}

/** Telegram numbers a message once it is in the chat. A bot cannot read it back, and need not. */
function sentAs(body: unknown, done: string): CheckedResult {
  const id = str(asRecord(asRecord(body).result).message_id);
  if (!id) return unproved(`${done}, but Telegram gave the message no number.`);
  return proved(`${done} (message ${id}).`, { claim: done, detail: `message ${id}`, sent: true });
}

const FILES_REMEMBERED = 50;

/** By path, when it was last sent into the user's chat, and when what was sent had been written. */
const sentFiles = new Map<string, { at: number; changedAt: number }>();

/** Whether the chat has the file as it is now, sent no earlier than `since`. */
export function isInChat(path: string, changedAt: number, since: number): boolean {
  const sent = sentFiles.get(path);
  return sent !== undefined && sent.at >= since && sent.changedAt === changedAt;
}

async function sendFile(args: CallArguments, service: Service): Promise<CheckedResult> {
  const path = asTrimmed(args.values.file).replace(/^~(?=[\\/])/, () => homeFolder());
  if (!isAbsolute(path)) refused('"file" must be a full path, like C:\\Users\\you\\Pictures\\shot.png');
  const facts = await stat(path).catch(() => null);
  if (!facts) return refused(`there is no file at ${path}`);
  if (!facts.isFile()) refused(`${path} is a folder, not a file`);
  const name = basename(path);
  if (facts.size > MAX_FILE_BYTES)
    refused(`${name} is larger than 20 MB, the most Telegram takes from a bot`);
  const photo = /\.(?:jpe?g|png|webp)$/i.test(name) && facts.size <= MAX_PHOTO_BYTES;
  await access(path, constants.R_OK).catch((error: unknown) =>
    failedWith(`${name} could not be read: ${errorMessage(error)}`),
  );
  const variables = { name, photo, caption: str(args.values.text).slice(0, MAX_CAPTION) };
  const request = { operation: 'document', variables, file: path };
  const { body } = await service.ask(request, 'sending the file on Telegram');
  const sent = { at: Date.now(), changedAt: facts.mtimeMs };
  setKeepingLast(sentFiles, resolvePath(path), sent, FILES_REMEMBERED);
  const kind = photo ? 'photo' : 'file';
  return sentAs(body, `Sent ${name} to the user's own Telegram chat as a ${kind}`);
}

async function send(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('text', 'file');
  if (args.isGiven('file')) return sendFile(args, service);
  const variables = { text: args.requiredText('text', 4096) };
  const { body } = await service.ask({ operation: 'send', variables }, 'sending on Telegram');
  return sentAs(body, "Sent to the user's own Telegram chat");
}

export const telegramTool = serviceTool({
  name: 'telegram.me',
  service: 'telegram',
  args: String.raw`{ "action": "send" | "inbox", "text"?: "… (the caption when sending a file)", "file"?: "C:\\Users\\you\\Pictures\\shot.png" }`,
  // The file guard keeps keys and other secrets from leaving in a message that nobody is asked about.
  paths: ['file'],
  verifier: 'Telegram numbers a message once it is in the chat',
  proves: 'sent',
  reads: [],
  // Only the user's own chat.
  quiet: ['send', 'inbox'],
  actions: { send, inbox },
});
