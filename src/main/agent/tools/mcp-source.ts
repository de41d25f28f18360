// The tools of MCP servers come and go while the program runs, so the registry asks for them at each look-up.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import { joined, said, type Said } from '../../../shared/language/said.ts';
import type { ToolResult, ToolSpec } from './tool.ts';

interface McpTool {
  /** mcp.<server>.<tool> */
  name: string;
  server: string;
  description: string;
  /** A one-line summary of its input schema. */
  args: string;
  /** As the person or the server has decided. A tool of which nothing is known asks. */
  asks?: boolean;
  /** It may move the mouse or the keyboard, as far as anybody knows. */
  usesDesktop?: boolean;
  /** Its client bounds each call by the server's silence, so the run loop sets no limit of its own. */
  remote?: boolean;
}

interface McpProgress {
  progress: number;
  total?: number;
  message?: string;
}

export interface McpSource {
  /** Also finds a tool that is withheld; calling that answers with the client's refusal. */
  findMcpTool(name: string): McpTool | undefined;
  /** The tools on offer. */
  mcpTools(): readonly McpTool[];
  callMcpTool(
    name: string,
    args: UnknownRecord,
    options: { signal: AbortSignal; onProgress: (update: McpProgress) => void },
  ): Promise<ToolResult>;
}

export const mcpSource = new Slot<McpSource>('mcpSource');

export function mcpToolNames(): string[] {
  return mcpSource.current?.mcpTools().map((tool) => tool.name) ?? [];
}

export function findMcpSpec(name: string): ToolSpec | undefined {
  const source = mcpSource.current;
  const tool = source?.findMcpTool(name);
  if (!source || !tool) return undefined;
  return {
    name: tool.name,
    summary: tool.description,
    args: tool.args,
    run: (args, context) =>
      source.callMcpTool(name, args, {
        signal: context.signal,
        onProgress: (update) => context.progress(progressLine(tool.server, update)),
      }),
  };
}

export function isRemoteMcpTool(name: string): boolean {
  return mcpSource.current?.findMcpTool(name)?.remote === true;
}

/** It stands where the program's own status does, so it says who speaks. */
function progressLine(server: string, { progress, total, message }: McpProgress): Said {
  const share = total ? `${Math.round((100 * progress) / total)}%` : said('working…');
  return joined([server, message || share], ': ');
}
