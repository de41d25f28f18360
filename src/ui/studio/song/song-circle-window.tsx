// The circle above the dictation bar that shows how the naming of a song is going.
import { Music } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { SongCircle } from '../../../shared/song/listening.ts';
import { useSettingsTranslate } from '../../kit/language/small-window-language.tsx';
import { onSongCircle } from './song-messages.ts';
import styles from './song-circle.module.css';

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
        {t(text)}
      </p>
    </div>
  );
}
