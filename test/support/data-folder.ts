// Reading, writing and breaking the files of the data folder behind the program's back.
import fs from 'node:fs';
import path from 'node:path';
import { dataPath } from '../../src/main/core/store/data-folder.ts';

/** A text is written as it stands, anything else as JSON. */
export function putFile(name: string, content: unknown): void {
  fs.writeFileSync(dataPath(name), typeof content === 'string' ? content : JSON.stringify(content));
}

export function fileText(name: string): string {
  return fs.readFileSync(dataPath(name), 'utf8');
}

export function fileJson(name: string): unknown {
  return JSON.parse(fileText(name));
}

/** All that lies in the folder, or in that of a program that has quit, to look for what must not be there. */
export function storedText(folder = dataPath()): string {
  return fs
    .readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((file) => file.isFile())
    .map((file) => fs.readFileSync(path.join(file.parentPath, file.name), 'utf8'))
    .join('\n');
}

/** The names under which copies of a file were set aside, oldest first. */
export function setAsideNames(name: string, why = 'damaged'): string[] {
  return fs
    .readdirSync(dataPath())
    .filter((entry) => entry.startsWith(`${name}.${why}-`))
    .sort();
}

/** For `mockImplementation`: fails the way a file system call does. */
export function failingWith(code: string): () => never {
  return () => {
    throw Object.assign(new Error(code), { code });
  };
}
