// Inviting people by e-mail, and the invitations that are still open.
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { Select, TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { dayText, roleName, roleOptions, teamOptions, type Workspace } from './read-workspace.ts';
import type { WorkspaceAction } from './workspace-page.tsx';
import styles from './workspace.module.css';

export function InviteSomeone(props: { workspace: Workspace; busy: boolean; act: WorkspaceAction }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { busy, act } = props;
  const { org, teams, invites } = props.workspace;
  const [email, setEmail] = useState('');
  const [role, setRole] = useState<'member' | 'admin'>('member');
  const [teamId, setTeamId] = useState('');

  async function send(): Promise<void> {
    if (await act('/api/org/invite/send', { email, role, teamId: teamId || null })) setEmail('');
  }

  return (
    <Section
      title={t('Invite someone')}
      description={t(
        'The link in the invitation works once, only for that e-mail address, and expires in 7 days.',
      )}
    >
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void send();
        }}
      >
        <TextField
          type="email"
          required
          label={t('E-mail')}
          hideLabel
          placeholder="nora@example.com"
          value={email}
          onChange={setEmail}
        />
        {org?.role === 'owner' && (
          <Select label={t('Role')} hideLabel value={role} options={roleOptions(t)} onChange={setRole} />
        )}
        <Select
          label={t('Team')}
          hideLabel
          value={teamId}
          options={teamOptions(teams, t)}
          onChange={setTeamId}
        />
        <Button type="submit" variant="primary" disabled={busy}>
          {t('Send invite')}
        </Button>
      </form>
      {invites.length > 0 && (
        <List>
          {invites.map((invite) => {
            const expiry = t('expires {date}', { date: dayText(invite.expiresAt, code) });
            return (
              <ListItem
                key={invite.id}
                title={<Words text={invite.email} />}
                description={`${t(roleName(invite.role))} · ${expiry}`}
                actions={
                  <Button size="sm" onClick={() => void act('/api/org/invite/revoke', { id: invite.id })}>
                    {t('Withdraw')}
                  </Button>
                }
              />
            );
          })}
        </List>
      )}
    </Section>
  );
}
