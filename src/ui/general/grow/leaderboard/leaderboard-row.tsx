// One person on a board.
import { boardRowMood, type BoardRow, type BoardTab } from '../../../../shared/grow/board.ts';
import { mascotTier } from '../../../../shared/mascot/looks.ts';
import { Mascot } from '../../../kit/brand/mascot.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { grouped } from '../texts.ts';
import styles from './leaderboard.module.css';

export function LeaderboardRow({
  row,
  tab,
  today,
  hidden,
}: {
  row: BoardRow;
  tab: BoardTab;
  today: string;
  hidden?: boolean;
}) {
  const t = useTranslate();
  return (
    <li className={styles.row} aria-current={row.me}>
      <span className={styles.rank} data-rank={row.rank}>
        {row.rank || '–'}
      </span>
      <Mascot still size={44} level={row.level} mood={boardRowMood(row, today)} />
      <div className={styles.person}>
        <strong>
          <Words text={row.me ? t('You') : row.name || t('A Dorvane user')} />
        </strong>
        {hidden && <small> {t('(hidden from others)')}</small>}
        <Muted>{t('Level {n} · {look}', { n: row.level, look: t(mascotTier(row.level).name) })}</Muted>
      </div>
      <b className={styles.value}>
        {tab === 'streak'
          ? t(row.streak === 1 ? '{n} day' : '{n} days', { n: row.streak })
          : t('{n} XP', { n: grouped(tab === 'week' ? row.weekXp : row.xp) })}
      </b>
    </li>
  );
}
