// The files and folders of this computer that a step names, and the two rules that each of them meets: the file
// guard, and the folders of a named agent.
import { isMcpTool, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import { factsOf, looksLikePath, textsOf } from '../../../shared/agent/tool-facts.ts';
import { isRecord, type UnknownRecord } from '../../../shared/basics/records.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { refuse, refuseAsWhole, refuseChange } from '../../core/files/guard.ts';
import { isNetworkPath } from '../../core/files/normalise-path.ts';
import { realPath, resolvePath } from '../../core/files/resolve-path.ts';
import { isWindows } from '../../core/machine/os.ts';

/** In the name of an argument, these say that it holds a path, also one without a slash. */
const NAMES_FILE = wordSet('file files paths cwd saveas attach attachment attachments');

const CLIMBS = /(?:^|[\\/])\.\.(?:[\\/]|$)/;

/** As they were written. */
export function placesOf(tool: string, args: UnknownRecord): string[] {
  return declaredPlaces(tool, args).filter((text) => text.trim() && !isWebAddress(text.trim()));
}

/** An MCP server's tool declares nothing, so every text counts that reads as a path, however deep it lies. */
function placesWithin(key: string, value: unknown): string[] {
  if (isRecord(value)) return Object.entries(value).flatMap(([name, inner]) => placesWithin(name, inner));
  if (Array.isArray(value)) return value.flatMap((item) => placesWithin(key, item));
  if (typeof value !== 'string' || value.trim().includes('\n')) return [];
  const isNamed = mcpWords(key).some((word) => NAMES_FILE.has(word)) || NAMES_FILE.has(key.toLowerCase());
  return isNamed || looksLikePath(value) ? [value.trim()] : [];
}

function declaredPlaces(tool: string, args: UnknownRecord): string[] {
  if (isMcpTool(tool)) return Object.entries(args).flatMap(([key, value]) => placesWithin(key, value));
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

/** Why a step would come to nothing also after a yes, as far as its files tell. */
export function refusedAnyway(tool: string, args: UnknownRecord): string | null {
  const reasons = (factsOf(tool)?.changes?.(args) ?? []).flatMap(({ action, path, to }) => [
    action === 'write' ? refuseChange(path) : refuseAsWhole(path),
    to ? refuseChange(to) : null,
  ]);
  return offLimits(tool, args) ?? reasons.find(Boolean) ?? null;
}

/** Merely looking at a place on another computer makes Windows sign in there. */
export function namesOtherComputer(tool: string, args: UnknownRecord): boolean {
  return isWindows() && placesOf(tool, args).some((place) => isNetworkPath(resolvePath(place)));
}

/** The first place that a step names outside these folders. */
export function placeOutside(
  folders: readonly string[],
  tool: string,
  args: UnknownRecord,
): string | undefined {
  return placesOf(tool, args).find((place) => isOutside(folders, place));
}

export function isOutside(folders: readonly string[], place: string): boolean {
  const roots = folders.filter((folder) => folder.trim()).map(keyOf);
  return !roots.some((root) => keyOf(place).startsWith(root));
}

/** Where a path really leads, past ".." and links, ending in one slash. */
function keyOf(written: string): string {
  const real = (path: string) => `${realPath(resolvePath(path))}/`.replace(/[\\/]\/$/, '/');
  if (!isWindows()) return real(written);
  return real(written.replaceAll('\\', '/')).replaceAll('\\', '/').toLowerCase();
}
