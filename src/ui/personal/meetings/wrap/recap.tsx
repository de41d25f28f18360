// The recap e-mail as it would go out. It does so only when its button is pressed.
import { Mail } from 'lucide-react';
import { useState } from 'react';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import type { WrapActions } from './use-wrap-actions.ts';
import styles from './wrap.module.css';

function OpenRecap({
  wrap: { meetingId, recap },
  actions: { busy, run },
}: {
  wrap: Wrap;
  actions: WrapActions;
}) {
  const t = useTranslate();
  const { data } = useBridgeData(() => dorvane.meet.recapRecipients(meetingId), { area: 'meet' });
  const { to = [], missing = [] } = data ?? {};
  return (
    <Card>
      <Stack>
        <div>
          <Eyebrow>{t('Subject')}</Eyebrow>
          <Words as="p" text={recap?.subject ?? ''} />
        </div>
        <div>
          <Eyebrow>{t('To')}</Eyebrow>
          <p className={styles.addresses}>
            <Words text={to.join(t(', ')) || t('Nobody yet')} />
            {missing.length > 0 && t(' — no address saved for {names}', { names: missing.join(t(', ')) })}
          </p>
        </div>
        <div>
          <Eyebrow>{t('Body')}</Eyebrow>
          <Words as="p" className={styles.letter} text={recap?.body ?? ''} />
        </div>
        <Button
          variant="primary"
          disabled={busy !== null || to.length === 0}
          busy={busy === 'recap'}
          onClick={() => run('recap', () => dorvane.meet.sendRecap(to, meetingId))}
        >
          {t(busy === 'recap' ? 'Sending…' : 'Send from your Gmail')}
        </Button>
        <Muted>{t('Nothing sends until you press that. The draft above is exactly what goes out.')}</Muted>
      </Stack>
    </Card>
  );
}

export function Recap(props: { wrap: Wrap; actions: WrapActions }) {
  const t = useTranslate();
  const [open, setOpen] = useState(false);
  if (!props.wrap.recap) return null;
  return (
    <Stack>
      <Button icon={Mail} aria-expanded={open} onClick={() => setOpen(!open)}>
        {t(open ? 'Hide the recap' : 'Read the recap email')}
      </Button>
      {open && <OpenRecap {...props} />}
    </Stack>
  );
}
