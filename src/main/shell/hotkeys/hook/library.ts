// The package behind the global hook, and the little that is used of it.
import { createRequire } from 'node:module';
import type * as Uiohook from 'uiohook-napi';
import { lazy } from '../../../../shared/basics/lazy.ts';
import type { KeyEvent, PointerEvent } from '../events.ts';

/** Reports every key and mouse event of the desktop, and can swallow none. */
export interface GlobalHook {
  on(event: 'keydown' | 'keyup', listener: (event: KeyEvent) => void): unknown;
  on(
    event: 'mousedown' | 'mouseup' | 'mousemove' | 'wheel',
    listener: (event: PointerEvent) => void,
  ): unknown;
  removeAllListeners(): unknown;
  /** Throws or rejects when it fails. */
  start(): void | Promise<void>;
  /** Throws when it fails. */
  stop(): void;
  /** Tells when the hook has ended by itself, where that can be known. */
  onLost?(listener: () => void): unknown;
}

/** Throws when its native library cannot be loaded, as on a machine without the X libraries. */
export const hookLibrary = lazy((): typeof Uiohook => createRequire(import.meta.url)('uiohook-napi'));
