// Keeps the voice commands and the agent routines in the data file. Nothing here waits, so edits never interleave.
import { randomLetters } from '../../../../shared/basics/ids.ts';
import { isRecord } from '../../../../shared/basics/records.ts';
import type { AgentRoutine, VoiceShortcut } from '../../../../shared/commands/voice-shortcuts.ts';
import type { VoiceMigration } from '../../../../shared/data/app-data.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { TASKS_READ_ONLY } from '../../../agent/store/agent-file.ts';
import { logger } from '../../../core/log/logger.ts';
import { readData, writeData } from '../../../core/store/data/data-file.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { type Checked, sanitiseDraft, sanitiseRoutine } from './drafts.ts';
import { migrateShortcuts, readRoutine } from './migrate.ts';
import { phraseClash, type WithPhrases } from './phrases.ts';
import { asScheduled, syncSchedule } from './schedule.ts';

const log = logger('shortcuts');

export const COMMAND_DELETED = 'That voice command has been deleted.';
export const ROUTINE_DELETED = 'That routine has been deleted.';

type Author = 'user' | 'agent';
const UNSEEN = { unseen: true } as const;
const BY_AGENT = { byAgent: true } as const;

type Saved<Records> = ({ ok: true } & Records) | { ok: false; error: Sayable };

/** The report of the last conversion, until the user dismisses it. */
export function pendingMigration(): VoiceMigration | null {
  const { voiceMigration } = readData();
  return voiceMigration && !voiceMigration.dismissed ? voiceMigration : null;
}

export function dismissMigration(): void {
  const data = readData();
  if (data.voiceMigration)
    writeData({ ...data, voiceMigration: { ...data.voiceMigration, dismissed: true } });
}

/** Both lists, after any shortcuts of the older form have been converted. */
export function readLists(): { shortcuts: VoiceShortcut[]; routines: AgentRoutine[] } {
  const data = readData();
  const stored = data.agentRoutines.filter(isRecord).map(readRoutine);
  const { commands, routines, lines, unconverted } = migrateShortcuts(data.voiceShortcuts, data.snippets);
  if (routines.length === 0 && unconverted.length === 0) return { shortcuts: commands, routines: stored };

  const added = routines.filter(({ id }) => !stored.some((routine) => routine.id === id));
  const earlier = pendingMigration();
  const voiceMigration = {
    at: new Date().toISOString(),
    commands: commands.length,
    routines: (earlier?.routines ?? 0) + added.length,
    lines: [...(earlier?.lines ?? []), ...lines],
    unconverted: [...(earlier?.unconverted ?? []), ...unconverted],
  };
  const agentRoutines = [...added, ...stored];
  writeData({ ...data, voiceShortcuts: commands, agentRoutines, voiceMigration });
  log.info(
    `converted the old shortcuts: ${commands.length} voice command(s), ${added.length} agent routine(s), ${unconverted.length} could not be converted`,
  );
  return { shortcuts: commands, routines: agentRoutines };
}

export function listVoiceShortcuts(): VoiceShortcut[] {
  return readLists().shortcuts;
}

function storedRoutines(): AgentRoutine[] {
  return readLists().routines;
}

export function listRoutines(): AgentRoutine[] {
  return storedRoutines().map(asScheduled);
}

function saveShortcuts(voiceShortcuts: VoiceShortcut[]): void {
  writeData({ ...readData(), voiceShortcuts });
}

function saveRoutines(agentRoutines: AgentRoutine[]): void {
  writeData({ ...readData(), agentRoutines });
}

function identity(prefix: string): { id: string; createdAt: string } {
  return {
    id: `${prefix}-${Date.now().toString(36)}-${randomLetters(6)}`,
    createdAt: new Date().toISOString(),
  };
}

/** One phrase may not mean two things, whichever list they are in. */
function withoutClash<Draft extends WithPhrases>(checked: Checked<Draft>, ownId?: string): Checked<Draft> {
  if ('error' in checked) return checked;
  const { shortcuts, routines } = readLists();
  const clash = phraseClash(
    checked.draft,
    [...shortcuts, ...routines].filter(({ id }) => id !== ownId),
  );
  if (!clash) return checked;
  return { error: said('"{phrase}" already belongs to another command or routine.', { phrase: clash }) };
}

