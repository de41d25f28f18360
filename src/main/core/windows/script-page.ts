// An empty hidden page whose scripts do what only a page can: record the screen, or encode sound. It comes from a file,
// because a page without an origin of its own is given neither.
import { existsSync, writeFileSync } from 'node:fs';
import type { AppWindow } from '../../../platform/windows.ts';
import { platform } from '../../../platform/current.ts';
import { dataPath } from '../store/data-folder.ts';
import { unlessLost } from './unless-lost.ts';

const BLANK_PAGE_FILE = 'recorder-blank.html';
const BLANK_PAGE = '<!doctype html><meta charset="utf-8"><title>Dorvane recorder</title>';

export class ScriptPage {
  readonly #window: AppWindow;

  constructor(name: string) {
    this.#window = platform().windows.create({
      name,
      kind: 'hidden',
      bounds: { width: 320, height: 240 },
      focusable: false,
      bridge: false,
    });
  }

  get isCrashed(): boolean {
    return this.#window.isCrashed();
  }

  get isClosed(): boolean {
    return this.#window.isClosed();
  }

  load(): Promise<void> {
    const file = dataPath(BLANK_PAGE_FILE);
    if (!existsSync(file)) writeFileSync(file, BLANK_PAGE);
    return unlessLost(
      this.#window,
      new Promise((resolve) => {
        this.#window.on('loaded', resolve);
        this.#window.load({ file });
      }),
    );
  }

  /** Rejects when the page is lost: what was asked of it then is never answered. */
  run(script: string): Promise<unknown> {
    return unlessLost(this.#window, this.#window.evaluate(script));
  }

  close(): void {
    this.#window.close();
  }
}
