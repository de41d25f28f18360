// A speaker's name in the transcript. Pressed, it can be changed, for every turn that they spoke.
import { useRef, useState } from 'react';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { isEnter } from '../../../kit/controls/enter-key.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { SettingsTextField } from '../../../kit/settings/settings-fields.tsx';
import { shownName } from '../shown-name.ts';
import type { WrapSectionProps } from './section-props.ts';
import styles from './transcript.module.css';

interface SpeakerFieldProps extends Pick<WrapSectionProps, 'onWrap' | 'onFlash'> {
  segment: MeetSegment;
  meetingId: string;
}

async function rename(
  { segment: { speaker, personId }, meetingId, onWrap, onFlash }: SpeakerFieldProps,
  name: string,
): Promise<void> {
  const key = personId ? `id:${personId}` : `name:${speaker}`;
  const reply = await dorvane.meet.renameSpeaker(key, name, meetingId).catch(() => null);
  if (reply?.ok && reply.wrap) onWrap(reply.wrap);
  if (reply) onFlash(reply.message);
}

/** For a speaker whom nobody has named yet. */
export function NameSpeakerField(props: SpeakerFieldProps) {
  const t = useTranslate();
  return (
    <SettingsTextField
      label={t('Name of this speaker')}
      value=""
      onChange={(typed) => void (typed.trim() && rename(props, typed.trim()))}
    />
  );
}

export function RenameSpeakerField(props: SpeakerFieldProps) {
  const { speaker } = props.segment;
  const t = useTranslate();
  const [typed, setTyped] = useState<string | null>(null);
  const [saving, setSaving] = useState(false);
  // Enter takes the field away, which counts as leaving it too.
  const isOver = useRef(false);

  async function commit(): Promise<void> {
    const name = typed?.trim();
    if (isOver.current) return;
    isOver.current = true;
    if (!name || name === speaker) return setTyped(null);
    setSaving(true);
    await rename(props, name);
    setSaving(false);
    setTyped(null);
  }

  if (typed === null)
    return (
      <button
        type="button"
        className={styles.speaker}
        title={t('Click to put a name to them — it changes every turn they spoke, not just this one')}
        onClick={() => {
          isOver.current = false;
          setTyped(speaker);
        }}
      >
        <Words text={shownName(speaker, t)} />
      </button>
    );
  return (
    <input
      // The press on the name asked for it.
      autoFocus
      className={styles.speakerInput}
      aria-label={t('Name of this speaker')}
      dir="auto"
      value={typed}
      disabled={saving}
      onChange={(event) => setTyped(event.target.value)}
      onBlur={() => void commit()}
      onKeyDown={(event) => {
        if (isEnter(event)) void commit();
        if (event.key !== 'Escape') return;
        isOver.current = true;
        setTyped(null);
      }}
    />
  );
}
