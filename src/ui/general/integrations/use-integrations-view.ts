// The integrations view on a page, and how a button acts on it: one action at a time, whose sentence is then shown.
import { useState } from 'react';
import type { IntegrationsView } from '../../../shared/connections/view.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { UNEXPLAINED } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';

const ASK_AGAIN_MS = 5000;

interface ActionResult {
  message?: Sayable;
  view?: IntegrationsView;
  url?: string;
}

/** Runs one bridge operation under a key, which names the button that shows it running. */
export type Act = <Result extends ActionResult>(
  key: string,
  operation: () => Promise<Result>,
) => Promise<Result | null>;

export interface IntegrationsState {
  /** Null until the first arrives. */
  view: IntegrationsView | null;
  setView: (view: IntegrationsView) => void;
  /** The key of the running action. Every action button waits for it. */
  busy: string | null;
  /** The last action's sentence. */
  message: Sayable | null;
  /** From the last action, until Telegram is linked. */
  telegramLink: string | null;
  closeTelegram: () => void;
  act: Act;
}

export function useIntegrationsView(): IntegrationsState {
  const [isKnown, setKnown] = useState(false);
  const [busy, setBusy] = useState<string | null>(null);
  const [message, setMessage] = useState<Sayable | null>(null);
  const [telegramLink, setTelegramLink] = useState<string | null>(null);
  const status = useBridgeData(() => dorvane.integrations.status(), {
    everyMs: isKnown ? undefined : ASK_AGAIN_MS,
    follow: (listener) =>
      dorvane.integrations.onChanged((view) => {
        setMessage(null);
        listener(view);
      }),
  });
  if (status.data && !isKnown) setKnown(true);

  const refresh = () => {
    if (!document.hidden) status.reload();
  };
  useWindowEvent('focus', refresh);
  useWindowEvent('online', refresh);
  useWindowEvent('visibilitychange', refresh);

  async function act<Result extends ActionResult>(key: string, operation: () => Promise<Result>) {
    setBusy(key);
    setMessage(null);
    setTelegramLink(null);
    try {
      const result = await operation();
      if (result.view) status.set(result.view);
      setMessage(result.message || null);
      setTelegramLink(result.url ?? null);
      return result;
    } catch (error) {
      console.warn('[integrations] an action failed:', error);
      setMessage(UNEXPLAINED);
      return null;
    } finally {
      setBusy(null);
    }
  }

  const isLinked = status.data?.services.some(({ id, connected }) => id === 'telegram' && connected);
  return {
    view: status.data ?? null,
    setView: status.set,
    busy,
    message,
    telegramLink: isLinked ? null : telegramLink,
    closeTelegram: () => setTelegramLink(null),
    act,
  };
}
