// The meeting's own bar, in place of the dictation bar: it offers to take notes, and steers the recording.
import { Check } from 'lucide-react';
import { type ComponentProps, type ReactNode, useEffect, useEffectEvent } from 'react';
import { secondsClock } from '../../../../shared/basics/time.ts';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import type { MeetView, RosterPerson } from '../../../../shared/meetings/view.ts';
import { isRecordingPhase, tellsFailure } from '../../../../shared/meetings/view.ts';
import { CloseGlyph, PauseGlyph, PlayGlyph } from '../../../kit/brand/glyphs.tsx';
import { dorvane } from '../../../kit/bridge.ts';
import { BarButton } from '../../../kit/controls/bar-button.tsx';
import { openMeetingWrap } from '../../../kit/data/open-meeting.ts';
import { useLocalSetUp } from '../../../kit/data/use-local-set-up.ts';
import { useWasRead } from '../../../kit/data/use-was-read.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Avatar } from '../avatar.tsx';
import styles from './meet-prompt-bar.module.css';
import { usePromptNote } from './prompt-note.ts';

const MOST_AVATARS = 4;
const NOT_OPENED = phrase('The write-up could not be opened');

function TextButton({ children, ...rest }: ComponentProps<'button'>) {
  return (
    <button type="button" tabIndex={-1} className={styles.text} {...rest}>
      {children}
    </button>
  );
}

function Status({ children }: { children: ReactNode }) {
  return (
    <span role="status" className={styles.status} dir="auto">
      {children}
    </span>
  );
}

function Offer({ view }: { view: MeetView }) {
  const t = useTranslate();
  const { meet } = dorvane;
  return (
    <div className={styles.offer}>
      <Status>{t(view.status || 'Take notes?')}</Status>
      <div className={styles.choices}>
        <TextButton data-primary onClick={() => void meet.start()}>
          {t('Take notes')}
        </TextButton>
        <TextButton onClick={() => void meet.decline('once')}>{t('Not this time')}</TextButton>
        <TextButton
          title={t('Stop offering for this app. Reversible in Meetings.')}
          onClick={() => void meet.decline('always')}
        >
          {t('Never for this app')}
        </TextButton>
      </div>
    </div>
  );
}

function People({ roster }: { roster: RosterPerson[] }) {
  const t = useTranslate();
  const others = roster.length - MOST_AVATARS;
  return (
    <span role="group" className={styles.people} aria-label={t('{n} people', { n: roster.length })}>
      {roster.slice(0, MOST_AVATARS).map((person) => (
        <Avatar
          key={person.name}
          person={person}
          title={[person.name, person.role].filter(Boolean).join(' — ')}
        />
      ))}
      {others > 0 && <span className={styles.more}>+{others}</span>}
    </span>
  );
}

function Running({ view, reason }: { view: MeetView; reason: string }) {
  const t = useTranslate();
  const { meet } = dorvane;
  const { phase, elapsed, roster } = view;
  const paused = phase === 'paused';
  const isWrittenUp = useLocalSetUp()?.speech !== false;
  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent) || event.key !== 'Escape') return;
    event.preventDefault();
    void meet.stop();
  });
  return (
    <>
      {phase === 'recording' && <span className={styles.dot} />}
      <span role="timer" className={styles.timer} title={reason || undefined}>
        <bdi>{paused ? t('Paused') : t('Recording {time}', { time: secondsClock(elapsed) })}</bdi>
      </span>
      <People roster={roster} />
      <BarButton
        className={styles.round}
        label={t(paused ? 'Carry on recording' : 'Pause recording')}
        title={t(paused ? 'Carry on' : 'Pause')}
        onClick={() => void meet.pause(!paused)}
      >
        {paused ? <PlayGlyph size={16} /> : <PauseGlyph size={16} />}
      </BarButton>
      <BarButton
        className={styles.finish}
        label={t(isWrittenUp ? 'Finish and write it up' : 'Finish')}
        title={t(isWrittenUp ? 'Finish and write it up (Esc)' : 'Finish (Esc)')}
        onClick={() => void meet.stop()}
      >
        <Check size={16} strokeWidth={3} aria-hidden />
      </BarButton>
      <BarButton
        className={styles.round}
        label={t('Stop and delete this recording')}
        onClick={() => void meet.cancel()}
      >
        <CloseGlyph size={16} />
      </BarButton>
    </>
  );
}

function Wrapping({ view }: { view: MeetView }) {
  const t = useTranslate();
  return (
    <>
      <Status>{t(view.status || 'Finishing up')}</Status>
      <TextButton
        title={t('Delete the audio, the transcript and everything learned from this call')}
        onClick={() => void dorvane.meet.cancel()}
      >
        {t('Delete this recording')}
      </TextButton>
    </>
  );
}

function endingOf({ phase, status, error }: MeetView, t: Translate): string {
  return t(phase === 'ready' ? status : (error ?? 'Could not record'));
}

function Over({ view, onNote }: { view: MeetView; onNote: (note: string) => void }) {
  const t = useTranslate();
  async function open(meetingId: string): Promise<void> {
    try {
      await openMeetingWrap(meetingId);
    } catch (error) {
      onNote(t(failureText(error, NOT_OPENED)));
    }
  }
  // In incognito nothing is kept that could be opened.
  const kept = view.phase === 'ready' ? view.meetingId : null;
  return (
    <>
      <Status>{endingOf(view, t)}</Status>
      {kept !== null && (
        <TextButton data-primary onClick={() => void open(kept)}>
          {t('Open')}
        </TextButton>
      )}
      <BarButton
        className={styles.round}
        label={t('Close')}
        title={t(kept !== null ? 'Close — the meeting stays in Meetings' : 'Close')}
        onClick={() => void dorvane.meet.dismissWrap()}
      >
        <CloseGlyph size={16} />
      </BarButton>
    </>
  );
}

export function MeetPromptBar({ view }: { view: MeetView }) {
  const t = useTranslate();
  const { note, reason, setNote } = usePromptNote(view);
  const { phase } = view;
  const isRunning = isRecordingPhase(phase);
  const isOver = phase === 'ready' || phase === 'error';
  // Pointing at it shows it again, until it is closed or a dictation takes its place.
  const stepsAside = isOver && !tellsFailure(view);
  const wasRead = useWasRead(stepsAside ? `${view.meetingId} ${endingOf(view, t)}` : '');
  const makeWay = useEffectEvent(() => {
    if (wasRead) void dorvane.meet.dismissWrap();
  });
  useEffect(() => () => makeWay(), []);
  return (
    <div className={styles.bar} data-phase={phase} data-read={wasRead}>
      <div className={styles.row}>
        <span className={styles.chip}>{t('Meet')}</span>
        {wasRead && <span className={styles.aside}>{t('Meeting ended')}</span>}
        {phase === 'offered' && <Offer view={view} />}
        {isRunning && <Running view={view} reason={reason} />}
        {phase === 'wrapping' && <Wrapping view={view} />}
        {isOver && <Over view={view} onNote={setNote} />}
      </div>
      {note && phase !== 'error' && phase !== 'offered' && (
        <p role="status" className={styles.note} dir="auto" title={note}>
          {note}
        </p>
      )}
    </div>
  );
}
