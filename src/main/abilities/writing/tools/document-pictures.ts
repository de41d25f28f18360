// Reads the pictures that a document is to show, from the user's files.
import { readFile, stat } from 'node:fs/promises';
import { dirname, isAbsolute, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { imageSize } from 'image-size';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { RunScopes } from '../../../../shared/agent/safety/run-bounds.ts';
import { isOutside } from '../../../agent/safety/places.ts';
import { refuse } from '../../../core/files/guard.ts';
import { isNetworkPath } from '../../../core/files/normalise-path.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import type { Picture, Pictures } from '../text/pictures.ts';

const MAX_BYTES = 20 * 1024 * 1024;
const TYPES: Partial<Record<string, Picture['type']>> = { png: 'png', jpg: 'jpeg', gif: 'gif' };
const ELSEWHERE = /^(?!file:)[a-z][a-z\d+.-]+:/i;

/** A picture may lie beside its document. */
function pathOf(address: string, document: string): string {
  if (address.startsWith('file:')) return fileURLToPath(address);
  const written = orElse(() => decodeURI(address), address);
  return isAbsolute(written) || written.startsWith('~')
    ? resolvePath(written)
    : join(dirname(document), written);
}

/** Throws with the reason why it cannot be shown. */
async function readPicture(address: string, document: string, limits?: RunScopes | null): Promise<Picture> {
  if (ELSEWHERE.test(address)) throw new Error('it is not a file on this computer');
  const path = pathOf(address, document);
  // Merely asking for it makes Windows sign in there, and whoever wrote the text may have chosen the place.
  if ([address, path].some(isNetworkPath))
    throw new Error('it lies on another computer; copy it to this one first');
  if (limits && !limits.scopes.files && isOutside(limits.folderPaths, path))
    throw new Error("it lies outside this agent's folders");
  const refusal = refuse(path);
  if (refusal) throw new Error(refusal);
  const { size } = await stat(path).catch(() => {
    throw new Error('there is no such file');
  });
  if (size > MAX_BYTES) throw new Error('it is larger than 20 MB');
  const bytes = await readFile(path);
  const { type = '', width, height, orientation = 1 } = imageSize(bytes);
  const known = TYPES[type];
  if (!known) throw new Error('a document shows PNG, JPEG and GIF pictures');
  const seen = orientation > 4 ? { width: height, height: width } : { width, height };
  return { bytes, type: known, ...seen, ...(orientation > 1 && { isTurned: true }) };
}

/** `limits` are those of a named agent. `missing` says of each picture that is not shown why. */
export async function readPictures(
  addresses: readonly string[],
  document: string,
  limits?: RunScopes | null,
): Promise<{ pictures: Pictures; missing: string[] }> {
  const read = await Promise.allSettled(addresses.map((address) => readPicture(address, document, limits)));
  const pictures: Record<string, Picture> = {};
  const missing: string[] = [];
  addresses.forEach((address, index) => {
    const result = read[index];
    if (result?.status === 'fulfilled') pictures[address] = result.value;
    else missing.push(`${address} (${errorMessage(result?.reason)})`);
  });
  return { pictures, missing };
}
