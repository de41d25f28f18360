// The sentence that names all that is connected: accounts and services, the browser, and tool servers.
import { browserLabel } from '../../../shared/browser/browsers.ts';
import { connectedSummary } from '../../../shared/connections/cards.ts';
import type { IntegrationsView } from '../../../shared/connections/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';

/** Nothing tells the pages of a tool server that connects. */
const ASK_AGAIN_MS = 5000;

/** Null until everything is known, and while nobody is signed in. */
export function useConnectedSummary(view: IntegrationsView | null): string | null {
  const t = useTranslate();
  const helper = useBridgeData(() => dorvane.browser.helper(), { reloadOn: dorvane.browser.onStatus }).data;
  const servers = useBridgeData(() => dorvane.mcpConnectors.list(), { everyMs: ASK_AGAIN_MS }).data;
  if (!view?.signedIn || !helper || !servers) return null;
  const connected = servers.filter(({ state }) => state === 'connected').map(({ name }) => name);
  const { text, values } = connectedSummary(view, [
    ...(helper.connected ? [browserLabel(helper.guide)] : []),
    ...connected,
  ]);
  return t(text, values);
}
