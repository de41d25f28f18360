// Without a display, the agent does nothing without the browser: where that shows, here is the way to connect it.
import { LinkButton } from '../../kit/controls/button.tsx';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Notice } from '../../kit/status/states.tsx';

export function UnconnectedBrowser() {
  const t = useTranslate();
  const { noKeys, hasBrowser } = useWhatWorks();
  if (!noKeys || hasBrowser) return null;
  return (
    <Notice
      title={t('Your browser is not connected')}
      action={
        <LinkButton size="sm" href="#/integrations/chrome">
          {t('Connect it')}
        </LinkButton>
      }
    >
      {t('Without a display, it is where the agent does all its work.')}
    </Notice>
  );
}
