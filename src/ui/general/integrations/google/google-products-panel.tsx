// Choosing which Google products the agent may use, and managing the accounts behind them.
import { useState } from 'react';
import type {
  ConnectOptions,
  IntegrationRow,
  IntegrationsView,
} from '../../../../shared/connections/view.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { ServiceMark } from '../../../kit/brand/service-mark.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { Checkbox } from '../../../kit/controls/fields.tsx';
import { useLiveSettings } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import type { Act } from '../use-integrations-view.ts';
import { GoogleAccessPanel } from './google-access-panel.tsx';
import styles from './google.module.css';

interface PanelProps {
  view: IntegrationsView;
  busy: string | null;
  act: Act;
  /** Only the products and their buttons. */
  compact?: boolean;
  /** Takes the view that a connection test brings. */
  onView?: (view: IntegrationsView) => void;
}

const connectGoogle = (products: readonly string[], options?: ConnectOptions) => () =>
  dorvane.integrations.connect(`google:${products.join(',')}`, options);

export function GoogleProductsPanel({ view, busy, act, compact = false, onView }: PanelProps) {
  const { google } = view;
  const [ticked, setTicked] = useState(() => new Set<string>(google.products.map(({ id }) => id)));
  const tick = (id: string, on: boolean) =>
    setTicked((before) => new Set(on ? [...before, id] : [...before].filter((other) => other !== id)));

  const connected = google.products.filter((row) => row.connected);
  const toConnect = google.products.filter((row) => !row.connected && ticked.has(row.id));
  return (
    <Stack gap={5}>
      <ul className={styles.products}>
        {google.products.map((row) => (
          <li key={row.id}>
            <ProductBox
              row={row}
              checked={row.connected || ticked.has(row.id)}
              disabled={row.connected || !google.available}
              onChange={(on) => tick(row.id, on)}
            />
            {!compact && row.id === 'meet' && view.calendar.connected && <CalendarMeetings />}
          </li>
        ))}
      </ul>
      {google.available && <ConnectButtons {...{ view, connected, toConnect, busy, act }} />}
      {!compact && google.available && (google.accounts.length > 1 || google.canAdd) && (
        <Accounts {...{ view, connected, toConnect, busy, act }} />
      )}
      {!compact && onView && <GoogleAccessPanel view={view} onView={onView} />}
    </Stack>
  );
}

function ProductBox(props: {
  row: IntegrationRow;
  checked: boolean;
  disabled: boolean;
  onChange: (on: boolean) => void;
}) {
  const t = useTranslate();
  const { row, ...box } = props;
  return (
    <Checkbox title={t(row.detail)} {...box}>
      <ServiceMark id={row.id} size={20} />
      <span>
        {row.label}
        {row.connected && ` — ${t('connected')}`}
        {row.reconnect && (
          <>
            {' — '}
            <em className={styles.reconnect}>{t('reconnect needed')}</em>
          </>
        )}
      </span>
    </Checkbox>
  );
}

function CalendarMeetings() {
  const t = useTranslate();
  const { settings, saveSettings } = useLiveSettings();
  if (!settings) return null;
  return (
    <Checkbox
      className={styles.inner}
      checked={settings.meet.calendarMeetings === true}
      onChange={(calendarMeetings) => saveSettings({ meet: { calendarMeetings } })}
    >
      {t('Take notes on every Google Meet on my calendar, without asking each time')}
    </Checkbox>
  );
}

interface ButtonsProps extends Pick<PanelProps, 'view' | 'busy' | 'act'> {
  connected: readonly IntegrationRow[];
  toConnect: readonly IntegrationRow[];
}

const idsOf = (rows: readonly IntegrationRow[]) => rows.map(({ id }) => id);

function ConnectButtons({ view, connected, toConnect, busy, act }: ButtonsProps) {
  const t = useTranslate();
  const inOrder = view.google.products.filter((row) => connected.includes(row) || toConnect.includes(row));
  if (inOrder.length === 0) return null;
  const [only] = toConnect;
  const connectLabel =
    toConnect.length === 1 && only
      ? t('Connect {name}', { name: only.label })
      : t('Connect {n} Google services', { n: toConnect.length });
  return (
    <Stack gap={2}>
      <Row>
        {toConnect.length > 0 && (
          <Button
            variant="primary"
            disabled={busy !== null}
            onClick={() => void act('google-connect', connectGoogle(idsOf(toConnect)))}
          >
            {busy === 'google-connect' ? t('Opening Google…') : connectLabel}
          </Button>
        )}
        <Button
          disabled={busy !== null}
          onClick={() => void act('google-switch', connectGoogle(idsOf(inOrder), { chooseAccount: true }))}
        >
          {busy === 'google-switch' ? t('Opening Google…') : t('Use a different Google account')}
        </Button>
      </Row>
      {/* With the local API the client is the user's own, and in no review of Dorvane's. */}
      {!view.local && toConnect.some(({ id }) => id === 'gmail') && (
        <Muted>
          {t(
            "Dorvane is still in Google's review for Gmail, so Google shows a warning first: choose Advanced, then Continue.",
          )}
        </Muted>
      )}
    </Stack>
  );
}

function Accounts({ view, connected, toConnect, busy, act }: ButtonsProps) {
  const t = useTranslate();
  const { accounts, canAdd } = view.google;
  const isOneOfSeveral = accounts.length > 1;
  const asked = [connected, toConnect].map(idsOf).find((ids) => ids.length > 0) ?? ['calendar'];
  return (
    <section className={styles.accounts}>
      <h3>{t('Google accounts')}</h3>
      <ul>
        {accounts.map(({ id, account, primary }) => (
          <li key={id}>
            <span>
              <Words text={account ?? t('Google account')} />
              {isOneOfSeveral && primary && ` — ${t('used unless you name another')}`}
            </span>
            {isOneOfSeveral && account && (
              <Button
                size="sm"
                disabled={busy !== null}
                aria-label={t('Disconnect {account}', { account })}
                onClick={() =>
                  void act(`google-off-${id}`, () => dorvane.integrations.disconnect('google', { account }))
                }
              >
                {busy === `google-off-${id}` ? t('Disconnecting…') : t('Disconnect')}
              </Button>
            )}
          </li>
        ))}
      </ul>
      {canAdd && (
        <div>
          <Button
            size="sm"
            disabled={busy !== null}
            onClick={() => void act('google-add', connectGoogle(asked, { addAccount: true }))}
          >
            {busy === 'google-add' ? t('Opening Google…') : t('Add another Google account')}
          </Button>
        </div>
      )}
      <Muted>
        {t(
          'When you have more than one, say which in your request, like “from my work email”, or Dorvane asks.',
        )}
      </Muted>
    </section>
  );
}
