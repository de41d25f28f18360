// The Wrap page: everything that came out of the meeting that is open.
import { NotebookText } from 'lucide-react';
import { useCallback, useState } from 'react';
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { isToBeFinished, type Wrap } from '../../../../shared/meetings/wrap.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Tabs } from '../../../kit/controls/choices.tsx';
import { UNEXPLAINED } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { minutesText } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted, Page, Section } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { EmptyState, ErrorState, LoadingState, Notice } from '../../../kit/status/states.tsx';
import { PageLoadFallback, SurfaceErrorBoundary } from '../../../kit/status/surface-error-boundary.tsx';
import { openWrapAt } from '../../ask/hand-over.ts';
import { joined, useShortDate } from '../dates.ts';
import { shownName } from '../shown-name.ts';
import { CalendarEventCard } from './event-card.tsx';
import { takeFocusRequest } from './focus-request.ts';
import { FollowUpsSection } from './follow-ups.tsx';
import { HeardAsLanguage } from './heard-as.tsx';
import { MeetingChat } from './meeting-chat.tsx';
import { OwnNotesSection } from './own-notes.tsx';
import { Questions } from './questions.tsx';
import { Recap } from './recap.tsx';
import type { WrapSectionProps } from './section-props.ts';
import { SummarySection } from './summary.tsx';
import { TasksTab } from './tasks.tsx';
import { Transcript } from './transcript.tsx';
import { type OpenWrap, useOpenWrap } from './use-open-wrap.ts';
import { useWrapActions, type WrapActions } from './use-wrap-actions.ts';
import styles from './wrap.module.css';

const FLASH_MS = 4 * SECOND_MS;
const FOCUS_MS = 2600;

const PLATFORM_NAMES: Record<MeetPlatform, string> = {
  google_meet: 'Google Meet',
  zoom: 'Zoom',
  teams: 'Teams',
  unknown: phrase('Meeting'),
};
const UNHEARD = phrase('Nothing of this meeting could be transcribed yet. Its sound is kept until it is.');
const MAY_BE_OVER = phrase(
  'Until all of it has been read, tasks and decisions may stand here that the meeting itself changed or dropped later.',
);
const NOT_YET = phrase('It could not be finished yet.');
const GOES_ON = {
  now: phrase('Dorvane finishes it by itself once the provider answers.'),
  speech: phrase('Dorvane finishes it by itself once a speech provider is set.'),
  language: phrase('Dorvane finishes it by itself once a language model is set.'),
};
const UNREAD = {
  all: phrase('This meeting could not be analysed. The transcript is saved.'),
  part: phrase('Not all of this meeting could be analysed. The transcript is saved.'),
};

/** What has to be set before any of it can be finished, or "now". */
function useWaitsFor({ segments, unread, unheardMs = 0 }: Wrap): keyof typeof GOES_ON {
  const { recordings, language } = useWhatWorks();
  const canHear = unheardMs > 0 && recordings.isSet;
  const canRead = unread !== undefined && segments.length > 0 && language.isSet;
  if (canHear || canRead) return 'now';
  return unheardMs > 0 ? 'speech' : 'language';
}

interface UnfinishedProps extends Pick<WrapSectionProps, 'wrap' | 'onFlash'> {
  onTried: () => void;
}

/** What a provider that was away has left undone. The program finishes it by itself, and at once when it is told to. */
function Unfinished({ wrap, onTried, onFlash }: UnfinishedProps) {
  const t = useTranslate();
  const [isBusy, setBusy] = useState(false);
  const waitsFor = useWaitsFor(wrap);
  const finish = () => {
    setBusy(true);
    void dorvane.meet
      .finishWriteUps()
      .then(() => dorvane.meet.wrap())
      .then((now) => now?.meetingId === wrap.meetingId && isToBeFinished(now) && onFlash(NOT_YET))
      .catch((error: unknown) => onFlash(failureText(error, UNEXPLAINED)))
      .finally(() => {
        setBusy(false);
        onTried();
      });
  };
  const { segments, unread, unreadWhy, unheardMs = 0 } = wrap;
  if (!unread && unheardMs === 0) return null;
  const goesOn = isToBeFinished(wrap);
  const minutes = Math.ceil(unheardMs / MINUTE_MS);
  const isUnheard = unheardMs > 0 && segments.length === 0;
  return (
    <Notice tone="warning">
      {isUnheard ? <p>{t(UNHEARD)}</p> : unread && <p>{t(UNREAD[unread])}</p>}
      {unread === 'part' && goesOn && <p>{t(MAY_BE_OVER)}</p>}
      {!isUnheard && unheardMs > 0 && (
        <p>{t('Minutes not transcribed yet: {minutes}. Their sound is kept until they are.', { minutes })}</p>
      )}
      {unreadWhy && <p>{t(unreadWhy)}</p>}
      {goesOn && <p>{t(GOES_ON[waitsFor])}</p>}
      {goesOn && waitsFor === 'now' && (
        <Button size="sm" disabled={isBusy} onClick={finish}>
          {t('Finish it now')}
        </Button>
      )}
    </Notice>
  );
}

type Tab = 'thoughts' | 'transcript' | 'summary' | 'tasks';

function Header({ flash, ...props }: WrapSectionProps & { flash: Sayable }) {
  const t = useTranslate();
  const shortDate = useShortDate();
  const { title, startedAt, durationSec, platform } = props.wrap;
  return (
    <header className={styles.header}>
      <div>
        <Words as="h1" text={title} />
        <Muted>
          {joined(shortDate(startedAt), minutesText(durationSec * SECOND_MS, t), t(PLATFORM_NAMES[platform]))}
        </Muted>
      </div>
      <div className={styles.headerEnd}>
        <HeardAsLanguage {...props} />
        <Button onClick={() => void dorvane.window.openMeetings()}>{t('All meetings')}</Button>
      </div>
      <p role="status" className={styles.flash}>
        {flash && t(flash)}
      </p>
    </header>
  );
}

