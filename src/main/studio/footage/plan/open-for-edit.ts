// Finds the edit of a recording, or begins one.
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { openFootage, type OpenFootageOptions } from '../opening/open-footage.ts';
import { isEdlId, latestEdlFor, listEdls, loadEdl, saveEdl } from '../store/edl-store.ts';
import type { FootageCache } from '../store/footage-cache.ts';
import { newEdl } from '../store/new-edl.ts';

export interface OpenedFootage {
  edl: EDL;
  cache: FootageCache;
}

/** A recording that has taken the place of another has its own length and words, so it gets an edit of its own. */
async function currentEdit({ path, key }: FootageCache): Promise<EDL | null> {
  const latest = await latestEdlFor(path);
  return latest?.sources[0]?.bytes === key.bytes ? latest : null;
}

/** Rejects with a sentence for the user. */
export async function openForEdit(
  file: string,
  { fresh = false, ...options }: OpenFootageOptions & { fresh?: boolean } = {},
): Promise<OpenedFootage> {
  const cache = await openFootage(file, options);
  const edl = (fresh ? null : await currentEdit(cache)) ?? saveEdl(newEdl(cache));
  return { edl, cache };
}

/** The edit of that id. What is no id means the one that changed last. */
export async function edlFor(id: string): Promise<EDL | null> {
  return isEdlId(id) ? loadEdl(id) : ((await listEdls())[0] ?? null);
}
