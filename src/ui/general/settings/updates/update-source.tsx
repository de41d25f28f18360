// Points the updater at a folder or a network share, for installations whose feed is one.
import { useState } from 'react';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note } from '../pane-parts.tsx';
import styles from './updates.module.css';

const INSTALLER_NAME = 'Dorvane Setup <version>.exe';

export function UpdateSourceFolder({ settings, saveSettings }: SettingsAccess) {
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
      <FolderField
        key={feedSetting}
        stored={feedSetting}
        feed={page.feed}
        onChange={(updateFeed) => saveSettings({ updateFeed })}
      />
      <Note>
        <bdi>
          Looking in {page.feed}. Installers are named <code>{INSTALLER_NAME}</code>, and old ones are kept so
          any build can be rolled back to.
        </bdi>
      </Note>
    </SettingsRow>
  );
}

function FolderField({
  stored,
  feed,
  onChange,
}: {
  stored: string;
  feed: string;
  onChange: (folder: string) => void;
}) {
  const t = useTranslate();
  const [typed, setTyped] = useState(stored);
  return (
    <TextField
      className={styles.folder}
      label={t('Where builds come from')}
      hideLabel
      dir="ltr"
      spellCheck={false}
      placeholder={feed}
      value={typed}
      onChange={setTyped}
      onBlur={() => typed.trim() !== stored && onChange(typed.trim())}
      onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
    />
  );
}
