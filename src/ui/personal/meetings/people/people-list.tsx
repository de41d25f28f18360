// Everybody whom the user's meetings have seen.
import { useState } from 'react';
import type { PeopleEntry } from '../../../../shared/meetings/people.ts';
import { searchFor, searchForm } from '../../../../shared/language/search.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { SearchField } from '../../../kit/controls/fields.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { LoadingState } from '../../../kit/status/states.tsx';
import { NameAvatar } from '../avatar.tsx';
import { joined, useShortDate } from '../dates.ts';
import { PersonDetail } from './person-detail.tsx';

/** A shorter list is read faster than it is searched. */
const MIN_FOR_SEARCH = 9;

interface PeopleListProps {
  /** The key of the person whose page is open. */
  opened: string | null;
  onOpen: (key: string | null) => void;
}

function Directory({ people, onOpen }: { people: readonly PeopleEntry[]; onOpen: (key: string) => void }) {
  const t = useTranslate();
  const shortDate = useShortDate();
  const [search, setSearch] = useState('');
  const sought = searchFor(search);
  const found = people.filter(({ name, role }) => sought.isIn(searchForm(`${name}\n${role ?? ''}`)));
  const factsOf = ({ role, personId, meetingCount, lastSeen }: PeopleEntry) =>
    joined(
      role ?? t(personId ? 'No role saved' : 'Not confirmed yet'),
      meetingCount === 1 ? t('1 meeting') : t('{count} meetings', { count: meetingCount }),
      lastSeen && t('last {date}', { date: shortDate(lastSeen) }),
    );
  return (
    <Stack>
      {people.length >= MIN_FOR_SEARCH && (
        <SearchField label={t('Find a person')} value={search} onChange={setSearch} />
      )}
      {found.length === 0 ? (
        <Muted>
          {t(
            sought.words.length > 0
              ? 'Nobody matches that.'
              : 'Nobody here. People appear here after a meeting with them.',
          )}
        </Muted>
      ) : (
        <FirstRows items={found}>
          {(shown) => (
            <List>
              {shown.map((entry) => (
                <ListItem
                  key={entry.key}
                  leading={<NameAvatar name={entry.name} />}
                  title={<Words text={entry.name} />}
                  description={factsOf(entry)}
                  actions={
                    <Button size="sm" onClick={() => onOpen(entry.key)}>
                      {t('Open')}
                    </Button>
                  }
                />
              ))}
            </List>
          )}
        </FirstRows>
      )}
    </Stack>
  );
}

export function PeopleList({ opened, onOpen }: PeopleListProps) {
  const t = useTranslate();
  const { data, error } = useBridgeData(() => dorvane.meet.peopleList(), { area: 'meet' });
  if (opened !== null) return <PersonDetail key={opened} personKey={opened} onBack={() => onOpen(null)} />;
  return (
    <Stack gap={4}>
      <Muted>
        {t(
          'Everyone your meetings have seen. Open somebody to see the meetings they were in, what they said, the tasks that are theirs or that you owe them, and the notes and memory that mention them.',
        )}
      </Muted>
      {data === undefined && error === undefined ? (
        <LoadingState label={t('Reading who you have met…')} />
      ) : (
        <Directory people={data ?? []} onOpen={onOpen} />
      )}
    </Stack>
  );
}
