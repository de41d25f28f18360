// Where the program has no display, its page stands in the user's own browser and can outlive it.
import { useSyncExternalStore } from 'react';
import { oneOf } from '../../../shared/basics/records.ts';
import {
  DISCONNECTED_ATTRIBUTE,
  DISCONNECTED_EVENT,
  type Disconnection,
  DISCONNECTIONS,
} from '../../../shared/bridge/visitor.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Notice } from '../../kit/status/states.tsx';

const TEXTS: Record<Disconnection, { title: string; text: string }> = {
  ended: {
    title: phrase('Dorvane has ended'),
    text: phrase(
      'Nothing on this page works any more. To go on, start Dorvane again with “npm start” in its folder, and open the address that it prints.',
    ),
  },
  elsewhere: {
    title: phrase('Dorvane is open in another tab'),
    text: phrase('This page does not follow it any more.'),
  },
  refused: {
    title: phrase('This address is that of an earlier start'),
    text: phrase(
      'Dorvane prints a new one whenever it starts. Open the one that stands in its terminal now.',
    ),
  },
};

function subscribe(onChange: () => void): () => void {
  window.addEventListener(DISCONNECTED_EVENT, onChange);
  return () => window.removeEventListener(DISCONNECTED_EVENT, onChange);
}

/** How the page lost the program, or null. */
export function useDisconnection(): Disconnection | null {
  return useSyncExternalStore(subscribe, () =>
    oneOf(document.documentElement.getAttribute(DISCONNECTED_ATTRIBUTE), DISCONNECTIONS, null),
  );
}

export function DisconnectedNotice() {
  const t = useTranslate();
  const how = useDisconnection();
  if (!how) return null;
  const { title, text } = TEXTS[how];
  return (
    <Notice
      tone="warning"
      title={t(title)}
      action={
        how === 'elsewhere' && (
          <Button size="sm" onClick={() => location.reload()}>
            {t('Use it here')}
          </Button>
        )
      }
    >
      {t(text)}
    </Notice>
  );
}
