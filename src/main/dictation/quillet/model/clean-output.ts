// Models fence, greet and explain although they are told not to, and what Quillet types goes straight into a file.
import { either, openingWords } from '../../../../shared/text/phrases.ts';
import { trimBothOf } from '../../../../shared/text/spacing.ts';
import type { CommentStyle } from '../project/languages.ts';
import { stripComments } from './strip-comments.ts';

/** Only a line can open it: code may hold three backticks in a string. */
const FIRST_FENCED_BLOCK = /(?<![^\n])[ \t]*```[^`\n]*(?=\n)([^]*?)(?:\n```|$)/;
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
const ABOUT_THE_TEXT = either(
  'changes?|adjust\\w*|edit\\w*|tweak\\w*|revis\\w*|rewrit\\w*|versions?|drafts?|shorter|longer|tone|helps?|works?|expand\\w*|else',
);
const GREETING = new RegExp(
  String.raw`^(?:${either("here'?s|here is|here are|below is")}\b.*:[ \t]*|${either('sure|certainly|of course|okay')}[,!.]\s*(?:${PRESENTS}\b.*)?)\n+`,
  'i',
);
const CLOSING_OFFER = new RegExp(
  String.raw`\n(?:i hope this (?:helps|works)\b|${either("let me know|feel free|would you like|if you'?d like|if you would like")}\b.*\b${ABOUT_THE_TEXT}\b).*$`,
  'i',
);

function withLineFeeds(text: string): string {
  return text.replaceAll('\r\n', '\n');
}

function stripFences(text: string): string {
  return FIRST_FENCED_BLOCK.exec(text)?.[1] ?? text.replace(LOOSE_FENCES, '');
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

export function cleanWritingOutput(answer: string): string {
  const text = withLineFeeds(answer).trim();
  const fenced = WHOLLY_FENCED.exec(text)?.[1];
  const unfenced = fenced === undefined || /^```/m.test(fenced) ? text : fenced.trim();
  return unfenced.replace(GREETING, '').replace(CLOSING_OFFER, '').trim();
}
