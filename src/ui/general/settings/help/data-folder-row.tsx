// Shows and opens the folder that holds the user's data.
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import styles from '../panes.module.css';

export function DataFolderRow() {
  const t = useTranslate();
  const folder = usePlatformCapabilities().data?.data;
  const open = useAction(() => dorvane.platform.openData());
  if (!folder) return null;
  const description = (
    <>
      <p>{t('Your settings, memory, jobs and logs are in this folder, on this computer:')}</p>
      <code className={styles.path}>{folder}</code>
    </>
  );
  return (
    <SettingsRow
      title="Where your data is"
      description={description}
      control={<Button onClick={() => open.run()}>{t('Open')}</Button>}
    />
  );
}
