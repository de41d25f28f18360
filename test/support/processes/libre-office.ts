// LibreOffice, which reads what the program has written for Word and Excel.
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';

/** What it makes of the files in a folder, as plain text. */
export function asLibreOfficeReads(folder: string, ...names: string[]): string {
  const profile = `-env:UserInstallation=file://${join(folder, 'profile')}`;
  const files = names.map((name) => join(folder, name));
  execFileSync('soffice', [profile, '--headless', '--convert-to', 'html', '--outdir', folder, ...files], {
    stdio: 'ignore',
  });
  const pages = names.map((name) => readFileSync(join(folder, name.replace(/\.\w+$/, '.html')), 'utf8'));
  return pages
    .join(' ')
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ');
}
