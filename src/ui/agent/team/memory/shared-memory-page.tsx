// What the team and the company have shared, with who each item came from, and sharing something more.
import { Library } from 'lucide-react';
import { useState } from 'react';
import type { SharedItem, WorkspaceRole } from '../../../../shared/team/workspace.ts';
import { type Search, searchFor, searchForm } from '../../../../shared/language/search.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { SegmentedChoice } from '../../../kit/controls/choices.tsx';
import { SearchField, Select, TextArea, TextField } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Page, PageHeader, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../../kit/status/states.tsx';
import { isManager } from '../workspace/read-workspace.ts';
import { SharedMemoryItem } from './shared-memory-item.tsx';
import { useSharedMemory } from './use-shared-memory.ts';

type Filter = 'all' | SharedItem['scope'];

const FILTERS: readonly { value: Filter; label: string }[] = [
  { value: 'all', label: phrase('Everything') },
  { value: 'team', label: phrase('Team') },
  { value: 'company', label: phrase('Company') },
];

function passes({ scope, title, text, from }: SharedItem, filter: Filter, wanted: Search): boolean {
  if (filter !== 'all' && filter !== scope) return false;
  return wanted.isIn(searchForm([title, text, from].join(' ')));
}

export function SharedMemoryPage() {
  const t = useTranslate();
  const { items, role, message, post } = useSharedMemory();
  const [filter, setFilter] = useState<Filter>('all');
  const [search, setSearch] = useState('');
  const wanted = searchFor(search);
  const shown = items?.filter((item) => passes(item, filter, wanted));
  return (
    <Page>
      <PageHeader
        title="Shared memory"
        lede="What your team and your company have shared — meetings, notes, documents and decisions — each with who it came from. Ask and the agent use it too, within what you are allowed to see."
      />
      {message && <Notice>{t(message)}</Notice>}
      <Row gap={3}>
        <SegmentedChoice label={t('Shared with')} value={filter} options={FILTERS} onChange={setFilter} />
        <SearchField label={t('Search shared memory')} value={search} onChange={setSearch} />
      </Row>
      <ShareMemoryForm role={role} share={(item) => post('/api/org/memory', { ...item, kind: 'manual' })} />
      {!shown && <LoadingState />}
      {shown?.length === 0 && <EmptyState icon={Library} title={t('Nothing shared here yet.')} />}
      {shown?.map((item) => (
        <SharedMemoryItem key={item.id} item={item} mayChange={item.mine || isManager(role)} post={post} />
      ))}
    </Page>
  );
}

interface ShareMemoryFormProps {
  role: WorkspaceRole;
  share: (item: Pick<SharedItem, 'scope' | 'title' | 'text'>) => Promise<boolean>;
}

function ShareMemoryForm({ role, share }: ShareMemoryFormProps) {
  const t = useTranslate();
  const [scope, setScope] = useState<SharedItem['scope']>('team');
  const [title, setTitle] = useState('');
  const [text, setText] = useState('');
  const options = [
    { value: 'team' as const, label: t('My team') },
    ...(isManager(role) ? [{ value: 'company' as const, label: t('The whole company') }] : []),
  ];

  async function submit(): Promise<void> {
    if (!(await share({ scope, title, text }))) return;
    setTitle('');
    setText('');
  }

  return (
    <Section
      title={t('Share something')}
      description={t(
        'Your own notes stay on your computer. What you share here is seen by the team or the company, with your name on it.',
      )}
    >
      <form
        onSubmit={(event) => {
          event.preventDefault();
          void submit();
        }}
      >
        <Stack align="stretch">
          <Select label={t('Share with')} hideLabel value={scope} options={options} onChange={setScope} />
          <TextField
            label={t('Title')}
            hideLabel
            placeholder={t('Title')}
            value={title}
            onChange={setTitle}
          />
          <TextArea
            required
            label={t('What the team should know')}
            hideLabel
            placeholder={t('What the team should know')}
            value={text}
            onChange={setText}
          />
          <Row>
            <Button type="submit" variant="primary">
              {t('Share')}
            </Button>
          </Row>
        </Stack>
      </form>
    </Section>
  );
}
