// Reads a dictation for a request to Quillet: its name, "code", or a snippet phrase.
import { either, joinedPattern, wholeWords } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { WORD_END, wordSet } from '../../../../shared/text/word-sets.ts';

export type SnippetCue =
  | { kind: 'snippet-use'; name: string }
  | { kind: 'snippet-delete'; name: string }
  | { kind: 'snippet-save'; name: string; body: string };

/** A strong cue can only be meant for Quillet. */
export type QuilletCue = { kind: 'none' } | { kind: 'code'; body: string; strong: boolean } | SnippetCue;

const MAX_NAME_WORDS = 6;

const AUXILIARIES = wordSet(
  `is was are were am be been being has have had will would should shall can could may might must does did do
   isn't wasn't aren't weren't doesn't didn't won't can't couldn't shouldn't hasn't haven't wouldn't`,
);
/** After "code", these make it talk about code: "code review", "code looks fine". */
const COMPOUND_WORDS = wordSet(
  `review reviews reviewer reviewers reviewing base bases quality coverage freeze owner owners style golf switching
   smell smells name names word words red blue black as like though honestly well anyway of for from in on at to
   into and or but so because that's thats which who i we you he she they it's its here there wise monkey monkeys
   camp school academy editor change changes sample samples examples completion completions signing page pages path
   paths section sections block blocks generation generator comments comment debt cleanup readability ownership
   breaks broke broken works worked working compiles compiled runs ran failed fails crashes crashed looks looked
   seems seemed needs needed got gets`,
);

const SPELLED_NAME = String.raw`quillet|quill[\s-]+it`;
const NAME = `(?:${SPELLED_NAME}|quillette|كويليت)`;
const START = String.raw`^\s*(?:(?:hey|ok|okay)\s+dorvane[,.\s]*)?`;
const PAUSE = '[,.:;!-]';
const END = String.raw`[.!]?\s*$`;

const NAME_FIRST = joinedPattern(START, NAME, WORD_END);
const NAME_LAST = joinedPattern(String.raw`[\s,.:;!?،؟-]`, NAME, END);
const CODE_AND_PAUSE = joinedPattern(START, String.raw`code\s*`, PAUSE);
const CODE_FIRST = joinedPattern(
  START,
  String.raw`(?:${either('please|can you|could you')}\s+)?code\s+(?:(?:me|up|out)\b)?`,
);
const CODE_IT_LAST = joinedPattern(
  String.raw`[\s,.:;!?،؟](?:and\s+)?(?:please\s+)?code\s+(?:it|this|that)(?:,?\s+${either('up|please|for me')})*`,
  END,
);
const CODE_LAST = joinedPattern(String.raw`[,;:.]\s*code`, END);
const TAIL_BLOCKER = wholeWords(
  `${either(
    'the|this|that|my|your|our|their|his|her|its|some|any|more|of|a',
    'new|old|source|same|own|whole|bad|good|clean|legacy|broken',
  )} code (?:it|this|that)`,
);

const SNIPPET_HEAD = joinedPattern(
  START,
  String.raw`(?:please\s+)?(?:(save|make|create|add|new|keep|delete|remove|forget)\s+)?`,
  String.raw`(?:(?:a|the|my|this(?:\s+as)?(?:\s+a)?)\s+)?(?:${SPELLED_NAME}|code)\s+snippets?\b`,
  String.raw`\s*${PAUSE}*\s*(?:(?:called|named)\s+)?`,
);
const DELETING = /^(?:delete|remove|forget)$/i;
const AFTER_THE_NAME = /[:;]|\s-\s|[,.]\s|\s(?:as|is|that|which|equals|for)\s/i;

function wordsOf(text: string): string[] {
  return splitWords(
    text
      .toLowerCase()
      .replaceAll('’', "'")
      .replace(/[^\p{L}\p{N}'\s-]+/gu, ' '),
  );
}

function tidyBody(text: string): string {
  return text.replace(/^[\s,،.:;!-]+/, '').trimEnd();
}

function readsAsRequest(text: string): boolean {
  const words = wordsOf(text);
  const [first] = words;
  return (
    first !== undefined &&
    !COMPOUND_WORDS.has(first) &&
    !words.slice(0, 3).some((word) => AUXILIARIES.has(word))
  );
}

/** Empty when the words do not read as a name. */
function snippetName(said: string): string {
  const name = collapseSpaces(trimEndOf(said.trim().replace(/^["'“”‘’]+/, ''), /["'“”‘’.,;:!?]/));
  const words = wordsOf(name);
  const [first] = words;
  const isUsable =
    first !== undefined &&
    words.length <= MAX_NAME_WORDS &&
    !AUXILIARIES.has(first) &&
    !COMPOUND_WORDS.has(first);
  return isUsable ? name : '';
}

function readSnippetPhrase(text: string): SnippetCue | null {
  const [head, verb = ''] = SNIPPET_HEAD.exec(text) ?? [];
  if (!head) return null;
  const rest = text.slice(head.length).trim();
  const wholeName = snippetName(rest);
  if (DELETING.test(verb)) return wholeName ? { kind: 'snippet-delete', name: wholeName } : null;

  const separator = AFTER_THE_NAME.exec(rest);
  if (separator) {
    const name = snippetName(rest.slice(0, separator.index));
    const body = tidyBody(rest.slice(separator.index + separator[0].length));
    if (name && body) return { kind: 'snippet-save', name, body };
  }
  return wholeName && !verb ? { kind: 'snippet-use', name: wholeName } : null;
}

function after(cue: RegExp, text: string): string {
  return cue.test(text) ? tidyBody(text.replace(cue, '')) : '';
}

function before(cue: RegExp, text: string): string {
  const at = text.search(cue);
  return at > 0 ? trimEndOf(tidyBody(text.slice(0, at)), /[\s,،.:;-]/) : '';
}

function ifRequest(body: string): string {
  return readsAsRequest(body) ? body : '';
}

/** In the order in which they are tried. Each gives the request, or the empty text. */
const CODE_CUES: readonly { strong: boolean; read: (text: string) => string }[] = [
  { strong: true, read: (text) => after(NAME_FIRST, text) },
  { strong: true, read: (text) => before(NAME_LAST, text) },
  { strong: true, read: (text) => ifRequest(after(CODE_AND_PAUSE, text)) },
  { strong: false, read: (text) => ifRequest(after(CODE_FIRST, text)) },
  { strong: true, read: (text) => (TAIL_BLOCKER.test(text) ? '' : before(CODE_IT_LAST, text)) },
  { strong: false, read: (text) => before(CODE_LAST, text) },
];

export function readQuilletCue(dictated: string): QuilletCue {
  const text = dictated.trim();
  const snippet = readSnippetPhrase(text);
  if (snippet) return snippet;
  for (const { strong, read } of CODE_CUES) {
    const body = read(text);
    if (body) return { kind: 'code', body, strong };
  }
  return { kind: 'none' };
}

export function saidQuilletName(text: string): boolean {
  return NAME_FIRST.test(text) || text.trim().search(NAME_LAST) > 0;
}
