// What one server offers, as its card tells it.
import { asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MCP_DIRECTORY } from '../../../../shared/mcp/directory.ts';
import { guessIdentity, slugFor } from '../../../../shared/mcp/identity.ts';
import { firstLine, isDestructive, isReadOnly } from '../../../../shared/mcp/tool-switches.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { ServerLists } from '../servers/offers.ts';

export interface OfferedTool {
  name: string;
  description: string;
  readOnly: boolean;
  destructive: boolean;
}

export interface ServerOffer {
  slug: string;
  name: string;
  site: string | null;
  instructions: string | null;
  description: string | null;
  tools: OfferedTool[];
  resources: { uri: string; name: string; description: string }[];
  prompts: { name: string; description: string }[];
}

/** On one line: the card is part of the system prompt, where a line of its own could pass for ours. */
const text = (record: UnknownRecord, ...keys: string[]) =>
  keys.map((key) => collapseSpaces(asString(record[key]))).find(Boolean) ?? '';

export function offerOf(
  config: McpServerConfig,
  { tools, resources, prompts }: ServerLists,
  instructions: string | null,
): ServerOffer {
  const slug = slugFor(config);
  const listed = MCP_DIRECTORY.find(({ id }) => id === config.directoryId);
  const guessed = config.url ? guessIdentity(config.url) : null;
  const isWritten = /[^a-z\d_]/.test(config.name);
  return {
    slug,
    name: (isWritten && config.name) || guessed?.name || listed?.name || config.name || slug,
    site: listed?.site ?? guessed?.site ?? null,
    instructions,
    description: listed?.description ?? null,
    tools: tools.map((tool) => ({
      name: text(tool, 'name'),
      description: firstLine(text(tool, 'description', 'title')),
      readOnly: isReadOnly(tool.annotations),
      destructive: isDestructive(tool.annotations),
    })),
    resources: resources.map((resource) => ({
      uri: text(resource, 'uri'),
      name: text(resource, 'title', 'name'),
      description: text(resource, 'description'),
    })),
    prompts: prompts.map((prompt) => ({
      name: text(prompt, 'name'),
      description: text(prompt, 'description', 'title'),
    })),
  };
}

/** The entries of a list that can be used: those whose `key` is a text, and not too many. */
export function usableEntries(listed: readonly UnknownRecord[], key: string, max = 200): UnknownRecord[] {
  return listed.filter((entry) => typeof asRecord(entry)[key] === 'string').slice(0, max);
}

const MAX_TOOLS = 500;
/** The protocol's own limit is 128 characters, without spaces. */
const TOOL_NAME = /^[^\p{C}\p{Zl}\p{Zp}]{1,128}$/u;

/** Names stand in the system prompt as they are. */
export function usableTools(listed: readonly UnknownRecord[]): UnknownRecord[] {
  return listed.filter(({ name }) => TOOL_NAME.test(asString(name))).slice(0, MAX_TOOLS);
}
