// What the watch over coding jobs asks of features above it.
import { Slot } from '../../../../shared/basics/slot.ts';
import type { JobButton } from './notices/texts.ts';

/** The person's chat with the agent on their phone. */
export const jobPhone = new Slot<{
  /** A chat is linked and switched on. */
  telegramReady(): boolean;
  telegramArabic(): boolean;
  isTelegramRun(runId: string): boolean;
  /**
   * `force` goes past the person's choice of notices. Otherwise the message can wait until they are away, and is only
   * sent then while it `still` matters. Gives the message's number, or null when none was sent yet.
   */
  sendJobMessage(
    text: string,
    buttons: readonly JobButton[],
    options: {
      kind: 'finished' | 'failed' | 'question' | 'attention' | 'info';
      force: boolean;
      still?: () => boolean;
    },
  ): Promise<number | null>;
  clearJobButtons(messageId: number): void;
}>('jobPhone');
