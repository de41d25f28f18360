// Runs in each page before the page's own scripts: publishes the bridge, and keeps Chromium from acting as a browser.
import { Emitter } from '../../../shared/basics/emitter.ts';
import { asRecord, asString, isFiniteNumber } from '../../../shared/basics/records.ts';
import { BRIDGE_GLOBALS, buildPageBridge, type PageTransport } from '../../../shared/bridge/page-bridge.ts';
import type { ContextMenuRequest } from '../../windows.ts';
import {
  BRIDGE_PATH,
  type PageReport,
  type PageSetup,
  REPORT_BINDING,
  VISITOR_SECRET_KEY,
} from './page-protocol.ts';
import { decodeMessage, encodeMessage, type HostMessage, type PageMessage } from './wire.ts';

/** With Ctrl, these edit text or move the caret. Chromium's other shortcuts open tabs, print and the like. */
const EDITING_KEY = /^(Key[ACVXYZ]|Arrow\w+|Home|End|Backspace|Delete|Insert|Enter)$/;
const FUNCTION_KEY = /^F\d+$/;
const FIRST_SCREEN = 'screen:0:0';
const NOT_CONNECTED = 'The connection to Dorvane was lost.';

function connect(secret: string): PageTransport {
  const query = new URLSearchParams({ secret, page: location.href });
  const socket = new WebSocket(`ws://${location.host}${BRIDGE_PATH}?${query}`);
  const calls = new Map<number, PromiseWithResolvers<unknown>>();
  const pushes = new Emitter<[channel: string, payload: unknown[]]>();
  const unsent: Uint8Array<ArrayBuffer>[] = [];
  let lastId = 0;

  function post(message: PageMessage): void {
    if (socket.readyState === WebSocket.CONNECTING) unsent.push(encodeMessage(message));
    else if (socket.readyState === WebSocket.OPEN) socket.send(encodeMessage(message));
  }

  function receive(message: HostMessage): void {
    if (message[0] === 'push') return pushes.emit(message[1], message[2]);
    const call = calls.get(message[1]);
    calls.delete(message[1]);
    if (message[0] === 'result') call?.resolve(message[2]);
    else call?.reject(new Error(message[2]));
  }

  socket.binaryType = 'arraybuffer';
  socket.addEventListener('open', () => unsent.splice(0).forEach((frame) => socket.send(frame)));
  // Only our own host holds the other end.
  socket.addEventListener('message', ({ data }) =>
    receive(decodeMessage(new Uint8Array(data)) as HostMessage),
  );
  socket.addEventListener('close', () => calls.forEach((call) => call.reject(new Error(NOT_CONNECTED))));

  return {
    async call(channel, args) {
      if (socket.readyState > WebSocket.OPEN) throw new Error(NOT_CONNECTED);
      const call = Promise.withResolvers<unknown>();
      post(['call', ++lastId, channel, args]);
      calls.set(lastId, call);
      return call.promise;
    },
    send: (channel, args) => post(['send', channel, args]),
    subscribe: (channel, listener) => pushes.on((name, payload) => name === channel && listener(payload)),
  };
}

function publishBridge(secret: string): void {
  const bridge = buildPageBridge(connect(secret));
  for (const name of BRIDGE_GLOBALS)
    Object.defineProperty(globalThis, name, { value: bridge, enumerable: true });
}

function describeContext(target: EventTarget | null): ContextMenuRequest {
  const field =
    target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined;
  const isEditable = target instanceof Element && target.matches(':read-write');
  const isSecret = field?.type === 'password';
  const selected = field
    ? field.value.slice(field.selectionStart ?? 0, field.selectionEnd ?? 0)
    : String(getSelection());
  const selectionText = isSecret ? '' : selected;
  const canCopy = selectionText !== '';
  return {
    isEditable,
    selectionText,
    canCopy,
    canCut: canCopy && isEditable,
    canPaste: isEditable,
    canSelectAll: field?.value !== '',
  };
}

/** Listens last, so that the page has seen the event and may have dealt with it. */
function afterPage<Name extends keyof WindowEventMap>(
  name: Name,
  listener: (event: WindowEventMap[Name]) => void,
): void {
  const last = (event: WindowEventMap[Name]) => !event.defaultPrevented && listener(event);
  const moveToEnd = () => {
    removeEventListener(name, last);
    addEventListener(name, last);
  };
  addEventListener(name, moveToEnd, { capture: true });
}

function behaveAsWindow(report: (report: PageReport) => void): void {
  window.open = (url = '') => {
    report({ kind: 'window-request', url: URL.parse(url, location.href)?.href ?? '' });
    return null;
  };
  for (const name of ['click', 'auxclick'] as const) {
    afterPage(name, (event) => {
      const link = event.target instanceof Element ? event.target.closest('a[href]') : null;
      const asksForWindow = event.ctrlKey || event.shiftKey || event.button === 1;
      if (
        !(link instanceof HTMLAnchorElement) ||
        event.button > 1 ||
        !(link.target === '_blank' || asksForWindow)
      )
        return;
      event.preventDefault();
      if (link.origin !== location.origin) report({ kind: 'window-request', url: link.href });
    });
  }
  afterPage('contextmenu', (event) => {
    event.preventDefault();
    report({ kind: 'context-menu', request: describeContext(event.target) });
  });
  afterPage('keydown', (event) => {
    if (FUNCTION_KEY.test(event.code) || (event.ctrlKey && !event.altKey && !EDITING_KEY.test(event.code)))
      event.preventDefault();
  });
  addEventListener('pointerdown', () => report({ kind: 'pressed' }), { capture: true });
}

/**
 * Our pages ask for a capture source by its id, as Electron has it. Chromium keeps that form for extensions, and
 * can be told to hand over only the first screen without asking the user.
 */
function offerScreenCapture(): void {
  const { mediaDevices } = navigator;
  const getUserMedia = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (constraints) => {
    const asked = asRecord(asRecord(constraints?.video).mandatory);
    if (asked.chromeMediaSource !== 'desktop') return getUserMedia(constraints);
    if (constraints?.audio || asString(asked.chromeMediaSourceId, FIRST_SCREEN) !== FIRST_SCREEN) {
      throw new DOMException(
        'Only the first screen, without sound, can be recorded here',
        'NotSupportedError',
      );
    }
    const atMost = (limit: unknown) => (isFiniteNumber(limit) ? { max: limit } : undefined);
    return mediaDevices.getDisplayMedia({
      video: {
        width: atMost(asked.maxWidth),
        height: atMost(asked.maxHeight),
        frameRate: atMost(asked.maxFrameRate),
      },
    });
  };
}

/** In one of the host's own windows. A foreign page there gets nothing. */
export function startInWindow({ name, origin, secret }: PageSetup): void {
  const report: (json: string) => void = Reflect.get(globalThis, REPORT_BINDING);
  Reflect.deleteProperty(globalThis, REPORT_BINDING);
  if (window !== window.top || location.origin !== origin) return;
  window.name = name;
  offerScreenCapture();
  behaveAsWindow((message) => report(JSON.stringify(message)));
  if (secret) publishBridge(secret);
}

/** In the user's own browser, when there is no display. */
export function startAsVisitor(): void {
  const secret = sessionStorage.getItem(VISITOR_SECRET_KEY);
  if (secret) publishBridge(secret);
}
