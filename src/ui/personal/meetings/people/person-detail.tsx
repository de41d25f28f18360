// One person: what they said, owe and decided, and where notes and memory speak of them.
import { ArrowLeft, MessageCircleQuestionMark } from 'lucide-react';
import type { ReactNode } from 'react';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { clock } from '../../../../shared/meetings/display.ts';
import type { PersonDossier } from '../../../../shared/meetings/people.ts';
import { firstName } from '../../../../shared/language/person-name.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { minutesText } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { LoadingState, Notice } from '../../../kit/status/states.tsx';
import { openWrapAt, seedAskQuestion } from '../../ask/hand-over.ts';
import { NameAvatar } from '../avatar.tsx';
import { joined, useShortDate } from '../dates.ts';
import { type Fact, Facts } from '../facts.tsx';
import { shownName } from '../shown-name.ts';
import { Handles } from './handles.tsx';

interface Item {
  text: string;
  facts?: readonly Fact[];
  /** Opens the meeting, at its beginning unless said otherwise. */
  meetingId?: string | null;
  atMs?: number;
}

function Items({ title, items }: { title: ReactNode; items: readonly Item[] }) {
  const t = useTranslate();
  const open = useAction(openWrapAt);
  if (items.length === 0) return null;
  return (
    <Section title={title}>
      {open.error && <Notice tone="danger">{t(open.error)}</Notice>}
      <List>
        {items.map(({ text, facts, meetingId, atMs = 0 }, at) => (
          <ListItem
            // Two sayings can be alike, and the list never changes.
            key={at}
            title={<Words text={text} />}
            description={facts?.some(Boolean) && <Facts of={facts} />}
            onClick={meetingId ? () => open.run({ meetingId, atMs }) : undefined}
          />
        ))}
      </List>
    </Section>
  );
}

function Dossier({ person }: { person: PersonDossier }) {
  const t = useTranslate();
  const shortDate = useShortDate();
  const { meetings, said, tasks, decisions, notes, memory } = person;
  if ([meetings, said, tasks, notes, memory].every(({ length }) => length === 0))
    return <Muted>{t('Nothing about them yet beyond their name.')}</Muted>;
  return (
    <>
      <Items
        title={t('Tasks')}
        items={tasks.map(({ title, mine, ownerName, due, duePhrase, meetingId, meetingTitle }) => ({
          text: title,
          facts: [
            mine ? t('You owe them this') : t("{name}'s", { name: shownName(ownerName, t) }),
            duePhrase || (due && t('due {date}', { date: due })),
            meetingTitle,
          ],
          meetingId,
        }))}
      />
      <Items
        title={t('What they said')}
        items={said.map(({ text, meetingId, meetingTitle, startedAt, atMs }) => ({
          text: t('“{words}”', { words: text }),
          facts: [meetingTitle, shortDate(startedAt), clock(atMs)],
          meetingId,
          atMs,
        }))}
      />
      <Items
        title={t('Decided')}
        items={decisions.map(({ text, meetingId, meetingTitle }) => ({
          text,
          facts: [meetingTitle],
          meetingId,
        }))}
      />
      <Items
        title={`${t('Meetings')} · ${meetings.length}`}
        items={meetings.map(({ id, title, startedAt, durationSec }) => ({
          text: title,
          facts: [shortDate(startedAt), minutesText(durationSec * SECOND_MS, t)],
          meetingId: id,
        }))}
      />
      <Items
        title={t('Notes')}
        items={notes.map(({ title, text, meetingId }) => ({
          text: title,
          facts: [text !== title && text],
          meetingId,
        }))}
      />
      <Items title={t('What Dorvane remembers')} items={memory.map((text) => ({ text }))} />
    </>
  );
}

export function PersonDetail({ personKey, onBack }: { personKey: string; onBack: () => void }) {
  const t = useTranslate();
  const { data: person, error } = useBridgeData(() => dorvane.meet.person(personKey), { area: 'meet' });
  const back = (
    <Row>
      <Button variant="ghost" onClick={onBack}>
        <ArrowLeft size={16} className="mirrored" aria-hidden />
        {t('Everyone')}
      </Button>
    </Row>
  );
  if (person === undefined && error === undefined)
    return <LoadingState label={t('Reading everything about them…')} />;
  if (!person)
    return (
      <Stack>
        {back}
        <Muted>{t('That person is no longer on the list.')}</Muted>
      </Stack>
    );
  const { name, role, personId } = person.entry;
  const aliases = person.aliases.map((words) => t('“{words}”', { words })).join(t(', '));
  const question = t(
    'Tell me everything about {name}: what they said, what they asked for, what I owe them, and anything in my email, calendar or notes about them.',
    { name },
  );
  return (
    <Stack gap={6}>
      {back}
      <Row gap={4} justify="space-between">
        <Row gap={3}>
          <NameAvatar name={name} />
          <div>
            <Words as="h2" text={name} />
            <Muted>
              {joined(
                role ?? t(personId ? 'No role saved' : 'Seen in meetings, not confirmed yet'),
                aliases && t('also {names}', { names: aliases }),
              )}
            </Muted>
          </div>
        </Row>
        <Button icon={MessageCircleQuestionMark} onClick={() => seedAskQuestion(question)}>
          {t('Ask about {name}', { name: firstName(name) })}
        </Button>
      </Row>
      {personId && <Handles personId={personId} />}
      <Dossier person={person} />
    </Stack>
  );
}
