// The web apps that can be asked for operations of their own, and the one that this page belongs to.
import { liesAt } from '../../../src/shared/browser/lies-at.ts';
import { visibleControls } from '../elements/controls.ts';
import { nameOf } from '../elements/naming.ts';
import { press } from '../acting/pointing.ts';
import type { AppPage, AppState } from './app-page.ts';
import { CHESS_PAGE } from './chess.ts';
import { GOOGLE_DOCS_PAGE } from './google-docs.ts';

const APP_PAGES: readonly AppPage[] = [CHESS_PAGE, GOOGLE_DOCS_PAGE];

function appHere(): AppPage | undefined {
  return APP_PAGES.find(({ hosts }) => hosts.some((host) => liesAt(location.hostname, host)));
}

/** Null where there is no such app. */
export function appState(): { integration: string; state: AppState } | null {
  const app = appHere();
  return app ? { integration: app.integration, state: app.state() } : null;
}

interface Wanted {
  integration: string;
  operation: string;
  args: Record<string, unknown>;
}

/** What the worker has to wait for: an effect, and perhaps first the site's own question. */
export function appOperation({ integration, operation, args }: Wanted): { acts: boolean; mayAsk: boolean } {
  const app = appHere();
  if (app?.integration !== integration) throw new Error(`the open tab does not belong to "${integration}"`);
  const run = Object.hasOwn(app.operations, operation) ? app.operations[operation] : undefined;
  if (!run) throw new Error(`"${operation}" cannot be done on this page`);
  return { acts: run(args) !== 'looked', mayAsk: app.confirmedBy?.[operation] !== undefined };
}

/** Says yes to the site's own question. False while it asks none. */
export function appConfirm(operation: string): boolean {
  const yes = appHere()?.confirmedBy?.[operation];
  const button = yes && visibleControls().find((control) => yes.test(nameOf(control)));
  if (button) press(button);
  return button !== undefined;
}
