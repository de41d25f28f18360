// Channels of the small floating windows, and of the main window's routes.
import type { RunRow } from '../../agent/run-row.ts';
import type { PickerInfo, PickerValue } from '../../language/picker.ts';
import type { PinScope } from '../../language/pin.ts';
import type { Point, Rect } from '../../geometry/rect.ts';
import type { OverlayState } from '../../overlay/state.ts';
import type { BarAppearance, DockSpot } from '../../panels/bar.ts';
import type { CardAppearance, CardRegions } from '../../panels/card.ts';
import type { ClipboardEntry, ClipboardPasteResult } from '../../panels/clipboard.ts';
import type { BarPosition } from '../../settings/blocks.ts';
import { call, send, signal, subscription } from '../member.ts';

const sessionsVisible = subscription('sessions:visible').typed<[visible: boolean]>();

export const pill = {
  setActive: call('pill:set-active', 'active').typed<[active: boolean]>(),
  setInteractive: call('pill:set-interactive', 'interactive').typed<[interactive: boolean]>(),
  getOrientation: call('pill:orientation').typed<[], 'horizontal'>(),
  openMenu: call('pill:menu').typed<[]>(),
  moveTo: call('pill:move', 'x', 'y').typed<[x: number, y: number]>(),
  commitPosition: call('pill:commit-position').typed<[]>(),
  resetPosition: call('pill:reset-position').typed<[]>(),
  dock: call('pill:dock', 'dockSpot').typed<[spot: DockSpot]>(),
  onDragging: subscription('pill:dragging')
    .as((dragging) => [Boolean(dragging)])
    .typed<[dragging: boolean]>(),
  onPointer: subscription('pill:pointer').typed<[inWindow: Point | null]>(),
  onOrientation: subscription('pill:orientation').typed<[orientation: 'horizontal']>(),
  onAppearance: subscription('pill:appearance').typed<[appearance: BarAppearance]>(),
};

export const notch = {
  resize: call('notch:resize', 'height').typed<[height: number]>(),
  setInteractive: call('notch:interactive', 'interactive', 'keyboard').typed<
    [mouse: boolean, keyboard: boolean]
  >(),
  grabAt: call('notch:grab', 'x', 'y').typed<[x: number, y: number]>(),
  moveTo: call('notch:move', 'x', 'y').typed<[x: number, y: number]>(),
  commitPosition: call('notch:commit-position').typed<[]>(),
  dock: call('notch:dock', 'dockSpot').typed<[spot: DockSpot]>(),
  setRegions: send('notch:regions', 'regions').typed<[regions: CardRegions]>(),
  onDragging: subscription('notch:dragging').typed<[dragging: boolean]>(),
  /** The user has gone on in another window. */
  onKeyboardLost: subscription('notch:keyboard-lost').typed<[]>(),
  onAppearance: subscription('notch:appearance').typed<[appearance: CardAppearance]>(),
  onSessionsVisible: sessionsVisible,
};

export const sessions = {
  list: call('sessions:list').typed<[], RunRow[]>(),
  /** `button` is where on the screen the button is that asks. */
  toggle: call('sessions:toggle', 'button').typed<[button?: Rect], boolean>(),
  close: call('sessions:close').typed<[]>(),
  resize: call('sessions:resize', 'height').typed<[height: number]>(),
  remove: call('sessions:delete', 'runId').typed<[runId: string], RunRow[]>(),
  clear: call('sessions:clear').typed<[], RunRow[]>(),
  again: call('sessions:again', 'runId').typed<[runId: string], boolean>(),
  resume: call('sessions:resume', 'runId').typed<[runId: string], boolean>(),
  onVisible: sessionsVisible,
  onOpened: signal('sessions:opened'),
  onChanged: signal('sessions:changed'),
};

export const window = {
  openSettings: call('window:settings').typed<[]>(),
  openWrap: call('window:wrap').typed<[]>(),
  openMeetings: call('window:meetings').typed<[]>(),
  openHome: call('window:home').typed<[]>(),
  openBarMenu: call('bar:menu').typed<[]>(),
  setBarPosition: call('bar:position', 'position').typed<[position: Partial<BarPosition>], BarPosition>(),
};

export const overlay = {
  getState: call('overlay:state').typed<[], OverlayState>(),
  onState: subscription('overlay:state').typed<[state: OverlayState]>(),
  onRipple: subscription('overlay:ripple').typed<[point: Point]>(),
};

export const languagePanel = {
  state: call('langpanel:state').typed<[], PickerInfo>(),
  choose: call('langpanel:choose', 'code', 'scope').typed<[value: PickerValue, scope: PinScope]>(),
  close: call('langpanel:close').typed<[]>(),
  height: call('langpanel:height', 'height').typed<[height: number]>(),
  onOpened: signal('langpanel:opened'),
};

export const transcriptClipboard = {
  entries: call('clipboard:entries').typed<[], ClipboardEntry[]>(),
  paste: call('clipboard:paste', 'text').typed<[text: string], ClipboardPasteResult>(),
  close: call('clipboard:close').typed<[]>(),
  height: call('clipboard:height', 'height').typed<[height: number]>(),
  onOpened: signal('clipboard:opened'),
};
