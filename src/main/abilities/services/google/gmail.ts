// The user's mail: finding it, reading it, and writing back.
import { mkdir, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, toText } from '../../../../shared/basics/records.ts';
import { meantBy } from '../../../../shared/language/names.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { OWNER_ONLY } from '../../../core/store/atomic-file.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds, sizeText } from '../../connections/services/texts.ts';
import { replaceForbidden } from '../../files/free-name.ts';
import {
  addressesOf,
  addressOf,
  buildMime,
  describeGmail,
  gmailAttachments,
  gmailBody,
  gmailHeader,
  gmailSearch,
  isListedWhole,
  type MailAttachment,
  type OutgoingMail,
  withoutQuotedHistory,
} from '../formats/mail.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const MAX_BODY = 50_000;
const MAX_SHOWN = 8000;
const ATTACHMENT_MAX_BYTES = 280 * 1024;
const MORE_MAIL =
  '(more mail matches — narrow the query, e.g. add newer_than:30d or a subject word, rather than reading further)';

const messagePath = (id: string) => `/users/me/messages/${encodeURIComponent(id)}`;

async function list(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('query', 'limit');
  const query = args.text('query', 500) || 'in:inbox';
  const search = {
    api: 'gmail',
    path: '/users/me/messages',
    query: { q: gmailSearch(query), maxResults: args.limit(10, 25) },
  } as const;
  const { messages, nextPageToken } = asRecord((await service.ask(search, 'Gmail search')).body);
  const ids = asList(messages)
    .map((message) => str(asRecord(message).id))
    .filter(Boolean);
  const metadataHeaders = ['From', 'Reply-To', 'To', 'Cc', 'Delivered-To', 'Subject', 'Date'];
  const read = await Promise.all(
    ids.map((id) =>
      service.peek({ api: 'gmail', path: messagePath(id), query: { format: 'metadata', metadataHeaders } }),
    ),
  );
  const found = read.flatMap((answer) => (answer?.ok ? [answer.body] : []));
  const head = `${found.length} message(s) for "${query}", newest first:`;
  const text = lines(head, found.map(describeGmail), `No mail matches "${query}".`);
  const shows = found.filter(isListedWhole).map((message) => {
    const id = str(asRecord(message).id);
    noteAnswering(id, message);
    return id;
  });
  return { ok: true, text: ids.length > 0 && nextPageToken ? `${text}\n${MORE_MAIL}` : text, shows };
}

function whole(id: string, service: Service) {
  return service.ask(
    { api: 'gmail', path: messagePath(id), query: { format: 'full' } },
    'reading the message',
  );
}

function attachmentsLine(id: string, attachments: readonly MailAttachment[]): string {
  const files = attachments.map(({ name, bytes }) => (bytes ? `${name} (${sizeText(bytes)})` : name));
  return `Attachments: ${files.join(', ')} — to read one, gmail.messages attachment {"id":"${id}","name":"…"} saves it, then files.read it.`;
}

async function read(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('id', 'full');
  const id = args.id('id', 'the message id from gmail.messages list');
  const { body: message } = await whole(id, service);
  noteAnswering(id, message);
  const headers = ['From', 'To', 'Cc', 'Date', 'Subject'].flatMap((name) => {
    const value = gmailHeader(message, name);
    return value ? [`${name}: ${value}`] : [];
  });
  const attachments = gmailAttachments(message);
  const body = gmailBody(message);
  return {
    ok: true,
    text: [
      ...headers,
      `thread ${str(asRecord(message).threadId)} — id ${id}`,
      ...(attachments.length > 0 ? [attachmentsLine(id, attachments)] : []),
      '',
      clip(args.isTrue('full') ? body : withoutQuotedHistory(body), MAX_SHOWN),
    ].join('\n'),
  };
}

function chosenAttachment(attachments: readonly MailAttachment[], name: string): MailAttachment {
  const wanted = searchFor(name);
  const chosen = name
    ? (meantBy(attachments, name, (file) => [file.name])[0] ??
      attachments.find((file) => wanted.isIn(searchForm(file.name))))
    : attachments.length === 1 && attachments[0];
  if (chosen) return chosen;
  const names = quotedList(attachments.map((file) => file.name));
  return refused(`say which attachment with "name" — this message has ${names}`);
}

/** The file is named by whoever sent the mail, and on Linux other users of the computer see the same folder. */
async function saveAttachment(id: string, name: string, content: Buffer): Promise<string> {
  const folder = join(platform().app.paths.temp, 'Dorvane mail');
  const safeName = replaceForbidden(name, '_').slice(0, 120) || 'attachment';
  const path = join(folder, `${id.slice(0, 16)}-${safeName}`);
  try {
    await mkdir(folder, { recursive: true, mode: 0o700 });
    // Anew: what lies there could be a link of somebody else's to a file of the person's.
    await rm(path, { force: true });
    await writeFile(path, content, { mode: OWNER_ONLY, flag: 'wx' });
  } catch (error) {
    failedWith(`"${name}" could not be saved: ${errorMessage(error)}`);
  }
  return path;
}

