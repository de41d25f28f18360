// Whether a job can wake on another application's notification.
import type { WatchView } from '../../../../shared/jobs/views.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Translate } from '../../../kit/language/phrase.ts';
import styles from '../jobs.module.css';

function watchSentence({ enabled, running, access, error }: WatchView, t: Translate): string {
  if (!enabled)
    return t(
      'Windows notifications are not watched. Turn it on in Settings → Agent if a job should wake on one.',
    );
  if (running && access === 'Allowed')
    return t('Watching Windows notifications, so a job can wake when one arrives.');
  return t('Notifications are switched on here but not being watched: {reason}', {
    reason: t(error || 'starting…'),
  });
}

export function WatchLine({ watch }: { watch: WatchView }) {
  const t = useTranslate();
  const reason = usePlatformCapabilities().missing('notification-listener');
  return (
    <p className={styles.small}>
      <bdi>{reason ? t(reason) : watchSentence(watch, t)}</bdi>
    </p>
  );
}
