// Google and the other services in short, for connecting them on the way through the welcome.
import type { IntegrationRow, IntegrationsView } from '../../../shared/connections/view.ts';
import { ServiceMark } from '../../kit/brand/service-mark.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { GoogleProductsPanel } from './google/google-products-panel.tsx';
import { DisconnectButton, ServiceActions } from './service-actions.tsx';
import { TelegramLinkDialog } from './telegram/telegram-link-dialog.tsx';
import { type IntegrationsState, useIntegrationsView } from './use-integrations-view.ts';

export function ConnectedServicesList() {
  const integrations = useIntegrationsView();
  const { view } = integrations;
  if (!view) return <SettingsRow title="Checking what is connected…" />;
  if (!view.signedIn)
    return (
      <SettingsRow
        title="Not signed in"
        description="Connected services belong to your Dorvane account. Sign in first."
      />
    );
  return <Services {...integrations} view={view} />;
}

function Services(props: IntegrationsState & { view: IntegrationsView }) {
  const t = useTranslate();
  const { view, busy, message, telegramLink, act } = props;
  const offered = view.services.filter((row) => row.available || row.connected);
  return (
    <>
      {view.google.available && <GoogleRow {...{ view, busy, act }} />}
      {offered.map((row) => (
        <SettingsRow
          key={row.id}
          title={<ServiceName id={row.id} label={row.label} size={16} />}
          description={row.connected && <ConnectedAs account={row.account} />}
          control={
            <Row>
              <ServiceActions {...{ row, busy, act }} />
            </Row>
          }
        />
      ))}
      {!view.google.available && offered.length === 0 && (
        <SettingsRow title="No services can be connected to this account yet." />
      )}
      {message && <SettingsRow title={<Muted role="status">{t(message)}</Muted>} />}
      {telegramLink && <TelegramLinkDialog link={telegramLink} onClose={props.closeTelegram} />}
    </>
  );
}

function ServiceName({ id, label, size }: { id: string; label: string; size: number }) {
  return (
    <Row>
      <ServiceMark id={id} size={size} />
      {label}
    </Row>
  );
}

function ConnectedAs({ account }: Pick<IntegrationRow, 'account'>) {
  const t = useTranslate();
  return account ? t('Connected as {account}.', { account }) : t('Connected.');
}

function GoogleRow({
  view,
  busy,
  act,
}: Pick<IntegrationsState, 'busy' | 'act'> & { view: IntegrationsView }) {
  const t = useTranslate();
  const isConnected = view.google.products.some(({ connected }) => connected);
  return (
    <SettingsRow
      title={<ServiceName id="google" label="Google" size={20} />}
      description={
        isConnected ? (
          <>
            <ConnectedAs account={view.google.account} /> {t('Tick more below to add them.')}
          </>
        ) : (
          'Tick what the agent may use. Google asks you once for all of them, and you can add more later.'
        )
      }
      control={
        isConnected && <DisconnectButton id="google" label={t('Disconnect Google')} {...{ busy, act }} />
      }
    >
      <GoogleProductsPanel compact {...{ view, busy, act }} />
    </SettingsRow>
  );
}
