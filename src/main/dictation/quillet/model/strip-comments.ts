// Removes comments from generated code. Each language is read as the stretches to keep whole, such as strings, and
// the comments between them. In doubt a comment stays: that is harmless, and cutting code is not.
import { trimLineEnds } from '../../../../shared/text/spacing.ts';
import type { CommentStyle } from '../project/languages.ts';

/** Ends at its closing quote, or with its line. */
function oneLineString(quote: string): string {
  return String.raw`${quote}(?:\\[^]|[^${quote}\\\n])*${quote}?`;
}

const BACKTICK = '`';
const QUOTED = [oneLineString('"'), oneLineString("'")];
const ANY_QUOTED = [...QUOTED, oneLineString(BACKTICK)];
const TEMPLATE = String.raw`${BACKTICK}(?:\\[^]|[^${BACKTICK}\\])*${BACKTICK}?`;
const TRIPLE_QUOTED = [String.raw`"""(?:\\[^]|[^\\])*?"""`, String.raw`'''(?:\\[^]|[^\\])*?'''`];
/** A slash begins a regular expression where a value is expected. */
const VALUE_EXPECTED = String.raw`(?:^|[=(,:;!&|?{[+]|=>|\breturn|\bcase)\s*`;
const REGEX_LITERAL = String.raw`/(?![/*])(?<=${VALUE_EXPECTED}/)(?:\\.|\[(?:\\.|[^\]\\\n])*\]|[^/\\\n[])+/`;
const CSS_URL = String.raw`url\([^)\n]*\)`;
const HERE_DOCUMENT = String.raw`<<[-~]?\s?['"]?(?<word>[A-Z_]+)\b[^]*?\n\s*\k<word>\b`;
const POWERSHELL_BLOCKS = [String.raw`@["']\n[^]*?\n["']@`, '<#[^]*?#>'];
const LUA_LONG_STRING = String.raw`\[\[[^]*?\]\]`;
const SHEBANG = '^#!.*';

const BLOCK_COMMENT = String.raw`/\*[^]*?(?:\*/|$)`;
/** Behind code, or alone on its line. Text and addresses have two slashes as well: "Monday // Tuesday", "src=//cdn.io". */
const SLASH_COMMENT = String.raw`(?<=(?:^|[\n;,(){}[\]])[ \t]*)//.*`;
/** The braces go with it, unless they are the body of a function or a statement. */
const BODY_EXPECTED = String.raw`(?:[)=]|=>|\b(?:else|try|catch|finally|do))\s*`;
const COMMENT_IN_MARKUP = String.raw`\{(?<!${BODY_EXPECTED}\{)\s*/\*(?:(?!\*/)[^]){0,2000}\*/\s*\}`;
const HTML_COMMENT = '<!--[^]*?(?:-->|$)';
const DASH_COMMENT = '--.*';

function syntax(kept: string[], comments: string[]): RegExp {
  return new RegExp(`(${kept.join('|')})|${comments.join('|')}`, 'g');
}

const C_LIKE = syntax(
  [...TRIPLE_QUOTED, ...QUOTED, TEMPLATE, REGEX_LITERAL, CSS_URL],
  [COMMENT_IN_MARKUP, BLOCK_COMMENT, SLASH_COMMENT],
);

const SYNTAXES: Record<CommentStyle, RegExp | null> = {
  c: C_LIKE,
  html: C_LIKE,
  css: syntax([...QUOTED, CSS_URL], [BLOCK_COMMENT]),
  hash: syntax(
    [SHEBANG, ...TRIPLE_QUOTED, HERE_DOCUMENT, ...POWERSHELL_BLOCKS, ...ANY_QUOTED],
    [String.raw`(?<!\S)#.*`],
  ),
  sql: syntax(ANY_QUOTED, [BLOCK_COMMENT, DASH_COMMENT]),
  lua: syntax([...ANY_QUOTED, LUA_LONG_STRING], [`--${LUA_LONG_STRING}`, DASH_COMMENT]),
  none: null,
};

export function stripComments(code: string, style: CommentStyle): string {
  const pattern = SYNTAXES[style];
  if (!pattern) return code;
  // An apostrophe in the text of a page is no quote, so its comments go first.
  const source = style === 'html' ? code.replace(new RegExp(HTML_COMMENT, 'g'), '') : code;
  const stripped = trimLineEnds(source.replace(pattern, (_, kept?: string) => kept ?? ''));

  const linesBefore = code.split('\n');
  const lines = stripped.split('\n');
  if (lines.length !== linesBefore.length) return stripped;
  return lines.filter((line, index) => line.trim() || !linesBefore[index]?.trim()).join('\n');
}
