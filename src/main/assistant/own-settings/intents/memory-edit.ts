// Whether a request asks to look at, change or tidy what Dorvane remembers.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { either } from '../../../../shared/text/phrases.ts';

const MAX_CHARS = 400;

const VERBS = either(
  're-?format|format|clean(?: (?:up|out|it up|it out|it|them up|them out|them))?|tidy',
  '(?:re-?)?organi[sz]e|sort|improve|re-?write|edit|fix|correct|update|restructure',
  'de-?dupe|de-?duplicate|merge|review|go through|show|list|view|open|read|read me',
);
const OWN_MEMORY = either("(?:my|your|the|dorvane'?s?) (?:saved )?memor(?:y|ies)");
const ELSEWHERE = either('(?:from|of|and) (?:chat(?: )?gpt|claude|gemini)');

const asks = lazy(() => {
  const toIt = String.raw`\b${VERBS}\b[^.!?]{0,40}\b${OWN_MEMORY}\b`;
  return new RegExp(String.raw`${toIt}(?!\s+${ELSEWHERE}\b)`, 'i');
});

export function memoryEditIntent(text: string): boolean {
  const request = text.trim();
  return request.length <= MAX_CHARS && !/\bimport\b/i.test(request) && asks().test(request);
}
