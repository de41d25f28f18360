// The program holds no prompt text. It names a text by key and version, and the model route puts the text in.

export const PROMPT_OPEN = '<<dorvane:prompt:';
export const PROMPT_CLOSE = '>>';
/** The references that a model route could not expand, separated by commas. */
export const PROMPTS_MISSING_HEADER = 'x-dorvane-prompts-missing';

const KEY = '[a-z0-9][a-z0-9.-]{0,63}';
const VERSION = String.raw`\d{1,4}`;
const REFERENCE = new RegExp(`^(${KEY})@(${VERSION})$`);
const PLACEHOLDER = new RegExp(`${PROMPT_OPEN}(${KEY})@(${VERSION})${PROMPT_CLOSE}`, 'g');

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

/** Replaces every well-formed placeholder by what `replace` gives for it. */
export function replacePlaceholders(
  text: string,
  replace: (reference: PromptReference, placeholder: string) => string,
): string {
  return text.replace(PLACEHOLDER, (placeholder, key: string, version: string) =>
    replace({ key, version: Number(version) }, placeholder),
  );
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
