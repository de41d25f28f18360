// Who has been let in: the apps that signed in, and the access keys.
import type { ReactNode } from 'react';
import type { AccessKey, ConnectedApp } from '../../../../shared/team/claude-access.ts';
import type { AccessScope } from '../../../../shared/team/claude-tools.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import type { AccessProps } from './claude-access-panel.tsx';

export const ACCESS_KEY_CHOICES: readonly { id: string; scopes: AccessScope[]; label: string }[] = [
  { id: 'read', scopes: ['read'], label: phrase('Read only') },
  { id: 'write', scopes: ['read', 'write'], label: phrase('Read and save') },
  { id: 'run', scopes: ['read', 'run'], label: phrase('Read and run tasks') },
  { id: 'all', scopes: ['read', 'write', 'run'], label: phrase('Read, save and run tasks') },
];

function scopeLabel(scopes: readonly AccessScope[]): string {
  const [write, run] = [scopes.includes('write'), scopes.includes('run')];
  const id = write && run ? 'all' : write ? 'write' : run ? 'run' : 'read';
  return ACCESS_KEY_CHOICES.find((choice) => choice.id === id)?.label ?? '';
}

function dateText(at: string | null, code: string | undefined): string {
  const time = Date.parse(at ?? '');
  return Number.isNaN(time) ? '—' : new Date(time).toLocaleDateString(localeFor(code));
}

function usedText(at: string | null, code: string | undefined, t: Translate): string {
  return at ? t('Last used {date}', { date: dateText(at, code) }) : t('Never used');
}

function Grant(props: {
  name: string;
  grant: AccessKey | ConnectedApp;
  /** Which words say when it came to be. */
  since: string;
  lead?: ReactNode;
  onRevoke: () => void;
}) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { name, grant, since, lead, onRevoke } = props;
  const date = dateText(grant.created_at, code);
  const facts = [t(scopeLabel(grant.scopes)), t(since, { date }), usedText(grant.last_used_at, code, t)];
  return (
    <ListItem
      title={<Words text={name} />}
      description={
        <>
          {lead}
          {facts.join(' · ')}
        </>
      }
      actions={
        <Button size="sm" aria-label={`${t('Revoke')}: ${name}`} onClick={onRevoke}>
          {t('Revoke')}
        </Button>
      }
    />
  );
}

export function ConnectedApps({ state: { apps }, setState }: AccessProps) {
  const t = useTranslate();
  if (apps.length === 0) return null;
  const revoke = (id: string) =>
    void dorvane.claudeAccess.revokeApp(id).then(
      ({ state }) => setState(state),
      () => {},
    );
  return (
    <Stack>
      <strong>{t('Connected apps')}</strong>
      <List>
        {apps.map((app) => (
          <Grant
            key={app.id}
            name={app.name}
            grant={app}
            since={phrase('Connected {date}')}
            onRevoke={() => revoke(app.id)}
          />
        ))}
      </List>
    </Stack>
  );
}

export function KeyList({ state: { tokens }, setState }: AccessProps) {
  if (tokens.length === 0) return null;
  const revoke = (id: string) =>
    void dorvane.claudeAccess.revokeToken(id).then(
      ({ state }) => setState(state),
      () => {},
    );
  return (
    <List>
      {tokens.map((key) => (
        <Grant
          key={key.id}
          name={key.label}
          grant={key}
          since={phrase('Made {date}')}
          lead={
            <>
              <code dir="ltr">{key.display}</code>
              {' · '}
            </>
          }
          onRevoke={() => revoke(key.id)}
        />
      ))}
    </List>
  );
}
