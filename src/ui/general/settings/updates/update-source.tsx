// Points the updater at a folder or a network share, for installations whose feed is one.
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { TemplateText } from '../../../kit/language/template-text.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { SettingsTextField } from '../../../kit/settings/settings-fields.tsx';
import { Note } from '../pane-parts.tsx';
import styles from './updates.module.css';

const INSTALLER_NAME = 'Dorvane Setup <version>.exe';

export function UpdateSourceFolder({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const feedSetting = settings.updateFeed ?? '';
  const page = useBridgeData(() => dorvane.update.page(), { key: feedSetting }).data;
  if (!page || page.store) return null;
  // A mistyped folder falls back to the web feed. The field stays, or the mistake could never be put right.
  if (isWebLink(page.feed) && !feedSetting) return null;
  return (
    <SettingsRow
      title="Where builds come from"
      description="A folder for now, or a network share. The app reads whichever is set here."
    >
      <SettingsTextField
        className={styles.folder}
        label={t('Where builds come from')}
        hideLabel
        dir="ltr"
        spellCheck={false}
        placeholder={page.feed}
        value={feedSetting}
        onChange={(folder) => saveSettings({ updateFeed: folder.trim() })}
      />
      <Note>
        <TemplateText
          text={t(
            'Looking in {folder}. Installers are named {name}, and old ones are kept so any build can be rolled back to.',
          )}
          slots={{ folder: <bdi dir="ltr">{page.feed}</bdi>, name: <code dir="ltr">{INSTALLER_NAME}</code> }}
        />
      </Note>
    </SettingsRow>
  );
}
