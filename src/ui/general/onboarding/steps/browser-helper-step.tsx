// Connecting the browser helper, through which the agent works.
import { BrowserHelperPanel } from '../../integrations/helper/browser-helper-panel.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { SignInFirst } from './sign-in-first.tsx';
import { DoneLine, StepHeading, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';
import { useMoveOn } from './use-move-on.ts';

/** Undefined until the first answer. */
export function useHelperConnected(): boolean | undefined {
  return useBridgeData(async () => (await dorvane.browser.status()).connected, {
    follow: dorvane.browser.onStatus,
    onFocus: true,
  }).data;
}

export function BrowserHelperStep({ texts: { chrome: texts, signInFirst }, gate, ...signals }: StepProps) {
  const connected = useHelperConnected();
  useMoveOn('chrome', connected, signals);
  // A browser is connected to an account.
  if (!gate.open) return <SignInFirst gate={gate} why={signInFirst} />;
  return (
    <>
      <StepHeading title={texts.title} lede={texts.lede} />
      <div className={styles.panel}>
        <BrowserHelperPanel compact />
      </div>
      {connected && <DoneLine>{texts.done}</DoneLine>}
    </>
  );
}
