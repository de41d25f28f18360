// Runs a tool of a server for the agent. Whatever happens is in the answer: nothing here rejects.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { isReadOnly } from '../../../../shared/mcp/tool-switches.ts';
import { withoutSecrets } from '../../../core/files/secret-text.ts';
import { MAYBE_DONE } from '../../../core/net/network-reason.ts';
import { Unanswered } from '../local/stdio-client.ts';
import { remoteBySlug } from '../remote/table.ts';
import type { CallOptions } from '../remote/remote-servers.ts';
import {
  EMPTY_RESULT,
  MAX_RESULT_CHARS,
  type RenderedResult,
  renderToolResult,
} from '../remote/render-result.ts';
import { devtoolsWithheld, findMcpTool, isDevtools, type McpTool } from './offers.ts';

const DEVTOOLS_WITHHELD =
  "FAILED [REFUSED]: the Dorvane Chrome helper is connected, so the user's own Chrome is driven with the page.* and tabs.* tools. The chrome_devtools tools drive a separate Chrome nobody is signed into and are only for when the helper is absent — use page.state, page.click and page.type on the tab instead.";

/** A run reads the whole text several times over, and one of 50 million characters held the program up for 20 s. */
const MAX_LOCAL_CHARS = 1_000_000;

const failed = (why: string): RenderedResult => ({ ok: false, text: `FAILED: ${why}` });

/** What was only to be read can be asked for again. */
function orMaybeDone({ ok, text, isLost }: RenderedResult, { annotations }: McpTool): RenderedResult {
  return {
    ok,
    text: isLost && !isReadOnly(annotations) ? `${text.replace(/\.$/, '')}. ${MAYBE_DONE}` : text,
  };
}

function contentText(content: unknown): string {
  const items = Array.isArray(content) ? content : content ? [content] : [];
  return items
    .map((item) => {
      const { type, text } = asRecord(item);
      return type === 'text' ? asString(text) : `[${asString(type) || 'content'} omitted]`;
    })
    .join('\n');
}

/** A resource or a prompt as text. */
function renderOfferResult(answer: unknown): string {
  const { contents, messages, description } = asRecord(answer);
  const resources = asList(contents).map((item) => {
    const { text, blob, mimeType } = asRecord(item);
    return typeof text === 'string' ? text : blob ? `[${asString(mimeType) || 'binary'} omitted]` : '';
  });
  const spoken = asList(messages).map((item) => {
    const { role, content } = asRecord(item);
    const text = contentText(content);
    return text && `${asString(role) || 'user'}: ${text}`;
  });
  const pieces = [...resources, ...spoken].filter(Boolean);
  const text = (pieces.length > 0 ? pieces.join('\n\n') : asString(description)).trim() || EMPTY_RESULT;
  return text.length > MAX_RESULT_CHARS
    ? `${text.slice(0, MAX_RESULT_CHARS)}\n… (cut at ${MAX_RESULT_CHARS} characters)`
    : text;
}

async function ask(
  { server, remote }: McpTool,
  method: string,
  params: UnknownRecord,
  signal: AbortSignal | undefined,
): Promise<unknown> {
  if (!remote) return (await import('../local/local-servers.ts')).askLocal(server, method, params, signal);
  const connected = remoteBySlug(server);
  if (connected?.state !== 'connected') throw new Error(`${server} is not connected`);
  return connected.client.request(method, params, { signal });
}

async function callSynthetic(
  tool: McpTool,
  args: UnknownRecord,
  { signal }: CallOptions,
): Promise<RenderedResult> {
  const isPrompt = tool.synthetic === 'prompt';
  const key = isPrompt ? 'name' : 'uri';
  const value = toText(args[key]);
  if (!value) return failed(`${key} is required`);
  const params = isPrompt && isRecord(args.arguments) ? { arguments: args.arguments } : {};
  const method = isPrompt ? 'prompts/get' : 'resources/read';
  return { ok: true, text: renderOfferResult(await ask(tool, method, { [key]: value, ...params }, signal)) };
}

export async function callMcpTool(
  name: string,
  args: UnknownRecord,
  options: CallOptions = {},
): Promise<RenderedResult> {
  const tool = findMcpTool(name);
  if (!tool) return failed(`no MCP tool called "${name}"`);
  if (devtoolsWithheld(tool)) return { ok: false, text: DEVTOOLS_WITHHELD };
  try {
    if (tool.synthetic) return await callSynthetic(tool, args, options);
    if (tool.remote) {
      const { callRemoteTool } = await import('../remote/remote-servers.ts');
      return orMaybeDone(await callRemoteTool(tool.server, tool.tool, args, options), tool);
    }
    const answer = await ask(tool, 'tools/call', { name: tool.tool, arguments: args }, options.signal);
    const { ok, text } = renderToolResult(answer, MAX_LOCAL_CHARS);
    const shown = isDevtools(tool) ? withoutSecrets(text) : text;
    return ok ? { ok, text: shown } : failed(shown);
  } catch (error) {
    const result = failed(errorMessage(error));
    return error instanceof Unanswered ? orMaybeDone({ ...result, isLost: true }, tool) : result;
  }
}
