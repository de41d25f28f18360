// The user's side: a keyboard, a clipboard, and another program that takes whatever is pasted.
import { SECOND_MS, sleep } from '../../src/shared/basics/time.ts';
import type { FakeHost } from '../../test/support/fake-host/fake-host.ts';
import { CRASH, HelperPeer } from '../../test/support/helper-peer/helper-peer.ts';
import { pastePressed } from './fixtures/keyboard-library.ts';
import { uIOhook } from './native-libraries.ts';

export class ScriptedDesktop {
  readonly helper = new HelperPeer();
  /** What arrived in the other program. */
  readonly pasted: string[] = [];
  /** All that was ever put on the clipboard. */
  readonly copied: string[] = [];
  /** From the request for a paste until the other program reads the clipboard. */
  pasteMs = 0;
  /** The helper dies after the next keystroke, before it can say that it pressed it. */
  helperDiesInPaste = false;

  #lastKeyAt = 0;

  constructor({ clipboard, power }: FakeHost) {
    // Input that the system has seen and the hook has not would mean a dead hook.
    power.idleSeconds = () => Math.floor((Date.now() - this.#lastKeyAt) / SECOND_MS);
    const { writeText } = clipboard;
    clipboard.writeText = (text) => {
      this.copied.push(text);
      return writeText(text);
    };
    const paste = () => void this.pasted.push(clipboard.content.text ?? '');
    pastePressed.on(paste);
    this.helper.always('pasteinto', async () => {
      await sleep(this.pasteMs);
      paste();
      const dies = this.helperDiesInPaste;
      this.helperDiesInPaste = false;
      return dies ? CRASH : { ok: true };
    });
  }

  pressHotkey(): void {
    this.#lastKeyAt = Date.now();
    uIOhook.tap('ctrl+space');
  }
}
