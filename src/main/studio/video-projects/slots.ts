// What later features lend to videos.
import { Slot } from '../../../shared/basics/slot.ts';

/** Edits of the user's own footage, whose exports play on the card like any other video. */
export const footageEdits = new Slot<{
  /** Null when there is no such edit, or none that can be read. `exports` holds a path for each output format. */
  loadEdl(
    id: string,
  ): Promise<{ output: { format: string }; exports?: Readonly<Record<string, string | undefined>> } | null>;
  /** True when there was an export to stop. */
  cancelExport(id: string): Promise<boolean>;
}>('footageEdits');

interface PageAnswer {
  ok: boolean;
  text: string;
}

/** The program's own background browser, for a look-up when the user's browser gives no answer. */
export const lookUpBrowser = new Slot<{
  /** Whether it can run on this computer, and is not in the user's hands. */
  backgroundAvailability(): Promise<{ ok: boolean }>;
  openPage(address: string): Promise<PageAnswer & { page?: number }>;
  /** The text marks elements with references such as "uid=12". */
  readPage(page: number): Promise<PageAnswer>;
  closePage(page: number): Promise<unknown>;
}>('lookUpBrowser');
