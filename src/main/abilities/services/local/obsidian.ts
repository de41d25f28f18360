// The notes of the user's Obsidian vault, which are files of this computer. Nothing here leaves the vault.
import { appendFile, mkdir, readFile, writeFile } from 'node:fs/promises';
import { existsSync } from 'node:fs';
import { dirname } from 'node:path';
import { inService } from '../../../../shared/agent/step-words.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { appended, MAX_NOTE_CHARS, searchNotes, walkNotes } from '../../connections/obsidian/notes.ts';
import { folderPath, notePath, relativeName, staysInside } from '../../connections/obsidian/paths.ts';
import { obsidianVault } from '../../connections/obsidian/vault.ts';
import { notConnectedText } from '../../connections/services/not-connected.ts';
import { clip, folded, holds } from '../../connections/services/texts.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { failedWith, lines, need, proved, refused, Stop, unconfirmed } from '../frame/outcomes.ts';
import { actionTool } from '../frame/service-tool.ts';

const NAMES_SHOWN = 300;
const MAX_SHOWN = 30_000;
const CHECK = 'obsidian.notes read';

function openVault(): string {
  return obsidianVault() ?? stopUnconnected();
}

function stopUnconnected(): never {
  throw new Stop({ ok: false, text: notConnectedText('obsidian') });
}

function within(vault: string, path: string, key: 'note' | 'folder'): string {
  if (staysInside(vault, path)) return path;
  return refused(`"${key}" leads outside the vault through a link, and Dorvane does not follow it`);
}

function noteOf(args: CallArguments, vault: string): { path: string; name: string } {
  const path = within(vault, need(notePath(vault, args.values.note)), 'note');
  return { path, name: relativeName(vault, path) };
}

async function list(args: CallArguments, vault: string): Promise<ToolResult> {
  args.takes('folder');
  const folder = within(vault, need(folderPath(vault, args.values.folder)), 'folder');
  const notes = await walkNotes(vault, folder);
  const shown = notes.slice(0, NAMES_SHOWN).map((path) => `- ${relativeName(vault, path)}`);
  if (notes.length > NAMES_SHOWN) shown.push(`… ${notes.length - NAMES_SHOWN} more`);
  return { ok: true, text: lines(`${notes.length} note(s):`, shown, 'No notes there.') };
}

async function search(args: CallArguments, vault: string): Promise<ToolResult> {
  args.takes('query', 'limit');
  const query = args.requiredText('query', 200);
  const matches = await searchNotes(vault, query, args.limit(20, 50));
  const shown = matches.map(({ note, line }) => `- ${note}${line && `\n  ${line}`}`);
  const head = `${matches.length} note(s) match "${query}":`;
  return { ok: true, text: lines(head, shown, `No note matches "${query}".`) };
}

async function read(args: CallArguments, vault: string): Promise<ToolResult> {
  args.takes('note');
  const { path, name } = noteOf(args, vault);
  const text = await readFile(path, 'utf8').catch(() =>
    failedWith(`there is no note "${name}" — search for it with obsidian.notes search.`),
  );
  return { ok: true, text: `${name}\n\n${clip(text, MAX_SHOWN)}` };
}

async function writing(name: string, work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    failedWith(`writing "${name}": ${errorMessage(error)}`);
  }
}

async function create(args: CallArguments, vault: string): Promise<CheckedResult> {
  args.takes('note', 'text');
  const { path, name } = noteOf(args, vault);
  const text = args.requiredText('text', MAX_NOTE_CHARS);
  if (existsSync(path)) refused(`"${name}" already exists — use obsidian.notes append to add to it`);
  await writing(name, async () => {
    await mkdir(dirname(path), { recursive: true });
    await writeFile(path, text, { flag: 'wx' });
  });
  const found = await readFile(path, 'utf8').catch(() => '');
  if (!holds(found, text))
    return unconfirmed(`Wrote "${name}"`, 'reading the note back did not show the same text', CHECK);
  return proved(`Wrote the note "${name}" in the vault, read back.`, {
    claim: `the note "${name}" is in the Obsidian vault, read back`,
    detail: name,
  });
}

async function append(args: CallArguments, vault: string): Promise<CheckedResult> {
  args.takes('note', 'text');
  const { path, name } = noteOf(args, vault);
  const text = args.requiredText('text', MAX_NOTE_CHARS);
  if (!existsSync(path)) refused(`there is no note "${name}" — use obsidian.notes create for a new one`);
  await writing(name, async () => {
    // Only the new bytes are written: a crash loses nothing, and what is not UTF-8 stays as it was.
    const existing = await readFile(path, 'utf8');
    await appendFile(path, appended(existing, text).slice(existing.length));
  });
  const found = await readFile(path, 'utf8').catch(() => '');
  if (!folded(found).endsWith(folded(text)))
    return unconfirmed(`Added to "${name}"`, 'the end of the note read back is not the text added', CHECK);
  return proved(`Added to the end of "${name}", read back.`, {
    claim: `the text was added to the end of "${name}", read back`,
    detail: name,
  });
}

export const obsidianTool = actionTool(
  {
    name: 'obsidian.notes',
    args: '{ "action": "list" | "search" | "read" | "create" | "append", "note"?: "Projects/Plan", "folder"?: "Projects", "query"?: "…", "text"?: "…", "limit"?: 20 }',
    step: inService('obsidian'),
    reads: ['list', 'search', 'read'],
    actions: { list, search, read, create, append },
  },
  'obsidian',
  openVault,
);
