// outlook.mail: reads and writes the person's mail through Outlook, and says which way mail should go.
import type { Settled } from '../../../../shared/agent/tool-facts.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said, type Said } from '../../../../shared/language/said.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { isConnected } from '../../connections/connected-set.ts';
import { beginningOfMail, LISTED_MAIL_CHARS } from '../../connections/services/texts.ts';
import { officeAction } from '../actions.ts';
import { fitting, LIMITS, officeFailure } from '../outcomes.ts';
import { officeProbe, type OfficeProbeResult } from '../probe.ts';
import { listOf, type OfficeAnswer } from '../script/answer.ts';
import { OFFICE_TIMEOUT_MS, runScript } from '../script/run-script.ts';
import { chooseMailRoute, type MailRoute } from './mail-route.ts';
import { MAX_EXAMINED, outlookScript, PREVIEW_CHARS, type OutlookRequest } from './outlook-script.ts';

/** What the model can ask for. */
type MailRequest = Exclude<OutlookRequest, { action: 'people' }>;

/** The script looks for the mail in Sent Items for twenty seconds of it. */
const SEND_MS = 90 * SECOND_MS;
const MINUTE_CHARS = 'yyyy-mm-ddThh:mm'.length;

const ROUTES: Record<MailRoute, string> = {
  outlook: "Use outlook.mail: Outlook is this person's mail.",
  gmail: 'Use gmail.messages: Gmail is connected and Outlook is not their mail client.',
  none: 'Neither Outlook nor a connected Gmail is available: ask the person to connect Gmail in Dorvane (Integrations), and do not use the browser to send mail.',
};

const MAY_HAVE_GONE =
  ' The mail may have gone all the same: list "sent" before you try again, and never send it twice.';

function route(args: UnknownRecord, { outlook, outlookDefault }: OfficeProbeResult): ToolResult {
  const asked = (['outlook', 'gmail'] as const).find((name) => str(args.prefer).toLowerCase().includes(name));
  return succeeded(
    ROUTES[
      chooseMailRoute({
        asked,
        outlookInstalled: outlook,
        outlookDefault,
        gmailConnected: isConnected('gmail'),
      })
    ],
  );
}

/** Whole paths. Throws for a file that must not leave this computer. */
function attachments({ attach }: UnknownRecord): string[] {
  const given = Array.isArray(attach) ? attach : [attach];
  const paths = given.map((path) => resolvePath(str(path))).filter(Boolean);
  const refusal = paths.map((path) => refuse(path)).find(Boolean);
  if (refusal) throw new Error(refusal);
  return paths;
}

function outlookRequest(action: string, args: UnknownRecord): MailRequest | null {
  const id = str(args.id).trim();
  const text = [args.text, args.body].map((written) => str(written)).find((written) => written.trim()) ?? '';
  const reply = (send: boolean): MailRequest => ({
    action: 'reply',
    id,
    text,
    all: args.all === true,
    attach: attachments(args),
    older: args.older === true,
    send,
  });
  const mail = (send: boolean): MailRequest => ({
    action: 'send',
    to: peopleIn(args.to),
    cc: peopleIn(args.cc),
    subject: str(args.subject),
    text,
    attach: attachments(args),
    older: args.older === true,
    send,
  });
  switch (action) {
    case 'list':
      return {
        action,
        folder: str(args.folder).trim().toLowerCase() || 'inbox',
        unread: args.unread === true,
        max: num(args.max, 0) || undefined,
        search: str(args.search).trim(),
      };
    case 'read':
      return { action, id, from: num(args.from, 1) };
    case 'reply':
      return reply(true);
    case 'draft':
      return id ? reply(false) : mail(false);
    case 'send':
      return mail(true);
    default:
      return null;
  }
}

/** Outlook parts people by semicolons. A comma parts them only after an address: "Klein, Sara" is one person. */
function peopleIn(value: unknown): string {
  const written = Array.isArray(value) ? value.map((person) => str(person)).join('; ') : str(value);
  return written.replace(/(@[^\s,،;]+)\s*[,،]/g, '$1;');
}

/** A message's field as text, empty where there is none. */
const textsOf = (message: unknown) => {
  const fields = asRecord(message);
  return (name: string) => asString(fields[name]);
};

/** Whether all of a mail stands in the list. */
function isWhole(message: unknown): boolean {
  const preview = textsOf(message)('preview');
  return preview.length < PREVIEW_CHARS && collapseSpaces(preview).length <= LISTED_MAIL_CHARS;
}

function summary(message: unknown, isOwn: boolean): string {
  const text = textsOf(message);
  const { unread, attachments: count } = asRecord(message);
  const received = text('received').slice(0, MINUTE_CHARS).replace('T', ' ');
  const files = asNumber(count) > 0 ? ` (${asNumber(count)} attachment(s))` : '';
  const who = isOwn ? `to ${text('to')}` : `${text('from')} <${text('fromAddress')}>`;
  const preview = collapseSpaces(text('preview'));
  return [
    `- ${unread === true ? 'UNREAD ' : ''}${received} — ${who} — "${text('subject')}"${files}`,
    `  ${isWhole(message) ? preview : beginningOfMail(preview)}`,
    `  id: ${text('id')}`,
  ].join('\n');
}

