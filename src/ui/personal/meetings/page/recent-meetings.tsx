// The meetings that are kept.
import { Trash2, Video } from 'lucide-react';
import { Fragment, useState } from 'react';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import { isToBeFinished } from '../../../../shared/meetings/wrap.ts';
import type { MeetSettings } from '../../../../shared/settings/blocks.ts';
import { DEFAULT_MEET } from '../../../../shared/settings/defaults.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { openMeetingWrap } from '../../../kit/data/open-meeting.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { useSettings } from '../../../kit/data/use-settings.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useEmptyText } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { minutesText } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { FirstRows } from '../../../kit/layout/first-rows.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Section } from '../../../kit/layout/page.tsx';
import { EmptyState, Notice } from '../../../kit/status/states.tsx';
import { joined, useShortDate } from '../dates.ts';
import { shownName } from '../shown-name.ts';

type WhatComes = Record<MeetSettings['autoDetect'], string>;

const BY_HAND = phrase('Press “New note”, or use your shortcut and say “take notes”.');
const WHAT_COMES: WhatComes = {
  ask: phrase(
    'Start a call and Dorvane will offer to take notes — or use your shortcut and say “take notes”.',
  ),
  on: phrase('Start a call and Dorvane will record it — or use your shortcut and say “take notes”.'),
  off: BY_HAND,
};
/** Without the helper in the browser, only the windows of other programs tell of a call. */
const WHAT_COMES_OF_APPS: WhatComes = {
  ask: phrase(
    'Start a call in the Zoom or Teams app and Dorvane will offer to take notes — or use your shortcut and say “take notes”.',
  ),
  on: phrase(
    'Start a call in the Zoom or Teams app and Dorvane will record it — or use your shortcut and say “take notes”.',
  ),
  off: BY_HAND,
};

interface RecentProps {
  meetings: readonly Meeting[];
  onMeetings: (meetings: Meeting[]) => void;
}

function useFacts(): (meeting: Meeting) => string {
  const t = useTranslate();
  const shortDate = useShortDate();
  return (meeting) => {
    const { startedAt, durationSec, taskCount, openQuestionCount } = meeting;
    const tasks = taskCount === 1 ? t('1 task') : t('{count} tasks', { count: taskCount });
    const questions =
      openQuestionCount === 1
        ? t('1 question open')
        : t('{count} questions open', { count: openQuestionCount });
    const minutes = minutesText(durationSec * SECOND_MS, t);
    return joined(
      shortDate(startedAt),
      minutes,
      isToBeFinished(meeting) ? t('not finished yet') : tasks,
      openQuestionCount > 0 && questions,
    );
  };
}

export function RecentMeetings({ meetings, onMeetings }: RecentProps) {
  const t = useTranslate();
  const factsOf = useFacts();
  const { autoDetect } = { ...DEFAULT_MEET, ...useSettings().settings.meet };
  const { hasBrowser } = useWhatWorks();
  const whatComes = useEmptyText((hasBrowser ? WHAT_COMES : WHAT_COMES_OF_APPS)[autoDetect]);
  const open = useAction(openMeetingWrap);
  const [leaving, setLeaving] = useState<Meeting | null>(null);

  const remove = useAction(async ({ id }: Meeting) => {
    setLeaving(null);
    // Where that is only written down later, it is off the list all the same.
    await dorvane.meet.deleteMeeting(id).finally(async () => onMeetings(await dorvane.meet.meetings()));
  });
  const error = open.error ?? remove.error;

  return (
    <Section title={`${t('Recent')} · ${meetings.length}`}>
      {error && <Notice tone="danger">{t(error)}</Notice>}
      {meetings.length === 0 ? (
        <EmptyState icon={Video} title={t('No meetings.')} description={t(whatComes)} />
      ) : (
        <FirstRows items={meetings}>
          {(shown) => (
            <List>
              {shown.map((meeting) => (
                <ListItem
                  key={meeting.id}
                  title={<Words text={meeting.title} />}
                  description={
                    <>
                      {factsOf(meeting)}
                      <br />
                      {meeting.participantNames.map((name, at) => (
                        <Fragment key={name}>
                          {at > 0 && t(', ')}
                          <Words text={shownName(name, t)} />
                        </Fragment>
                      ))}
                    </>
                  }
                  onClick={() => open.run(meeting.id)}
                  actions={
                    <IconButton quiet label={t('Delete')} onClick={() => setLeaving(meeting)}>
                      <Trash2 size={16} aria-hidden />
                    </IconButton>
                  }
                />
              ))}
            </List>
          )}
        </FirstRows>
      )}
      <Modal
        open={leaving !== null}
        onClose={() => setLeaving(null)}
        className="narrow"
        title={t('Delete "{title}"?', { title: leaving?.title ?? '' })}
        footer={
          <>
            <Button onClick={() => setLeaving(null)}>{t('Cancel')}</Button>
            <Button variant="danger" onClick={() => leaving && remove.run(leaving)}>
              {t('Delete')}
            </Button>
          </>
        }
      >
        <p>
          {t(
            'The transcript, the Wrap and any kept audio go with it. Tasks already assigned in Notion or Linear are not touched.',
          )}
        </p>
      </Modal>
    </Section>
  );
}
