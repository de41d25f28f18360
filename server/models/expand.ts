// Puts the prompt texts and the procedures in place of the placeholders in a chat call's messages.
import { replaceAtRoute, writeReference } from '../../src/main/core/routes/server-prompts.ts';
import { isRecord } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import type { PersonalTexts } from '../personal/instructions.ts';
import { type LibrarySkill, skillsText } from '../skills/skill-library.ts';

/** What is known of the user's manner. */
const PERSONAL_PLACEHOLDER = /<<dorvane:(persona|style)>>/g;
const SKILLS_PLACEHOLDER = /<<dorvane:skills>>/g;
const SKILL_PLACEHOLDER = /<<dorvane:skill:([a-z0-9._-]+)@\d+>>/g;

export function expandMessages(
  messages: readonly unknown[],
  { prompts, skills }: Pick<ServerContext, 'prompts' | 'skills'>,
  chosen: readonly LibrarySkill[],
  /** Without them, their placeholders expand to nothing. */
  personal?: PersonalTexts,
): { messages: unknown[]; missing: string[]; hasSkills: boolean } {
  const missing = new Set<string>();
  const chosenText = skillsText(chosen);
  let hasSkills = false;

  function putSkills(): string {
    hasSkills = chosen.length > 0;
    return chosenText;
  }

  function expandText(text: string): string {
    const withSkills = text
      .replace(SKILLS_PLACEHOLDER, putSkills)
      .replace(SKILL_PLACEHOLDER, (_placeholder, id: string) => {
        return skills.get(id)?.text ?? '(The library no longer has this procedure.)';
      });
    const withPrompts = replaceAtRoute(withSkills, (reference, placeholder) => {
      const name = writeReference(reference);
      if (!prompts.has(name)) missing.add(name);
      return prompts.get(name) ?? placeholder;
    });
    // Last, so that no placeholder within the user's own words is ever expanded.
    return withPrompts.replace(PERSONAL_PLACEHOLDER, (_placeholder, name: keyof PersonalTexts) => {
      return personal?.[name]() ?? '';
    });
  }

  /** A message's content is a text, or a list of parts of which some are text. */
  function expand(item: unknown): unknown {
    if (!isRecord(item)) return item;
    if (typeof item.text === 'string') return { ...item, text: expandText(item.text) };
    if (typeof item.content === 'string') return { ...item, content: expandText(item.content) };
    return Array.isArray(item.content) ? { ...item, content: item.content.map(expand) } : item;
  }

  return { messages: messages.map(expand), missing: [...missing], hasSkills };
}
