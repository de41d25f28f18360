// Everything that the host gets from an X display.
import type { Extensions } from 'x11';
import { XClipboard } from './clipboard.ts';
import { XConnection } from './connection.ts';
import { XScreen } from './screen.ts';

export interface XDesktop {
  x: XConnection;
  shape: Extensions['shape'];
  screen: XScreen;
  clipboard: XClipboard;
}

export async function openDesktop(display: string): Promise<XDesktop> {
  const x = await XConnection.open(display);
  const [shape, screen] = await Promise.all([x.extension('shape'), XScreen.open(x)]);
  return { x, shape, screen, clipboard: new XClipboard(x) };
}
