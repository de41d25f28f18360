// Channels of the browser helper and of the window that watches its pages.
import { call, ifNullish, subscription } from '../member.ts';

export const browser = {
  status: call('browser:status'),
  armConnect: call('browser:arm-connect'),
  disconnect: call('browser:disconnect'),
  showExtensionFolder: call('browser:show-extension-folder'),
  helper: call('browser:helper'),
  openExtensionsPage: call('browser:open-extensions'),
  command: call('browser:command', 'name', ifNullish('args', {})),
  onStatus: subscription('browser:status'),
};

export const watch = {
  state: call('watch:state'),
  select: call('watch:select', 'pageNumber'),
  takeOver: call('watch:take-over'),
  handBack: call('watch:hand-back'),
  close: call('watch:close'),
  onState: subscription('watch:state'),
  onFrame: subscription('watch:frame'),
};
