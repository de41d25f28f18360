// The Text section: how much a dictation is cleaned up, and how it is formatted.
import { CleanupNotice } from '../../../agent/providers/provider-notices.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { SettingsInfoRow, SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { PlainRow } from '../pane-parts.tsx';
import { STYLE_NAMES, styleAppKinds } from '../../../kit/settings/style-app-kinds.ts';
import { OtherLanguagesNote } from './other-languages-note.tsx';

export function TextRows(access: SettingsAccess) {
  const { missing } = usePlatformCapabilities();
  return (
    <>
      <PlainRow>
        <CleanupNotice title="Fast, Deep, polishing and Quillet need a language model" />
        <OtherLanguagesNote {...access} />
      </PlainRow>
      <PaneRows pane="text" more={!missing('focus-context') && <PerAppRows {...access} />} />
    </>
  );
}

/** Of `formatDefaults`. */
const FORMATS: Partial<Record<string, string>> = {
  prose: phrase('prose'),
  bullets: phrase('bullets'),
  code: phrase('code'),
};

function PerAppRows({ settings }: Pick<SettingsAccess, 'settings'>) {
  const t = useTranslate();
  const formats = Object.entries(settings.formatDefaults).map(
    ([app, format]) => `${app}: ${t(FORMATS[format] ?? format)}`,
  );
  const formatLine = formats.join(' · ') || t('No per-app formats set. Everything is written as prose.');
  return (
    <>
      <SettingsRow title="Tone by app" description="How Fast and Deep clean-up write in each kind of app.">
        <Row>
          {styleAppKinds.map(({ kind, title }) => {
            const tone = settings.activeStylePreset[kind];
            return <Badge key={kind}>{tone ? `${t(title)}: ${t(STYLE_NAMES[tone])}` : t(title)}</Badge>;
          })}
        </Row>
        <Muted>
          <a href="#/styles">{t('Change these on the Style presets page')}</a>
        </Muted>
      </SettingsRow>
      <SettingsInfoRow title="Format by app" description={formatLine} />
    </>
  );
}
