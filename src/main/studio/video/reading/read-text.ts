// Reads a text of any length into facts: a short one by rule, a long one once it has been thinned out.
import { countMatches } from '../../../../shared/text/strings.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { factsFromText } from '../facts/from-text.ts';
import { BUDGET } from '../model/budget.ts';
import { densestChunks, prefilter } from './prefilter.ts';

/** A text of more words is thinned out, and read by a model when it is still longer. */
export const DIGEST_WORD_THRESHOLD = 1500;

export interface TextToRead {
  text: string;
  title?: string;
}

/** `chunks` are for a model to read: the richest, so that the main process is not sent the rest. */
export type ReadText =
  | { facts: Fact[]; chunks?: undefined }
  | { facts?: undefined; chunks: string[]; dropped: number };

const isShort = (words: number) => words <= DIGEST_WORD_THRESHOLD;

export function readText({ text, title }: TextToRead): ReadText {
  if (isShort(countMatches(text, /\S+/g))) return { facts: factsFromText(text, { title }) };
  const left = prefilter(text);
  if (isShort(left.words)) return { facts: factsFromText(left.text, { title }) };
  const chunks = densestChunks(left.chunks, BUDGET.digestChunks);
  return { chunks, dropped: left.chunks.length - chunks.length };
}
