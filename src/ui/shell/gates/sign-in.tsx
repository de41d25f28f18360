// What the main window shows while the account gate is closed. Onboarding shows the same panel.
import type { ReactNode } from 'react';
import { accountLabel, type SignInProvider } from '../../../shared/account/account.ts';
import { BrandLockup } from '../../kit/brand/brand-marks.tsx';
import { GoogleMark, ServiceMark } from '../../kit/brand/service-mark.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { Button, ExternalLink } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { useSitePages } from '../../kit/data/use-site-pages.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { TemplateText } from '../../kit/language/template-text.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Card } from '../../kit/layout/card.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Spinner } from '../../kit/status/progress.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { GateScreen } from './gate-screen.tsx';
import styles from './gates.module.css';
import type { AccountGateState } from './use-account-gate.ts';
import { useBrowserSignIn, useConsentStep } from './use-sign-in.ts';

type SignInProps = Pick<AccountGateState, 'account' | 'error' | 'stage'>;

export function SignInScreen(props: SignInProps) {
  return (
    <GateScreen>
      <BrandLockup size={26} />
      <Card className={styles.card}>
        <SignInPanel {...props} />
      </Card>
    </GateScreen>
  );
}

export function SignInPanel({ account, error: gateError, stage }: SignInProps) {
  const t = useTranslate();
  const isLocal = useIsLocal();
  const signIn = useBrowserSignIn(account, gateError, isLocal);
  const consent = useConsentStep(account);
  const appleOffered = useBridgeData(() => dorvane.account.providers()).data?.apple === true;
  const { wait } = signIn;
  const error = consent.error ?? signIn.error;
  const errorLine = error && <Notice tone="danger">{t(error)}</Notice>;

  if (account) {
    return (
      <div className={styles.panel}>
        <h1>{t(consent.error ? 'Almost there.' : 'Signing you in…')}</h1>
        <p>
          <TemplateText
            text={t('Signed in as {email}.')}
            slots={{ email: <Words text={accountLabel(account)} /> }}
          />
        </p>
        {consent.error && (
          <Button variant="primary" size="lg" onClick={consent.retry}>
            {t('Try again')}
          </Button>
        )}
        {errorLine}
      </div>
    );
  }

  return (
    <div className={styles.panel}>
      <h1>{t('Sign in to start.')}</h1>
      {stage === 'finishing' ? (
        <StatusBox provider={wait?.provider ?? 'google'} title={t('Finishing sign-in…')}>
          <p>{t('Your browser handed it back. One moment.')}</p>
        </StatusBox>
      ) : (
        <>
          {isLocal && <p>{t('Your account is made and kept on this computer, with one click.')}</p>}
          {wait ? (
            <BrowserWaitPanel {...wait} again={() => signIn.start(wait.provider)} cancel={signIn.cancel} />
          ) : isLocal ? (
            <Button variant="primary" size="lg" busy={signIn.starting} onClick={() => signIn.start('google')}>
              {t('Sign in on this computer')}
            </Button>
          ) : (
            <Stack>
              <Button size="lg" onClick={() => signIn.start('google')}>
                <GoogleMark />
                {t(error ? 'Continue with Google' : 'Sign in with Google')}
              </Button>
              <Button
                size="lg"
                disabled={!appleOffered}
                title={appleOffered ? undefined : t('Coming soon')}
                onClick={() => signIn.start('apple')}
              >
                <ServiceMark id="apple" size={18} />
                {t('Sign in with Apple')}
                {!appleOffered && <Badge>{t('Coming soon')}</Badge>}
              </Button>
            </Stack>
          )}
          {/* Nobody stands behind a local account whose terms one could agree to. */}
          {!isLocal && <AgreementLine />}
        </>
      )}
      {errorLine}
    </div>
  );
}

function StatusBox({
  provider,
  title,
  children,
}: {
  provider: SignInProvider;
  title: string;
  children: ReactNode;
}) {
  return (
    <div role="status" className={styles.status}>
      <div className={styles.statusTitle}>
        <ServiceMark id={provider} size={20} />
        <strong>{title}</strong>
        <Spinner />
      </div>
      {children}
    </div>
  );
}

interface BrowserWaitPanelProps {
  provider: SignInProvider;
  slow: boolean;
  again: () => void;
  cancel: () => void;
}

function BrowserWaitPanel({ provider, slow, again, cancel }: BrowserWaitPanelProps) {
  const t = useTranslate();
  const instruction = t(
    provider === 'apple'
      ? 'Pick your Apple account in the tab that just opened. This window moves on by itself.'
      : 'Pick your Google account in the tab that just opened. This window moves on by itself.',
  );
  return (
    <StatusBox provider={provider} title={t('Continue in your browser')}>
      <p>
        {slow
          ? t(
              'Still waiting for your browser. If you finished there, this window moves on within a few seconds. If the tab closed or nothing opened, open it again.',
            )
          : instruction}
      </p>
      <Row>
        <Button onClick={again}>{t('Open the tab again')}</Button>
        <Button variant="ghost" onClick={cancel}>
          {t('Cancel')}
        </Button>
      </Row>
    </StatusBox>
  );
}

function AgreementLine() {
  const t = useTranslate();
  const { termsPageUrl, privacyPageUrl } = useSitePages();
  const slots = {
    terms: <ExternalLink href={termsPageUrl}>{t('Terms')}</ExternalLink>,
    privacy: <ExternalLink href={privacyPageUrl}>{t('Privacy Policy')}</ExternalLink>,
  };
  return (
    <p className={styles.agreement}>
      <TemplateText text={t("By signing in, you agree to Dorvane's {terms} and {privacy}.")} slots={slots} />
    </p>
  );
}
