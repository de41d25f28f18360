// What is in a folder. To Node, each file and folder that OneDrive keeps is a link, and Windows has OneDrive keep the
// desktop, the documents and the pictures.
import type { Dirent } from 'node:fs';
import fs from 'node:fs/promises';
import { join } from 'node:path';

/** In place of `readdir`, wherever it matters what the entries of a user's folder are. */
export async function readEntries(folder: string): Promise<Dirent[]> {
  const entries = await fs.readdir(folder, { withFileTypes: true });
  const links = entries.filter((entry) => entry.isSymbolicLink());
  await Promise.all(links.map((entry) => correctKind(entry, folder)));
  return entries;
}

async function correctKind(entry: Dirent, folder: string): Promise<void> {
  const stats = await fs.lstat(join(folder, entry.name)).catch(() => null);
  if (!stats || stats.isSymbolicLink()) return;
  entry.isSymbolicLink = () => false;
  entry.isFile = () => stats.isFile();
  entry.isDirectory = () => stats.isDirectory();
}
