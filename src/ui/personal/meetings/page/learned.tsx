// What the user's meetings have taught: people, and what phrases mean.
import { type GlossaryEntry, HANDLES, type Person } from '../../../../shared/meetings/records.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { Muted, Section } from '../../../kit/layout/page.tsx';
import { NameAvatar } from '../avatar.tsx';
import { joined } from '../dates.ts';

interface KnownPeopleProps {
  people: readonly Person[];
  onOpen: (personId: string) => void;
  onChange: (change: Promise<Person[]>) => void;
}

export function KnownPeople({ people, onOpen, onChange }: KnownPeopleProps) {
  const t = useTranslate();
  return (
    <Section
      title={`${t('People')} · ${people.length}`}
      description={t(
        'Learned only when you confirm a roster. A guess never becomes something Dorvane claims to know.',
      )}
    >
      {people.length === 0 ? (
        <Muted>{t('Nobody.')}</Muted>
      ) : (
        <FirstRows items={people}>
          {(rows) => (
            <List>
              {rows.map(({ id, names: [name = ''], role, handles }) => (
                <ListItem
                  key={id}
                  leading={<NameAvatar name={name} />}
                  title={<Words text={name} />}
                  description={joined(
                    role ?? t('No role saved'),
                    HANDLES.filter((kind) => handles[kind]).join(t(', ')) || t('No tool handles'),
                  )}
                  actions={
                    <>
                      <Button size="sm" onClick={() => onOpen(id)}>
                        {t('Open')}
                      </Button>
                      <Button
                        size="sm"
                        variant="ghost"
                        onClick={() => onChange(dorvane.meet.forgetPerson(id))}
                      >
                        {t('Forget')}
                      </Button>
                    </>
                  }
                />
              ))}
            </List>
          )}
        </FirstRows>
      )}
    </Section>
  );
}

interface PhrasesProps {
  phrases: readonly GlossaryEntry[];
  onChange: (change: Promise<GlossaryEntry[]>) => void;
}

export function Phrases({ phrases, onChange }: PhrasesProps) {
  const t = useTranslate();
  return (
    <Section
      title={`${t('Phrases')} · ${phrases.length}`}
      description={t(
        "What your team's shorthand means. Learned when you answer a question on a Wrap, so the same thing is never asked twice.",
      )}
    >
      {phrases.length === 0 ? (
        <Muted>{t('Nothing learned.')}</Muted>
      ) : (
        <FirstRows items={phrases}>
          {(rows) => (
            <List>
              {rows.map(({ id, phrase, meaning }) => (
                <ListItem
                  key={id}
                  title={<bdi>{t('“{words}”', { words: phrase })}</bdi>}
                  description={<Words text={meaning} />}
                  actions={
                    <Button size="sm" variant="ghost" onClick={() => onChange(dorvane.meet.forgetPhrase(id))}>
                      {t('Forget')}
                    </Button>
                  }
                />
              ))}
            </List>
          )}
        </FirstRows>
      )}
    </Section>
  );
}
