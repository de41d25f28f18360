// The rows that lead from no helper to a connected one.
import { Download } from 'lucide-react';
import type { ReactNode } from 'react';
import { browserLabel } from '../../../../shared/browser/browsers.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, ExternalLink, LinkButton } from '../../../kit/controls/button.tsx';
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useIsHosted } from '../../../kit/data/use-local-set-up.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { showWhole } from '../../../kit/layout/show-whole.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import styles from './browser-helper-panel.module.css';
import type { BrowserHelper } from './use-browser-helper.ts';

/** Only a connected helper can: a browser opens its own pages for nobody else. */
export function OpenExtensionsPage({ helper: { address, browser } }: { helper: BrowserHelper }) {
  const t = useTranslate();
  const open = useAction(() => dorvane.browser.openExtensionsPage());
  return (
    <>
      <Button size="sm" busy={open.busy} onClick={() => open.run()}>
        {t('Open the extensions page')}
      </Button>
      {open.error && (
        <p role="alert" className={styles.problem}>
          {t('Could not open it. Paste {address} into the address bar of {browser}.', { address, browser })}
        </p>
      )}
    </>
  );
}

export function BrowserChoice({ helper: { info, guided, pick } }: { helper: BrowserHelper }) {
  if (!info || info.installed.length < 2) return null;
  const chips = info.installed.map((id) => (
    <Chip key={id} selected={id === guided} onClick={() => pick(id)}>
      {browserLabel(id)}
    </Chip>
  ));
  return <SettingsRow title="Your browser" control={<Row>{chips}</Row>} />;
}

function ExtensionsPageButtons({ helper, children }: { helper: BrowserHelper; children?: ReactNode }) {
  const t = useTranslate();
  return (
    <Row>
      <Button size="sm" onClick={() => helper.copy(helper.address)}>
        {helper.copied ? t('Copied') : t('Copy the extensions page address')}
      </Button>
      {children}
    </Row>
  );
}

function ShowFolder() {
  const t = useTranslate();
  const show = useAction(() => dorvane.browser.showExtensionFolder());
  return (
    <Button size="sm" onClick={() => show.run()}>
      {t('Show the folder')}
    </Button>
  );
}

export function InstallSteps({ helper, compact }: { helper: BrowserHelper; compact: boolean }) {
  const { store } = usePlatformCapabilities();
  const isHosted = useIsHosted();
  const folder = store ? undefined : helper.info?.folder;
  return folder && !isHosted ? (
    <LoadFromFolder helper={helper} folder={folder} compact={compact} />
  ) : (
    <LoadFromDownload helper={helper} showsFolder={Boolean(folder) && !compact} />
  );
}

interface LoadFromFolderProps {
  helper: BrowserHelper;
  folder: string;
  compact: boolean;
}

/** The helper lies on this computer, unpacked, and no service has a page that leads through the steps. */
function LoadFromFolder({ helper, folder, compact }: LoadFromFolderProps) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const { address, browser } = helper;
  return (
    <>
      <SettingsRow
        title="1. Open the extensions page"
        description={t('Paste {address} into the address bar of {browser}. Turn on Developer mode there.', {
          address,
          browser,
        })}
      >
        <ExtensionsPageButtons helper={helper} />
      </SettingsRow>
      <SettingsRow
        title="2. Load the helper"
        description={
          os === 'linux'
            ? 'Press Load unpacked on that page, and choose this folder. If you paste it there, click Open: the Enter key may only close the window.'
            : 'Press Load unpacked on that page, and choose this folder:'
        }
      >
        <Row>
          <code className={styles.folder} dir="ltr">
            {folder}
          </code>
          <CopyButton text={folder} />
          {!compact && (
            <>
              <ShowFolder />
              <ExternalLink href={helper.downloadLink}>{t('Download the helper')}</ExternalLink>
            </>
          )}
        </Row>
      </SettingsRow>
    </>
  );
}

function LoadFromDownload({ helper, showsFolder }: { helper: BrowserHelper; showsFolder: boolean }) {
  const t = useTranslate();
  const { address, browser } = helper;
  return (
    <>
      <SettingsRow
        title="1. Download the helper"
        description="This opens Dorvane's helper page, where the download is."
        control={
          <LinkButton icon={Download} href={helper.downloadLink} target="_blank" rel="noreferrer">
            {t('Download the helper')}
          </LinkButton>
        }
      />
      <SettingsRow
        title="2. Follow the steps on that page"
        description={t(
          'Unzip the download, open {address} in {browser}, turn on Developer mode, press Load unpacked and choose the unzipped folder.',
          { address, browser },
        )}
      >
        <ExtensionsPageButtons helper={helper}>{showsFolder && <ShowFolder />}</ExtensionsPageButtons>
      </SettingsRow>
    </>
  );
}

function whatNext({ armed, lapsed, browser }: BrowserHelper, t: Translate): string {
  if (armed)
    return t(
      'Now click the Dorvane icon in {browser}, which may be behind its puzzle piece, and press Connect to Dorvane. This moves on by itself.',
      { browser },
    );
  return lapsed
    ? t('{browser} did not connect in time. Press Connect again when the helper is loaded.', { browser })
    : t('Uses the Dorvane account you are signed into. No code to copy.');
}

export function ConnectStep({ helper }: { helper: BrowserHelper }) {
  const t = useTranslate();
  const connect = useAction(() => helper.connect());
  const { step, armed, lapsed } = helper;
  return (
    <SettingsRow
      title={step === 'install' ? t('3. Connect') : t('Connect')}
      description={
        <p role="status" ref={armed || lapsed ? showWhole : undefined}>
          {whatNext(helper, t)}
        </p>
      }
      control={
        <Button variant="primary" onClick={() => connect.run()}>
          {t('Connect')}
        </Button>
      }
    >
      {step === 'connect' && (
        <Muted>
          {t('Not installed any more?')}{' '}
          <ExternalLink href={helper.downloadLink}>{t('Download the helper')}</ExternalLink>
        </Muted>
      )}
    </SettingsRow>
  );
}
