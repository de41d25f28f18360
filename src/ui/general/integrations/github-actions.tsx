// Connecting GitHub: the user enters a code on its site.
import type { GithubStatus } from '../../../shared/connections/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, ExternalLink } from '../../kit/controls/button.tsx';
import { CopyButton } from '../../kit/controls/copy-button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import styles from './integrations.module.css';
import { DisconnectButton } from './service-actions.tsx';
import { PlusConnect } from './service-card.tsx';
import type { Act } from './use-integrations-view.ts';

export function GithubActions({
  github: { connected, pending, error },
  busy,
  act,
}: {
  github: GithubStatus;
  busy: string | null;
  act: Act;
}) {
  const t = useTranslate();
  if (connected) return <DisconnectButton id="github" label={t('Disconnect')} {...{ busy, act }} />;
  if (!pending)
    return (
      <>
        <PlusConnect
          name="GitHub"
          disabled={busy !== null}
          onClick={() => void act('github', () => dorvane.integrations.connect('github'))}
        />
        {error && <span className={styles.problem}>{t(error)}</span>}
      </>
    );
  const cancel = async () => ({ view: await dorvane.integrations.cancel() });
  return (
    <div className={styles.pending}>
      <Row>
        <code className={styles.code}>{pending.userCode}</code>
        <CopyButton text={pending.userCode} label="Copy the code" />
      </Row>
      <p>
        {t('Enter this code on the GitHub page that opened.')}{' '}
        <ExternalLink href={pending.verificationUri}>{t('Open it again')}</ExternalLink>
      </p>
      <Button size="sm" disabled={busy !== null} onClick={() => void act('github', cancel)}>
        {t('Cancel')}
      </Button>
    </div>
  );
}
