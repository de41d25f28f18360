// Settings > Updates. The main process finds, stages and installs; this pane only shows and asks.
import { RefreshCw } from 'lucide-react';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { isLoopbackHost } from '../../../../shared/mcp/loopback.ts';
import { displayVersion } from '../../../../shared/settings/version-labels.ts';
import type { UpdatePage, UpdateStage } from '../../../../shared/updates/update-state.ts';
import { BrandMarkTwoTone } from '../../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useNow } from '../../../kit/data/use-timers.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { ProgressBar } from '../../../kit/status/progress.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { buildVersion } from '../../../shell/build-facts.ts';
import { downloadPercent } from '../../../shell/updates/update-texts.ts';
import { useUpdateState } from '../../../shell/updates/use-update-state.ts';
import { Note, PlainRow } from '../pane-parts.tsx';
import { BetaBadge, BetaNote } from './beta-note.tsx';
import { installLabel, lastCheckedLine, offerValues } from './update-lines.ts';
import styles from './updates.module.css';

/** Written in by the build. */
declare const BUILD_ID: string;

const INSTALLS_ITSELF = phrase(
  'New versions install on their own when Dorvane starts, or while you are away and nothing is running.',
);

async function downloadAndInstall(stage: UpdateStage) {
  if (stage !== 'ready') {
    const downloaded = await dorvane.update.download();
    if (!downloaded.ok) return { message: phrase('The download did not finish.'), ...downloaded };
  }
  return { message: phrase('The installer would not start.'), ...(await dorvane.update.install()) };
}

export function UpdatesPane() {
  const t = useTranslate();
  const { data: page, reload } = useBridgeData(() => dorvane.update.page(), {
    reloadOn: dorvane.update.onState,
  });
  const state = useUpdateState();
  const stage = state?.stage ?? 'idle';
  const isOnWebsite = usePlatformCapabilities().missing('silent-update') !== null;
  const install = useAction(() => downloadAndInstall(stage));
  const check = useAction(() => {
    install.clearError();
    return dorvane.update.check().then(reload);
  });

  return (
    <>
      <PlainRow>
        <RunningVersion version={page?.running ?? buildVersion} />
        {page && <FeedLine page={page} />}
        <BetaNote />
        {install.error && <Notice tone="danger">{t(install.error)}</Notice>}
        {!install.error && state?.lastFailure && <Note>{t(state.lastFailure)}</Note>}
        {state?.stage === 'downloading' && state.total > 0 && (
          <ProgressBar label={t('Downloading…')} percent={downloadPercent(state.received, state.total)} />
        )}
        {page && !page.store && !isWithoutService(page) && (
          <Row>
            <Button icon={RefreshCw} onClick={() => check.run()}>
              {t('Check now')}
            </Button>
            {page.available && (
              <Button
                variant="primary"
                disabled={install.busy || stage === 'downloading' || stage === 'installing'}
                onClick={() => install.run()}
              >
                {t(isOnWebsite ? 'Download the new version' : installLabel(stage, install.busy))}
              </Button>
            )}
          </Row>
        )}
        {page?.serverBehind && (
          <Notice title={t('Some new features need the latest server.')}>
            {t(
              "Everything works meanwhile. They switch on by themselves once Dorvane's server is updated, with nothing for you to do.",
            )}
          </Notice>
        )}
      </PlainRow>
      <PaneRows pane="updates" />
      {page && page.notes.length > 0 && <ReleaseNotes page={page} />}
    </>
  );
}

function RunningVersion({ version }: { version: string }) {
  const t = useTranslate();
  return (
    <Row gap={4}>
      <span className={styles.mark} data-surface="dark">
        <BrandMarkTwoTone size={32} />
      </span>
      <div>
        <Row>
          <h2 dir="ltr">Dorvane {displayVersion(version)}</h2>
          <BetaBadge version={version} />
        </Row>
        <Note>
          {t('Build')} <code>{BUILD_ID}</code>
        </Note>
      </div>
    </Row>
  );
}

/** The program itself answers at such an address, for want of a service that knows of releases. */
const isWithoutService = ({ feed, available }: UpdatePage) =>
  !available && isLoopbackHost(URL.parse(feed)?.hostname ?? '');

function FeedLine({ page }: { page: UpdatePage }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { store, available, lastCheckedAt } = page;
  const mustBeInstalled = usePlatformCapabilities().missing('silent-update');
  const now = useNow(MINUTE_MS);
  if (store) return <Note>{t('Installed from the Microsoft Store, which keeps Dorvane up to date.')}</Note>;
  if (isWithoutService(page))
    return <Note>{t('No service tells this copy of new versions. Look for them where you got it.')}</Note>;
  const offer =
    available && t('Dorvane {version} is available — {size}, built {date}.', offerValues(available, code));
  const nothing =
    lastCheckedAt === null
      ? t('Nobody has answered yet whether there is a newer version.')
      : t('This is the newest build in your feed.');
  return (
    <Note>
      {offer ?? nothing} {lastCheckedLine(lastCheckedAt, t, now)} {t(mustBeInstalled ?? INSTALLS_ITSELF)}
    </Note>
  );
}

function ReleaseNotes({ page }: { page: UpdatePage }) {
  const t = useTranslate();
  return (
    <SettingsRow title={t('What changed in {version}', { version: page.running })}>
      <ul className={styles.notes} dir="auto">
        {page.notes.map((note) => (
          <li key={note}>
            <bdi>{note}</bdi>
          </li>
        ))}
      </ul>
      <a href="#/changelog">{t('See everything that changed')}</a>
    </SettingsRow>
  );
}
