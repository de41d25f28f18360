// One entry of the notebook: a note, or a meeting shown as one.
import { Bell, CornerDownRight, Trash2, Video } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { type Note, noteKind, noteLinkTarget, noteMeetingId } from '../../../../shared/notes/note.ts';
import type { NotebookEntry } from '../../../../shared/notes/notebook.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { openMeetingWrap } from '../../../kit/data/open-meeting.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { SaveToGoogleDocsButton } from '../save-to-google-docs.tsx';
import { useDueText } from './due-text.ts';
import { noteRowId } from './note-rows.ts';
import styles from './notes.module.css';

const SOURCES = new Map([
  ['voice', phrase('said')],
  ['meeting', phrase('from a meeting')],
  ['typed', phrase('typed')],
  ['selection', phrase('from a selection')],
  ['agent', phrase('by Dorvane')],
]);
const BECAME = new Map([
  ['alarm', phrase('now an alarm')],
  ['reminder', phrase('now a reminder')],
  ['routine', phrase('now a routine')],
  ['task', phrase('now a task')],
]);

interface NoteRowProps {
  note: NotebookEntry;
  /** Why its reminder or follow-up was not saved, in English; or empty. */
  failure: string;
  /** Goes to another note. */
  onFind: (id: string) => void;
  onFollowUp: () => void;
  onRemind: () => void;
  onDelete: () => void;
  /** The follow-up that is being written. */
  children: ReactNode;
}

function FollowedUp({
  note,
  onFind,
  onMeeting,
}: Pick<NoteRowProps, 'note' | 'onFind'> & { onMeeting: (id: string) => void }) {
  const t = useTranslate();
  const target = noteLinkTarget(note);
  if (!target) return null;
  const isMeeting = target.kind === 'meeting';
  const title = target.label ?? '';
  return (
    <button type="button" className={styles.link} onClick={() => (isMeeting ? onMeeting : onFind)(target.id)}>
      <CornerDownRight size={14} className="mirrored" aria-hidden />
      {isMeeting
        ? t('Follow-up to the meeting “{title}”', { title })
        : t('Follow-up to “{title}”', { title })}
    </button>
  );
}

function FollowUps({ note: { followUps }, onFind }: Pick<NoteRowProps, 'note' | 'onFind'>) {
  const t = useTranslate();
  const dueText = useDueText();
  if (followUps.length === 0) return null;
  return (
    <div className={styles.followUps}>
      <h4>{t('Follow-ups')}</h4>
      {followUps.map(({ id, title, createdAt }) => (
        <button key={id} type="button" className={styles.link} onClick={() => onFind(id)}>
          <Words text={title} /> · {dueText(createdAt)}
        </button>
      ))}
    </div>
  );
}

function Facts({ note }: { note: NotebookEntry }) {
  const t = useTranslate();
  const dueText = useDueText();
  const source = noteKind(note) === 'meeting_notes' ? phrase('meeting notes') : SOURCES.get(note.source);
  const { kind = '', known = [kind] } = note.promotedTo ?? {};
  const became = known.flatMap((name) => BECAME.get(name) ?? []).map((name) => t(name));
  const comes = note.comesAt === undefined ? '' : t('due: {when}', { when: dueText(note.comesAt) });
  const facts = [dueText(note.createdAt), source ? t(source) : note.source, ...became, comes];
  return <p className={styles.facts}>{facts.filter(Boolean).join(' · ')}</p>;
}

/** Most titles are the note's first line, which need not be read twice. */
function textBelowTitle({ title, text }: Note): string {
  const words = text.trim();
  return words === title || words.startsWith(`${title}\n`) ? words.slice(title.length).trim() : words;
}

function NoteText({ note }: { note: NotebookEntry }) {
  const t = useTranslate();
  const [whole, setWhole] = useState<string>();
  const text = textBelowTitle({ ...note, text: whole ?? note.text });
  const canOpen = note.isCut && whole === undefined;
  if (!text && !canOpen) return null;
  return (
    <>
      <Words as="p" className={styles.text} text={canOpen ? `${text}…` : text} />
      {canOpen && (
        <Row>
          <Button size="sm" variant="ghost" onClick={() => void dorvane.notes.text(note.id).then(setWhole)}>
            {t('Show all')}
          </Button>
        </Row>
      )}
    </>
  );
}

export function NoteRow(props: NoteRowProps) {
  const { note, failure, onFind, onFollowUp, onRemind, onDelete, children } = props;
  const t = useTranslate();
  const meetingId = noteMeetingId(note);
  const open = useAction(openMeetingWrap);
  return (
    <li id={noteRowId(note.id)} className={styles.row}>
      <Card className={styles.note}>
        <div className={styles.noteHead}>
          <h3>
            {meetingId && (
              <Badge>
                <Video size={12} aria-hidden /> {t('Meeting')}
              </Badge>
            )}
            {!meetingId && noteKind(note) === 'meeting_notes' && <Badge>{t('Meeting notes')}</Badge>}
            <Words text={note.title} />
          </h3>
          <Row gap={1}>
            <Button size="sm" variant="ghost" title={t('Write a follow-up note')} onClick={onFollowUp}>
              {t('Follow up')}
            </Button>
            {meetingId ? (
              <Button size="sm" title={t('Open the meeting')} onClick={() => open.run(meetingId)}>
                {t('Open')}
              </Button>
            ) : (
              <>
                {!note.promotedTo && (
                  <IconButton
                    quiet
                    label={t(note.wasReminder ? 'Remind me again' : 'Make this a reminder')}
                    onClick={onRemind}
                  >
                    <Bell size={16} aria-hidden />
                  </IconButton>
                )}
                <IconButton quiet label={t('Delete')} onClick={onDelete}>
                  <Trash2 size={16} aria-hidden />
                </IconButton>
              </>
            )}
          </Row>
        </div>
        {open.error && <Notice tone="danger">{t(open.error)}</Notice>}
        <NoteText key={note.updatedAt} note={note} />
        <FollowedUp note={note} onFind={onFind} onMeeting={open.run} />
        <FollowUps note={note} onFind={onFind} />
        <Facts note={note} />
        {note.text.trim() && (
          <SaveToGoogleDocsButton title={note.title} markdown={() => dorvane.notes.text(note.id)} />
        )}
        {children}
        {failure && <Notice tone="danger">{t(failure)}</Notice>}
      </Card>
    </li>
  );
}
