// Says where the agent would otherwise fail that the browser is not connected, and connects it.
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useTakesSpoken } from '../../../kit/data/use-takes-spoken.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { BrowserHelperPanel } from './browser-helper-panel.tsx';

/** The panel outlives the notice, to say that the browser is connected. */
export function BrowserNotice() {
  const t = useTranslate();
  const { hasBrowser, noKeys } = useWhatWorks();
  const takesSpoken = useTakesSpoken(useSettings().settings.agentOffWithoutHelper);
  const [open, setOpen] = useState(false);
  const whatFor = takesSpoken
    ? phrase('The agent needs it to work in your own tabs.')
    : phrase(
        'The agent needs it to work in your own tabs, and for most tasks that you say instead of typing.',
      );
  const button = (
    <Button size="sm" onClick={() => setOpen(true)}>
      {t('Connect it')}
    </Button>
  );
  return (
    <>
      {!hasBrowser && (
        <Notice title={t('Your browser is not connected')} action={button}>
          {t(noKeys ? 'Without a display, it is where the agent does all its work.' : whatFor)}
        </Notice>
      )}
      <Modal open={open} title={t('Connect your browser')} onClose={() => setOpen(false)}>
        <BrowserHelperPanel compact />
      </Modal>
    </>
  );
}
