// The folder that a new file needs, also on a drive or a share that may not be connected.
import { mkdir, stat } from 'node:fs/promises';
import { dirname, parse } from 'node:path';

/** Where the whole drive is missing, which Node's own words do not say; otherwise null. */
export async function missingDrive(path: string): Promise<string | null> {
  const { root } = parse(path);
  const isConnected = await stat(root).catch(() => null);
  return isConnected
    ? null
    : `${root} cannot be reached now — it may have to be plugged in or connected first`;
}

export async function makeFolderFor(path: string): Promise<void> {
  try {
    await mkdir(dirname(path), { recursive: true });
  } catch (error) {
    const missing = await missingDrive(path);
    throw missing ? new Error(missing, { cause: error }) : error;
  }
}
