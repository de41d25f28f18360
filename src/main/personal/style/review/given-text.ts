// Imports of what the user pastes, and of an export file that they pick.
import fs from 'node:fs';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { ASSISTANT_LABELS, type Assistant, type ImportRecord } from '../../../../shared/memory/items.ts';
import { parseText } from '../../../agent/memory/items/parse-prose.ts';
import { normalisePath } from '../../../core/files/normalise-path.ts';
import { secretCategory } from '../../../core/files/secret-files.ts';
import { mainWindow } from '../../../core/windows/main-window.ts';
import { chooseFiles } from '../../../core/windows/system-dialogs.ts';
import { readExport } from './export-file.ts';
import { ReviewImport } from './runs.ts';

const MAX_EXPORT_BYTES = 256 * 1024 * 1024;

export function runPasteImport(source: Assistant | null, text: string): ImportRecord {
  const what = source ? ASSISTANT_LABELS[source] : 'what you pasted';
  const run = new ReviewImport(source, 'paste', `Reading ${what}…`);
  if (!text.trim()) return run.fail('There was nothing in that paste.');
  run.show('parsing', 'Sorting what it found…');
  return run.toReview(parseText(text));
}

export function runFileImport(source: Assistant | null, file: string): ImportRecord {
  const name = path.basename(file);
  const run = new ReviewImport(source, 'file', `Reading ${name}…`);
  if (secretCategory(normalisePath(file)))
    return run.fail(
      `Dorvane will not read ${name} — that is a credential store, and nothing in one belongs in memory.`,
    );
  let content: string;
  try {
    const { size } = fs.statSync(file);
    if (size > MAX_EXPORT_BYTES)
      return run.fail(`${name} is too big to be an export (${Math.round(size / 1e6)} MB).`);
    content = fs.readFileSync(file, 'utf8');
  } catch (error) {
    return run.fail(`Dorvane could not open ${name}: ${plainTrouble(errorMessage(error))}`);
  }
  const { format, text, error } = readExport(content, name);
  if (error !== null) return run.fail(error);
  run.show('parsing', `Reading ${format}…`);
  const found = parseText(text);
  return found.items.length === 0 && found.dropped.length === 0
    ? run.fail(`Dorvane read ${format} but found nothing in it worth remembering.`)
    : run.toReview(found);
}

/** Null when the user picks nothing. */
export async function pickAndImport(source: Assistant | null): Promise<ImportRecord | null> {
  const [file] = await chooseFiles({
    title: 'Choose the export file',
    pick: 'file',
    filters: [
      { name: 'Export', extensions: ['json', 'md', 'txt'] },
      { name: 'All files', extensions: ['*'] },
    ],
    parent: mainWindow(),
  });
  return file ? runFileImport(source, file) : null;
}
