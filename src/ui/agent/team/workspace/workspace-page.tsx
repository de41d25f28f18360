// A company's workspace: the people in it, their teams, invitations, and what was done to them.
import { Mail, Users } from 'lucide-react';
import { useState } from 'react';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import type { WorkspaceInvite } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card, IconTile } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted, Page, PageHeader } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../../kit/status/states.tsx';
import { AuditLog } from './audit-log.tsx';
import { InviteSomeone } from './invite-someone.tsx';
import { People } from './people.tsx';
import { dayText, isManager, readWorkspace, roleName, type Workspace } from './read-workspace.ts';
import { Teams } from './teams.tsx';
import styles from './workspace.module.css';

/** Gives whether it worked. */
export type WorkspaceAction = (path: string, body: object) => Promise<boolean>;

export function WorkspacePage() {
  const t = useTranslate();
  const [status, setStatus] = useState<string>();
  const [busy, setBusy] = useState(false);
  const [workspace, setWorkspace] = useState<Workspace>();
  const invites = useBridgeData(() => dorvane.org.invites(), { follow: dorvane.org.onInvites });
  const { reload, error } = useBridgeData(async () => {
    const { ok, body, message } = await dorvane.org.call('/api/org/team', 'GET');
    if (ok) setWorkspace(readWorkspace(body));
    else setStatus(message);
  });

  async function workspaceAction(path: string, body: object): Promise<boolean> {
    setBusy(true);
    setStatus(undefined);
    const { ok, body: answer, message } = await dorvane.org.call(path, 'POST', body);
    setStatus(ok ? messageIn(answer) || phrase('Done.') : message);
    setBusy(false);
    reload();
    invites.reload();
    return ok;
  }

  const org = workspace?.org;
  const waiting = invites.data ?? [];
  const isLoading = !workspace && !status && !error;
  return (
    <Page>
      <PageHeader title="Workspace" lede="The people of your company, their teams, and who may do what." />
      {waiting.map((invite) => (
        <InviteCard
          key={invite.id}
          invite={invite}
          busy={busy}
          onAccept={() => void workspaceAction('/api/org/invite/accept', { id: invite.id })}
        />
      ))}
      {status && <Notice>{t(status)}</Notice>}
      {workspace && org && (
        <>
          <WorkspaceStat label={t('Your role')} value={t(roleName(org.role))} sub={org.name} />
          <People workspace={workspace} act={workspaceAction} />
          {isManager(org.role) && (
            <>
              <InviteSomeone workspace={workspace} busy={busy} act={workspaceAction} />
              <Teams teams={workspace.teams} act={workspaceAction} />
              <AuditLog />
            </>
          )}
        </>
      )}
      {isLoading && <LoadingState />}
      {!isLoading && !org && waiting.length === 0 && (
        <EmptyState icon={Users} title={t("You're not in a workspace")} />
      )}
    </Page>
  );
}

function messageIn(answer: unknown): string {
  return asString(asRecord(answer).message);
}

function InviteCard(props: { invite: WorkspaceInvite; busy: boolean; onAccept: () => void }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { org, inviter, role, expiresAt } = props.invite;
  const as = role === 'admin' ? t('an admin') : t('a member');
  return (
    <Card>
      <Row gap={4} justify="space-between">
        <IconTile icon={Mail} tone="accent" />
        <div className={styles.invite}>
          <strong>{t("You're invited to {org}", { org })}</strong>
          <Muted>
            {inviter
              ? t('{name} invited you as {role}.', { name: inviter, role: as })
              : t('You were invited as {role}.', { role: as })}{' '}
            {t('Expires {date}.', { date: dayText(expiresAt, code) })}
          </Muted>
        </div>
        <Button variant="primary" disabled={props.busy} onClick={props.onAccept}>
          {t('Accept')}
        </Button>
      </Row>
    </Card>
  );
}

function WorkspaceStat({ label, value, sub }: { label: string; value: string; sub: string }) {
  return (
    <Card className={styles.stat}>
      <Eyebrow>{label}</Eyebrow>
      <strong>{value}</strong>
      <Muted>
        <Words text={sub} />
      </Muted>
    </Card>
  );
}
