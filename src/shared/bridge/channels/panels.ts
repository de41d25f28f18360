// Channels of the small floating windows, and of the main window's routes.
import type { RunRow } from '../../agent/run-row.ts';
import { call, send, signal, subscription } from '../member.ts';

const sessionsVisible = subscription('sessions:visible');

export const pill = {
  setActive: call('pill:set-active', 'active'),
  setInteractive: call('pill:set-interactive', 'interactive'),
  getOrientation: call('pill:orientation'),
  openMenu: call('pill:menu'),
  moveTo: call('pill:move', 'x', 'y'),
  commitPosition: call('pill:commit-position'),
  resetPosition: call('pill:reset-position'),
  dock: call('pill:dock', 'dockSpot'),
  onDragging: subscription('pill:dragging').as((dragging) => [Boolean(dragging)]),
  onOrientation: subscription('pill:orientation'),
  onAppearance: subscription('pill:appearance'),
};

export const notch = {
  resize: call('notch:resize', 'height'),
  setInteractive: call('notch:interactive', 'interactive', 'keyboard'),
  grabAt: call('notch:grab', 'x', 'y'),
  moveTo: call('notch:move', 'x', 'y'),
  commitPosition: call('notch:commit-position'),
  dock: call('notch:dock', 'dockSpot'),
  setRegions: send('notch:regions', 'regions'),
  onDragging: subscription('notch:dragging'),
  onAppearance: subscription('notch:appearance'),
  onSessionsVisible: sessionsVisible,
};

export const sessions = {
  list: call('sessions:list').typed<[], RunRow[]>(),
  toggle: call('sessions:toggle').typed<[], boolean>(),
  close: call('sessions:close'),
  resize: call('sessions:resize', 'height'),
  remove: call('sessions:delete', 'runId').typed<[runId: string], RunRow[]>(),
  clear: call('sessions:clear').typed<[], RunRow[]>(),
  again: call('sessions:again', 'task').typed<[task: string], boolean>(),
  resume: call('sessions:resume', 'runId').typed<[runId: string], boolean>(),
  onVisible: sessionsVisible,
  onOpened: signal('sessions:opened'),
  onChanged: signal('sessions:changed'),
};

export const window = {
  openSettings: call('window:settings'),
  openWrap: call('window:wrap'),
  openMeetings: call('window:meetings'),
  openHome: call('window:home'),
  openBarMenu: call('bar:menu'),
  setBarPosition: call('bar:position', 'position'),
};

export const overlay = {
  onState: subscription('overlay:state'),
  onRipple: subscription('overlay:ripple'),
};

export const languagePanel = {
  state: call('langpanel:state'),
  choose: call('langpanel:choose', 'code', 'scope'),
  close: call('langpanel:close'),
  height: call('langpanel:height', 'height'),
  onOpened: signal('langpanel:opened'),
};

export const transcriptClipboard = {
  entries: call('clipboard:entries'),
  paste: call('clipboard:paste', 'text'),
  close: call('clipboard:close'),
  height: call('clipboard:height', 'height'),
  onOpened: signal('clipboard:opened'),
};
