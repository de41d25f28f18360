// The circle above the dictation bar that shows how the naming of a song is going.
import { Music } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { SongCircle } from '../../../shared/song/listening.ts';
import { shownBy } from '../../kit/language/shown-sentences.ts';
import { useSettingsTranslate } from '../../kit/language/small-window-language.tsx';
import { onSongCircle } from './song-messages.ts';
import SONG_LINES from './song.ar.ts';
import styles from './song-circle.module.css';

const showLine = shownBy(SONG_LINES);

export function SongCircleWindow() {
  const [{ text, phase }, setCircle] = useState<SongCircle>({ text: '', phase: 'working' });
  const t = useSettingsTranslate();
  useEffect(() => onSongCircle(setCircle), []);
  return (
    <div className={styles.stage} data-surface="dark">
      <span className={styles.disc} data-phase={phase}>
        <Music size={26} aria-hidden />
      </span>
      <p role="status" className={styles.caption} dir="auto">
        {typeof text === 'string' ? showLine(text, t) : t(text)}
      </p>
    </div>
  );
}
