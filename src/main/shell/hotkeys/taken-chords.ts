// Keeps our shortcuts from the program in front, where Ctrl+Space would type a blank. The hook hears them all the same.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { hotkeyConflicts } from '../../../shared/hotkeys/conflicts.ts';
import { normaliseHotkey } from '../../../shared/hotkeys/chord.ts';
import { takeChordsWithLibrary } from '../../core/input/library-keys.ts';
import { logger } from '../../core/log/logger.ts';
import { isWindows } from '../../core/machine/os.ts';
import { isContextAvailable } from '../../core/win32/helper.ts';
import { takeChords } from '../../core/win32/keys.ts';
import { currentBindings, type HotkeyBindings } from './bindings.ts';

const log = logger('hotkey');

/**
 * Not the key that stops the agent, which is Escape to every program, nor Caps Lock, whose light follows it whatever we
 * do. What Windows or most programs use a chord for stays possible too.
 */
function chordsToTake({ abortHotkey: _, ...bindings }: HotkeyBindings): string[] {
  return Object.values(bindings)
    .map(({ label }) => normaliseHotkey(label))
    .filter((chord) => chord !== 'capslock' && hotkeyConflicts(chord, {}, { enabled: true }).length === 0);
}

export async function takeShortcuts(): Promise<void> {
  const wanted = chordsToTake(currentBindings());
  if (!isWindows()) {
    return takeChordsWithLibrary(wanted).catch((error: unknown) =>
      log.warn(`the program in front gets our shortcuts too: ${errorMessage(error)}`),
    );
  }
  if (!isContextAvailable()) return;
  const taken = await takeChords(wanted);
  const shared = wanted.filter((chord) => !taken.includes(chord));
  if (shared.length > 0)
    log.info(`the program in front also gets ${shared.join(', ')}, which could not be taken`);
}
