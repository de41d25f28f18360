// Carries calls and sends from the pages to the main process. Pushes go the other way through `AppWindow.send`.
import type { AppWindow } from './windows.ts';

export interface BridgeSender {
  /** The address of the frame that spoke; undefined when it can no longer be read. */
  url: string | undefined;
  window: AppWindow | undefined;
}

export interface BridgeReceiver {
  /** A rejection reaches the page as an error with the same message. */
  call(sender: BridgeSender, channel: string, args: unknown[]): Promise<unknown>;
  send(sender: BridgeSender, channel: string, args: unknown[]): void;
}

export interface BridgeTransport {
  serve(receiver: BridgeReceiver): void;
}
