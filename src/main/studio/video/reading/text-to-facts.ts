// Reads a text of any length into facts: by rule where that will do, else with a model.
import type { Fact } from '../../../../shared/video/fact.ts';
import { digestChunks, type DigestOptions } from './digest.ts';
import { readTextAside } from './facts-worker.ts';

export interface TextFacts {
  facts: Fact[];
  /** Whether a model read it. */
  digested: boolean;
}

export async function textToFacts(
  text: string,
  { title, ...options }: DigestOptions & { title?: string } = {},
): Promise<TextFacts> {
  const read = await readTextAside({ text, title });
  if (read.facts) return { facts: read.facts, digested: false };
  const { chunks, dropped } = read;
  return { facts: await digestChunks(chunks, { ...options, dropped }), digested: true };
}
