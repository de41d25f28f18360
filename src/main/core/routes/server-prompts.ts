// The program holds no prompt text. It names a text by key and version, and the model route puts the text in.
//
// A page, a file or a mail may hold such a placeholder too, which must stay text. So inside this process the
// program's own carry a mark that nothing outside knows, and `forRoute` lets only those out as placeholders.
import { randomBytes } from 'node:crypto';

const PROCESS_MARK = randomBytes(6).toString('hex');
const OPEN = '<<dorvane:';
const OWN_OPEN = `${OPEN}${PROCESS_MARK}:`;
const ANY_OPEN = new RegExp(`<<\\s*dorvane:(${PROCESS_MARK}:)?`, 'gi');
const HARMLESS_OPEN = '<< dorvane:';

/** Of a placeholder that the program wrote, inside this process. */
export const PROMPT_OPEN = `${OWN_OPEN}prompt:`;
export const PROMPT_CLOSE = '>>';
/** The references that a model route could not expand, separated by commas. */
export const PROMPTS_MISSING_HEADER = 'x-dorvane-prompts-missing';

const KEY = '[a-z0-9][a-z0-9.-]{0,63}';
const VERSION = String.raw`\d{1,4}`;
const REFERENCE = new RegExp(`^(${KEY})@(${VERSION})$`);
const PLACEHOLDER = new RegExp(`${PROMPT_OPEN}(${KEY})@(${VERSION})${PROMPT_CLOSE}`, 'g');
const ROUTE_PLACEHOLDER = new RegExp(`${OPEN}prompt:(${KEY})@(${VERSION})${PROMPT_CLOSE}`, 'g');

export interface PromptReference {
  key: string;
  version: number;
}

const requested = new Set<string>();

/** The placeholder of a prompt in `server/prompts`. Modules call this once per prompt, as they load. */
export function serverPrompt(key: string, version: number): string {
  requested.add(`${key}@${version}`);
  return promptPlaceholder({ key, version });
}

/** Every reference made through `serverPrompt`, each written key@version. */
export function requestedPrompts(): string[] {
  return [...requested];
}

/** The placeholder alone, not entered among the requested prompts. */
export function promptPlaceholder(reference: PromptReference): string {
  return `${PROMPT_OPEN}${writeReference(reference)}${PROMPT_CLOSE}`;
}

export function writeReference({ key, version }: PromptReference): string {
  return `${key}@${version}`;
}

export function readReference(text: string): PromptReference | null {
  const [, key, version] = REFERENCE.exec(text) ?? [];
  return key && version ? { key, version: Number(version) } : null;
}

/** The placeholder of another text that the model route puts in, such as "skills". */
export function routeSentinel(name: string): string {
  return `${OWN_OPEN}${name}${PROMPT_CLOSE}`;
}

/** What leaves for a model route: the program's own placeholders as it reads them, and no others. */
export function forRoute(text: string): string {
  return text.replace(ANY_OPEN, (_open, mark?: string) => (mark ? OPEN : HARMLESS_OPEN));
}

/** Kept beside stored text, so that its placeholders are known again in a later process. */
export const placeholderMark = PROCESS_MARK;

export function withMarkRenewed(text: string, storedMark: unknown): string {
  const isMark = typeof storedMark === 'string' && storedMark.length === PROCESS_MARK.length;
  return isMark ? text.replaceAll(`${OPEN}${storedMark}:`, OWN_OPEN) : text;
}

type Replacement = (reference: PromptReference, placeholder: string) => string;

function replaceEach(pattern: RegExp, text: string, replace: Replacement): string {
  return text.replace(pattern, (placeholder, key: string, version: string) =>
    replace({ key, version: Number(version) }, placeholder),
  );
}

/** Replaces every well-formed placeholder of the program's own by what `replace` gives for it. */
export function replacePlaceholders(text: string, replace: Replacement): string {
  return replaceEach(PLACEHOLDER, text, replace);
}

/** The same for a text that has arrived at the model route. */
export function replaceAtRoute(text: string, replace: Replacement): string {
  return replaceEach(ROUTE_PLACEHOLDER, text, replace);
}

export function hasServerPrompt(text: string): boolean {
  return text.includes(PROMPT_OPEN);
}

export function promptsMissing(responseHeaders: Pick<Headers, 'get'>): string {
  return responseHeaders.get(PROMPTS_MISSING_HEADER)?.trim() ?? '';
}

export function withoutServerPrompts(text: string): string {
  let kept = '';
  let from = 0;
  for (;;) {
    const open = text.indexOf(PROMPT_OPEN, from);
    const close = open < 0 ? -1 : text.indexOf(PROMPT_CLOSE, open + PROMPT_OPEN.length);
    if (close < 0) break;
    kept += text.slice(from, open);
    from = close + PROMPT_CLOSE.length;
  }
  return (kept + text.slice(from)).replace(/\n{3,}/g, '\n\n').trim();
}
