// A surface that was not ready when the run began is asked once more, when a step first needs it.
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';
import { retryDesktop } from '../../tools/surfaces/desktop.ts';
import { isReady, type SurfaceReadiness } from '../../tools/surfaces/readiness.ts';
import { showWhile, tellModel } from '../channels.ts';
import { allowance, type RunSession } from '../session.ts';
import { showSurfaces } from '../set-up/probing.ts';
import type { Turn } from '../turn/turn.ts';

const DESKTOP_TOOL = /^(?:screen|app|keys|text|cursor|media)\./;
const BROWSER_TOOL = /^(?:page|tabs)\./;

async function askDesktopAgain(run: RunSession): Promise<void> {
  const waiting = { phase: 'preparing', status: said('Waiting for the desktop controls') } as const;
  run.readiness = await showWhile(run, waiting, () => retryDesktop(run.readiness, run.facts));
  showSurfaces(run);
  if (!isReady(run.readiness, 'windows')) return;
  tellModel(
    run,
    'OBSERVATION: the Windows helper has now answered. The desktop tools (screen.*, app.*, keys.*, text.type, media.*) work after all — the opening turn said otherwise because the helper was still starting.',
  );
}

async function awaitBrowser(run: RunSession): Promise<void> {
  const browser = browserLink.current;
  if (browser?.browserReconnectExpected()) {
    const waiting = { phase: 'preparing', status: said('Waiting for your browser to reconnect') } as const;
    await showWhile(run, waiting, () => unlessAborted(browser.waitForBrowser(), run.task.signal, false));
  }
  if (!browser?.isBrowserConnected()) return;
  const surfaces = run.readiness.surfaces.map((surface): SurfaceReadiness =>
    surface.id === 'chrome' ? { ...surface, state: 'ready', reason: null } : surface,
  );
  run.readiness = { ...run.readiness, surfaces };
  showSurfaces(run);
  tellModel(
    run,
    "OBSERVATION: Chrome's helper is connected now. The browser tools (page.*, tabs.*) work: it was away for a moment.",
  );
}

export async function askSurfacesAgain(run: RunSession, { action }: Turn): Promise<null> {
  const firstNeeds = (surface: string, tools: RegExp) =>
    !isReady(run.readiness, surface) &&
    action.steps.some(({ tool }) => tools.test(tool)) &&
    allowance(run, `${surface}AskedAgain`);
  if (firstNeeds('windows', DESKTOP_TOOL)) await askDesktopAgain(run);
  if (firstNeeds('chrome', BROWSER_TOOL)) await awaitBrowser(run);
  return null;
}
