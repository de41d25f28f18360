// Reads a text of any length into facts: a short one by rule, a long one once it has been thinned out.
import { countMatches } from '../../../../shared/text/strings.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { factsFromText } from '../facts/from-text.ts';
import { prefilter } from './prefilter.ts';

/** A text of more words is thinned out, and read by a model when it is still longer. */
export const DIGEST_WORD_THRESHOLD = 1500;

export interface TextToRead {
  text: string;
  title?: string;
}

/** `chunks` are for a model to read. */
export type ReadText = { facts: Fact[]; chunks?: undefined } | { facts?: undefined; chunks: string[] };

const isShort = (words: number) => words <= DIGEST_WORD_THRESHOLD;

export function readText({ text, title }: TextToRead): ReadText {
  if (isShort(countMatches(text, /\S+/g))) return { facts: factsFromText(text, { title }) };
  const left = prefilter(text);
  return isShort(left.words) ? { facts: factsFromText(left.text, { title }) } : { chunks: left.chunks };
}
