// What the system prompt says of the servers' tools.
import { BUILTIN_NOTES } from '../launch/builtins.ts';
import { cardFor } from '../cards/cards.ts';
import { mcpTools, type McpTool, offeringServer } from './offers.ts';

/** Of a built-in server its note, of any other its card. */
function headerOf(slug: string): string {
  return BUILTIN_NOTES[offeringServer(slug)?.id ?? ''] ?? cardFor(slug)?.text ?? '';
}

function entryOf({ name, args, description }: McpTool): string {
  return `${name} ${args}\n    ${description || 'no description given'}`;
}

/** Empty, or beginning with its own blank line. */
export function mcpCatalogue(): string {
  const byServer = Object.entries(Object.groupBy(mcpTools(), ({ server }) => server));
  if (byServer.length === 0) return '';
  const blocks = byServer
    .toSorted(([one], [other]) => (one < other ? -1 : 1))
    .map(([slug, tools = []]) => [headerOf(slug), ...tools.map(entryOf)].filter(Boolean).join('\n'));
  return `\n\nTools from the user's connected MCP servers:\n\n${blocks.join('\n\n')}\n`;
}
