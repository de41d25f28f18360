// The state of the browser helper's panel, and what its buttons do.
import { useState } from 'react';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { type BrowserId, browserLabel, extensionsPageUrl } from '../../../../shared/browser/browsers.ts';
import { chromeHelperStep, chromeInstallLink } from '../../../../shared/browser/helper-guide.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { COPIED_MS, copyText } from '../../../kit/controls/copy-button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { usePassingFlag } from '../../../kit/data/use-timers.ts';
import { useUiLanguage } from '../../../kit/language/language-provider.tsx';

/** As long as the bridge itself approves a helper without asking. */
const ARMED_MS = 2 * MINUTE_MS;

export function useBrowserHelper() {
  const { code: language } = useUiLanguage();
  const [picked, pick] = useState<BrowserId>();
  const [justConnected, setJustConnected] = useState(false);
  const [armed, setArmed] = usePassingFlag(ARMED_MS);
  const [hasPressed, setPressed] = useState(false);
  const [copied, setCopied] = usePassingFlag(COPIED_MS);

  const helper = useBridgeData(() => dorvane.browser.helper(), { reloadOn: dorvane.browser.onStatus });
  const status = useBridgeData(() => dorvane.browser.status(), {
    reloadOn: (reload) =>
      dorvane.browser.onStatus((connected) => {
        setJustConnected(connected);
        if (connected) {
          setArmed(false);
          setPressed(false);
        }
        reload();
      }),
  });

  const { connected = false, paired = false, takesSpoken = true, token = '' } = status.data ?? {};
  const guided = (connected ? undefined : picked) ?? helper.data?.guide ?? 'chrome';
  return {
    /** Until the first answers, no step is the right one to show. */
    isKnown: [status, helper].every(({ data, error }) => data ?? error),
    info: helper.data,
    connected,
    justConnected,
    takesSpoken,
    token,
    step: chromeHelperStep({ connected, everPaired: paired }),
    guided,
    pick,
    browser: browserLabel(guided),
    address: extensionsPageUrl(guided),
    downloadLink: chromeInstallLink({ page: helper.data?.helperPage, language, browser: guided }),
    armed,
    /** Connect was pressed, and the browser did not follow in time. */
    lapsed: hasPressed && !armed,
    copied,
    copy: (text: string) => void copyText(text).then(setCopied),
    async connect() {
      const isArmed = await dorvane.browser.armConnect();
      setArmed(isArmed);
      setPressed(isArmed);
    },
    async disconnect() {
      await dorvane.browser.disconnect();
      status.reload();
      helper.reload();
    },
  };
}

export type BrowserHelper = ReturnType<typeof useBrowserHelper>;
