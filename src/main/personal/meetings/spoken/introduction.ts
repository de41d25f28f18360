// "That's Dana, our designer": who somebody in the call is, as the user says it.
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';

const MAX_CHARS = 120;
const MAX_ROLE_CHARS = 40;

const LEAD = String.raw`\b(?:[Tt]hat'?s|[Tt]his is|[Ii]t'?s)`;
const NAME = String.raw`(?<realName>\p{Lu}[\p{L}'-]+(?: \p{Lu}[\p{L}'-]+)?)`;
const ROLE = `(?<role>[^,.;]{2,${MAX_ROLE_CHARS}})`;

/** In order. "This is Lena Park" is a whole name, and not a Lena whose role is "Park". */
const SHAPES = [
  new RegExp(`${LEAD} ${NAME}$`, 'u'),
  new RegExp(`${LEAD} ${NAME}(?: ?[,—-] ?| )${ROLE}`, 'u'),
  new RegExp(String.raw`(?<displayName>[\p{L}\p{N}._-]{2,30}) is ${NAME}(?: ?[,—-]? ?${ROLE})?`, 'u'),
];

const PRONOUN = /^(?:he|she|they|it|we|you|i|him|her|them|us|me)$/i;
const BEFORE_ROLE = [
  /^(?:who|she|he|they) /i,
  /^(?:is|runs|leads|does|heads|handles|works on|looks after) /i,
  /^(?:the|our|a|an) /i,
];

export interface Introduction {
  /** The name that the call shows; may be empty. */
  displayName: string;
  realName: string;
  /** May be empty. */
  role: string;
}

function tidyRole(role: string): string {
  const tidy = BEFORE_ROLE.reduce((text, word) => text.replace(word, '').trim(), role.trim());
  return tidy.length > MAX_ROLE_CHARS ? '' : upperFirst(tidy);
}

export function parseIntroduction(text: string): Introduction | null {
  const said = collapseSpaces(text).replaceAll('’', "'");
  if (!said || said.length > MAX_CHARS) return null;
  const words = said.replace(/[\s.!?,;:]+$/, '');
  for (const shape of SHAPES) {
    const { displayName = '', realName = '', role = '' } = shape.exec(words)?.groups ?? {};
    if (realName && !PRONOUN.test(realName))
      return { displayName: displayName.trim(), realName, role: tidyRole(role) };
  }
  return null;
}
