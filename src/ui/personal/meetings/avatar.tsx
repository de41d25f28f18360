// A participant as a small coloured disc. Somebody whom nobody knows yet is a question mark.
import { avatarColour, initials } from '../../../shared/meetings/display.ts';
import type { RosterPerson } from '../../../shared/meetings/view.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import styles from './avatar.module.css';
import { shownName } from './shown-name.ts';

export function Avatar({ person, title }: { person: RosterPerson; title?: string }) {
  const t = useTranslate();
  const isNew = person.source === 'new';
  return (
    <span
      className={styles.avatar}
      title={title}
      style={{ background: isNew ? undefined : avatarColour(person.name) }}
      aria-hidden={title === undefined}
    >
      {isNew ? '?' : initials(shownName(person.name, t))}
    </span>
  );
}

/** Of somebody who is known by name alone. */
export function NameAvatar({ name }: { name: string }) {
  return (
    <span className={styles.avatar} style={{ background: avatarColour(name) }} aria-hidden>
      {initials(shownName(name, useTranslate()))}
    </span>
  );
}
