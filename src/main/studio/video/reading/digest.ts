// Has a model turn the richest parts of a long source into facts.
import type { Fact } from '../../../../shared/video/fact.ts';
import { parseFactLines } from '../facts/fact-lines.ts';
import { dedupeFacts, renumber } from '../facts/fact-lists.ts';
import { CAPS, defaultAsk, TEMPERATURE, type Ask } from '../model/ask.ts';
import { digestSystem } from '../model/prompts.ts';
import { BUDGET } from '../model/budget.ts';
import { BudgetError, meter, type Telemetry } from '../model/telemetry.ts';
import { densestChunks } from './prefilter.ts';

const CONCURRENCY = 3;
const MAX_META_FACTS = 4;

export interface DigestOptions {
  ask?: Ask;
  signal?: AbortSignal;
  telemetry?: Telemetry;
  /** How many calls run at once. */
  concurrency?: number;
  /** Chunks that were left out before. */
  dropped?: number;
}

/** What the source is comes first, and is told only a few times. */
function reduceFacts(facts: readonly Fact[]): Fact[] {
  const distinct = dedupeFacts(facts);
  const meta = distinct.filter(({ kind }) => kind === 'meta').slice(0, MAX_META_FACTS);
  return renumber([...meta, ...distinct.filter(({ kind }) => kind !== 'meta')]);
}

/** No facts when the call failed, was refused, or answered with prose. */
async function factsOf(
  chunk: string,
  { ask = defaultAsk, signal, telemetry }: DigestOptions,
): Promise<Fact[]> {
  try {
    const reply = await meter(telemetry, 'digest', () =>
      ask({
        system: digestSystem(),
        user: `SOURCE:\n${chunk}`,
        maxTokens: CAPS.digest,
        temperature: TEMPERATURE.digest,
        label: 'video.digest',
        signal,
      }),
    );
    return reply.ok ? parseFactLines(reply.text) : [];
  } catch (error) {
    if (error instanceof BudgetError) return [];
    throw error;
  }
}

/** Throws a sentence for the user when no part gave any facts. */
export async function digestChunks(chunks: readonly string[], options: DigestOptions): Promise<Fact[]> {
  const { signal, telemetry, concurrency = CONCURRENCY, dropped = 0 } = options;
  const kept = densestChunks(chunks, BUDGET.digestChunks);
  const leftOut = dropped + chunks.length - kept.length;
  if (telemetry && leftOut > 0) telemetry.droppedChunks = leftOut;

  const results = kept.map((): Fact[] => []);
  const failed: number[] = [];
  const read = async (at: number) => {
    const facts = await factsOf(kept[at] ?? '', options);
    if (facts.length === 0) failed.push(at);
    results[at] = facts;
  };
  let next = 0;
  const work = async () => {
    while (next < kept.length && !signal?.aborted) await read(next++);
  };
  await Promise.all(Array.from({ length: Math.min(concurrency, kept.length) }, work));

  const [firstFailed] = failed;
  if (firstFailed !== undefined && !signal?.aborted) await read(firstFailed);
  const facts = reduceFacts(results.flat());
  if (facts.length === 0) throw new Error('the document could not be read into facts');
  return facts;
}
