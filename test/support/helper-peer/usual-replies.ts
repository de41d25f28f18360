// What the peer answers unless a test says otherwise: Notepad is in front, nothing plays, and every action works.
import type { HelperCommand } from '../../../src/main/core/win32/commands.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';

export const NOTEPAD = { hwnd: 4242, pid: 900, process: 'notepad', title: 'Untitled - Notepad' };

const DONE = { ok: true };
const PAGE = { x: 100, y: 150, w: 800, h: 550 };
const CARET = { anchor: { x: 140, y: 180, w: 1, h: 18, source: 'caret' }, cursor: { x: 500, y: 400 } };

export const USUAL_REPLIES: Record<HelperCommand, UnknownRecord> = {
  ctx: {
    ...NOTEPAD,
    ...CARET,
    exePath: 'C:\\Windows\\System32\\notepad.exe',
    class: 'Notepad',
    focus: { name: 'Text editor', controlType: 'Document', rect: PAGE, isPassword: false },
    window: { x: 100, y: 100, w: 800, h: 600 },
  },
  field: {
    ...NOTEPAD,
    controlType: 'Document',
    fieldName: 'Text editor',
    className: 'Edit',
    isPassword: false,
    hasCaret: true,
    editable: true,
    rect: PAGE,
  },
  fg: {
    ...NOTEPAD,
    rect: { left: 100, top: 100, right: 900, bottom: 700 },
    maximized: false,
    elevated: false,
  },
  pointer: { ok: true, process: NOTEPAD.process, window: NOTEPAD.title, chain: [], point: CARET.cursor },
  seltext: { ok: true, text: '', hwnd: NOTEPAD.hwnd, process: NOTEPAD.process, rect: null },
  carettext: { ok: true, text: '' },
  uitree: { ...NOTEPAD, elements: [], truncated: false, ms: 1 },
  uiact: { ok: true, did: 'invoke' },
  uivalue: { ok: true, did: 'value' },
  filedlg: { ok: true, title: 'Open', mode: 'open' },
  mods: DONE,
  pasteinto: DONE,
  activatepaste: { ok: true, activated: true },
  mediapause: { paused: [], wasMuted: false, mediaApi: true, saw: 0, refused: 0 },
  mediaresume: { resumed: [] },
  type: DONE,
  backspace: DONE,
  copy: DONE,
  keys: DONE,
  launch: { ok: true, via: 'shell' },
  focusapp: { ok: true, running: true, process: NOTEPAD.process, title: NOTEPAD.title },
  activate: DONE,
  apps: { apps: ['Notepad'] },
  capsstate: { on: false },
  holdback: { ok: true, kept: 0 },
  shortcuts: { ok: true, taken: [] },
  script: { ok: false },
  appsfull: { apps: [{ name: 'Notepad', target: 'notepad.exe', process: 'notepad', source: 'app-paths' }] },
  media: { supported: true, ok: true, before: null, after: null, volume: 50, muted: false },
  findwindow: { found: true, ...NOTEPAD },
  appclose: { supported: true, ok: true },
  desktops: { ids: [], current: '' },
  relatives: { pids: [] },
  owner: { user: '', drives: [] },
  windows: { windows: [NOTEPAD] },
  microphone: { programs: [] },
  replacefile: DONE,
};
