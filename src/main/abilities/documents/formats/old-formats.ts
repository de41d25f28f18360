// Office's formats from before 2007, which nothing here reads.
import { extname } from 'node:path';

const OLD: ReadonlyMap<string, [program: string, now: string]> = new Map([
  ['.doc', ['Word', '.docx']],
  ['.dot', ['Word', '.docx']],
  ['.xls', ['Excel', '.xlsx']],
  ['.ppt', ['PowerPoint', '.pptx']],
  ['.pps', ['PowerPoint', '.pptx']],
]);

/** What such a file is, and how it can be read after all, as the end of a sentence. Empty for any other file. */
export function oldFormat(path: string): string {
  const extension = extname(path).toLowerCase();
  const [program, now] = OLD.get(extension) ?? [];
  return program
    ? `an old ${program} file (${extension}), which cannot be read as it is. Open it in ${program} or LibreOffice, save it as ${now}, and read that`
    : '';
}
