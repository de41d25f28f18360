// The tools of the user's own servers that can take a task, an entry or a mail, when the service is not connected here.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { type Said } from '../../../../shared/language/said.ts';
import type { TaskDestination } from '../../../../shared/meetings/records.ts';
import { anyOf } from '../../../../shared/text/word-sets.ts';
import { callMcpTool } from '../../../abilities/mcp/servers/call.ts';
import { type McpTool, mcpTools } from '../../../abilities/mcp/servers/offers.ts';
import { logger } from '../../../core/log/logger.ts';
import { type ActionResult, done, refused } from './result.ts';

interface ToolKind {
  server: RegExp;
  tool: RegExp;
  /** It makes a draft, and sends nothing. */
  drafts?: true;
}

const named = (list: string) => new RegExp(anyOf(list, '[_-]?'), 'i');
const MAIL_SERVER = named('gmail, google, mail');

/** The first that finds a tool decides. */
const KINDS: Readonly<Record<TaskDestination, readonly ToolKind[]>> = {
  linear: [{ server: named('linear'), tool: named('create issue, issue create, add issue') }],
  notion: [
    { server: named('notion'), tool: named('create page, create item, create database item, create row') },
    { server: named('notion'), tool: named('page create, pages create, append block') },
  ],
  gmail: [
    { server: MAIL_SERVER, tool: named('send email, send message, send mail') },
    { server: MAIL_SERVER, tool: named('create draft, draft email, draft message'), drafts: true },
  ],
  calendar: [{ server: named('calendar, google'), tool: named('create event, insert event, add event') }],
  none: [],
};

export interface FittingTool {
  tool: McpTool;
  drafts: boolean;
}

export function destinationTool(destination: TaskDestination): FittingTool | null {
  for (const { server, tool: does, drafts = false } of KINDS[destination]) {
    const tool = mcpTools().find((each) => server.test(each.server) && does.test(each.tool));
    if (tool) return { tool, drafts };
  }
  return null;
}

/** The first link in a tool's answer, or else an issue's key. */
function extractRef(text: string): string | null {
  const link = /https?:\/\/\S+/.exec(text)?.[0].replace(/[.,)\]]+$/, '');
  return link ?? /\b[A-Z][A-Z0-9]{1,5}-\d+\b/.exec(text)?.[0] ?? null;
}

export async function callTool(
  { tool: { name } }: FittingTool,
  args: UnknownRecord,
  success: Said,
): Promise<ActionResult> {
  logger('meet').info(`calling ${name}`);
  const { ok, text } = await callMcpTool(name, args);
  return ok ? done(success, extractRef(text)) : refused(text.replace(/^FAILED:\s*/, ''));
}
