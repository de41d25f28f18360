// One line in "dorvane-changes.jsonl" for everything that the agent has changed of Dorvane. The pass that turns on the
// defaults of a new version reads there what the user had turned off.
import { appendFileSync } from 'node:fs';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import type { AgentRoutine, VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import type { Snippet } from '../../../../shared/data/app-data.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import type { SettingValue } from '../../../../shared/settings/setting.ts';

interface ChangedItem<List, Item> {
  list: List;
  op: 'added' | 'removed' | 'edited';
  /** As the change left it; for a removal, what was removed. */
  item: Item;
  /** Before an edit. */
  previous?: Item;
}

/** "shortcuts" are the voice commands, and "memory" the remembered facts. */
export type ListChange =
  | ChangedItem<'dictionary' | 'memory', string>
  | ChangedItem<'snippets', Snippet>
  | ChangedItem<'shortcuts', VoiceShortcut>
  | ChangedItem<'routines', AgentRoutine>;

type ChangeEvent =
  | { setting: string; from: SettingValue; to: SettingValue; ok: true }
  | { setting: string; asked: SettingValue; stored: SettingValue; ok: false }
  | ListChange
  | { undo: string }
  | { account: 'delete-account'; done: false; opened: string }
  | { account: 'signout'; done: false }
  | { account: 'export'; done: boolean; folder: string | null }
  | { memory: 'undo'; backup: string | null }
  | { memory: 'edit'; asked: number; changed: number; refused: number; backup: string | null };

const log = logger('dorvane-self');

/** What kind of change it was. What the user wrote or said stays out of the program's log. */
function outline(event: ChangeEvent): string {
  if ('setting' in event) return `${event.setting} ${event.ok ? 'changed' : 'did not read back as written'}`;
  if ('list' in event) return `${event.list}: ${event.op}`;
  if ('undo' in event) return 'undid its last change';
  return 'account' in event ? `account: ${event.account}` : `memory: ${event.memory}`;
}

/** `runId` is the agent run behind the change. */
export function logChange(runId: string | undefined, event: ChangeEvent): void {
  log.info(outline(event));
  // A change of a setting holds nothing of the user's, and stands after incognito as before.
  if (isIncognito() && !('setting' in event)) return;
  bestEffort(() =>
    appendFileSync(
      dataPath('dorvane-changes.jsonl'),
      `${JSON.stringify({ at: new Date().toISOString(), run: runId ?? null, ...event })}\n`,
      { mode: OWNER_ONLY },
    ),
  );
}
