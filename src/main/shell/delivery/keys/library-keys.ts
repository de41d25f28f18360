// The few keystrokes that delivery needs, pressed through the input library.
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { inputLibrary } from '../../../core/input/input-library.ts';
import { logger } from '../../../core/log/logger.ts';
import { runningOs } from '../../../core/machine/os.ts';

/** The four modifiers that are let go, and the chord's two keys. */
const ANNOUNCED_KEYS = 6;

/** A failure is logged under `tag`. */
export async function pressWithLibrary(
  stroke: 'paste' | 'copy' | 'enter',
  tag: string,
): Promise<'pressed' | 'failed' | 'unavailable'> {
  const library = await inputLibrary();
  if (!library) return 'unavailable';
  const { providerRegistry, Key } = library;
  // The library's `keyboard` waits for a timer before each key, whatever its delay.
  const keyboard = providerRegistry.getKeyboard();
  const command = runningOs() === 'darwin' ? Key.LeftSuper : Key.LeftControl;
  const keys = { paste: [command, Key.V], copy: [command, Key.C], enter: [Key.Return] }[stroke];
  try {
    await whileInjecting({ keys: ANNOUNCED_KEYS }, async () => {
      // The user's fingers may still be on the shortcut that led here, and would make this another chord.
      for (const modifier of [Key.LeftShift, Key.RightShift, Key.LeftAlt, Key.RightAlt]) {
        await keyboard.releaseKey(modifier).catch(() => {});
      }
      try {
        await keyboard.pressKey(...keys);
      } finally {
        await keyboard.releaseKey(...keys);
      }
    });
    return 'pressed';
  } catch (error) {
    logger(tag).error(`the keyboard library could not press ${stroke}:`, error);
    return 'failed';
  }
}
