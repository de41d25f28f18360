// Runs in each page before the page's own scripts, as Electron's preload does.
import { BRIDGE_GLOBALS, buildPageBridge, type PageTransport } from '../../../shared/bridge/page-bridge.ts';
import {
  BLANK_PATH,
  type PageSetup,
  REPORT_BINDING,
  type Reporter,
  type StudioSetup,
  VISITOR_SECRET_KEY,
} from '../pages/page-protocol.ts';
import { connect } from './bridge-socket.ts';
import { learnFilePaths } from './file-paths.ts';
import { offerPort } from './page-port.ts';
import { restWhileUntouched } from './resting.ts';
import { offerScreenCapture } from './screen-capture.ts';
import { connectAsVisitor } from './visitor.ts';
import { behaveAsWindow } from './window-manners.ts';

function publishBridge(transport: PageTransport): void {
  const bridge = buildPageBridge(transport);
  for (const name of BRIDGE_GLOBALS) {
    Object.defineProperty(globalThis, name, { value: bridge, enumerable: true });
  }
}

/** Every frame of a floating panel is traced. At the size of the screen, that starves the other windows. */
function pauseScreenWideAnimations(): void {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync(':root { --screen-wide-animation: paused; }');
  document.adoptedStyleSheets.push(sheet);
}

/** Not a foreign page, nor the blank one that a window opens with. */
function isOwnPage(origin: string): boolean {
  return window === window.top && location.origin === origin && !location.pathname.startsWith(BLANK_PATH);
}

/** In one of the host's own windows. Any other page there gets nothing. */
export function startInWindow({ name, title, origin, secret }: PageSetup): void {
  const binding: (json: string) => void = Reflect.get(globalThis, REPORT_BINDING);
  const report: Reporter = (message) => binding(JSON.stringify(message));
  Reflect.deleteProperty(globalThis, REPORT_BINDING);
  if (!isOwnPage(origin)) return;
  window.name = name;
  if (title) addEventListener('DOMContentLoaded', () => (document.title = title), { once: true });
  offerScreenCapture();
  behaveAsWindow(report);
  pauseScreenWideAnimations();
  restWhileUntouched();
  if (secret) publishBridge({ ...connect(secret), pathForFile: learnFilePaths(report) });
}

/** In a hidden page of the studio, which has no way to the program but its port. */
export function startInStudio({ origin, secret }: StudioSetup): void {
  Reflect.deleteProperty(globalThis, REPORT_BINDING);
  if (!secret || !isOwnPage(origin)) return;
  // The page's modules have run by then, and listen for it.
  addEventListener('load', () => offerPort(secret), { once: true });
}

/** In the user's own browser, when there is no display. */
export function startAsVisitor(): void {
  const secret = sessionStorage.getItem(VISITOR_SECRET_KEY);
  if (secret) publishBridge(connectAsVisitor(secret));
}
