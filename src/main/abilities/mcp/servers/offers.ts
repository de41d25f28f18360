// The tools that the running servers offer to the agent: local and remote ones in one list.
import { asList, asRecord, asString, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import {
  firstLine,
  isDestructive,
  isReadOnly,
  toolAsks,
  toolEnabled,
} from '../../../../shared/mcp/tool-switches.ts';
import { type ActionClass, registerActionClass } from '../../../agent/safety/action-class.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { sha256Hex } from '../../../core/store/digest.ts';
import { mcpReads } from '../../../../shared/agent/safety/mcp-reach.ts';
import { builtinFor, CHROME_DEVTOOLS_CLASSES, isDevtoolsServer } from '../launch/builtins.ts';

const MAX_DESCRIPTION = 160;
/** Of an argument's name or type. */
const MAX_WORD = 80;

export const RESOURCE_TOOL = 'resource_read';
export const PROMPT_TOOL = 'prompt_get';

export interface McpTool {
  /** mcp.<server>.<tool> */
  name: string;
  /** The server's short name. */
  server: string;
  /** The server's own name for it. */
  tool: string;
  description: string;
  /** A one-line summary of its input schema. */
  args: string;
  annotations?: unknown;
  /** As the user, or else the server, has decided. A tool of which nothing is known asks. */
  asks: boolean;
  remote?: true;
  /**
   * A program on this computer may move the mouse or type, unless it only looks something up. The built-in server works in a
   * browser of its own.
   */
  usesDesktop: boolean;
  /** Made by us, to read the server's resources or to get its prompts. */
  synthetic?: 'resource' | 'prompt';
}

/** What a server has, as it listed it. */
export interface ServerLists {
  tools: readonly UnknownRecord[];
  resources: readonly UnknownRecord[];
  prompts: readonly UnknownRecord[];
}

interface Offer {
  config: McpServerConfig;
  tools: readonly McpTool[];
  undos: Unsubscribe[];
}

const offers = new Map<string, Offer>();
let sorted: readonly McpTool[] | null = null;

/** The texts of a server stand in the system prompt, where a line of its own could pass for ours. */
const inShort = (text: string) => cutText(collapseSpaces(text), MAX_WORD);

/** `{ "limit": number?, "query": string }` */
function renderSchema(schema: unknown): string {
  const { properties, required } = asRecord(schema);
  const fields = Object.entries(asRecord(properties)).toSorted(([one], [other]) => (one < other ? -1 : 1));
  if (fields.length === 0) return '{}';
  const texts = fields.map(([name, field]) => {
    const { type } = asRecord(field);
    const typeName = (Array.isArray(type) ? type.join(',') : toText(type)) || 'any';
    return `"${inShort(name)}": ${inShort(typeName)}${asList(required).includes(name) ? '' : '?'}`;
  });
  return `{ ${texts.join(', ')} }`;
}

function syntheticTools(
  slug: string,
  remote: boolean,
  { tools, resources, prompts }: ServerLists,
): McpTool[] {
  const lacks = (name: string) => !tools.some((tool) => tool.name === name);
  const made: McpTool[] = [];
  const add = (tool: string, synthetic: 'resource' | 'prompt', description: string, args: string) =>
    made.push({
      name: `mcp.${slug}.${tool}`,
      server: slug,
      tool,
      description,
      args,
      annotations: { readOnlyHint: true },
      asks: false,
      usesDesktop: false,
      ...(remote && { remote }),
      synthetic,
    });
  if (resources.length > 0 && lacks(RESOURCE_TOOL))
    add(
      RESOURCE_TOOL,
      'resource',
      "Read one of this server's resources by its uri (the card above lists them).",
      '{uri: string}',
    );
  if (prompts.length > 0 && lacks(PROMPT_TOOL))
    add(
      PROMPT_TOOL,
      'prompt',
      "Get one of this server's ready-made prompts by name, with its arguments if it takes any.",
      '{name: string, arguments?: object}',
    );
  return made;
}

/** Another one once the server says something else of what a tool does or takes. */
export function markOf({ description, inputSchema, annotations }: UnknownRecord): string {
  const takes = Object.keys(asRecord(asRecord(inputSchema).properties)).toSorted();
  const does = [firstLine(description, MAX_DESCRIPTION), isReadOnly(annotations), isDestructive(annotations)];
  return sha256Hex(JSON.stringify([does, takes])).slice(0, 16);
}

function toolFrom(slug: string, remote: boolean, config: McpServerConfig, listed: UnknownRecord): McpTool {
  const tool = asString(listed.name);
  const { annotations } = listed;
  const choice = config.tools?.[tool];
  const texts = [listed.description, listed.title, asRecord(annotations).title];
  const name = `mcp.${slug}.${tool}`;
  return {
    name,
    server: slug,
    tool,
    description: collapseSpaces(
      remote
        ? (texts.map((text) => firstLine(text, MAX_DESCRIPTION)).find(Boolean) ?? '')
        : (asString(listed.description).split('\n')[0] ?? '').slice(0, MAX_DESCRIPTION),
    ),
    args: renderSchema(listed.inputSchema),
    annotations,
    asks: toolAsks(choice, annotations, markOf(listed)),
    usesDesktop: !remote && !builtinFor(config) && !isReadOnly(annotations) && !mcpReads(name),
    ...(remote && { remote }),
  };
}

/** A tool without a class counts as reaching outside. */
function classOf(config: McpServerConfig, { tool, annotations, asks }: McpTool): ActionClass | undefined {
  const devtoolsClass = isDevtoolsServer(config) ? CHROME_DEVTOOLS_CLASSES.get(tool) : undefined;
  return devtoolsClass ?? (isReadOnly(annotations) && asks !== true ? 'read' : undefined);
}

/** Puts a server's tools on offer, in place of what it offered before. The switches of `config` are applied. */
export function offerTools(slug: string, config: McpServerConfig, lists: ServerLists): readonly McpTool[] {
  withdrawTools(slug);
  const remote = Boolean(config.url?.trim());
  const own = lists.tools
    .filter(({ name }) => asString(name) && toolEnabled(config.tools?.[asString(name)]))
    .map((listed) => toolFrom(slug, remote, config, listed));
  const tools = builtinFor(config) ? own : [...own, ...syntheticTools(slug, remote, lists)];
  const undos = tools.flatMap((tool) => {
    const actionClass = classOf(config, tool);
    return actionClass ? [registerActionClass(tool.name, actionClass)] : [];
  });
  offers.set(slug, { config, tools, undos });
  return tools;
}

/** A class goes with the tool that it was given to. */
export function withdrawTools(slug: string): void {
  offers.get(slug)?.undos.forEach((undo) => undo());
  offers.delete(slug);
  sorted = null;
}

function allTools(): readonly McpTool[] {
  sorted ??= [...offers.values()]
    .flatMap(({ tools }) => tools)
    .toSorted((one, other) => one.name.localeCompare(other.name, 'en'));
  return sorted;
}

export function offeringServer(slug: string): McpServerConfig | undefined {
  return offers.get(slug)?.config;
}

/** Of the server that shows a page as its developer sees it: the network, the console, what scripts answer. */
export function isDevtools({ server }: Pick<McpTool, 'server'>): boolean {
  const config = offeringServer(server);
  return config !== undefined && isDevtoolsServer(config);
}

/** The user's own Chrome is driven instead, for as long as the helper is there. */
export function devtoolsWithheld(tool: Pick<McpTool, 'server'>): boolean {
  return isDevtools(tool) && orElse(isBrowserConnected, false);
}

export function mcpTools(): readonly McpTool[] {
  const withheld = new Set([...offers.keys()].filter((server) => devtoolsWithheld({ server })));
  return withheld.size > 0 ? allTools().filter(({ server }) => !withheld.has(server)) : allTools();
}

/** Also finds a tool that is withheld. */
export function findMcpTool(name: string): McpTool | undefined {
  return allTools().find((tool) => tool.name === name);
}
