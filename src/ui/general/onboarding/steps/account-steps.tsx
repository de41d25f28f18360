// The steps about the account and its data: signing in, where data stays, and the dataset consent.
import { ChevronDown, ExternalLink as OutwardMark } from 'lucide-react';
import { useState } from 'react';
import { accountLabel } from '../../../../shared/account/account.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { ExternalLink } from '../../../kit/controls/button.tsx';
import { ToggleSwitch } from '../../../kit/controls/choices.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { SignInFirst } from './sign-in-first.tsx';
import { BoxedRow, DoneLine, StepHeading, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useMoveOn } from './use-move-on.ts';

export function SignInStep({ texts: { signin: texts }, gate, onReady, onDone }: StepProps) {
  useMoveOn('signin', gate.open, { onReady, onDone });
  if (gate.open && gate.account) {
    return (
      <>
        <StepHeading title={texts.title} lede={texts.lede} />
        <DoneLine>
          <TemplateText
            text={texts.signedInAs}
            slots={{ email: <Words text={accountLabel(gate.account)} /> }}
          />
        </DoneLine>
      </>
    );
  }
  return <SignInFirst gate={gate} why={texts.lede} />;
}

export function PrivacyStep({ texts }: StepProps) {
  return <StepHeading {...texts.privacy} />;
}

export function DatasetConsentStep({ onReady }: StepProps) {
  const t = useTranslate();
  const stored = useBridgeData(async () => (await dorvane.account.get())?.datasetConsent === true);
  const on = stored.data === true;
  const [saving, setSaving] = useState(false);
  // Whoever helps already does so after skipping this, too.
  useSignalAfter(on, 0, onReady);

  async function change(wanted: boolean): Promise<void> {
    stored.set(wanted);
    setSaving(true);
    const saved = await dorvane.privacy.setDataset(wanted).catch((error: unknown) => {
      console.warn('[onboarding] could not save dataset consent:', error);
    });
    if (saved?.ok) onReady();
    else stored.set(!wanted);
    setSaving(false);
  }

  const title = t('Help improve recognition');
  return (
    <>
      <StepHeading
        title={t('Help improve Dorvane')}
        lede={t(
          'This is optional and off by default. Turn it on if you want to help make dictation better for everyone.',
        )}
      />
      <BoxedRow
        title={title}
        end={<ToggleSwitch label={title} on={on} disabled={saving} onChange={() => void change(!on)} />}
      >
        {t('Off unless you turn it on')}
      </BoxedRow>
      <WhatIsSent />
      <Note>{t('You can change this later in Settings → Privacy.')}</Note>
      <DoneLine on={on}>
        {t(
          on
            ? 'Dataset consent enabled — thank you'
            : 'Off by default — nothing is sent unless you turn it on',
        )}
      </DoneLine>
    </>
  );
}

function WhatIsSent() {
  const t = useTranslate();
  const { privacyPageUrl } = useSitePages();
  return (
    <details className={styles.fold}>
      <summary>
        {t('What is sent')}
        <ChevronDown size={16} aria-hidden />
      </summary>
      <Stack gap={2}>
        <Note>
          {t(
            'When you correct a dictation by hand, the recording and your correction are sent — without your name, account, or any identifiers. Emails, phone numbers, links, and anything that looks like a credential are removed before it leaves this computer.',
          )}
        </Note>
        <Note>
          {t(
            'You can turn this off at any time in Settings → Privacy. When you do, anything sent in the last 30 days is deleted from our servers.',
          )}
        </Note>
        <Note>
          {t('This helps improve recognition in Dorvane. It is never sold, shared, or used for advertising.')}
        </Note>
        <ExternalLink href={privacyPageUrl}>
          {t('Read the Privacy Policy')} <OutwardMark size={13} aria-hidden />
        </ExternalLink>
      </Stack>
    </details>
  );
}
