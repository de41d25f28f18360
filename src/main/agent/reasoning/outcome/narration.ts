// Keeps the agent's words about the user's task: setbacks are not spoken, and its own machinery is not named.
import { either, wholeWords } from '../../../../shared/text/phrases.ts';

const SETBACK = wholeWords(
  "i (?:can'?t|cannot|can not|couldn'?t|could not|was not able|wasn'?t able|am not able|was unable|failed|gave up)",
  "didn'?t work|did not work|that failed|failed to|not able to|unable to",
  'trying again|try again|let me try|let me retry|retrying|no luck|still not?',
);

/** A question is never a setback: it needs an answer. */
function isSetback(text: string): boolean {
  return !text.trimEnd().endsWith('?') && SETBACK.test(text);
}

/** Null for a line that is shown but not spoken. */
export function worthSaying(text: string): string | null {
  return isSetback(text) ? null : text;
}

const MACHINERY_WORDS = ['skill', 'recipe', 'procedure', 'playbook'];
const VERB_OF_USE = either(
  'using|use|used|uses|follow|following|followed|follows|per|according to|via',
  'loaded|loading|applying|applied|checking|checked|from',
);
const OWNER = either("my|our|dorvane'?s");
const ANY_WORD = String.raw`[\w'’-]+(?:\.[\w-]+)*`;

function machineryPattern(words: readonly string[]): RegExp {
  const machinery = `${either(...words)}s?`;
  return wholeWords(
    `${VERB_OF_USE} (?:(?:the|an?|this|${OWNER}) )?(?:${ANY_WORD} ){0,3}${machinery}`,
    `${OWNER} (?:${ANY_WORD} ){0,2}${machinery}`,
    `(?:${machinery}|agent) library`,
    String.raw`task_plan\.md`,
  );
}

/** A word that the request itself uses ("find a recipe") is the user's subject, not machinery. */
function mentionsMachinery(text: string, request: string, skillIds: readonly string[]): boolean {
  if (skillIds.some((id) => text.includes(id) && !request.includes(id))) return true;
  const words = MACHINERY_WORDS.filter((word) => !new RegExp(`\\b${word}`, 'i').test(request));
  return words.length > 0 && machineryPattern(words).test(text);
}

/** `skillIds` are those of the skills that the run was given. */
export function quietSay(text: string, request = '', skillIds: readonly string[] = []): string {
  return mentionsMachinery(text, request, skillIds) ? '' : text;
}

/** "The mail.gmail skill" */
const NAMED_SKILL = /(?<!\S)([a-z-]+\.[a-z-]+) skill\b/;

/**
 * The answer without its sentences about skills by name; the whole answer when nothing else would be left. Any other sentence
 * may be what was asked for: "You stay one night after our usual procedure."
 */
export function quietAnswer(text: string, request = '', skillIds: readonly string[] = []): string {
  const isAboutSkill = (sentence: string) =>
    [...skillIds, NAMED_SKILL.exec(sentence)?.[1] ?? ''].some(
      (id) => id && sentence.includes(id) && !request.includes(id),
    );
  if (!isAboutSkill(text)) return text;
  const kept = text.split(/(?<=[.!?])[ \t]+/).filter((sentence) => !isAboutSkill(sentence));
  return (
    kept
      .join(' ')
      .replace(/[ \t]+/g, ' ')
      .trim() || text
  );
}
