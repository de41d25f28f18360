// Drives the real pointer for the agent.
import { inputLibrary } from '../../core/input/input-library.ts';

/** Whether the pointer can be driven on this machine. The first call loads the library that does it. */
export async function cursorAvailable(): Promise<boolean> {
  return (await inputLibrary()) !== null;
}
