// Chooses the language of the screens.
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { UI_LANGUAGE_CHOICES } from '../../../kit/language/ui-language.ts';
import { ChoiceRow } from '../../../kit/settings/settings-rows.tsx';

export function AppLanguageRow({ settings, saveSettings }: SettingsAccess) {
  return (
    <ChoiceRow
      title="App language"
      description="What Dorvane's screens are shown in. It changes at once. The languages you dictate in are set under Voice & languages."
      value={uiLanguageOf(settings)}
      options={UI_LANGUAGE_CHOICES.map(({ code, native }) => ({ value: code, label: native, lang: code }))}
      onChange={(uiLanguage) => saveSettings({ uiLanguage })}
    />
  );
}