/** The user has seen what a command of the agent's does. */
export function noteAgreed(id: string): void {
  saveShortcuts(
    listVoiceShortcuts().map((shortcut) => {
      const { unseen: _unseen, ...seen } = shortcut;
      return shortcut.id === id ? seen : shortcut;
    }),
  );
}

/** Puts a record first in its list, unchecked. This also undoes an edit or a deletion. */
export function restoreVoiceShortcut(shortcut: VoiceShortcut): void {
  saveShortcuts([shortcut, ...listVoiceShortcuts().filter(({ id }) => id !== shortcut.id)]);
}

export function addVoiceShortcut(draft: unknown, by: Author = 'user'): Saved<{ shortcut: VoiceShortcut }> {
  const checked = withoutClash(sanitiseDraft(draft));
  if ('error' in checked) return { ok: false, ...checked };
  const shortcut = { ...identity('command'), ...checked.draft, ...(by === 'agent' && UNSEEN) };
  restoreVoiceShortcut(shortcut);
  return { ok: true, shortcut };
}

export function editVoiceShortcut(
  id: string,
  draft: unknown,
  by: Author = 'user',
): Saved<{ shortcut: VoiceShortcut; previous: VoiceShortcut }> {
  const shortcuts = listVoiceShortcuts();
  const previous = shortcuts.find((shortcut) => shortcut.id === id);
  if (!previous) return { ok: false, error: COMMAND_DELETED };
  const checked = withoutClash(sanitiseDraft(draft), id);
  if ('error' in checked) return { ok: false, ...checked };
  const { unseen: _unseen, ...seen } = previous;
  const shortcut: VoiceShortcut = { ...seen, ...checked.draft, ...(by === 'agent' && UNSEEN) };
  saveShortcuts(shortcuts.with(shortcuts.indexOf(previous), shortcut));
  return { ok: true, shortcut, previous };
}

export function deleteVoiceShortcut(id: string): VoiceShortcut | null {
  const shortcuts = listVoiceShortcuts();
  const removed = shortcuts.find((shortcut) => shortcut.id === id);
  if (!removed) return null;
  saveShortcuts(shortcuts.filter((shortcut) => shortcut !== removed));
  return removed;
}

export function restoreRoutine(routine: AgentRoutine): void {
  saveRoutines([routine, ...storedRoutines().filter(({ id }) => id !== routine.id)]);
  syncSchedule(routine, routine.id);
}

/** Its schedule is a task, and cannot follow in incognito. A routine that was gone would then still run. */
const hasFrozenSchedule = (...routines: Pick<AgentRoutine, 'schedule'>[]) =>
  isIncognito() && routines.some(({ schedule }) => schedule);

export function addRoutine(draft: unknown, by: Author = 'user'): Saved<{ routine: AgentRoutine }> {
  const checked = withoutClash(sanitiseRoutine(draft));
  if ('error' in checked) return { ok: false, ...checked };
  if (hasFrozenSchedule(checked.draft)) return { ok: false, error: TASKS_READ_ONLY };
  const routine = { ...identity('routine'), ...checked.draft, ...(by === 'agent' && BY_AGENT) };
  restoreRoutine(routine);
  return { ok: true, routine };
}

export function editRoutine(
  id: string,
  draft: unknown,
  by: Author = 'user',
): Saved<{ routine: AgentRoutine; previous: AgentRoutine }> {
  const routines = storedRoutines();
  const stored = routines.find((routine) => routine.id === id);
  if (!stored) return { ok: false, error: ROUTINE_DELETED };
  const checked = withoutClash(sanitiseRoutine(draft), id);
  if ('error' in checked) return { ok: false, ...checked };
  const previous = asScheduled(stored);
  if (hasFrozenSchedule(previous, checked.draft)) return { ok: false, error: TASKS_READ_ONLY };
  const routine = { ...stored, ...checked.draft, ...(by === 'agent' && BY_AGENT) };
  saveRoutines(routines.with(routines.indexOf(stored), routine));
  syncSchedule(routine, id);
  return { ok: true, routine, previous };
}

export function deleteRoutine(id: string): AgentRoutine | null {
  const routines = storedRoutines();
  const stored = routines.find((routine) => routine.id === id);
  if (!stored) return null;
  const removed = asScheduled(stored);
  if (hasFrozenSchedule(removed)) throw new Error(TASKS_READ_ONLY);
  saveRoutines(routines.filter((routine) => routine !== stored));
  syncSchedule(null, id);
  return removed;
}
