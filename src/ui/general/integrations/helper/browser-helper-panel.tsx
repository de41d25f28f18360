// Installing, connecting, testing and disconnecting the browser helper.
import { Globe } from 'lucide-react';
import { useState } from 'react';
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import type { CommandResult } from '../../../../shared/browser/protocol.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { IconTile } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { showWhole } from '../../../kit/layout/show-whole.ts';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { LoadingState, Notice } from '../../../kit/status/states.tsx';
import styles from './browser-helper-panel.module.css';
import { BrowserChoice, ConnectStep, InstallSteps, OpenExtensionsPage } from './helper-set-up.tsx';
import { type BrowserHelper, useBrowserHelper } from './use-browser-helper.ts';

/** `compact` leaves out the introduction and the folder. */
export function BrowserHelperPanel({ compact = false }: { compact?: boolean }) {
  const helper = useBrowserHelper();
  if (!helper.isKnown) return <LoadingState />;
  return (
    <div>
      <Stack className={styles.block}>
        <Heading helper={helper} compact={compact} />
        <Notices helper={helper} />
      </Stack>
      {helper.connected ? <TestRow helper={helper} /> : <BrowserChoice helper={helper} />}
      {helper.step === 'install' && <InstallSteps helper={helper} compact={compact} />}
      {!helper.connected && <ConnectStep helper={helper} />}
      {(!compact || !helper.connected) && <PairingCode helper={helper} />}
    </div>
  );
}

export function BrowserHelperBlock() {
  return <BrowserHelperPanel />;
}

function Heading({ helper: { browser, connected }, compact }: { helper: BrowserHelper; compact: boolean }) {
  const t = useTranslate();
  return (
    <>
      <Row gap={3}>
        <IconTile icon={Globe} tone={connected ? 'success' : 'neutral'} />
        <h2 className={styles.title}>{t('{browser} helper', { browser })}</h2>
        <Badge dot tone={connected ? 'success' : 'neutral'}>
          {connected ? t('Connected') : t('Not connected')}
        </Badge>
      </Row>
      {!compact && (
        <Muted>
          {t(
            'A small {browser} extension lets Dorvane read and act on pages in the {browser} you are signed into. It talks only to Dorvane on this computer.',
            { browser },
          )}{' '}
          {t('Not the same as Chrome DevTools under Agent, which opens its own browser signed into nothing.')}
        </Muted>
      )}
    </>
  );
}

function Notices({ helper }: { helper: BrowserHelper }) {
  const t = useTranslate();
  const { info, connected, justConnected, takesSpoken, browser } = helper;
  const { noKeys } = useWhatWorks();
  if (!connected) {
    return (
      !takesSpoken && !noKeys && <Notice>{t('Most spoken tasks wait until the helper is connected.')}</Notice>
    );
  }
  return (
    <>
      {info?.needsReload && (
        <Notice tone="warning" title={t('Reload the helper')}>
          <Stack gap={2} align="start">
            {t(
              'The helper in {browser} is {version}. Dorvane needs {min} or newer: open the extensions page and press the reload arrow on Dorvane.',
              { browser, version: info.version || t('an older version'), min: info.minVersion },
            )}
            <OpenExtensionsPage helper={helper} />
          </Stack>
        </Notice>
      )}
      {justConnected && (
        <Notice tone="success">{t('Connected. Dorvane can use your {browser} now.', { browser })}</Notice>
      )}
    </>
  );
}

function testLine(answer: CommandResult | 'asking' | undefined, browser: string, t: Translate): string {
  if (!answer) return t('Asks {browser} what it has open right now.', { browser });
  if (answer === 'asking') return t('Asking {browser}…', { browser });
  if (!answer.ok) return t('No answer from {browser}.', { browser });
  const tabs = asList(answer.result).map(asRecord);
  const title = asString(tabs.find(({ active }) => active)?.title);
  const n = tabs.length;
  if (!title) return t(n === 1 ? '{n} tab open.' : '{n} tabs open.', { n });
  return t(n === 1 ? '{n} tab open — you are on “{title}”.' : '{n} tabs open — you are on “{title}”.', {
    n,
    title,
  });
}

function TestRow({ helper }: { helper: BrowserHelper }) {
  const t = useTranslate();
  const [answer, setAnswer] = useState<CommandResult | 'asking'>();
  const disconnect = useAction(() => helper.disconnect());

  function test() {
    setAnswer('asking');
    dorvane.browser.command('tabs.list').then(setAnswer, () => setAnswer({ ok: false }));
  }

  return (
    <SettingsRow
      title="Test it"
      description={<span role="status">{testLine(answer, helper.browser, t)}</span>}
      control={
        <Row>
          <Button onClick={test}>{t('Test it')}</Button>
          <Button busy={disconnect.busy} onClick={() => disconnect.run()}>
            {t('Disconnect')}
          </Button>
        </Row>
      }
    />
  );
}

function PairingCode({ helper: { token, copied, copy } }: { helper: BrowserHelper }) {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  return (
    <Stack className={styles.block} align="start">
      <button type="button" className={styles.toggle} aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
        {t('Use a pairing code instead')}
      </button>
      {isOpen && (
        <div ref={showWhole}>
          <Stack align="start">
            <Muted>
              {t(
                'Paste this into the extension, under Use a pairing code instead. Without a code or a connection the extension is refused, so nothing else on this computer can drive your browser.',
              )}
            </Muted>
            <Row>
              <input
                className={styles.code}
                aria-label={t('Pairing code')}
                dir="ltr"
                readOnly
                value={token}
                onFocus={(event) => event.target.select()}
              />
              <Button onClick={() => copy(token)}>{copied ? t('Copied') : t('Copy')}</Button>
            </Row>
          </Stack>
        </div>
      )}
    </Stack>
  );
}