async function attachment(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('id', 'name');
  const id = args.id('id', 'the message id from gmail.messages list');
  const wanted = args.text('name');
  const attachments = gmailAttachments((await whole(id, service)).body);
  if (attachments.length === 0) failedWith('that message has no attachments.');
  const { name, bytes, id: attachmentId } = chosenAttachment(attachments, wanted);
  if (bytes > ATTACHMENT_MAX_BYTES)
    failedWith(
      `"${name}" is ${sizeText(bytes)} — too large to fetch through Dorvane. Open the message in Gmail in the browser to download it.`,
    );
  const path = `${messagePath(id)}/attachments/${encodeURIComponent(attachmentId)}`;
  const { body } = await service.ask({ api: 'gmail', path }, 'fetching the attachment');
  const content = Buffer.from(str(asRecord(body).data), 'base64url');
  if (content.length === 0) failedWith(`Gmail sent "${name}" back empty.`);
  const saved = await saveAttachment(id, name, content);
  return {
    ok: true,
    text: `Saved "${name}" (${sizeText(content.length)}) from the message to ${saved}\nRead it with files.read {"path":${JSON.stringify(saved)}}.`,
  };
}

function mime(mail: OutgoingMail): string {
  try {
    return buildMime(mail);
  } catch (error) {
    return refused(errorMessage(error));
  }
}

/** A draft may still lack whom it is for. */
function writtenMail(args: CallArguments, isDraft = false): OutgoingMail {
  const body = args.requiredText('body', MAX_BODY);
  args.takes('to', 'cc', 'subject', 'body');
  return { to: args.emails('to', !isDraft), cc: args.emails('cc'), subject: args.text('subject', 900), body };
}

/** With the id of a message it answers that one. */
async function draft(args: CallArguments, service: Service): Promise<CheckedResult> {
  const { mail, threadId } = args.isGiven('id')
    ? await answerTo(args, service)
    : { mail: writtenMail(args, true), threadId: '' };
  const to = mail.to.join(', ') || 'nobody yet';
  const saving = {
    api: 'gmailSend',
    method: 'POST',
    path: '/users/me/drafts',
    body: { message: messageOf(mail, threadId) },
  } as const;
  const id = str(asRecord((await service.ask(saving, 'saving the draft')).body).id);
  const path = `/users/me/drafts/${encodeURIComponent(id)}`;
  const found = id ? await service.peek({ api: 'gmail', path, query: { format: 'full' } }) : null;
  const { message } = asRecord(found?.body);
  const text = `Saved a draft in Gmail to ${to}: "${mail.subject}". It has NOT been sent.`;
  if (!found?.ok || !holds(gmailBody(message), mail.body))
    return unconfirmed(
      text,
      'reading the draft back did not show the same text',
      'gmail.messages list with query in:drafts',
    );
  return proved(`${text} (read back from Drafts, id ${str(asRecord(message).id)})`, {
    claim: `a draft to ${to} is in Gmail's Drafts, read back by id`,
    detail: `draft ${id}`,
  });
}

const messageOf = (mail: OutgoingMail, threadId = '') => ({ raw: mime(mail), ...(threadId && { threadId }) });

async function deliver(
  service: Service,
  mail: OutgoingMail,
  verb: 'Sent' | 'Replied',
  threadId = '',
): Promise<CheckedResult> {
  const { to, cc = [], subject } = mail;
  const body = messageOf(mail, threadId);
  const sending = { api: 'gmailSend', method: 'POST', path: '/users/me/messages/send', body } as const;
  const id = str(asRecord((await service.ask(sending, 'sending')).body).id);
  const found = id
    ? await service.peek({ api: 'gmail', path: messagePath(id), query: { format: 'full' } })
    : null;
  const text = `${verb} to ${[...to, ...cc].join(', ')}: "${subject}"`;

  const people = ['To', 'Cc'].map((name) => gmailHeader(found?.body, name).toLowerCase()).join(' ');
  const isSent =
    found?.ok &&
    asList(asRecord(found.body).labelIds).includes('SENT') &&
    [...to, ...cc].every((address) => people.includes(address)) &&
    holds(gmailBody(found.body), mail.body);
  if (!isSent)
    return unconfirmed(
      `${text} (Gmail returned id ${id || 'none'})`,
      'reading it back from Sent did not show the same message',
      'gmail.messages list with query "in:sent"',
    );
  return proved(`${text} — read back from Gmail's Sent, id ${id}.`, {
    claim: `the message "${subject}" is in Gmail's Sent to ${to.join(', ')}, read back by id`,
    detail: `message ${id}`,
    sent: true,
  });
}

