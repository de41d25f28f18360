// Settings > Appearance, below the sidebar and the app language: the floating windows, and starting at login.
import { clampBarScale } from '../../../../shared/settings/bar-scale.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import {
  SettingsInfoRow,
  SettingsRow,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { Note } from '../pane-parts.tsx';
import { BarColourChoice, BarSizeSlider } from './bar-looks.tsx';
import { launchAtLoginProblem, NOT_INSTALLED, useLaunchAtLogin } from './launch-at-login.ts';
import { AgentCardPlacement, BarPlacementChoice } from './placement.tsx';

export function AppearancePane(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  const barScale = clampBarScale(settings.barScale);
  const looks = (
    <>
      <BarSizeSlider value={barScale} onChange={(scale) => saveSettings({ barScale: scale })} />
      <BarColourChoice
        value={settings.barTheme}
        scale={barScale}
        onChange={(barTheme) => saveSettings({ barTheme })}
      />
      <BarPlacementChoice
        placement={settings.pillPlacement}
        onPlacement={(pillPlacement) => saveSettings({ pillPlacement })}
      />
      <AgentCardPlacement
        scale={clampBarScale(settings.agentScale)}
        onScale={(agentScale) => saveSettings({ agentScale })}
      />
    </>
  );
  return (
    <PaneRows pane="appearance" more={looks}>
      <SettingsSectionTitle title="AT STARTUP" />
      <LaunchAtLoginRows {...access} />
    </PaneRows>
  );
}

function loginDescription(os: string, store: boolean): string {
  if (os && os !== 'win32')
    return phrase('Starts when you sign in, so the keys work before you open anything.');
  return store
    ? phrase(
        'Starts with Windows and opens its window when it does. If Dorvane is off in Task Manager, under Startup apps, turn it on there too.',
      )
    : phrase('Starts with Windows, so the keys work before you open anything.');
}

/** An installed Dorvane always starts at login. Where the system did not take that, a press asks for it again. */
function LaunchAtLoginRows({ settings, updateSettings }: SettingsAccess) {
  const t = useTranslate();
  const { os, store } = usePlatformCapabilities();
  const { status, shown, refresh } = useLaunchAtLogin(settings.launchAtLogin);
  const turnOn = useAction(() => updateSettings({ launchAtLogin: true }).then(refresh));
  const problem = launchAtLoginProblem(settings.launchAtLogin, status);
  if (status === 'not installed')
    return <SettingsInfoRow title={SETTING_RECORDS.launchAtLogin.label} description={NOT_INSTALLED} />;
  const texts = { title: SETTING_RECORDS.launchAtLogin.label, description: loginDescription(os, store) };
  return (
    <>
      {shown ? (
        <SettingsRow {...texts} control={<Note>{t('Always on')}</Note>} />
      ) : (
        <ToggleRow {...texts} enabled={false} onChange={() => turnOn.run()} />
      )}
      {problem && <SettingsInfoRow title="Not starting with Windows" description={problem} />}
    </>
  );
}
