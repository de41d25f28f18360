// How the offline recogniser and the voice are coming along, with the reason and a way on where they are not.
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useSettings } from '../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';

/** Nothing where there is nothing to say. */
export function OfflineDownload() {
  const t = useTranslate();
  const { download } = useWhatWorks();
  const { transcription } = useSettings().settings;
  const again = useAction(() => dorvane.local.startProvisioning());
  // Whoever leaves dictation to the provider alone gets no recogniser.
  if (!download || (download.state === 'ready' && transcription === 'cloud')) return null;

  const { state, percent, label, why } = download;
  const hasStopped = why !== undefined || state === 'no-space';
  // The percentage stands at the end of the label.
  const words = label && t(label.replace(/ \d+%$/, ''));
  return (
    <>
      <bdi>
        {(!why || state !== 'idle') && words}
        {percent !== null && state === 'downloading' && ` ${Math.round(percent)}%`}
        {why && ` ${t(why)}`}
      </bdi>
      {hasStopped && (
        <Button size="sm" variant="ghost" busy={again.busy} onClick={() => again.run()}>
          {t('Try again')}
        </Button>
      )}
    </>
  );
}