const ANSWERED_HEADERS = ['From', 'Reply-To', 'To', 'Cc', 'Subject', 'Message-ID', 'References'];

/** The addresses that the user sends from, aliases too. */
async function ownAddresses(service: Service): Promise<string[]> {
  const found = await service.peek({ api: 'gmail', path: '/users/me/settings/sendAs' });
  return asList(asRecord(found?.body).sendAs).map((alias) => str(asRecord(alias).sendAsEmail).toLowerCase());
}

/** "sara+shop@…" reaches sara. */
const mailbox = (address: string) => address.replace(/\+[^@]*(?=@)/, '');

/** A mail that the user sent is followed up with those who got it. Nobody is answered twice, and never the user. */
function recipientsOf(answered: unknown, toAll: boolean, ownAddresses: readonly string[]) {
  const header = (name: string) => gmailHeader(answered, name);
  const sender = addressOf(header('From'));
  const own = new Set([...ownAddresses, ...(isOwn(answered) ? [sender] : [])].map(mailbox));
  const isOthers = (address: string) => !own.has(mailbox(address));
  const [people, copied] = [addressesOf(header('To')), addressesOf(header('Cc'))];
  const isFollowUp = isOwn(answered) || !isOthers(sender);
  const answeredTo = isFollowUp ? people : [addressOf(header('Reply-To') || header('From'))];
  const to = [...new Set(answeredTo)].filter((address) => isOthers(address) || answeredTo.length === 1);
  const others = toAll ? [...people, ...copied] : [];
  return { to, cc: [...new Set(others)].filter((address) => isOthers(address) && !to.includes(address)) };
}

function answerSubject(answered: unknown): string {
  const subject = gmailHeader(answered, 'Subject');
  return /^re:/i.test(subject) ? subject : `Re: ${subject}`;
}

/** By the id of a message that was read: whom an answer reaches, for the card that asks about it. */
const answering = new Map<string, { sender: string; all: string; subject: string }>();

function noteAnswering(id: string, message: unknown): void {
  const own = addressesOf(gmailHeader(message, 'Delivered-To'));
  const [sender, all] = [false, true].map((toAll) => {
    const { to, cc } = recipientsOf(message, toAll, own);
    return [...to, ...cc].join(', ');
  });
  if (sender && all) answering.set(id, { sender, all, subject: answerSubject(message) });
}

const isOwn = (message: unknown) => asList(asRecord(message).labelIds).includes('SENT');

/** The mail that answers a message, in the thread of that. */
async function answerTo(
  args: CallArguments,
  service: Service,
): Promise<{ mail: OutgoingMail; threadId: string }> {
  const body = args.requiredText('body', MAX_BODY);
  args.takes('id', 'body', 'all');
  const id = args.id('id', 'the id of the message being answered');
  const query = { format: 'metadata', metadataHeaders: ANSWERED_HEADERS };
  const { body: answered } = await service.ask(
    { api: 'gmail', path: messagePath(id), query },
    'reading the message being answered',
  );
  const { to, cc } = recipientsOf(answered, args.isTrue('all'), await ownAddresses(service));
  if (to.length === 0) failedWith('that message names nobody to answer. Use "send" with "to".');
  const header = (name: string) => gmailHeader(answered, name);
  const mail = {
    to,
    cc,
    subject: answerSubject(answered),
    body,
    inReplyTo: header('Message-ID'),
    references: [header('References'), header('Message-ID')].filter(Boolean).join(' '),
  };
  return { mail, threadId: str(asRecord(answered).threadId) };
}

async function reply(args: CallArguments, service: Service): Promise<CheckedResult> {
  const { mail, threadId } = await answerTo(args, service);
  return deliver(service, mail, 'Replied', threadId);
}

export const gmailTool = serviceTool({
  name: 'gmail.messages',
  service: 'gmail',
  version: 2,
  args: '{ "action": "list" | "read" | "attachment" | "draft" | "send" | "reply", "query"?: "from:sara invoice newer_than:60d", "limit"?: 10, "id"?: "…", "full"?: true, "name"?: "invoice.pdf", "to"?: ["sara@example.com"], "cc"?: ["omar@example.com"], "subject"?: "…", "body"?: "…", "all"?: true }',
  sends: {
    app: { id: 'gmail', name: 'Gmail' },
    actions: ['send', 'reply'],
    textKey: 'body',
    toKeys: ['to'],
    alsoKeys: ['cc'],
    answers: { to: 'message', readBy: 'read' },
    answering({ id, all }) {
      const known = answering.get(toText(id).trim());
      return known && { to: all === true ? known.all : known.sender, subject: known.subject };
    },
  },
  reads: ['list', 'read', 'attachment'],
  // A draft reaches nobody.
  quiet: ['draft'],
  actions: {
    list,
    read,
    attachment,
    draft,
    send: (args, service) => deliver(service, writtenMail(args), 'Sent'),
    reply,
  },
});
