// What may be stored in the user's lists. The error is a sentence for the user.
import { splitWords, collapseSpaces } from '../../../../shared/text/strings.ts';
import { refuse, type Parsed } from '../catalogue/entry.ts';

const TERM = { chars: 60, words: 6 };
const TRIGGER_CHARS = 80;
const SNIPPET_CHARS = 5000;
const FACT_CHARS = 500;

export function checkTerm(text: string): Parsed<string> {
  const term = collapseSpaces(text);
  if (!term) return refuse('Say the word or name to add.');
  if (term.length > TERM.chars || splitWords(term).length > TERM.words)
    return refuse('A dictionary entry is a word, a name or a short phrase — six words at most.');
  return /[\p{L}\p{N}]/u.test(term) ? { ok: true, value: term } : refuse(`"${term}" has no letters in it.`);
}

export function checkSnippet(
  phrase: string,
  text: string,
): { ok: true; trigger: string; text: string } | { ok: false; error: string } {
  const trigger = collapseSpaces(phrase);
  if (!trigger) return refuse('A snippet needs a phrase to say.');
  if (trigger.length > TRIGGER_CHARS)
    return refuse(`The phrase to say is at most ${TRIGGER_CHARS} characters.`);
  if (!text.trim()) return refuse('A snippet needs the text it types.');
  if (text.length > SNIPPET_CHARS) return refuse("A snippet's text is at most 5,000 characters.");
  return { ok: true, trigger, text };
}

export function checkFact(text: string): Parsed<string> {
  const fact = collapseSpaces(text);
  if (!fact) return refuse('Say what to remember.');
  return fact.length > FACT_CHARS
    ? refuse(`One thing at a time — a fact is at most ${FACT_CHARS} characters.`)
    : { ok: true, value: fact };
}
