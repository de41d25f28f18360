// The files and folders of this computer that a step names, and the two rules that each of them meets: the file
// guard, and the folders of a named agent.
import { isMcpTool } from '../../../shared/agent/safety/mcp-reach.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { refuse } from '../../core/files/guard.ts';
import { realPath, resolvePath } from '../../core/files/resolve-path.ts';
import { isWindows } from '../../core/machine/os.ts';
import { factsOf, looksLikePath, textsOf } from './tool-facts.ts';

/** An MCP server's tool declares nothing, so its arguments are judged by their names and by what they hold. */
const MCP_PATH_KEYS = splitWords(`
  path from to folder dir directory file source destination target paths files sources cwd save saveAs out output
  media images attach attachment attachments url`);
const ALWAYS_A_PATH = wordSet('file paths files cwd saveAs attach attachment attachments');

const CLIMBS = /(?:^|[\\/])\.\.(?:[\\/]|$)/;

/** As they were written. */
function placesOf(tool: string, args: UnknownRecord): string[] {
  return declaredPlaces(tool, args).filter((text) => text.trim() && !isWebAddress(text.trim()));
}

function declaredPlaces(tool: string, args: UnknownRecord): string[] {
  if (isMcpTool(tool)) {
    return MCP_PATH_KEYS.flatMap((key) =>
      textsOf(args[key]).filter((text) => ALWAYS_A_PATH.has(key) || looksLikePath(text)),
    );
  }
  const paths = factsOf(tool)?.paths ?? 'none';
  if (paths === 'none') return [];
  return textsOf(typeof paths === 'function' ? paths(args) : paths.map((key) => args[key]));
}

/** "https://a/../../x" is also a relative path, which is how a tool that takes no addresses would read it. */
function isWebAddress(text: string): boolean {
  return isWebLink(text) && !CLIMBS.test(text);
}

/** Why a step may not touch a place that it names, whoever asks. Null when it may. */
export function offLimits(tool: string, args: UnknownRecord): string | null {
  for (const place of placesOf(tool, args)) {
    const reason = refuse(resolvePath(place));
    if (reason) return reason;
  }
  return null;
}

/** The first place that a step names outside these folders. */
export function placeOutside(
  folders: readonly string[],
  tool: string,
  args: UnknownRecord,
): string | undefined {
  const roots = folders.filter((folder) => folder.trim()).map(keyOf);
  return placesOf(tool, args).find((place) => !roots.some((root) => keyOf(place).startsWith(root)));
}

/** Where a path really leads, past ".." and links, ending in one slash. */
function keyOf(written: string): string {
  const real = (path: string) => `${realPath(resolvePath(path))}/`.replace(/[\\/]\/$/, '/');
  if (!isWindows()) return real(written);
  return real(written.replaceAll('\\', '/')).replaceAll('\\', '/').toLowerCase();
}
