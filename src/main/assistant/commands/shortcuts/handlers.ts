// The channels of the voice shortcuts page.
import type { AppWindow } from '../../../../platform/windows.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { typesIntoWindow } from '../../../../shared/commands/action-plan.ts';
import type { TestReply } from '../../../../shared/commands/voice-shortcuts.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import { interceptors } from '../../../agent/runs/slots.ts';
import { handle, handleWithCaller } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { holdWayBack } from '../../../core/store/deletions.ts';
import { describeOutcome } from '../run/run-action.ts';
import { shortcutLabel } from './phrases.ts';
import { restoreScheduledTask, scheduledTask } from './schedule.ts';
import { resolveForAgent, runVoiceCommand, startRoutine } from './service.ts';
import * as store from './store.ts';

const log = logger('shortcuts');

/** How long the window behind ours takes to come to the front. */
const STEP_ASIDE_MS = 450;

function tailOf(options: unknown): string {
  return asString(asRecord(options).tail).trim();
}

async function testCommand(caller: AppWindow | undefined, id: string, options: unknown): Promise<TestReply> {
  const shortcut = store.listVoiceShortcuts().find((candidate) => candidate.id === id);
  if (!shortcut) return { ok: false, label: '', error: store.COMMAND_DELETED };
  const inTheWay = shortcut.steps.some(typesIntoWindow) ? caller : undefined;
  if (inTheWay) {
    inTheWay.minimize();
    await sleep(STEP_ASIDE_MS);
  }
  const result = await runVoiceCommand(shortcut, tailOf(options));
  if (inTheWay && !inTheWay.isClosed()) inTheWay.bringForward();
  log.info(`test ${describeOutcome(result, result.label)}`);
  const { ok, label, ms, error } = result;
  return { ok, label, ms, ...(error && { error }) };
}

function testRoutine(id: string, options: unknown): TestReply {
  const routine = store.listRoutines().find((candidate) => candidate.id === id);
  if (!routine) return { ok: false, label: '', error: store.ROUTINE_DELETED };
  startRoutine(routine, tailOf(options), { trigger: 'other' });
  return { ok: true, label: shortcutLabel(routine) };
}

function verdict(saved: { ok: true } | { ok: false; error: Sayable }) {
  return saved.ok ? { ok: true } : { ok: false, error: saved.error };
}

export function registerShortcutHandlers(): void {
  interceptors.fill('voice-command', resolveForAgent);

  handle('shortcuts:list', store.listVoiceShortcuts);
  handle('shortcuts:add', (draft) => ({
    ...verdict(store.addVoiceShortcut(draft)),
    shortcuts: store.listVoiceShortcuts(),
  }));
  handle('shortcuts:edit', (id, draft) => ({
    ...verdict(store.editVoiceShortcut(id, draft)),
    shortcuts: store.listVoiceShortcuts(),
  }));
  handle('shortcuts:delete', (id) => {
    const removed = store.deleteVoiceShortcut(id);
    if (removed) holdWayBack(id, () => store.restoreVoiceShortcut(removed));
    return store.listVoiceShortcuts();
  });
  handleWithCaller('shortcuts:test', testCommand);

  handle('routines:list', store.listRoutines);
  handle('routines:add', (draft) => ({
    ...verdict(store.addRoutine(draft)),
    routines: store.listRoutines(),
  }));
  handle('routines:edit', (id, draft) => ({
    ...verdict(store.editRoutine(id, draft)),
    routines: store.listRoutines(),
  }));
  handle('routines:delete', (id) => {
    const task = scheduledTask(id);
    const removed = store.deleteRoutine(id);
    if (removed)
      holdWayBack(id, () => {
        store.restoreRoutine(removed);
        restoreScheduledTask(task);
      });
    return store.listRoutines();
  });
  handle('routines:test', testRoutine);

  handle('shortcuts:migration', store.pendingMigration);
  handle('shortcuts:migration-dismiss', () => {
    store.dismissMigration();
    return null;
  });
}
