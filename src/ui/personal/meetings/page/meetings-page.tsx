// The Meetings page: everything that is kept of meetings, and the people who were in them.
import { useState } from 'react';
import {
  type GlossaryEntry,
  type Meeting,
  type MeetingRule,
  normaliseGlossaryEntry,
  normaliseList,
  normaliseMeeting,
  normalisePerson,
  normaliseRule,
  type Person,
} from '../../../../shared/meetings/records.ts';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import { DEFAULT_MEET } from '../../../../shared/settings/defaults.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Tabs } from '../../../kit/controls/choices.tsx';
import { UNEXPLAINED } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Page, PageHeader, Section } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { Loaded, Notice } from '../../../kit/status/states.tsx';
import { PageLoadFallback, SurfaceErrorBoundary } from '../../../kit/status/surface-error-boundary.tsx';
import { useRoute } from '../../../shell/route.ts';
import { MeetingsNotices } from '../../../agent/providers/provider-notices.tsx';
import { PeopleList } from '../people/people-list.tsx';
import { useMeetView } from '../use-meet-view.ts';
import { KnownPeople, Phrases } from './learned.tsx';
import { MeetingSettings } from './meeting-settings.tsx';
import { NotesWithoutCall } from './notes-without-call.tsx';
import { RecentMeetings } from './recent-meetings.tsx';
import { Rules } from './rules.tsx';

const NOTICE_MS = 5 * SECOND_MS;

interface Kept {
  meetings: Meeting[];
  people: Person[];
  phrases: GlossaryEntry[];
  rules: MeetingRule[];
}

async function readKept(): Promise<Kept> {
  const { meet } = dorvane;
  const [meetings, people, phrases, rules] = await Promise.all([
    meet.meetings(),
    meet.people(),
    meet.glossary(),
    meet.rules(),
  ]);
  return {
    meetings: normaliseList(meetings, normaliseMeeting, 'meeting'),
    people: normaliseList(people, normalisePerson, 'person'),
    phrases: normaliseList(phrases, normaliseGlossaryEntry, 'phrase'),
    rules: normaliseList(rules, normaliseRule, 'rule'),
  };
}

function MeetingsTab({ onPerson }: { onPerson: (id: string) => void }) {
  const t = useTranslate();
  const view = useMeetView();
  const { settings, saveSettings } = useSettings();
  const [notice, setNotice] = useState<{ text: Sayable } | null>(null);
  useSignalAfter(notice, NOTICE_MS, () => setNotice(null));
  // A meeting that was just written up, or deleted, shows at once.
  const isSettled = view?.phase === 'ready' || view?.phase === 'idle';
  const kept = useBridgeData(readKept, { key: `${isSettled} ${view?.earlier}`, area: 'meet' });

  function follow<Name extends keyof Kept>(name: Name, current: Kept) {
    return (change: Promise<Kept[Name]>) =>
      void change.then(
        (rows) => kept.set({ ...current, [name]: rows }),
        (error: unknown) => setNotice({ text: failureText(error, UNEXPLAINED) }),
      );
  }

  return (
    <Stack gap={8}>
      {notice?.text && <Notice>{t(notice.text)}</Notice>}
      <MeetingsNotices />
      <NotesWithoutCall view={view} onNotice={(text) => setNotice({ text })} />
      <Loaded from={kept}>
        {(current) => (
          <>
            <RecentMeetings
              meetings={current.meetings}
              onMeetings={(meetings) => kept.set({ ...current, meetings })}
            />
            <Rules rules={current.rules} onChange={follow('rules', current)} />
            <KnownPeople people={current.people} onOpen={onPerson} onChange={follow('people', current)} />
            <Phrases phrases={current.phrases} onChange={follow('phrases', current)} />
          </>
        )}
      </Loaded>
      <Section title={t('Recording and privacy')}>
        <MeetingSettings
          meet={{ ...DEFAULT_MEET, ...settings.meet }}
          meetings={kept.data?.meetings}
          update={(meet) => saveSettings({ meet })}
        />
      </Section>
    </Stack>
  );
}

type MeetingsTabName = 'meetings' | 'people';

function MeetingsAndPeople() {
  const t = useTranslate();
  const route = useRoute();
  const wanted = route.split('/')[1] === 'people' ? 'people' : 'meetings';
  // A press holds until the address names another tab.
  const [chosen, setChosen] = useState<{ tab: MeetingsTabName; over: MeetingsTabName }>();
  const tab = chosen?.over === wanted ? chosen.tab : wanted;
  const setTab = (pressed: MeetingsTabName) => setChosen({ tab: pressed, over: wanted });
  const [person, setPerson] = useState<string | null>(null);

  const tabs = [
    { value: 'meetings', label: t('Meetings') },
    { value: 'people', label: t('People') },
  ] as const;
  return (
    <Tabs
      label={t('Meetings')}
      value={tab}
      options={tabs}
      onChange={(chosen) => {
        setTab(chosen);
        setPerson(null);
      }}
    >
      {tab === 'people' ? (
        <PeopleList opened={person} onOpen={setPerson} />
      ) : (
        <MeetingsTab
          onPerson={(id) => {
            setPerson(id);
            setTab('people');
          }}
        />
      )}
    </Tabs>
  );
}

export function MeetingsPage() {
  return (
    <SurfaceErrorBoundary surface="Meetings page" fallback={<PageLoadFallback />}>
      <Page>
        <PageHeader
          title="Meetings"
          lede="Dorvane listens to a call, works out who said what, and turns it into finished work and assigned work. Everything it has kept is here."
        />
        <MeetingsAndPeople />
      </Page>
    </SurfaceErrorBoundary>
  );
}
