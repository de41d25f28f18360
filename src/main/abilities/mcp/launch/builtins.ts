// The tool servers that ship with the program. They are in the user's list, switched off until the user wants them.
import { asString, asStrings, isRecord } from '../../../../shared/basics/records.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { ActionClass } from '../../../agent/safety/action-class.ts';

/** A command that begins so names a built-in server. */
export const BUILTIN_PREFIX = 'dorvane:';

const DEVTOOLS_ID = 'dorvane.chrome-devtools';

type Builtin = Pick<McpServerConfig, 'id' | 'name' | 'command' | 'args'>;

/** The background browser is driven with the same. */
export const DEVTOOLS_ARGS = [
  '--usageStatistics=false',
  '--performanceCrux=false',
  '--screenshotFormat=jpeg',
  '--screenshotQuality=60',
  '--screenshotMaxWidth=1280',
];

export const BUILTIN_SERVERS: readonly Builtin[] = [
  {
    id: DEVTOOLS_ID,
    name: 'chrome_devtools',
    command: `${BUILTIN_PREFIX}chrome-devtools`,
    args: DEVTOOLS_ARGS,
  },
];

/** What the model is told above a built-in server's tools. */
export const BUILTIN_NOTES: Readonly<Record<string, string>> = {
  [DEVTOOLS_ID]:
    "These drive a SEPARATE Chrome that Dorvane launches — not the browser the user is signed into. Anything behind a login (their mail, their WhatsApp, their accounts) is NOT signed in there, so use the page.* and tabs.* tools for the user's own tabs. Reach for these when the question is about the network, the console, performance, device emulation, or a site that needs no sign-in.",
};

const CLASSES = {
  read: wordSet(`
    list_pages take_snapshot take_screenshot list_console_messages get_console_message list_network_requests
    get_network_request performance_analyze_insight wait_for`),
  write: wordSet(`
    click drag fill fill_form hover press_key type_text navigate_page new_page close_page select_page resize_page
    emulate handle_dialog performance_start_trace performance_stop_trace take_heapsnapshot lighthouse_audit`),
  outward: wordSet('evaluate_script upload_file'),
} satisfies Partial<Record<ActionClass, ReadonlySet<string>>>;

/** The approval class of each of the DevTools server's tools, by its own name. */
export const CHROME_DEVTOOLS_CLASSES: ReadonlyMap<string, ActionClass> = new Map(
  (['read', 'write', 'outward'] as const).flatMap((actionClass) =>
    [...CLASSES[actionClass]].map((tool) => [tool, actionClass] as const),
  ),
);

export function builtinFor({ id }: Pick<McpServerConfig, 'id'>): Builtin | undefined {
  return BUILTIN_SERVERS.find((builtin) => builtin.id === id);
}

export function isDevtoolsServer({ id }: Pick<McpServerConfig, 'id'>): boolean {
  return id === DEVTOOLS_ID;
}

/** What the settings file holds can have been written by hand. Whatever else an entry has is kept. */
function readServer(entry: unknown, at: number): McpServerConfig[] {
  if (!isRecord(entry)) return [];
  const { id, name, command, args, enabled } = entry;
  const texts = { id: asString(id) || `mcp-${at}`, name: asString(name), command: asString(command) };
  return [{ ...entry, ...texts, args: asStrings(args), enabled: enabled === true }];
}

/** The list with every built-in server in it. One that the user deleted comes back, switched off. */
export function seedBuiltins(configs: readonly unknown[] = []): McpServerConfig[] {
  const listed = configs.flatMap(readServer);
  const missing = BUILTIN_SERVERS.filter((builtin) => !listed.some(({ id }) => id === builtin.id));
  return [...listed, ...missing.map((builtin) => ({ ...builtin, args: [...builtin.args], enabled: false }))];
}
