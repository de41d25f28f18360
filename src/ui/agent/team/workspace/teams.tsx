// The workspace's teams, and adding one.
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import type { Team } from './read-workspace.ts';
import type { WorkspaceAction } from './workspace-page.tsx';
import styles from './workspace.module.css';

export function Teams({ teams, act }: { teams: readonly Team[]; act: WorkspaceAction }) {
  const t = useTranslate();
  const [name, setName] = useState('');
  async function add(): Promise<void> {
    if (await act('/api/org/team/create', { name })) setName('');
  }
  return (
    <Section title={t('Teams')}>
      {teams.length > 0 && (
        <List>
          {teams.map((team) => (
            <ListItem key={team.id} title={<Words text={team.name} />} />
          ))}
        </List>
      )}
      <form
        className={styles.form}
        onSubmit={(event) => {
          event.preventDefault();
          void add();
        }}
      >
        <TextField
          required
          label={t('New team name')}
          hideLabel
          placeholder={t('New team name')}
          value={name}
          onChange={setName}
        />
        <Button type="submit">{t('Add team')}</Button>
      </form>
    </Section>
  );
}
