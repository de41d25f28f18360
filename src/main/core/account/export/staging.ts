// Writing into the folder in which an export is gathered. Folders are made only when a file goes into them.
import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import path from 'node:path';

async function placeFor(staging: string, name: string): Promise<string> {
  const file = path.join(staging, name);
  await mkdir(path.dirname(file), { recursive: true });
  return file;
}

export async function stageFile(staging: string, name: string, content: string | Uint8Array): Promise<void> {
  await writeFile(await placeFor(staging, name), content);
}

export function stageJson(staging: string, name: string, value: unknown): Promise<void> {
  return stageFile(staging, name, `${JSON.stringify(value, null, 2)}\n`);
}

/** A list that may be too long to be held as a whole. */
export async function stageList(
  staging: string,
  name: string,
  stretches: AsyncIterable<readonly unknown[]>,
): Promise<void> {
  async function* json() {
    let before = '[\n';
    for await (const stretch of stretches) {
      if (stretch.length === 0) continue;
      // As `stageJson` indents it.
      yield before + JSON.stringify(stretch, null, 2).slice(2, -2);
      before = ',\n';
    }
    yield before === ',\n' ? '\n]\n' : '[]\n';
  }
  await writeFile(await placeFor(staging, name), json());
}

export async function stageCopy(staging: string, name: string, source: string): Promise<void> {
  await copyFile(source, await placeFor(staging, name));
}
