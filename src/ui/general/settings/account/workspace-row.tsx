// The workspace that the account belongs to and, for its owner, the members.
import { useState, type SubmitEvent } from 'react';
import type { WorkspaceAction, WorkspaceView } from '../../../../shared/account/account.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note } from '../pane-parts.tsx';
import styles from './account.module.css';

const THROWN: OkResult = { ok: false, message: phrase('That did not work. Try again.') };

function standingOf(member: UnknownRecord): string {
  if (member.role === 'owner') return phrase('owner');
  return member.joined ? phrase('joined') : phrase('invited');
}

export function WorkspaceMembershipRow() {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { data, reload } = useBridgeData(() => dorvane.account.workspace());
  if (!data?.ok || !isRecord(data.view.org)) return null;

  const { name, endsAt, role } = data.view.org;
  const end = new Date(typeof endsAt === 'number' ? endsAt : asString(endsAt));
  const date = end.toLocaleDateString(code, { day: 'numeric', month: 'short', year: 'numeric' });
  const line = (
    <>
      <Words text={asString(name)} />
      {!Number.isNaN(end.getTime()) && ` · ${t('Until {date}', { date })}`}
    </>
  );
  return (
    <SettingsRow title="Workspace" description={line}>
      {role === 'owner' && <Members view={data.view} onChanged={reload} />}
    </SettingsRow>
  );
}

function Members({ view, onChanged }: { view: WorkspaceView; onChanged: () => void }) {
  const t = useTranslate();
  const [invited, setInvited] = useState('');
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');

  async function change(action: WorkspaceAction, email: string): Promise<void> {
    setBusy(true);
    setMessage('');
    const answer = await dorvane.account.workspaceChange(action, email).catch(() => THROWN);
    setMessage(answer.message ?? '');
    if (answer.ok && action === 'invite') setInvited('');
    setBusy(false);
    onChanged();
  }

  function invite(event: SubmitEvent): void {
    event.preventDefault();
    void change('invite', invited.trim());
  }

  return (
    <>
      {asList(view.members)
        .map(asRecord)
        .map((member) => {
          const email = asString(member.email);
          return (
            <Row key={email} justify="space-between">
              <span>
                <bdi dir="ltr">{email}</bdi> — {t(standingOf(member))}
              </span>
              {member.role !== 'owner' && (
                <Button size="sm" disabled={busy} onClick={() => void change('remove', email)}>
                  {t('Remove')}
                </Button>
              )}
            </Row>
          );
        })}
      <form className={styles.invite} noValidate onSubmit={invite}>
        <TextField
          type="email"
          dir="ltr"
          label={t('Invite')}
          hideLabel
          placeholder="name@example.com"
          value={invited}
          onChange={setInvited}
        />
        <Button type="submit" disabled={busy || !invited.trim()}>
          {t('Invite')}
        </Button>
      </form>
      {message && <Note role="status">{t(message)}</Note>}
    </>
  );
}
