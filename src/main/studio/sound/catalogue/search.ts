// Searches the free catalogue of openly licensed sound.
import { asList } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { readAnswer } from '../../../core/net/answers.ts';
import { type CatalogHit, parseHit } from './hits.ts';

const SEARCH_MS = 12 * SECOND_MS;
const LONGEST_QUERY = 200;
/** Not for commercial use. */
const NON_COMMERCIAL = /\bNC\b/i;

const BUSY = 'The free sound library is busy. Try again in a minute.';
export const UNREACHABLE = "The free sound library can't be reached right now.";
export const STOPPED = 'Stopped.';

export interface CatalogSearch {
  ok: boolean;
  results: CatalogHit[];
  /** A sentence for the user. */
  error?: string;
}

export interface CatalogOptions {
  pageSize?: number;
  /** Only what may be used commercially, unless this is false. */
  commercial?: boolean;
  category?: 'music' | 'sound_effect';
  minDurationSec?: number;
  signal?: AbortSignal;
}

const refused = (error: string): CatalogSearch => ({ ok: false, results: [], error });

/** Never rejects. */
export async function searchCatalog(query: string, options: CatalogOptions = {}): Promise<CatalogSearch> {
  const wanted = query.trim().slice(0, LONGEST_QUERY);
  if (!wanted) return { ok: true, results: [] };
  const { pageSize = 20, commercial = true, category, minDurationSec = 0, signal } = options;
  const asked = new URLSearchParams({
    q: wanted,
    ...(commercial && { license_type: 'commercial' }),
    ...(category && { category }),
    page_size: String(clamp(pageSize, 1, 50)),
    mature: 'false',
  });
  try {
    const response = await fetch(`${outsideAddress('soundCatalogue')}/v1/audio/?${asked}`, {
      headers: { Accept: 'application/json' },
      signal: eitherSignal(AbortSignal.timeout(SEARCH_MS), signal),
    });
    if (!response.ok) {
      await response.body?.cancel();
      return refused(response.status === 429 ? BUSY : UNREACHABLE);
    }
    const { results } = await readAnswer(response);
    const hits = asList(results)
      .map(parseHit)
      .filter((hit) => hit !== null);
    const fits = ({ durationSec, license }: CatalogHit) =>
      (durationSec === null || durationSec >= minDurationSec) &&
      !(commercial && NON_COMMERCIAL.test(license));
    return { ok: true, results: hits.filter(fits) };
  } catch {
    return refused(signal?.aborted ? STOPPED : UNREACHABLE);
  }
}
