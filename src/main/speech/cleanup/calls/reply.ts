// Takes off what a model puts around its answer: thinking, a code fence, quotation marks.
import { looksLikeWrongScript } from '../../transcription/allowed-scripts.ts';

const THINKING_BLOCK = /<think>.*?<\/think>\s*/gs;
/** Some models begin inside the block, and only close it. */
const UNOPENED_THINKING = /^.*?<\/think>\s*/s;
const FENCE = '```';
const FENCED = /^```[\w-]*\r?\n(.*)```$/s;
const QUOTED = /^"(.+)"$/s;
const MARKED = /^<<<(.*)>>>$/s;

export function stripThinking(answer: string): string {
  return answer.replace(THINKING_BLOCK, '').replace(UNOPENED_THINKING, '');
}

/** A model may hand the text back between the markers that it was sent in. */
export function withoutMarkers(answer: string): string {
  return (MARKED.exec(answer.trim())?.[1] ?? answer).trim();
}

/** A fence or quotes stay when the text that was sent had them too. */
export function unwrapReply(reply: string, sent: string): string {
  const original = sent.trim();
  let text = withoutMarkers(stripThinking(reply));
  if (!original.startsWith(FENCE)) text = FENCED.exec(text)?.[1]?.trim() ?? text;
  if (!original.startsWith('"')) text = QUOTED.exec(text)?.[1] ?? text;
  return text;
}

/** The reply is in a script that the user does not dictate in, and the text that was sent is not. */
export function inAnotherScript(reply: string, sent: string): boolean {
  return looksLikeWrongScript(reply) && !looksLikeWrongScript(sent);
}
