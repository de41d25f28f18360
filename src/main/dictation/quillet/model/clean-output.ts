// Models fence, greet and explain although they are told not to, and what Quillet types goes straight into a file.
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { plainWords } from '../../../../shared/text/letters.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { CommentStyle } from '../project/languages.ts';
import { stripComments } from './strip-comments.ts';

/**
 * Only a line can open it: code may hold three backticks in a string. Deeper in than where it was opened, they belong to the
 * code.
 */
const FIRST_FENCED_BLOCK = /(?<![^\n])(?<indent>[ \t]*)```[^`\n]*(?=\n)(?<code>[^]*?)(?:\n\k<indent>?```|$)/;
const LOOSE_FENCES = /^```.*\n?|\n```\s*$/g;
const WHOLLY_FENCED = /^```[^`\n]*\n([^]*?)```$/;

const PROSE_OPENER = openingWords(
  "here'?s|here is|here are|sure|certainly|of course|below|the following|okay|ok|alright",
  "this (?:code|component|function|snippet)|i(?:'?ve| have)? (?:created|written|added)",
);
const PROSE_CLOSER = openingWords(
  'this (?:code|component|function|snippet|will|creates|renders|defines|uses|implementation)',
  'the (?:above|code|component|function)|(?:notes?|explanation|usage)(?=:)',
  'you can|feel free|let me know|hope this|in this (?:code|example)',
);

const ENDS_LIKE_CODE = /[;{}()=<>]$/;
/** "ok = True", "ok, err := f()", "below.append(x)", "notes: []". */
const STARTS_LIKE_CODE = /^\w+(?:\s*,\s*\w+)*\s*(?:[-+*/|&:?]*=|<-)|^\w+(?:\.\w|[([])|^[a-z]\w*:/;

/** The user's own text can begin with "Okay." or end with "Let me know by Friday", so more must show the model. */
const PRESENTS = either("here'?s|here|below is|i'?ve|i have");
const GREETING = new RegExp(
  String.raw`^(?:${either("here'?s|here is|here are|below is")}\b.*:[ \t]*|${either('sure|certainly|of course|okay')}[,!.]\s*(?:${PRESENTS}\b.*|.*:[ \t]*)?)\n+`,
  'i',
);
const OFFER = openingWords("let me know|feel free|would you like|if you'?d like|if you would like");
const GOOD_WISH = openingWords('i hope this (?:helps|works)');
/** What can be done to a text. */
const TEXT_WORK = wordSet(`
  adapt add adjust adjusted adjustment adjustments casual change changed changes condense draft drafts edit
  edited edits expand formal format friendlier informal length longer polish polite professional rephrase revise revised
  revision revisions reword rewrite rewritten shorten shorter simpler simplify style tone translate translated translation
  tweak tweaked tweaks version versions warmer wording`);
/** What else an offer says. "Would you like me to make it more formal?" speaks of nothing but the text. */
const OFFERING = wordSet(`
  a also an and another any anything be can could d detail details different do else email feel for free further happy have
  help i if in into is it kind know let letter like ll made make me message more my need needed of or other reply s some
  something text that the these this to want with would write you your`);

function withLineFeeds(text: string): string {
  return text.replaceAll('\r\n', '\n');
}

function stripFences(text: string): string {
  return FIRST_FENCED_BLOCK.exec(text)?.groups?.code ?? text.replace(LOOSE_FENCES, '');
}

function dropProse(text: string): string {
  const lines = text.split('\n');
  const trimmed = lines.map((line) => line.trim());
  const first = trimmed.findIndex(
    (line) => line && (!PROSE_OPENER.test(line) || ENDS_LIKE_CODE.test(line) || STARTS_LIKE_CODE.test(line)),
  );
  const last = trimmed.findLastIndex(
    (line) => line && (!PROSE_CLOSER.test(line) || STARTS_LIKE_CODE.test(line)),
  );
  return first < 0 ? '' : lines.slice(first, last + 1).join('\n');
}

/** Empty when the answer held no code. */
export function cleanCodeOutput(answer: string, style: CommentStyle): string {
  const code = stripComments(dropProse(stripFences(withLineFeeds(answer))), style);
  const lines = code.split('\n').map((line) => line.trimEnd());
  return trimBothOf(lines.join('\n').replace(/\n{3,}/g, '\n\n'), /\n/);
}

/** Not "Let me know if Tuesday works.", which ends a letter. */
function isClosingOffer(line: string): boolean {
  if (GOOD_WISH.test(line)) return true;
  const words = splitWords(plainWords(line));
  return (
    OFFER.test(line) &&
    words.some((word) => TEXT_WORK.has(word)) &&
    words.every((word) => TEXT_WORK.has(word) || OFFERING.has(word))
  );
}

/** `material` is the selected text that the answer takes the place of. Its lines are the user's, whatever they say. */
export function cleanWritingOutput(answer: string, material = ''): string {
  const text = withLineFeeds(answer).trim();
  const fenced = WHOLLY_FENCED.exec(text)?.[1];
  const unfenced = fenced === undefined || /^```/m.test(fenced) ? text : fenced.trim();
  const own = plainWords(material);
  const isOwn = (line: string) => own.includes(plainWords(line));

  const greeting = GREETING.exec(unfenced)?.[0] ?? '';
  const body = isOwn(greeting) ? unfenced : unfenced.slice(greeting.length);
  const lastLine = body.slice(body.lastIndexOf('\n') + 1);
  const isOffer = lastLine !== body && isClosingOffer(lastLine) && !isOwn(lastLine);
  return (isOffer ? body.slice(0, -lastLine.length) : body).trim();
}
