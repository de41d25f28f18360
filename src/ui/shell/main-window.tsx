// The main window: the start-up gates in their fixed order, and behind them the frame with its page.
import { Activity, useEffect, useMemo, useState } from 'react';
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
import { firstWord, goTo } from './route.ts';
import { UpdateRequiredScreen } from './updates/update-required-screen.tsx';
import { useUpdateGate } from './updates/use-update-state.ts';
import { pageFor, shellViews } from './views.ts';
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
        <BrandLockup size={30} />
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
        <BrandLockup size={30} />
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

/**
 * Onboarding comes before signing in, because it signs the user in itself. A page that is asked for during a first
 * run is shown all the same, and Home leads back to the step that was left.
 */
function UserGates({ route, gate }: { route: string; gate: AccountGateState }) {
  const access = useSettings();
  // Keeps the flow from coming back before the stored flag has caught up.
  const [firstRunFinished, setFirstRunFinished] = useState(false);
  const firstRun = access.settings.onboarding?.done === false && !firstRunFinished;
  const isAway = firstRun && gate.open && route !== 'onboarding' && pageFor(firstWord(route)).word !== 'home';

  const { OnboardingFlow } = shellViews().frame;
  const onFinished = () => {
    if (firstRun) setFirstRunFinished(true);
    goTo('home');
  };
  const welcome: OnboardingProps = { ...access, run: firstRun ? 'first' : 'rerun', gate, onFinished };
  const isWelcome = firstRun || route === 'onboarding';

  return (
    <>
      {isWelcome && (
        <Activity mode={isAway ? 'hidden' : 'visible'}>
          <Deferred cache={onboardingView} loader={OnboardingFlow} props={welcome} />
        </Activity>
      )}
      {!isWelcome && !gate.open && (
        <SignInScreen account={gate.account} error={gate.error} stage={gate.stage} />
      )}
      {gate.open && (isAway || !isWelcome) && (
        <Frame {...access} route={route} account={gate.account} isWelcomeWaiting={isAway} />
      )}
    </>
  );
}
