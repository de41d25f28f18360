// The tool servers as the panel lists them, and what its buttons do: one action at a time.
import { useState } from 'react';
import { type Sayable } from '../../../shared/language/said.ts';
import type { ConnectorAuth } from '../../../shared/mcp/directory.ts';
import { checkServerUrl } from '../../../shared/mcp/identity.ts';
import type { ConnectorAnswer, ConnectorView } from '../../../shared/mcp/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { UNEXPLAINED } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useEvery } from '../../kit/data/use-timers.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';

const REFRESH_MS = 3000;

type Answer = ConnectorAnswer | ConnectorView[];

export interface Connectors {
  /** Undefined until the first list arrives. */
  list: ConnectorView[] | undefined;
  /** Which action runs: "add", "sign-in:" or "retry:" and a server's id, or "x" for the others. */
  busy: string | null;
  error: Sayable | null;
  /** The one card that is open. */
  openId: string | null;
  setOpen: (id: string | null) => void;
  /** Runs one of the bridge's operations, whose answer holds the new list. */
  act: <Given extends Answer>(key: string, operation: () => Promise<Given>) => Promise<Given | null>;
  /** For the switches of a tool, which wait for nothing and block nothing. */
  setTool: (request: { id: string; tool: string; enabled?: boolean; ask?: boolean }) => void;
  signIn: (id: string, client?: { clientId: string; clientSecret: string }) => Promise<void>;
  /** The server whose last sign-in needs a client ID. */
  asksClientId: string | null;
  /** True when the server is in the list now. */
  add: (server: {
    url: string;
    auth: ConnectorAuth;
    apiKey?: string;
    authHeader?: string;
  }) => Promise<boolean>;
}

export function useConnectors(): Connectors {
  const list = useBridgeData(() => dorvane.mcpConnectors.list());
  const [busy, setBusy] = useState<string | null>(null);
  const [error, setError] = useState<Sayable | null>(null);
  const [openId, setOpen] = useState<string | null>(null);
  const [asksClientId, setAsksClientId] = useState<string | null>(null);

  const refresh = () => {
    if (!document.hidden) list.reload();
  };
  useEvery(REFRESH_MS, refresh);
  useWindowEvent('focus', refresh);
  useWindowEvent('visibilitychange', refresh);

  async function act<Given extends Answer>(key: string, operation: () => Promise<Given>) {
    setBusy(key);
    setError(null);
    try {
      const answer = await operation();
      list.set(Array.isArray(answer) ? answer : answer.connectors);
      return answer;
    } catch (thrown) {
      console.warn('[mcp] an action failed:', thrown);
      setError(UNEXPLAINED);
      return null;
    } finally {
      setBusy(null);
    }
  }

  const signIn: Connectors['signIn'] = async (id, client) => {
    const answer = await act(`sign-in:${id}`, () => dorvane.mcpConnectors.signIn({ id, ...client }));
    setAsksClientId(answer?.asksClientId ? id : null);
    if (answer && !answer.ok && answer.message) setError(answer.message);
  };

  const add: Connectors['add'] = async ({ url, auth, apiKey, authHeader }) => {
    const checked = checkServerUrl(url);
    if (!checked.ok) {
      setError(checked.reason);
      return false;
    }
    const key =
      auth === 'bearer' ? { apiKey, ...(authHeader?.trim() && { authHeader: authHeader.trim() }) } : {};
    const answer = await act('add', () => dorvane.mcpConnectors.add({ url: checked.url, auth, ...key }));
    if (!answer?.ok) {
      if (answer?.message) setError(answer.message);
      return false;
    }
    const added = answer.connectors.find(({ id }) => id === answer.id);
    setOpen(answer.id ?? null);
    if (added?.state === 'needs_sign_in' && added.auth === 'oauth') void signIn(added.id);
    return true;
  };

  const setTool: Connectors['setTool'] = (request) => {
    const { id, tool, ...choice } = request;
    // Shown at once: a local server takes a moment to start again.
    const changed = (connector: ConnectorView): ConnectorView => ({
      ...connector,
      tools: connector.tools.map((each) => (each.name === tool ? { ...each, ...choice } : each)),
    });
    if (list.data)
      list.set(list.data.map((connector) => (connector.id === id ? changed(connector) : connector)));
    dorvane.mcpConnectors.setTool(request).then(list.set, (thrown: unknown) => {
      console.warn('[mcp] could not change the tool:', thrown);
      list.reload();
    });
  };

  return { list: list.data, busy, error, openId, setOpen, act, setTool, signIn, asksClientId, add };
}
