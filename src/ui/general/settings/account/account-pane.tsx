// Settings > Account: who is signed in, their workspace, and taking or deleting their data.
import { useEffect } from 'react';
import { accountLabel } from '../../../../shared/account/account.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { SettingsInfoRow, SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import type { PageProps } from '../../../shell/page-props.ts';
import { DeleteAccountRow, ExportRow, ResultLine, useAccountActions } from './account-actions.tsx';
import { WorkspaceMembershipRow } from './workspace-row.tsx';

export function AccountPane({ account }: Pick<PageProps, 'account'>) {
  const t = useTranslate();
  const actions = useAccountActions(account !== null);
  // It may have changed elsewhere. The main window hears of that, and hands the new record down.
  useEffect(() => void dorvane.account.refresh().catch(() => null), []);
  if (!account) return <SettingsInfoRow title="Not signed in" />;
  return (
    <>
      <SettingsRow
        title={<Words text={account.name || account.email} />}
        description={accountLabel(account) === account.email && <Words text={account.email} />}
        control={
          <Button
            disabled={actions.disabled}
            onClick={() => actions.run('signOut', () => dorvane.account.signOut())}
          >
            {t('Sign out')}
          </Button>
        }
      />
      <WorkspaceMembershipRow />
      <PaneRows pane="account" />
      <ExportRow title={t('Export my data')} actions={actions} />
      <DeleteAccountRow title={t('Delete my account')} actions={actions} />
      <ResultLine result={actions.result} />
    </>
  );
}
