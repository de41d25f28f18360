// Measures any sound, and remembers the answer for a while.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { type Features, STEADY_BEAT } from '../analysis/features.ts';
import { measureFile } from '../measuring/measure-file.ts';
import { isWebAddress, measureUrl } from '../measuring/measure-url.ts';

const KEEP_MS = 30 * MINUTE_MS;
const MOST_KEPT = 300;

const answers = new Map<string, { features: Features; at: number }>();

async function remembered(key: string, measure: () => Promise<Features>): Promise<Features> {
  const known = answers.get(key);
  if (known && Date.now() - known.at < KEEP_MS) return known.features;
  const features = await measure();
  setKeepingLast(answers, key, { features, at: Date.now() }, MOST_KEPT);
  return features;
}

/** Of a file or a web address. Rejects with a short reason for the user. */
export async function measure(pathOrUrl: string, signal?: AbortSignal): Promise<Features> {
  if (isWebAddress(pathOrUrl)) return remembered(pathOrUrl, () => measureUrl(pathOrUrl, signal));
  const file = resolvePath(pathOrUrl);
  const refusal = refuse(file);
  if (refusal) throw new Error(refusal);
  const facts = statOrNull(file);
  if (!facts?.isFile()) throw new Error(`no such file: ${file}`);
  // A mix that was saved again is another sound.
  return remembered(`${file}|${facts.size}|${facts.mtimeMs}`, () => measureFile(file, signal));
}

export async function keepsTime(path: string, signal?: AbortSignal): Promise<boolean> {
  return (await measure(path, signal)).bpmConfidence >= STEADY_BEAT;
}
