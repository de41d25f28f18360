// Floats over every page and tells how the self-update stands.
import { Download, TriangleAlert, X, type LucideIcon } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { betaLine, isBeta, isolatedVersion } from '../../../shared/settings/version-labels.ts';
import type { UpdateOffer, UpdateState } from '../../../shared/updates/update-state.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton, LinkButton } from '../../kit/controls/button.tsx';
import type { Tone } from '../../kit/controls/chips.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Card, IconTile } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { ProgressBar } from '../../kit/status/progress.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { openFeedback } from '../frame/rail-actions.ts';
import styles from './update-banner.module.css';
import { bannerLines, downloadPercent, isDownloading, megabytesLabel } from './update-texts.ts';
import { useUpdateState } from './use-update-state.ts';

export function UpdateBanner() {
  const state = useUpdateState();
  const offer = useBridgeData(() => dorvane.update.check()).data;
  // Dismissing hides one message. The next one is a new record, and shows again.
  const [dismissed, setDismissed] = useState<UpdateState>();
  if (!state || state === dismissed) return null;

  const hide = () => setDismissed(state);
  if (state.justUpdated) return <JustUpdatedPill version={state.justUpdated} onHide={hide} />;
  if (state.stage !== 'idle')
    return <UpdateCard key={state.stage} state={state} offer={offer} onHide={hide} />;
  return state.tooOld ? <ServerMinimumBanner minimum={state.tooOld} onHide={hide} /> : null;
}

function JustUpdatedPill({ version, onHide }: { version: string; onHide: () => void }) {
  const t = useTranslate();
  const beta = isBeta(version);

  function acknowledge() {
    onHide();
    dorvane.update.seen().catch((error: unknown) => console.warn('[update] could not dismiss:', error));
  }

  function sendFeedback() {
    acknowledge();
    openFeedback();
  }

  return (
    <Card role="status" variant="floating" className={styles.pill} data-surface="dark">
      <CheckMark className={styles.check} size={14} />
      <span>
        {beta
          ? t("Updated to {version}. You're using the {line} Beta — thanks for helping us improve it.", {
              version: isolatedVersion(version),
              line: betaLine(version),
            })
          : t('Updated to {version}. Everything is where you left it.', { version })}
      </span>
      {beta && (
        <Button size="sm" onClick={sendFeedback}>
          {t('Give feedback')}
        </Button>
      )}
      <LinkButton size="sm" variant="primary" href="#/changelog" onClick={acknowledge}>
        {t('What changed')}
      </LinkButton>
      <IconButton quiet label={t('Dismiss')} onClick={acknowledge}>
        <X />
      </IconButton>
    </Card>
  );
}

interface BannerCardProps {
  role: 'status' | 'alert';
  icon: LucideIcon;
  tone?: Tone;
  title: string;
  text: string;
  /** Without it the card cannot be closed. */
  onHide?: () => void;
  children: ReactNode;
}

function BannerCard({ role, icon, tone, title, text, onHide, children }: BannerCardProps) {
  const t = useTranslate();
  return (
    <Card role={role} variant="floating" className={styles.card}>
      <IconTile icon={icon} tone={tone} />
      <Stack className={styles.content}>
        <div>
          <strong>
            <bdi>{title}</bdi>
          </strong>
          <Muted>
            <bdi>{text}</bdi>
          </Muted>
        </div>
        {children}
      </Stack>
      {onHide && (
        <IconButton quiet label={t('Not now')} onClick={onHide}>
          <X />
        </IconButton>
      )}
    </Card>
  );
}

function UpdateCard(props: {
  state: UpdateState;
  offer: UpdateOffer | null | undefined;
  onHide: () => void;
}) {
  const { state, offer, onHide } = props;
  const t = useTranslate();
  const { stage, received } = state;
  const total = state.total || offer?.size || 0;
  const percent = downloadPercent(received, total);
  const { headline, detail } = bannerLines(state);
  const download = useAction(() => dorvane.update.download());
  const install = useAction(async () => {
    const { ok, pending, message } = await dorvane.update.install();
    // "Pending" means that the main process has started something that finishes by itself.
    return { ok: ok || pending === true, message: message ?? phrase('The installer would not start.') };
  });
  const tried = install.error ?? download.error;

  return (
    <BannerCard
      role="status"
      icon={stage === 'failed' ? TriangleAlert : Download}
      tone={stage === 'failed' ? 'warning' : 'success'}
      title={t(headline, { version: state.version || offer?.version || '' })}
      text={t(detail)}
      onHide={stage === 'installing' ? undefined : onHide}
    >
      {isDownloading(state) && total > 0 && (
        <Stack gap={1}>
          <ProgressBar label={t('Downloading…')} percent={percent} />
          <Row justify="space-between" className={styles.note}>
            <bdi>{t('{n} of {total}', { n: megabytesLabel(received), total: megabytesLabel(total) })}</bdi>
            <span>{percent}%</span>
          </Row>
        </Stack>
      )}
      {stage === 'installing' && <ProgressBar label={t('Updating…')} />}
      <p className={styles.note}>
        {t(
          'Nothing is lost. Your dictionary, transcripts, meetings and settings stay exactly as they are — the update replaces the app, never your data. It is downloaded on this device and never leaves it.',
        )}
      </p>
      {stage === 'ready' && (
        <Button variant="primary" busy={install.busy} onClick={() => install.run()}>
          {t('Install and restart')}
        </Button>
      )}
      {stage === 'failed' && (
        <Button busy={download.busy} onClick={() => download.run()}>
          {t('Try again')}
        </Button>
      )}
      {tried && <Notice tone="danger">{t(tried)}</Notice>}
    </BannerCard>
  );
}

function ServerMinimumBanner({ minimum, onHide }: { minimum: string; onHide: () => void }) {
  const t = useTranslate();
  const update = useAction(() => dorvane.update.now());
  const text = t(
    "This version is older than Dorvane's servers support, so some things may stop working. Version {version} or newer fixes it, and everything you have stays.",
    { version: isolatedVersion(minimum) },
  );
  return (
    <BannerCard
      role="alert"
      icon={TriangleAlert}
      tone="warning"
      title={t('Please update Dorvane')}
      text={text}
      onHide={onHide}
    >
      <Button variant="primary" busy={update.busy} onClick={() => update.run()}>
        {t(update.busy ? 'Updating…' : 'Update now')}
      </Button>
      {update.error && <Notice tone="warning">{t(update.error)}</Notice>}
    </BannerCard>
  );
}
