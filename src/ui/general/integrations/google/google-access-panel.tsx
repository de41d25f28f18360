// What Dorvane can do with each Google product, where the data goes, and a test of the connection.
import { useState } from 'react';
import { asksBeforeSending } from '../../../../shared/agent/safety/approval-levels.ts';
import {
  GOOGLE_ACCESS,
  GOOGLE_DATA_USE,
  LOCAL_DATA_USE,
  type GoogleAccess,
  googleAccessFor,
} from '../../../../shared/connections/google-access.ts';
import type { GoogleCheck, IntegrationsView } from '../../../../shared/connections/view.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { ServiceMark } from '../../../kit/brand/service-mark.tsx';
import { Button, ExternalLink } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import styles from './google.module.css';

const GOOGLE_CHECK_LABELS: Partial<Record<string, string>> = {
  connected: phrase('Working'),
  reconnect: phrase('Reconnect needed'),
  not_connected: phrase('Not connected'),
  error: phrase('Not answering'),
};

const CHECK_FAILED = phrase('Google could not be checked right now. Try again in a moment.');

interface AccessProps {
  view: IntegrationsView;
  onView: (view: IntegrationsView) => void;
}

export function GoogleAccessPanel({ view, onView }: AccessProps) {
  const t = useTranslate();
  const { products } = view.google;
  const stateOf = (id: string) => products.find((row) => row.id === id);
  return (
    <Stack gap={3}>
      <h3>{t('What Dorvane can do with Google')}</h3>
      <Muted>
        {t(
          "Connect opens Google's own page in your browser, where Google asks you to allow each product. Dorvane never sees your Google password.",
        )}
      </Muted>
      <div className={styles.folds}>
        {GOOGLE_ACCESS.map((entry) => (
          <GoogleAccessItem
            key={entry.id}
            entry={entry}
            connected={stateOf(entry.id)?.connected ?? false}
            reconnect={stateOf(entry.id)?.reconnect ?? false}
          />
        ))}
        <DataUse local={view.local} />
      </div>
      {products.some((row) => row.connected || row.reconnect) && <ConnectionTest onView={onView} />}
      <Muted className={styles.small}>
        {t(
          'Google, Gmail, Google Calendar, Google Docs, Google Sheets, Google Drive and Google Meet are trademarks of Google LLC. Dorvane is not affiliated with or endorsed by Google.',
        )}
      </Muted>
    </Stack>
  );
}

function GoogleAccessItem(props: { entry: GoogleAccess; connected: boolean; reconnect: boolean }) {
  const t = useTranslate();
  const { entry, connected, reconnect } = props;
  const { settings } = useSettings();
  const list = (items: readonly string[]) => items.map((item) => t(item)).join(' · ');
  const facts: [heading: string, content: string][] = [
    [t('What it reads'), t(entry.reads)],
    [t('What it can change'), list(entry.changes) || t('Nothing')],
    [
      t(
        asksBeforeSending(settings)
          ? 'Asks you first, every time'
          : 'Asks you first, unless you chose otherwise',
      ),
      list(entry.asksFirst),
    ],
    [t('Does without asking'), list(entry.withoutAsking)],
    [t('Never'), t(entry.never)],
    [t('Limits'), t(entry.limits)],
  ];
  return (
    <details>
      <summary>
        <ServiceMark id={entry.id} size={20} />
        <span className={styles.summaryTexts}>
          <strong>{entry.label}</strong>
          <OneLine text={t(entry.enables)} />
        </span>
        {reconnect ? (
          <Badge tone="warning">{t('Reconnect needed')}</Badge>
        ) : (
          <Badge tone={connected ? 'success' : 'neutral'}>
            {connected ? t('Connected') : t('Not connected')}
          </Badge>
        )}
      </summary>
      <dl className={styles.facts}>
        {facts
          .filter(([, content]) => content)
          .map(([heading, content]) => (
            <div key={heading}>
              <dt>{heading}</dt>
              <dd>{content}</dd>
            </div>
          ))}
        <div className={styles.small}>
          <dt>{t('Technical details')}</dt>
          <dd>
            <code dir="ltr">{entry.scopes.join(' ')}</code>
          </dd>
        </div>
      </dl>
    </details>
  );
}

function DataUse({ local }: { local: boolean }) {
  const t = useTranslate();
  const { privacyPageUrl } = useSitePages();
  const notes = { ...GOOGLE_DATA_USE, ...(local && LOCAL_DATA_USE) };
  return (
    <details>
      <summary>
        <strong>{t('Where your Google data goes')}</strong>
      </summary>
      <ul className={styles.notes}>
        {Object.entries(notes).map(([key, note]) => (
          <li key={key}>{t(note)}</li>
        ))}
      </ul>
      <Muted>
        {t(
          "Dorvane follows Google's user data policy for everything it receives from Google, including its Limited Use rules.",
        )}{' '}
        {privacyPageUrl && (
          <ExternalLink href={`${privacyPageUrl}#google`}>{t('Privacy policy')}</ExternalLink>
        )}
      </Muted>
    </details>
  );
}

function ConnectionTest({ onView }: Pick<AccessProps, 'onView'>) {
  const t = useTranslate();
  const [isRunning, setRunning] = useState(false);
  const [result, setResult] = useState<GoogleCheck>();

  async function test() {
    setRunning(true);
    try {
      const { view, ...outcome } = await dorvane.integrations.check();
      setResult(outcome);
      onView(view);
    } catch {
      setResult({ ok: false, message: CHECK_FAILED, checkedAt: null, accounts: [] });
    } finally {
      setRunning(false);
    }
  }

  return (
    <Stack gap={2} align="start">
      <Button busy={isRunning} onClick={() => void test()}>
        {isRunning ? t('Testing…') : t('Test connection')}
      </Button>
      <div role="status" className={styles.result}>
        {result && <CheckResult result={result} />}
      </div>
    </Stack>
  );
}

function CheckResult({ result: { ok, message, accounts } }: { result: GoogleCheck }) {
  const t = useTranslate();
  return (
    <>
      <p data-ok={ok}>{t(message ?? '')}</p>
      {accounts.map(({ id, account, products }) => (
        <div key={id}>
          <Words text={account ?? t('Google account')} />
          <ul className={styles.notes}>
            {Object.entries(products)
              .filter(([, { state }]) => state !== 'not_connected')
              .map(([product, { state, message: why }]) => (
                <li key={product}>
                  {googleAccessFor(product)?.label ?? product}: {t(GOOGLE_CHECK_LABELS[state] ?? state)}
                  {why && ` — ${t(why)}`}
                </li>
              ))}
          </ul>
        </div>
      ))}
    </>
  );
}
