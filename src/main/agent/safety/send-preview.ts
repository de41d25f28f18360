// Finds the message that a batch of steps is about to send, for the card to show, and writes an edit back.
import type { ToolCall } from '../../../shared/agent/action.ts';
import type { SendPreview } from '../../../shared/agent/confirm-card.ts';
import { isMcpTool, mcpParts, mcpSends, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import {
  appAtAddress,
  appFromWords,
  recipientFromWords,
  splitRecipient,
  type MessagingApp,
} from '../../../shared/agent/safety/send-labels.ts';
import { factsOf, type MessageSends, textsOf } from '../../../shared/agent/tool-facts.ts';
import {
  asString,
  asStrings,
  asTrimmed,
  isFiniteNumber,
  toText,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import { escapeRegExp, splitWords, upperFirst } from '../../../shared/text/strings.ts';

const MCP_TEXT_KEYS = splitWords('body text message content markdown caption comment reply status note');
export const MCP_TO_KEYS = splitWords(`
  to recipient recipients email emails channel channel_id channelId chat_id chatId conversation conversation_id
  thread user user_id userId username handle phone phone_number number`);

/** Where a tool types into a control that it names, that name is in "text". */
const TYPED_KEYS = ['value', 'text'];

const PAGE_ADDRESS = /^url: (\S+)/m;
const SEND_WORDS = phrases(
  ['send|reply|post|publish|tweet|submit'],
  ['[إا]رسال|[أا]رسل|ابعت|ابعث|نشر(?!ة)|[إا]عادة (?:ال)?توجيه|غرد(?!ق)|تغريد'],
);
const PUBLIC_WORDS = splitWords('post posts publish publishes tweet retweet broadcast announce');

/** What is known about a batch besides its arguments. */
export interface SendContext {
  /** What the model says of it, the most telling first: the card's title, then its detail. */
  words?: readonly (string | undefined)[];
  /** The reading of the page in front. Only its address counts: whoever wrote the page chose the rest. */
  page?: string | null;
  /** What a tool server says of one of its tools. */
  describe?: (tool: string) => string | undefined;
}

export function sendPreviewFor(steps: readonly ToolCall[], context: SendContext = {}): SendPreview | null {
  return (
    steps.map((step, at) => mcpPreview(step, at, context)).find(Boolean) ??
    steps.map(servicePreview).find(Boolean) ??
    typedPreview(steps, context)
  );
}

/** Puts the person's edit into the very argument that the preview's text came from. */
export function applySendEdit(steps: readonly ToolCall[], { field }: SendPreview, text: string): boolean {
  const args = steps[field.step]?.args;
  if (typeof args?.[field.key] !== 'string') return false;
  args[field.key] = text;
  return true;
}

/** Set for a service's tool that sends messages or posts. */
export function messageSendsOf(tool: string): MessageSends | undefined {
  const sends = factsOf(tool)?.sends;
  return typeof sends === 'object' ? sends : undefined;
}

/** Why a message cannot be sent as it was given. Null for any other step. */
export function missingText({ tool, args }: ToolCall): string | null {
  const { actions, textKey, textAlias, alsoKeys = [] } = messageSendsOf(tool) ?? {};
  if (!textKey || !actions?.includes(actionOf(args))) return null;
  const given = [textKey, textAlias, ...alsoKeys].some(
    (key) => key && textsOf(args[key]).some((text) => text.trim()),
  );
  return given ? null : `${tool} takes the text of the message as "${textKey}".`;
}

/** A step's `action` argument, as the rules compare it. */
export function actionOf(args: UnknownRecord): string {
  return asTrimmed(args.action).toLowerCase();
}

function mcpPreview({ tool, args }: ToolCall, step: number, { describe }: SendContext): SendPreview | null {
  if (!isMcpTool(tool) || !mcpSends(tool, describe?.(tool))) return null;
  const key = MCP_TEXT_KEYS.find((candidate) => asTrimmed(args[candidate]));
  if (!key) return null;

  const parts = mcpParts(tool);
  const serverName = mcpWords(parts.server).filter((word) => word !== 'mcp' && word !== 'server');
  const app = appFromWords(mcpWords(tool).join(' ')) ?? { id: '', name: upperFirst(serverName.join(' ')) };
  const recipient = recipientIn(args, MCP_TO_KEYS);
  const isPublic = !recipient.to && mcpWords(parts.tool).some((word) => PUBLIC_WORDS.includes(word));
  const subject = asTrimmed(args.subject) || asTrimmed(args.title);
  return preview({ app, recipient, isPublic, subject, text: asString(args[key]), field: { step, key } });
}

function servicePreview({ tool, args }: ToolCall, step: number): SendPreview | null {
  const service = messageSendsOf(tool);
  if (!service?.actions.includes(actionOf(args))) return null;
  const { textKey, textAlias } = service;
  const key = [textKey, textAlias].find((name) => name && asTrimmed(args[name]));
  if (!key) return null;
  const answered = actionOf(args) === 'reply' ? service.answering?.(args) : undefined;
  return preview({
    app: service.app,
    recipient: answered ?? recipientIn(args, service.toKeys, service.nameOf),
    isPublic: service.toKeys.length === 0,
    subject: answered?.subject ?? asTrimmed(args.subject),
    text: asString(args[key]),
    field: { step, key },
  });
}

/** A text that one step types and a later one sends with a click or with Enter. */
function typedPreview(steps: readonly ToolCall[], { words = [], page }: SendContext): SendPreview | null {
  const press = steps.findIndex(pressesSend);
  const typedKey = (args: UnknownRecord) => TYPED_KEYS.find((key) => asTrimmed(args[key]));
  const step = steps.findLastIndex(
    ({ tool, args }, at) => at <= press && factsOf(tool)?.sends === 'types' && typedKey(args),
  );
  const { tool = '', args = {} } = steps[step] ?? {};
  const key = typedKey(args);
  if (!key) return null;

  const said = words.filter((text) => text !== undefined);
  // A step that names its page works in the background, not on the page in front.
  const inPage = factsOf(tool)?.app === 'browser' && args.page === undefined;
  const address = inPage ? PAGE_ADDRESS.exec(page ?? '')?.[1] : undefined;
  const app = address ? appAtAddress(address) : appFromWords([...said, ...steps.map(wordsOf)].join(' '));
  // Enter also runs a search or ends a line, so something else has to speak of sending.
  if (steps[press]?.tool === 'keys.press' && !app && !SEND_WORDS.test(said.join(' '))) return null;
  return preview({
    app: app ?? { id: '', name: '' },
    // Whose chat is open decides, and not what the model calls it.
    recipient: { to: toText(steps[press]?.args.chat) || (said.map(recipientFromWords).find(Boolean) ?? '') },
    text: asString(args[key]),
    field: { step, key },
  });
}

/** The steps that a preview does not show, and of its own step what it leaves out. */
export function stepsBeside(steps: readonly ToolCall[], { field }: SendPreview): ToolCall[] {
  const isTyped = factsOf(steps[field.step]?.tool ?? '')?.sends === 'types';
  const press = isTyped ? steps.findIndex(pressesSend) : -1;
  return steps.flatMap((step, at) => {
    if (at === press) return [];
    return at === field.step ? leftOut(step, field.key) : step;
  });
}

/** As lists, which the card always shows whole. */
function leftOut({ tool, args }: ToolCall, textKey: string): ToolCall[] {
  if (isMcpTool(tool)) return leftOutOfMcp({ tool, args }, textKey);
  const given = (messageSendsOf(tool)?.alsoKeys ?? []).flatMap((key) => {
    const values = textsOf(args[key]).filter((text) => text.trim());
    return values.length > 0 ? [[key, values] as const] : [];
  });
  return given.length > 0 ? [{ tool, args: { action: args.action, ...Object.fromEntries(given) } }] : [];
}

/** A server's tool says nothing of its arguments, so all that are not in the preview are listed. */
function leftOutOfMcp({ tool, args }: ToolCall, textKey: string): ToolCall[] {
  const toKey = MCP_TO_KEYS.find((key) => listed(args[key]));
  const subjectKey = ['subject', 'title'].find((key) => asTrimmed(args[key]));
  const others = Object.entries(args).filter(([key]) => ![textKey, toKey, subjectKey].includes(key));
  return others.length > 0 ? [{ tool, args: Object.fromEntries(others) }] : [];
}

const asPattern = (text: string) =>
  splitWords(text)
    .map(escapeRegExp)
    .join(String.raw`\s+`);

/** What the model says of a message beside it. The card shows the address, the subject and the text by themselves. */
export function besidePreview(
  detail: string,
  { to, toDetail = '', subject = '', text }: SendPreview,
): string {
  const repeated = text.trim() && new RegExp(asPattern(text), 'g');
  if (!repeated || !repeated.test(detail)) return detail;
  const shown = [toDetail, to, subject].filter((part) => part.trim()).map(asPattern);
  const head = shown.length > 0 ? new RegExp(shown.join('|'), 'g') : '';
  /** "To", or "Subject:", without what stood behind it. */
  const isLabel = (line: string) =>
    (line.replace(head, ' ').match(/[\p{L}\p{N}]+(?!\S*:)/gu) ?? []).length <= 1;
  return detail
    .replace(repeated, '\n')
    .split(/\n|(?<=[.!?؟])\s+/)
    .filter((line) => !isLabel(line))
    .join('\n');
}

function pressesSend(step: ToolCall): boolean {
  if (step.tool === 'keys.press') return /\benter\b/i.test(wordsOf(step));
  const { sends, pressed } = factsOf(step.tool) ?? {};
  const words = sends === 'presses' ? wordsOf(step) : pressed && toText(step.args.label);
  return SEND_WORDS.test(words ?? '');
}

type Recipient = Pick<SendPreview, 'to' | 'toDetail'>;

function recipientIn(
  args: UnknownRecord,
  keys: readonly string[],
  nameOf?: MessageSends['nameOf'],
): Recipient {
  const to = keys.map((key) => listed(args[key])).find(Boolean) ?? '';
  const known = nameOf?.(to);
  // An id tells a person nothing, and an address does.
  if (known) return { to: known, ...(/[@#+]/.test(to) && { toDetail: to }) };
  if (to.includes(',')) return { to };
  const { name, detail } = splitRecipient(to);
  return detail ? { to: name, toDetail: detail } : { to: name };
}

function listed(value: unknown): string {
  if (isFiniteNumber(value)) return String(value);
  return asTrimmed(value) || asStrings(value).map(asTrimmed).filter(Boolean).join(', ');
}

interface Message extends Pick<SendPreview, 'subject' | 'text' | 'field'> {
  app: MessagingApp;
  recipient: Recipient;
  isPublic?: boolean;
}

function preview({ app, recipient, isPublic, subject, text, field }: Message): SendPreview {
  return {
    app: app.id,
    appName: app.name,
    ...recipient,
    ...(isPublic && { public: true }),
    ...(subject && { subject }),
    text,
    field,
  };
}

function wordsOf({ args }: ToolCall): string {
  return asStrings(Object.values(args)).join(' ');
}
