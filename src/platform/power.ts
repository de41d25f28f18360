// Sleep, lock and idleness of the user's session.
import type { Unsubscribe } from '../shared/basics/emitter.ts';

export type PowerEvent = 'suspend' | 'resume' | 'lock-screen' | 'unlock-screen' | 'shutdown';

export interface Power {
  on(event: PowerEvent, listener: () => void): Unsubscribe;
  /** Seconds since the last keyboard or mouse input. */
  idleSeconds(): number;
  isLocked(): boolean;
  /** Keeps the display from going to sleep until the undo is called. */
  keepDisplayOn(): Unsubscribe;
}
