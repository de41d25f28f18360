// Everyone in the workspace, with what the user may change of them.
import { UserMinus } from 'lucide-react';
import { IconButton } from '../../../kit/controls/button.tsx';
import { Select } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import {
  isManager,
  type Member,
  roleName,
  roleOptions,
  teamOptions,
  type Workspace,
} from './read-workspace.ts';
import type { WorkspaceAction } from './workspace-page.tsx';

interface PeopleProps {
  workspace: Workspace;
  act: WorkspaceAction;
}

export function People({ workspace, act }: PeopleProps) {
  const t = useTranslate();
  const { org, members, teams } = workspace;
  const mayChange = ({ email, role, me }: Member) =>
    org !== undefined && isManager(org.role) && email !== '' && role !== 'owner' && !me;
  return (
    <Section title={t('People')}>
      <List>
        {members.map((member, index) => {
          const { name, email, role, teamId, me } = member;
          const team = teams.find(({ id }) => id === teamId)?.name ?? t('No team');
          return (
            <ListItem
              key={email || index}
              title={
                <>
                  <Words text={name || email || t('A teammate')} /> {me && `(${t('you')})`}
                </>
              }
              description={[email, t(roleName(role)), team].filter(Boolean).join(' · ')}
              actions={mayChange(member) && <Controls {...{ workspace, member, act }} />}
            />
          );
        })}
      </List>
    </Section>
  );
}

function Controls({ workspace: { org, teams }, member, act }: PeopleProps & { member: Member }) {
  const t = useTranslate();
  const { ask, confirmation } = useConfirmation();
  const { email, role, teamId } = member;
  const change = (more: object) => void act('/api/org/member', { email, ...more });
  return (
    <Row>
      {org?.role === 'owner' && (
        <Select
          label={t('Role')}
          hideLabel
          value={role === 'admin' ? 'admin' : 'member'}
          options={roleOptions(t)}
          onChange={(next) => change({ role: next })}
        />
      )}
      <Select
        label={t('Team')}
        hideLabel
        value={teamId}
        options={teamOptions(teams, t)}
        onChange={(next) => change({ teamId: next || null })}
      />
      <IconButton
        quiet
        label={t('Remove from the workspace')}
        onClick={() =>
          ask(t('Remove {email} from the workspace?', { email }), t('Remove'), () => change({ remove: true }))
        }
      >
        <UserMinus size={16} aria-hidden />
      </IconButton>
      {confirmation}
    </Row>
  );
}
