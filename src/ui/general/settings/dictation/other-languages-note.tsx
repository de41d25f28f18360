// Said wherever a clean-up is chosen, to whoever dictates in more than English.
import { resolveChoice } from '../../../../shared/language/languages.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Note } from '../pane-parts.tsx';

export function OtherLanguagesNote({ settings }: Pick<SettingsAccess, 'settings'>) {
  const t = useTranslate();
  if (resolveChoice(settings.language).languages.every((code) => code === 'en')) return null;
  return <Note>{t('Clean-up knows English best. In other languages it leaves more as you said it.')}</Note>;
}
