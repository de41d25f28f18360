// Asks who is in the call, in place of the agent card. Names are read or said, never seen or heard.
import { Mic, Square } from 'lucide-react';
import { type FormEvent, useEffect, useState } from 'react';
import type { MeetView, RosterPerson } from '../../../../shared/meetings/view.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { useVoiceCapture } from '../../../agent/card/voice/use-voice-capture.ts';
import { releaseInput, takeInput, wantMouse } from '../../../agent/card/window/card-input.ts';
import { requestHeightOf } from '../../../agent/card/window/use-card-layout.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Badge } from '../../../kit/controls/chips.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { rosterSourceBadge } from '../../../kit/language/meeting-texts.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { classNames } from '../../../kit/styles/class-names.ts';
import { Avatar } from '../avatar.tsx';
import { shownName } from '../shown-name.ts';
import styles from './whos-here-card.module.css';

const SILENCE_MS = 1400;

function headingOf({ rosterUnread, roster, platform }: MeetView): Sayable {
  if (rosterUnread) return phrase("I couldn't read who's in this call");
  if (roster.length === 1) return phrase('Just you so far');
  const n = roster.length;
  return platform === 'unknown' ? said('{n} people here', { n }) : said('{n} people in this call', { n });
}

function sublineOf({ rosterUnread, roster }: MeetView, listening: boolean, busy: boolean): string {
  if (listening) return phrase('Listening — say who they are');
  if (busy) return phrase('Writing that down');
  if (rosterUnread || roster.length === 1)
    return phrase("Type or say their names and I'll use them. Nothing has been guessed.");
  return roster.some(({ source }) => source === 'new' || source === 'guess')
    ? phrase('Check these before I start assigning tasks.')
    : phrase("Everyone here is someone you've met before.");
}

function Participant({ person }: { person: RosterPerson }) {
  const t = useTranslate();
  const { name, source, note, role } = person;
  const badge = rosterSourceBadge(person);
  const isSelf = source === 'mic';
  const about = t(note) || role || (isSelf ? '' : t('Name from the call, role unknown'));
  return (
    <li className={styles.person} data-guess={source === 'guess'}>
      <Avatar person={person} />
      <span className={styles.names}>
        <OneLine
          as="b"
          text={isSelf && name !== 'You' ? [t('You'), name].join(t(', ')) : shownName(name, t)}
        />
        {about && <OneLine as="small" text={about} />}
      </span>
      <Badge className={badge.className}>{t(badge.label)}</Badge>
    </li>
  );
}

/** The card is clicked through, and never has the keyboard, until it asks. */
function useCardInput(): void {
  useEffect(() => {
    wantMouse(true);
    return releaseInput;
  }, []);
}

export function WhosHereCard({ view }: { view: MeetView }) {
  const t = useTranslate();
  const { meet } = dorvane;
  const [typed, setTyped] = useState('');
  const add = useAction((name: string) => meet.namePerson(name, name, ''));
  const introduce = useAction((audio: Uint8Array, mimeType: string) => meet.nameSpeech(audio, mimeType));
  const microphone = useVoiceCapture({
    onAudio: ({ bytes, mimeType }) => introduce.run(bytes, mimeType),
    onNothing: () => undefined,
  });
  useCardInput();

  const { recording } = microphone;
  const busy = add.busy || introduce.busy;
  const name = typed.trim();
  function submit(event: FormEvent): void {
    event.preventDefault();
    if (!name || busy) return;
    setTyped('');
    add.run(name);
  }
  function listen(): void {
    if (recording) microphone.stop();
    else microphone.start({ mode: 'handsfree', silenceMs: SILENCE_MS, replyTo: null, trigger: 'key' });
  }

  return (
    <section
      ref={requestHeightOf}
      className={classNames('receipt-shell', styles.card)}
      aria-label={t(headingOf(view))}
    >
      <header>
        <h2>
          <bdi>{t(headingOf(view))}</bdi>
        </h2>
        <p role="status">
          <bdi>{t(sublineOf(view, recording, busy))}</bdi>
        </p>
      </header>
      <ul className={styles.people}>
        {view.roster.map((person) => (
          <Participant key={person.personId ?? person.name} person={person} />
        ))}
      </ul>
      <form className={styles.add} onSubmit={submit}>
        <TextField
          label={t('Add a name')}
          hideLabel
          placeholder={t(view.rosterUnread ? 'Add a name' : 'Someone missing?')}
          value={typed}
          onChange={setTyped}
          onFocus={takeInput}
        />
        <Button type="submit" disabled={!name || busy}>
          {t('Add')}
        </Button>
      </form>
      <div className={styles.actions}>
        <Button
          variant="primary"
          size="sm"
          disabled={recording || busy}
          onClick={() => void meet.confirmRoster(view.roster)}
        >
          {t('Looks right')}
        </Button>
        <Button size="sm" icon={recording ? Square : Mic} aria-pressed={recording} onClick={listen}>
          {t(recording ? 'Stop' : 'Fix by voice')}
        </Button>
        <Button
          variant="ghost"
          size="sm"
          title={t('Ask me later')}
          aria-label={t('Ask me later')}
          onClick={() => void meet.dismissWhosHere()}
        >
          {t('Later')}
        </Button>
      </div>
      <footer>
        <bdi>{t('Recording. Names only — no faces, no voiceprints.')}</bdi>
      </footer>
    </section>
  );
}
