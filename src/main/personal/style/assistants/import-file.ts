// The file that keeps what an assistant answered. The agent may read it, so no line of it holds a credential.
import fs from 'node:fs';
import path from 'node:path';
import { utcDayKey } from '../../../../shared/basics/time.ts';
import type { ChatSite } from '../../../../shared/browser/chat.ts';
import { secretsIn } from '../../../agent/memory/text/classify.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import type { AnswerRound } from './chat/ask-assistant.ts';
import { IMPORT_SOURCES } from './sources.ts';

/** Its lines after the first say nothing by which they could be known. */
const KEY_BLOCK = /-----BEGIN [A-Z ]*PRIVATE KEY-----[^]*?(?:-----END [A-Z ]*PRIVATE KEY-----|$)/gi;

/** The first name that is free: two imports of one day have a file each. */
export function freeImportFile(dir: string, source: ChatSite, startedAt: number): string {
  const base = path.join(dir, 'imports', `${utcDayKey(startedAt)}-${source}`);
  const names = ['', ...Array.from({ length: 98 }, (_, at) => `-${at + 2}`)];
  const free = names.find((suffix) => !fs.existsSync(`${base}${suffix}.md`)) ?? `-${startedAt}`;
  return `${base}${free}.md`;
}

function withoutSecrets(text: string): string {
  return text
    .replace(KEY_BLOCK, '')
    .split('\n')
    .filter((line) => secretsIn(line) === null)
    .join('\n');
}

export function importFileText(source: ChatSite, url: string, rounds: readonly AnswerRound[]): string {
  const answer = rounds
    .map(({ round, markdown }) => (round > 1 ? `<!-- round ${round} -->\n\n${markdown}` : markdown))
    .join('\n\n');
  const { label } = IMPORT_SOURCES[source];
  const from = `<!-- Imported from ${label} (${url}) on ${new Date().toISOString()} by Dorvane. -->`;
  return `${from}\n\n${withoutSecrets(answer).trim()}\n`;
}

export function writeImportFile(file: string, text: string): void {
  writeFileAtomic(file, text);
}
