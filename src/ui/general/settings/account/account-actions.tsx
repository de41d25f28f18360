// What the Account and Privacy panes share: one action at a time, its result line, exporting and deleting.
import { useState } from 'react';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { PlainRow } from '../pane-parts.tsx';
import { useServiceTexts } from '../service-texts.ts';

type ActionName = 'signOut' | 'dataset' | 'export' | 'recordings' | 'delete';

export interface AccountActions {
  running: ActionName | null;
  /** While an action runs, and without an account. */
  disabled: boolean;
  result: OkResult<Sayable> | null;
  run: (name: ActionName, call: () => Promise<OkResult<Sayable>>) => void;
}

const THROWN: OkResult = { ok: false, message: phrase("That didn't work. Try again.") };

export function useAccountActions(signedIn: boolean, afterEach?: () => void): AccountActions {
  const [running, setRunning] = useState<ActionName | null>(null);
  const [result, setResult] = useState<OkResult<Sayable> | null>(null);

  async function perform(name: ActionName, call: () => Promise<OkResult<Sayable>>): Promise<void> {
    setRunning(name);
    setResult(null);
    setResult(await call().catch(() => THROWN));
    setRunning(null);
    afterEach?.();
  }

  return {
    running,
    result,
    disabled: !signedIn || running !== null,
    run: (name, call) => void perform(name, call),
  };
}

export function ResultLine({ result }: { result: OkResult<Sayable> | null }) {
  const t = useTranslate();
  if (!result?.message) return null;
  return (
    <PlainRow>
      <Notice tone={result.ok ? 'success' : 'danger'}>
        <bdi>{t(result.message)}</bdi>
      </Notice>
    </PlainRow>
  );
}

export function ExportRow({ title, actions }: { title: string; actions: AccountActions }) {
  const t = useTranslate();
  return (
    <SettingsRow
      title={title}
      description={useServiceTexts().export}
      control={
        <Button
          disabled={actions.disabled}
          onClick={() => actions.run('export', () => dorvane.account.exportData())}
        >
          {t(actions.running === 'export' ? 'Exporting…' : 'Export')}
        </Button>
      }
    />
  );
}

export function DeleteAccountRow({ title, actions }: { title: string; actions: AccountActions }) {
  const t = useTranslate();
  const [confirming, setConfirming] = useState(false);
  const { deleteTitle, deleteAccount } = useServiceTexts();
  // "Keep it" comes last, under the pointer, so that a double click deletes nothing.
  const control = (
    <>
      {confirming && (
        <Button
          variant="danger"
          disabled={actions.disabled}
          onClick={() => actions.run('delete', () => dorvane.account.deleteAccount())}
        >
          {t(actions.running === 'delete' ? 'Deleting…' : deleteTitle)}
        </Button>
      )}
      <Button
        style={{ minInlineSize: '9em' }}
        disabled={!confirming && actions.disabled}
        onClick={() => setConfirming(!confirming)}
      >
        {t(confirming ? 'Keep it' : 'Delete account')}
      </Button>
    </>
  );
  return <SettingsRow title={title} description={deleteAccount} control={control} />;
}
