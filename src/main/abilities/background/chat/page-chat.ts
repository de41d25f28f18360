// The agent's tools for a chat or a feed that is open in the user's browser.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  asList,
  asRecord,
  asString,
  asStrings,
  asTrimmed,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { ONLY_READS } from '../../../agent/reasoning/goal/coverage.ts';
import { showingWhatItFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { Tool, ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { browserCommand } from '../../browser/bridge/commands.ts';
import { BROWSES, NO_REASON } from '../../browser/tools/page-command.ts';
import { CHAT_STEP } from './chat-step.ts';
import { renderChatList, renderConversation, renderFeed } from './render-web.ts';
import { readSentCheck, type RenderedCheck, renderSent } from './sent-check.ts';
import { foldMessage } from '../../../../shared/chats/words.ts';
import { said } from '../../../../shared/language/said.ts';

const LIST_TIMEOUT_MS = 20 * SECOND_MS;
const OPEN_MS = 20 * SECOND_MS;
/** How much longer than the page itself its answer may take. */
const GRACE_MS = { open: 10 * SECOND_MS, read: 8 * SECOND_MS, sent: 10 * SECOND_MS };
const SENT_GRACE_MS = 3 * SECOND_MS;

const UNKNOWN_COMMAND = /unknown (?:page )?command/i;
const OUTDATED =
  'the Chrome helper in this browser is older than this tool. Reload it (chrome://extensions → Dorvane → reload) or carry on with page.state / page.read / page.type for now.';

export const chatNameIn = ({ name, person, chat }: UnknownRecord): string =>
  str(name ?? person ?? chat).trim();
export const wordsIn = ({ text, message }: UnknownRecord): string => str(text ?? message);
export const sentWaitMs = (args: UnknownRecord): number => clamp(num(args.seconds, 8), 1, 25) * SECOND_MS;
const readingMs = (args: UnknownRecord) => clamp(num(args.seconds, 40), 5, 50) * SECOND_MS;

/** With the proof that the run may count a message as sent by. */
export function sentResult({ ok, text, proof }: RenderedCheck): ToolResult {
  return { ok, text, ...(proof && { readBack: { ...proof, proves: 'sent' } }) };
}

async function ask(
  command: 'page.chat' | 'page.feed',
  args: UnknownRecord,
  params: UnknownRecord,
  timeoutMs: number,
  use: (answer: UnknownRecord) => ToolResult,
): Promise<ToolResult> {
  const { ok, result, error = '' } = await browserCommand(command, { ...tabOf(args), ...params }, timeoutMs);
  if (ok) return use(asRecord(result));
  return failed(UNKNOWN_COMMAND.test(error) ? OUTDATED : error || NO_REASON);
}

function opened(name: string, answer: UnknownRecord): ToolResult {
  const candidates = asStrings(answer.ambiguous);
  if (candidates.length > 0) {
    const text = `AMBIGUOUS: more than one chat answers to "${name}": ${quotedList(candidates)}. Nothing was opened. Ask the user which one, or open it by its full name.`;
    return { ok: false, text };
  }
  const chat = asString(answer.opened);
  if (!chat) return failed(asString(answer.note) || `could not open the chat with "${name}"`);
  const composer = asString(answer.composer);
  const next = composer
    ? `Type the reply with page.type {"target":"${composer}","text":"…"}.`
    : 'No message box is showing yet: page.state.';
  const how = answer.already === true ? 'already open' : 'opened';
  return succeeded(
    `${how}: the chat with ${chat} (via ${asString(answer.via) || 'the list'}). The header shows "${chat}" — check it is the person meant before typing. ${next}`,
  );
}

function openChat(args: UnknownRecord, { progress }: ToolContext): Promise<ToolResult> | ToolResult {
  const name = chatNameIn(args);
  if (!name) return failed('whose chat? pass { "action": "open", "name": "Maya Lind" }');
  progress(said('Opening the chat with {name}', { name }));
  const params = { action: 'open', name, timeoutMs: OPEN_MS };
  return ask('page.chat', args, params, OPEN_MS + GRACE_MS.open, (answer) => opened(name, answer));
}

function checkSent(args: UnknownRecord): Promise<ToolResult> | ToolResult {
  const text = wordsIn(args);
  if (!foldMessage(text))
    return failed('which message? pass { "action": "sent", "text": "the words you sent" }');
  const waitMs = sentWaitMs(args);
  const params = { action: 'sent', text, waitMs, timeoutMs: waitMs + SENT_GRACE_MS };
  return ask('page.chat', args, params, waitMs + GRACE_MS.sent, (answer) =>
    sentResult(renderSent(readSentCheck(answer), text)),
  );
}

async function pageChat(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  const action = asTrimmed(args.action).toLowerCase() || 'read';
  switch (action) {
    case 'list':
    case 'unread': {
      const unread = args.unread === true || action === 'unread';
      const params = { action, unread, max: num(args.max, 30) };
      return ask('page.chat', args, params, LIST_TIMEOUT_MS, (answer) => succeeded(renderChatList(answer)));
    }
    case 'open':
      return openChat(args, context);
    case 'read': {
      context.progress(said('Reading the chat'));
      const timeoutMs = readingMs(args);
      const params = { action, max: clamp(num(args.max, 40), 1, 400), timeoutMs };
      return ask('page.chat', args, params, timeoutMs + GRACE_MS.read, (answer) =>
        succeeded(renderConversation(answer)),
      );
    }
    case 'sent':
    case 'check':
      return checkSent(args);
    default:
      return failed(`page.chat does "list", "open", "read" or "sent" — not "${action}"`);
  }
}

async function pageFeed(args: UnknownRecord, { progress }: ToolContext): Promise<ToolResult> {
  const what = asTrimmed(args.what).toLowerCase() === 'comments' ? 'comments' : 'posts';
  progress(what === 'comments' ? said('Reading the comments') : said('Reading the feed'));
  const timeoutMs = readingMs(args);
  const max = clamp(num(args.max, what === 'comments' ? 30 : 10), 1, 100);
  const params = { what, max, expand: args.expand !== false, timeoutMs };
  return ask('page.feed', args, params, timeoutMs + GRACE_MS.read, (answer) => {
    if (asList(answer.items).length > 0) return succeeded(renderFeed(answer));
    const place = asString(answer.url) || 'this page';
    return failed(
      `no ${what} found on ${place} (${asString(answer.stopped) || NO_REASON}). HINT: open the feed, profile or post first; for a profile's About or Intro use page.read.`,
    );
  });
}

export const pageChatTools: readonly Tool[] = [
  {
    name: 'page.chat',
    summary: serverPrompt('tool.page.chat', 1),
    args: '{ "action": "list" } | { "action": "open", "name": "Maya Lind" } | { "action": "read", "max": 40 } | { "action": "sent", "text": "…" }',
    step: CHAT_STEP,
    answers: 'content',
    inTab: 'looks',
    actionClass: 'write',
    lane: 'browser',
    paths: 'none',
    ...BROWSES,
    showsChat: ['', 'open', 'read'],
    ...verifiedBy(
      "the message is found in the conversation, on the user's side",
      showingWhatItFound(pageChat),
    ),
  },
  {
    name: 'page.feed',
    summary: serverPrompt('tool.page.feed', 1),
    args: '{ "max": 10 } or { "what": "comments", "max": 30 }',
    step: 'read the posts',
    answers: 'content',
    counts: 'pagesRead',
    inTab: 'looks',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'browser',
    paths: 'none',
    ...BROWSES,
    run: pageFeed,
  },
];
