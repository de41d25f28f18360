// The hidden page that encodes, and the port to it.
import type { PagePort, PortWindow } from '../../../../platform/studio.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { videoSession } from '../media/session.ts';
import { closeAll, followConsole, loadVideoPage } from './open-page.ts';

const READY_LIMIT_MS = 15_000;

export interface EncoderPage {
  win: PortWindow;
  port: PagePort;
}

/** Resolves when the page says that it holds its port. */
export async function openEncoderWindow(): Promise<EncoderPage> {
  const win = videoSession().openPortWindow({ name: 'video-encoder' });
  let port: PagePort | undefined;
  followConsole(win, 'encoder');
  try {
    await loadVideoPage(win, 'encode');
    const opened = (port = win.openPort());
    const ready = new Promise<boolean>((resolve) => {
      const stop = opened.onMessage((message) => {
        if (asRecord(message).t !== 'ready') return;
        stop();
        resolve(true);
      });
    });
    if (!(await within(READY_LIMIT_MS, ready, false))) throw new Error('the encoder page did not start');
    return { win, port };
  } catch (error) {
    port?.close();
    await closeAll([win]);
    throw error;
  }
}
