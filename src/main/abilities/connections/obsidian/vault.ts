// The folder of notes that the user chose as their Obsidian vault. It belongs to this computer, not to the account.
import { existsSync, statSync } from 'node:fs';
import { basename, isAbsolute, join } from 'node:path';
import type { AppWindow } from '../../../../platform/windows.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { plainTrouble } from '../../../../shared/basics/plain-trouble.ts';
import { asString, isRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { readJsonFile, writeStoredJson } from '../../../core/store/stored-json.ts';
import { chooseFiles } from '../../../core/windows/system-dialogs.ts';
import { setConnected } from '../connected-set.ts';
import type { Outcome } from '../status/ask-server.ts';

const vaultFile = () => dataPath('obsidian.json');

/** A drive that is locked or away can also answer with an error. */
function isFolder(path: string): boolean {
  return orElse(() => statSync(path).isDirectory(), false);
}

/** Read afresh each time: the folder may have been moved or deleted. */
export function obsidianVault(): string | null {
  const stored = readJsonFile(vaultFile(), isRecord);
  const path = stored.state === 'ok' ? asString(stored.value.vault) : '';
  const vault = isAbsolute(path) && isFolder(path) ? path : null;
  setConnected('obsidian', vault !== null);
  return vault;
}

export function obsidianVaultName(vault = obsidianVault()): string | null {
  return vault && basename(vault);
}

export async function pickObsidianVault(parent?: AppWindow): Promise<Outcome> {
  const title = 'Choose your Obsidian vault';
  const [vault] = await chooseFiles({ title, pick: 'folder', parent });
  if (!vault) return { ok: false, message: said('No folder was chosen.') };
  if (!isFolder(vault)) return { ok: false, message: said('That is not a folder Dorvane can open.') };
  try {
    writeStoredJson(vaultFile(), { vault }, { indent: 2 });
  } catch (error) {
    return {
      ok: false,
      message: said('Dorvane could not remember the folder: {reason}', {
        reason: said(plainTrouble(errorMessage(error))),
      }),
    };
  }
  setConnected('obsidian', true);
  const name = basename(vault);
  return {
    ok: true,
    message: existsSync(join(vault, '.obsidian'))
      ? said('Obsidian vault "{name}" is connected.', { name })
      : said(
          '"{name}" is connected. It has no .obsidian folder, so it may not be a vault — it still works as a folder of notes.',
          { name },
        ),
  };
}

export function forgetObsidianVault(): Outcome {
  const wasChosen = obsidianVault() !== null;
  try {
    removePatiently(vaultFile());
  } catch (error) {
    return {
      ok: false,
      message: said('Dorvane could not forget the folder: {reason}', {
        reason: said(plainTrouble(errorMessage(error))),
      }),
    };
  }
  setConnected('obsidian', false);
  return {
    ok: true,
    message: wasChosen
      ? said('Obsidian is disconnected. Your notes are untouched.')
      : said('{label} was not connected.', { label: 'Obsidian' }),
  };
}