function Settled({ wrap: { decisions = [], openQuestions = [] } }: { wrap: Wrap }) {
  const t = useTranslate();
  const lists = [
    { title: t('Decided'), items: decisions.map(({ id, text, by }) => ({ id, text, who: by })) },
    {
      title: t('Still open'),
      items: openQuestions.map(({ id, text, askedBy }) => ({ id, text, who: askedBy })),
    },
  ];
  return lists
    .filter(({ items }) => items.length > 0)
    .map(({ title, items }) => (
      <Section key={title} title={`${title} · ${items.length}`}>
        <List>
          {items.map(({ id, text, who }) => (
            <ListItem
              key={id}
              title={<Words text={text} />}
              description={who && <Words text={shownName(who, t)} />}
            />
          ))}
        </List>
      </Section>
    ));
}

interface MeetingProps {
  open: OpenWrap;
  wrap: Wrap;
  actions: WrapActions;
  flash: Sayable;
  onFlash: (message: Sayable) => void;
}

/** Made anew for each meeting, so nothing that was opened or typed for one shows on another. */
function MeetingWrap({ open: { change, reload }, wrap, actions, flash, onFlash }: MeetingProps) {
  const t = useTranslate();
  const { meetingId, summary, tasks, rulesApplied, chat = [] } = wrap;
  const [moment, setMoment] = useState(() => takeFocusRequest(meetingId));
  const [tab, setTab] = useState<Tab>(summary && !moment ? 'summary' : 'transcript');
  useSignalAfter(moment, FOCUS_MS, () => setMoment(null));
  const { data: destinations = [] } = useBridgeData(() => dorvane.meet.destinations(), {
    key: actions.busy,
    area: 'meet',
  });
  const onWrap = useCallback((next: Wrap) => change(next.meetingId, () => next), [change]);
  const props = { wrap, onWrap, onFlash };

  function cite(citation: AskCitation): void {
    if (citation.meetingId !== meetingId) return void openWrapAt(citation).then(reload, () => {});
    setTab('transcript');
    setMoment({ atMs: citation.atMs ?? 0 });
  }

  const taskCount = tasks.filter(({ status }) => status !== 'dismissed').length;
  const tabs: { value: Tab; label: string }[] = [
    { value: 'thoughts', label: t('My thoughts') },
    { value: 'transcript', label: t('Transcript') },
    { value: 'summary', label: t('✦ Summary') },
    { value: 'tasks', label: t('Tasks ({count})', { count: taskCount }) },
  ];
  const contents: Record<Tab, () => React.ReactNode> = {
    thoughts: () => <OwnNotesSection {...props} />,
    transcript: () => <Transcript {...props} moment={moment} />,
    summary: () => <SummarySection {...props} />,
    tasks: () => <TasksTab {...{ destinations, actions, ...props }} />,
  };
  return (
    <Stack gap={6}>
      <Header {...props} flash={flash} />
      <Unfinished wrap={wrap} onTried={reload} onFlash={onFlash} />
      <CalendarEventCard wrap={wrap} />
      <div className={styles.columns}>
        <Tabs label={t('This meeting')} value={tab} options={tabs} onChange={setTab}>
          {contents[tab]()}
        </Tabs>
        <Stack gap={6}>
          <Questions {...props} />
          <MeetingChat
            meetingId={meetingId}
            turns={chat}
            onTurns={(id, turns) => change(id, (latest) => ({ ...latest, chat: turns }))}
            onCite={cite}
          />
          <Settled wrap={wrap} />
          <Recap wrap={wrap} actions={actions} />
          <FollowUpsSection {...props} />
          <Muted>
            {rulesApplied.length > 0
              ? t('{count} of your rules changed something here.', { count: rulesApplied.length })
              : t('No rules ran on this one.')}
          </Muted>
        </Stack>
      </div>
    </Stack>
  );
}

function CurrentWrap() {
  const t = useTranslate();
  const open = useOpenWrap();
  const [flash, setFlash] = useState<{ text: Sayable } | null>(null);
  const onFlash = useCallback((text: Sayable) => setFlash({ text }), []);
  const actions = useWrapActions(onFlash, open.reload);
  useSignalAfter(flash, FLASH_MS, () => setFlash(null));
  const { wrap, failed } = open;
  if (failed) return <ErrorState onRetry={open.reload} />;
  if (wrap === undefined) return <LoadingState label={t('Opening the meeting…')} rows={6} />;
  if (wrap === null)
    return (
      <EmptyState
        icon={NotebookText}
        title={t('No meeting open')}
        description={t(
          'Meet mode writes one of these after every call. Start a meeting, or open an older one from Meetings.',
        )}
        action={
          <Button variant="primary" onClick={() => void dorvane.window.openMeetings()}>
            {t('See past meetings')}
          </Button>
        }
      />
    );
  return <MeetingWrap key={wrap.meetingId} {...{ open, wrap, actions, onFlash }} flash={flash?.text ?? ''} />;
}

export function WrapPage() {
  return (
    <SurfaceErrorBoundary surface="Wrap page" fallback={<PageLoadFallback />}>
      <Page width="wide">
        <CurrentWrap />
      </Page>
    </SurfaceErrorBoundary>
  );
}
