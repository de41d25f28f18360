// Holds a named agent's steps to its limits: its folders, its connected apps, the browser.
import { resolve } from 'node:path';
import { mcpParts } from '../../../shared/agent/safety/mcp-reach.ts';
import type { AgentScopes } from '../../../shared/agent/safety/scopes.ts';
import { asString, asStrings, toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { isWindows } from '../../core/machine/os.ts';
import { realPath, resolvePath } from '../../core/files/resolve-path.ts';
import { isIntegrationTool } from '../tools/registry.ts';
import { shellFileEffects } from './shell/file-effects.ts';

const BROWSER_FAMILIES = wordSet('page tabs background web url');
const GOOGLE_FAMILIES = wordSet('gmail google calendar gdocs docs sheet drive youtube');
/** Each uses the connected app of its own name. */
const APP_FAMILIES = wordSet('slack notion github trello todoist telegram stripe shopify zoom x');

/** To these tools every path argument is a path. */
const FILE_FAMILIES = wordSet('files office read');
/** These work on files too, but may mean something else by `to`, `source` or `folder`. */
const DOCUMENT_FAMILIES = wordSet('doc docs sheet pdf image video footage sound clip code');

const PATH_KEYS = splitWords('path from to folder dir directory file source destination target');
const MORE_PATH_KEYS = splitWords(
  'paths files sources cwd save saveAs out output media images attach attachment attachments url',
);
/** Whichever tool takes them, these name a place on this computer. */
const ALWAYS_A_PATH = wordSet('file paths files cwd saveAs attach attachment attachments');

const LOOKS_LIKE_PATH = /^["']?(?:[a-z]:[\\/]|[\\/~]|file:|\.\.?[\\/])/i;

/** Why the step is outside the limits, or null. `folderPaths` are where the agent's folders lie. */
export function scopeRefusal(
  scopes: AgentScopes,
  folderPaths: readonly string[],
  tool: string,
  args: UnknownRecord = {},
): string | null {
  // A routine's runs belong to no named agent, and would be free of its limits.
  if (tool === 'task.schedule') return `${tool}: this agent may not schedule work.`;
  const [family = ''] = tool.split('.');
  if (!scopes.browser && BROWSER_FAMILIES.has(family)) return `${tool}: this agent may not use the browser.`;

  const outside = scopes.files
    ? undefined
    : pathsOf(tool, family, args).find((path) => !isInside(path, folderPaths));
  if (outside !== undefined) {
    const names = scopes.folders.length > 0 ? ` (${scopes.folders.join(', ')})` : '';
    return `${tool}: "${outside}" is outside this agent's folders${names}.`;
  }

  const app = appOf(tool, family);
  return app && !scopes.apps.includes(app) ? `${tool}: this agent may not use ${app}.` : null;
}

function appOf(tool: string, family: string): string {
  if (family === 'mcp') return mcpParts(tool).server.toLowerCase();
  if (GOOGLE_FAMILIES.has(family)) return 'google';
  return APP_FAMILIES.has(family) ? family : '';
}

/** The files and folders that a step names. */
function pathsOf(tool: string, family: string, args: UnknownRecord): string[] {
  const named = [...PATH_KEYS, ...MORE_PATH_KEYS].flatMap((key) =>
    asStrings([args[key]].flat()).filter((value) => value.trim() && isPath(tool, family, key, value.trim())),
  );
  if (tool !== 'shell.run') return named;
  const changed = shellFileEffects(toText(args.command)).map(({ target }) =>
    target.startsWith('~') ? target : resolve(asString(args.cwd), target),
  );
  return [...named, ...changed];
}

function isPath(tool: string, family: string, key: string, value: string): boolean {
  if (FILE_FAMILIES.has(family) && PATH_KEYS.includes(key)) return true;
  // To a connected service, `path` is a place in its own store.
  if (key === 'path' && isIntegrationTool(tool)) return false;
  // "https://a/../../x" is also a relative path, which is how a tool that takes no addresses would read it.
  if (isWebLink(value)) return key !== 'url' && value.includes('..');
  if (ALWAYS_A_PATH.has(key) || LOOKS_LIKE_PATH.test(value)) return true;
  if (key === 'path' || key === 'save') return family !== 'mcp' && value !== 'true';
  return DOCUMENT_FAMILIES.has(family) && key !== 'url' && /[\\/]|\.\w+$/.test(value) && !value.includes('@');
}

function isInside(path: string, folderPaths: readonly string[]): boolean {
  const place = placeOf(path);
  return folderPaths.some((folder) => folder.trim() && place.startsWith(placeOf(folder)));
}

/** Where a path really leads, past ".." and links, ending in one slash. */
function placeOf(written: string): string {
  const real = (path: string) => `${realPath(resolvePath(path))}/`.replace(/[\\/]\/$/, '/');
  if (!isWindows()) return real(written);
  return real(written.replaceAll('\\', '/')).replaceAll('\\', '/').toLowerCase();
}
