// Reads a ".gitignore" file.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';

export interface IgnoreRule {
  /** Over a path relative to the ignore file's folder. */
  pattern: RegExp;
  negate: boolean;
  dirOnly: boolean;
}

const GLOB_TOKEN = /\*\*\/|\*\*|\[[^\]]*\]|\\.|./gs;
const WILDCARDS = new Map([
  ['**/', '(?:.*/)?'],
  ['**', '.*'],
  ['*', '[^/]*'],
  ['?', '[^/]'],
]);
const UNESCAPED_BLANKS_AT_END = /(?<!\\)\s+$/;

function patternOf(token: string): string {
  const wildcard = WILDCARDS.get(token);
  if (wildcard) return wildcard;
  if (token.length > 1 && token.startsWith('[')) return token.replaceAll('\\', '\\\\').replace(/^\[!/, '[^');
  return escapeRegExp(token.slice(-1));
}

function parseRule(line: string): IgnoreRule[] {
  const negate = line.startsWith('!');
  const glob = line.slice(negate ? 1 : 0).replace(/\/+$/, '');
  if (!glob || line.startsWith('#')) return [];
  const start = glob.includes('/') ? '^' : '(?:^|/)';
  const body = (glob.replace(/^\//, '').match(GLOB_TOKEN) ?? []).map(patternOf).join('');
  return orElse(() => [{ pattern: new RegExp(`${start}${body}$`), negate, dirOnly: line.endsWith('/') }], []);
}

export function parseGitignore(text: string): IgnoreRule[] {
  return text
    .replace(/^\uFEFF/, '')
    .split(/\r?\n/)
    .flatMap((line) => parseRule(line.replace(UNESCAPED_BLANKS_AT_END, '')));
}

/** The last rule that matches decides. As in git, the folders above the path are the caller's to ask about. */
export function isIgnored(rules: readonly IgnoreRule[], path: string, isFolder: boolean): boolean {
  return (
    rules.findLast(({ pattern, dirOnly }) => (isFolder || !dirOnly) && pattern.test(path))?.negate === false
  );
}
