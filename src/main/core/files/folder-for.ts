// The folder that a new file needs, also on a drive or a share that may not be connected.
import { mkdir, stat } from 'node:fs/promises';
import { dirname, parse } from 'node:path';

/** Where the whole drive is missing, Node's own words do not name it. */
export async function makeFolderFor(path: string): Promise<void> {
  try {
    await mkdir(dirname(path), { recursive: true });
  } catch (error) {
    const { root } = parse(path);
    const isConnected = await stat(root).catch(() => null);
    if (isConnected) throw error;
    throw new Error(`${root} cannot be reached now — it may have to be plugged in or connected first`, {
      cause: error,
    });
  }
}
