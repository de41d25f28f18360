// Puts the prompt texts in place of the placeholders in a chat call's messages.
import { replaceAtRoute, writeReference } from '../../src/main/core/routes/server-prompts.ts';
import { isRecord } from '../../src/shared/basics/records.ts';
import type { PromptLibrary } from './prompt-library.ts';

/** Texts that a server may hold about the user. This one holds none, so they expand to nothing. */
const PERSONAL_PLACEHOLDER = /<<dorvane:(?:persona|style|skills|skill:[^<>\s]+)>>/g;

export function expandMessages(
  messages: readonly unknown[],
  prompts: PromptLibrary,
): { messages: unknown[]; missing: string[] } {
  const missing = new Set<string>();

  function expandText(text: string): string {
    return replaceAtRoute(text.replace(PERSONAL_PLACEHOLDER, ''), (reference, placeholder) => {
      const name = writeReference(reference);
      if (!prompts.has(name)) missing.add(name);
      return prompts.get(name) ?? placeholder;
    });
  }

  /** A message's content is a text, or a list of parts of which some are text. */
  function expand(item: unknown): unknown {
    if (!isRecord(item)) return item;
    if (typeof item.text === 'string') return { ...item, text: expandText(item.text) };
    if (typeof item.content === 'string') return { ...item, content: expandText(item.content) };
    return Array.isArray(item.content) ? { ...item, content: item.content.map(expand) } : item;
  }

  return { messages: messages.map(expand), missing: [...missing] };
}
