// The main process's end of the bridge, over Electron's IPC.
import { ipcMain, type IpcMainEvent, type IpcMainInvokeEvent } from 'electron';
import { errorMessage } from '../../shared/basics/errors.ts';
import { asList, asString } from '../../shared/basics/records.ts';
import type { BridgeSender, BridgeTransport } from '../bridge-transport.ts';
import { windowShowing } from './windows/window.ts';
import { CALL, SEND, type Reply } from './wire.ts';

function senderOf(event: IpcMainEvent | IpcMainInvokeEvent): BridgeSender {
  try {
    return { url: event.senderFrame?.url || event.sender.getURL(), window: windowShowing(event.sender) };
  } catch {
    // Reading a frame that has been disposed of throws.
    return { url: undefined, window: undefined };
  }
}

export const electronBridge: BridgeTransport = {
  serve(receiver) {
    ipcMain.handle(CALL, async (event, channel: unknown, args: unknown): Promise<Reply> => {
      try {
        return { value: await receiver.call(senderOf(event), asString(channel), asList(args)) };
      } catch (error) {
        return { error: errorMessage(error) };
      }
    });
    ipcMain.on(SEND, (event, channel: unknown, args: unknown) =>
      receiver.send(senderOf(event), asString(channel), asList(args)),
    );
  },
};
