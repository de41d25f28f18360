// Getting from a note to the one that it is linked to.
import styles from './notes.module.css';

const FLASH_MS = 1200;

export function noteRowId(id: string): string {
  return `note-row-${id.replace(/[^\w-]/g, '_')}`;
}

/** Does nothing when the note is not on the page. */
export function flashNoteRow(id: string): void {
  const row = document.getElementById(noteRowId(id));
  if (!row || !styles.flashed) return;
  const { flashed } = styles;
  row.scrollIntoView({ behavior: 'smooth', block: 'center' });
  row.classList.add(flashed);
  setTimeout(() => row.classList.remove(flashed), FLASH_MS);
}
