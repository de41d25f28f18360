// Channels of the browser helper and of the window that watches its pages.
import type { UnknownRecord } from '../../basics/records.ts';
import type { BridgeStatus, HelperStatus, OpenedExtensionsPage } from '../../browser/helper-status.ts';
import type { CommandResult } from '../../browser/protocol.ts';
import type { TakeOverAnswer, WatchFrame, WatchState } from '../../browser/watch.ts';
import { call, ifNullish, subscription } from '../member.ts';

export const browser = {
  status: call('browser:status').typed<[], BridgeStatus>(),
  armConnect: call('browser:arm-connect').typed<[], boolean>(),
  disconnect: call('browser:disconnect').typed<[], boolean>(),
  showExtensionFolder: call('browser:show-extension-folder').typed<[], boolean>(),
  helper: call('browser:helper').typed<[], HelperStatus>(),
  openExtensionsPage: call('browser:open-extensions').typed<[], OpenedExtensionsPage>(),
  command: call('browser:command', 'name', ifNullish('args', {})).typed<
    [name: string, args: UnknownRecord],
    CommandResult
  >(),
  onStatus: subscription('browser:status').typed<[connected: boolean]>(),
};

export const watch = {
  state: call('watch:state').typed<[], WatchState>(),
  select: call('watch:select', 'pageNumber').typed<[page: number], void>(),
  takeOver: call('watch:take-over').typed<[], TakeOverAnswer>(),
  handBack: call('watch:hand-back').typed<[], TakeOverAnswer>(),
  close: call('watch:close').typed<[], void>(),
  onState: subscription('watch:state').typed<[state: WatchState]>(),
  onFrame: subscription('watch:frame').typed<[frame: WatchFrame]>(),
};
