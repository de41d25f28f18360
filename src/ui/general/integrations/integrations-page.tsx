// The accounts and services that the agent may use.
import { useState } from 'react';
import { asksBeforeSending } from '../../../shared/agent/safety/approval-levels.ts';
import { groupCards, type IntegrationCard, integrationCards } from '../../../shared/connections/cards.ts';
import type { IntegrationsView } from '../../../shared/connections/view.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted, Page, Section } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { LoadingState, Notice } from '../../kit/status/states.tsx';
import { dorvane } from '../../kit/bridge.ts';
import type { PageProps } from '../../shell/page-props.ts';
import { CredentialsForm } from './credentials-form.tsx';
import { GithubActions } from './github-actions.tsx';
import { GoogleProductsPanel } from './google/google-products-panel.tsx';
import styles from './integrations.module.css';
import { MoreWays } from './more-ways.tsx';
import { DisconnectButton, ServiceActions } from './service-actions.tsx';
import { CardGrid, MarkTile, PlusConnect, ServiceCard } from './service-card.tsx';
import { TelegramLinkDialog } from './telegram/telegram-link-dialog.tsx';
import { useConnectedSummary } from './use-connected-summary.ts';
import { type IntegrationsState, useIntegrationsView } from './use-integrations-view.ts';

const GROUPS = [
  { state: 'connected', title: phrase('Connected') },
  { state: 'available', title: phrase('Ready to connect') },
  { state: 'unavailable', title: phrase('Not set up yet') },
] as const;

export function IntegrationsPage({ route, settings }: PageProps) {
  const t = useTranslate();
  const integrations = useIntegrationsView();
  const { view } = integrations;
  const summary = useConnectedSummary(view);
  const { noKeys } = useWhatWorks();
  return (
    <Page>
      <header className={styles.header}>
        <h1>{t('Integrations')}</h1>
        <p>
          {t('Google, Slack and Notion, connected once.')}{' '}
          {t(
            asksBeforeSending(settings)
              ? 'The agent reads when you ask, and asks you before anything is sent, posted or changed.'
              : 'The agent uses them when you ask, and asks you before it spends or deletes anything.',
          )}{' '}
          {t(
            noKeys
              ? 'For WhatsApp, Discord, X, Todoist and the rest it uses your browser while its helper is connected, where you are already signed in.'
              : 'For WhatsApp, Discord, X, Todoist and the rest it uses your own apps, and your browser while its helper is connected, where you are already signed in.',
          )}{' '}
          {summary && <strong>{summary}</strong>}
        </p>
      </header>
      {!view && <LoadingState label={t('Checking what is connected…')} />}
      {view && !view.signedIn && (
        <Notice>{t('Connected services belong to your Dorvane account. Sign in first.')}</Notice>
      )}
      {view?.signedIn && (
        <>
          <Connections {...integrations} view={view} />
          <MoreWays openId={route.split('/')[1]} />
        </>
      )}
    </Page>
  );
}

function Connections(props: IntegrationsState & { view: IntegrationsView }) {
  const t = useTranslate();
  const { view, message, telegramLink } = props;
  const [openId, setOpen] = useState<string | null>(null);
  const cards = integrationCards(view);
  const groups = groupCards(cards);
  const shown = cards.find(({ id }) => id === openId);

  function open(id: string): void {
    if (id === 'telegram') void props.act(id, () => dorvane.integrations.connect(id));
    else setOpen(id);
  }

  return (
    <>
      {telegramLink && <TelegramLinkDialog link={telegramLink} onClose={props.closeTelegram} />}
      {message && !shown && <Notice>{t(message)}</Notice>}
      {shown && <CardDialog {...props} card={shown} onClose={() => setOpen(null)} />}
      {GROUPS.filter(({ state }) => groups[state].length > 0).map(({ state, title }) => (
        <Section
          key={state}
          title={t(title)}
          description={
            state === 'unavailable' &&
            !view.local &&
            t("These appear here once Dorvane's server has been set up to connect them.")
          }
        >
          <CardGrid>
            {groups[state].map((card) => (
              <ServiceCard key={card.id} card={card}>
                {state !== 'unavailable' ? (
                  <CardActions {...props} card={card} onOpen={() => open(card.id)} />
                ) : (
                  card.toSet && (
                    <Button
                      size="sm"
                      aria-label={`${card.label}: ${t('Set it up')}`}
                      onClick={() => setOpen(card.id)}
                    >
                      {t('Set it up')}
                    </Button>
                  )
                )}
              </ServiceCard>
            ))}
          </CardGrid>
        </Section>
      ))}
    </>
  );
}

interface CardProps extends IntegrationsState {
  view: IntegrationsView;
  card: IntegrationCard;
}

function CardActions({ view, card, busy, act, onOpen }: CardProps & { onOpen: () => void }) {
  const t = useTranslate();
  if (card.id === 'github') return <GithubActions github={view.github} {...{ busy, act }} />;
  if (card.state !== 'connected')
    return <PlusConnect name={card.label} disabled={busy !== null} onClick={onOpen} />;
  if (card.id === 'google')
    return (
      <Button size="sm" aria-label={`Google: ${t('Manage')}`} disabled={busy !== null} onClick={onOpen}>
        {t('Manage')}
      </Button>
    );
  const row = view.services.find(({ id }) => id === card.id);
  return row && <ServiceActions {...{ row, busy, act }} />;
}

function CardDialog({ card, onClose, ...rest }: CardProps & { onClose: () => void }) {
  const t = useTranslate();
  const { view, busy, act } = rest;
  const row = view.services.find(({ id }) => id === card.id);
  if (card.state === 'unavailable' && card.toSet)
    return (
      <Modal open title={card.label} onClose={onClose}>
        <CredentialsForm id={card.id} names={card.toSet} onView={rest.setView} />
      </Modal>
    );
  const footer =
    card.id !== 'google'
      ? row && <ServiceActions {...{ row, busy, act }} />
      : card.state === 'connected' && (
          <DisconnectButton id="google" label={t('Disconnect Google')} {...{ busy, act }} />
        );
  return (
    <Modal open title={card.label} onClose={onClose} footer={footer}>
      <Stack gap={5}>
        <Row gap={3}>
          <MarkTile id={card.id} />
          <Muted className={styles.dialogDetail}>{t(card.detail)}</Muted>
        </Row>
        {rest.message && <Notice>{t(rest.message)}</Notice>}
        {card.id === 'google' && card.state !== 'unavailable' && (
          <GoogleProductsPanel {...rest} onView={rest.setView} />
        )}
      </Stack>
    </Modal>
  );
}