function afterList(request: Extract<OutlookRequest, { action: 'list' }>, answer: OfficeAnswer): ToolResult {
  const { folder, search, unread } = request;
  // Each account gives its own newest.
  const messages = listOf(answer.messages).toSorted((one, other) =>
    textsOf(other)('received').localeCompare(textsOf(one)('received')),
  );
  const newest = messages.slice(0, asNumber(answer.most, messages.length));
  const older =
    answer.cut === true
      ? ` Only the newest ${MAX_EXAMINED} messages were searched, and there are older ones.`
      : '';
  if (newest.length === 0) {
    const matching = search ? ` matching "${search}"` : '';
    return succeeded(`No ${unread ? 'unread ' : ''}messages in ${folder}${matching}.${older}`);
  }
  const shown = fitting(
    newest.map((message) => summary(message, folder !== 'inbox')),
    LIMITS.changed,
  );
  const isAll = shown.count === messages.length && answer.more !== true;
  const more = isAll ? '' : '\nThere are more: narrow it with "search", or raise "max" (up to 100).';
  return {
    ...succeeded(`${shown.count} message(s), newest first:\n${shown.text}${more}${older}`),
    shows: newest
      .slice(0, shown.count)
      .filter(isWhole)
      .map((message) => textsOf(message)('id')),
  };
}

function afterRead({ message }: OfficeAnswer): ToolResult {
  const text = textsOf(message);
  const { attachmentNames, start, length } = asRecord(message);
  const names = listOf(attachmentNames).map((name) => str(name));
  const lines = [
    `From: ${text('from')} <${text('fromAddress')}>`,
    `To: ${text('to')}`,
    text('cc') && `Cc: ${text('cc')}`,
    `Received: ${text('received')}`,
    `Subject: ${text('subject')}`,
    names.length > 0 && `Attachments: ${names.join(', ')}`,
  ];
  const body = text('body');
  const next = asNumber(start) + body.length + 1;
  const rest =
    next <= asNumber(length)
      ? `\n\n(Characters ${next} to ${asNumber(length)} are not shown. Read on with "from": ${next}.)`
      : '';
  return succeeded(`${lines.filter(Boolean).join('\n')}\n\n${body}${rest}`);
}

function afterWriting(answer: OfficeAnswer): ToolResult {
  const text = textsOf(answer);
  const [subject, to] = [text('subject'), text('to')];
  if (answer.action === 'draft') {
    return {
      ...succeeded(
        `Saved as a draft in "${text('folder')}" — to ${to}, "${subject}" — and fetched back from Outlook by its id. Not sent.`,
      ),
      readBack: {
        claim: `a draft "${subject}" to ${to} is in Outlook`,
        detail: 'fetched back from Outlook by its id',
      },
    };
  }
  if (answer.sentSeen !== true) {
    const offline = answer.offline === true ? ', because Outlook is offline' : '';
    const where =
      answer.waits === true
        ? `it still waits in the Outbox${offline}. It goes out by itself once Outlook can send`
        : 'it is not in Sent Items yet — it may be in the Outbox (Outlook offline, or still sending)';
    return {
      ok: false,
      text: `FAILED [NOT CONFIRMED]: Outlook took the message ("${subject}" to ${to}) but ${where}. Do not send it again: list "sent" in a minute to check, and tell the person if it is still not there.`,
    };
  }
  return {
    ...succeeded(
      `Sent through Outlook and found in Sent Items: to ${to}, "${subject}", at ${text('sentOn')}.`,
    ),
    readBack: {
      claim: `"${subject}" to ${to} is in Outlook's Sent Items`,
      detail: 'found in Sent Items, where it was not before, by its subject and people',
      proves: 'sent',
    },
  };
}

/** Only Outlook knows whom a reply reaches. The card shows it, whatever the model says of it. */
export async function settleMail(args: UnknownRecord): Promise<Settled> {
  if (officeAction('outlook.mail', args) !== 'reply') return {};
  const request = { action: 'people', id: str(args.id).trim(), all: args.all === true } as const;
  const answer = await runScript(
    (answerPath) => outlookScript(request, answerPath),
    new AbortController().signal,
  );
  if (!answer.ok) return { refusal: officeFailure('Outlook could not reply', answer).text };
  const text = textsOf(answer);
  return { fills: { to: text('to'), cc: text('cc'), subject: text('subject') } };
}

function statusOf(request: MailRequest): Said {
  if (request.action === 'list') return said('reading the Outlook inbox');
  if (request.action === 'read') return said('opening the message in Outlook');
  return request.send ? said('sending through Outlook') : said('saving the draft in Outlook');
}

async function askOutlook(action: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const request = outlookRequest(action, args);
  if (!request) return failed('"action" is route, list, read, reply, draft or send.');
  context.progress(statusOf(request));
  const sends = 'send' in request && request.send;
  const answer = await runScript(
    (answerPath) => outlookScript(request, answerPath),
    context.signal,
    sends ? SEND_MS : OFFICE_TIMEOUT_MS,
  );
  if (!answer.ok) return officeFailure(`Outlook could not ${action}`, answer, sends ? MAY_HAVE_GONE : '');
  if (request.action === 'list') return afterList(request, answer);
  return request.action === 'read' ? afterRead(answer) : afterWriting(answer);
}

export function withoutOutlook(): string {
  const instead = isConnected('gmail')
    ? 'Use gmail.messages instead.'
    : 'Ask the person to connect Gmail in Dorvane.';
  return `Outlook is not set up on this PC. ${instead}`;
}

export async function outlookTool(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const action = officeAction('outlook.mail', args);
  const installed = await officeProbe(context.signal);
  if (action === 'route') return route(args, installed);
  if (!installed.outlook) return failed(withoutOutlook());
  try {
    return await askOutlook(action, args, context);
  } catch (error) {
    return failed(errorMessage(error));
  }
}
