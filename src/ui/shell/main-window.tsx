// The main window: the start-up gates in their fixed order, and behind them the frame with its page.
import { useEffect, useMemo, useState } from 'react';
import { BrandLockup } from '../kit/brand/brand-marks.tsx';
import { Button } from '../kit/controls/button.tsx';
import { SettingsContext, useLiveSettings, useSettings } from '../kit/data/use-settings.ts';
import { WhatWorksProvider } from '../kit/data/what-works.tsx';
import { LanguageProvider } from '../kit/language/language-provider.tsx';
import { Deferred, ViewCache } from '../kit/layout/deferred.tsx';
import { Frame } from './frame/frame.tsx';
import { GateScreen } from './gates/gate-screen.tsx';
import { SignInScreen } from './gates/sign-in.tsx';
import { useAccountGate, type AccountGateState } from './gates/use-account-gate.ts';
import type { OnboardingProps } from './page-props.ts';
import { goTo } from './route.ts';
import { UpdateRequiredScreen } from './updates/update-required-screen.tsx';
import { useUpdateGate } from './updates/use-update-state.ts';
import { shellViews } from './views.ts';
import { DisconnectedNotice, useDisconnection } from './visitor/disconnected.tsx';
import { VisitorNotices } from './visitor/notices.tsx';

const onboardingView = new ViewCache<OnboardingProps>();

export function MainWindow({ route }: { route: string }) {
  const live = useLiveSettings({ onFocus: true });
  const { settings, failed, reload, updateSettings, saveSettings, unsaved, forgetUnsaved } = live;
  useEffect(forgetUnsaved, [route, forgetUnsaved]);
  const gate = useAccountGate();
  const mandatoryUpdate = useUpdateGate();
  const isDisconnected = useDisconnection() !== null;
  const access = useMemo(
    () => settings && { settings, updateSettings, saveSettings, unsaved },
    [settings, updateSettings, saveSettings, unsaved],
  );

  // Until the settings are here the language is unknown, so these two screens are in English.
  if (failed) {
    return (
      <GateScreen>
        <BrandLockup twoTone size={30} />
        {isDisconnected ? (
          <DisconnectedNotice />
        ) : (
          <>
            <p role="alert">Dorvane could not load its settings.</p>
            <Button variant="primary" onClick={reload}>
              Try again
            </Button>
          </>
        )}
      </GateScreen>
    );
  }
  if (!access || !gate.loaded) {
    return (
      <GateScreen busy>
        <BrandLockup twoTone size={30} />
      </GateScreen>
    );
  }

  return (
    <SettingsContext value={access}>
      <LanguageProvider language={access.settings.uiLanguage}>
        {mandatoryUpdate ? (
          <UpdateRequiredScreen state={mandatoryUpdate} />
        ) : (
          <WhatWorksProvider isSignedIn={gate.open}>
            <UserGates {...{ route, gate }} />
          </WhatWorksProvider>
        )}
        <VisitorNotices />
      </LanguageProvider>
    </SettingsContext>
  );
}

/** Onboarding comes before signing in, because it signs the user in itself. */
function UserGates({ route, gate }: { route: string; gate: AccountGateState }) {
  const access = useSettings();
  // Keeps the flow from coming back before the stored flag has caught up.
  const [firstRunFinished, setFirstRunFinished] = useState(false);
  const firstRun = access.settings.onboarding?.done === false && !firstRunFinished;

  const { OnboardingFlow } = shellViews().frame;

  if (firstRun || route === 'onboarding') {
    const onFinished = () => {
      if (firstRun) setFirstRunFinished(true);
      goTo('home');
    };
    const props: OnboardingProps = { ...access, run: firstRun ? 'first' : 'rerun', gate, onFinished };
    return <Deferred cache={onboardingView} loader={OnboardingFlow} props={props} />;
  }
  if (!gate.open) return <SignInScreen account={gate.account} error={gate.error} stage={gate.stage} />;
  return <Frame {...access} route={route} account={gate.account} />;
}
