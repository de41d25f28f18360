// A picture of the listening bar, drawn with the bar's own styles, for pages that show what it looks like.
import { Check, X } from 'lucide-react';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { BAR_WIDTHS } from './state/bar-view.ts';
import { StillWave } from './bar-wave.tsx';
import styles from './bar.module.css';
import { barSkinVars } from './skins.ts';

export function BarSample({ theme, scale = 1 }: { theme: string; scale?: number }) {
  const t = useTranslate();
  const look = { ...barSkinVars(theme), '--bar-scale': scale, pointerEvents: 'none' } as const;
  return (
    <div className={styles.stage} style={look} dir="ltr" aria-hidden>
      <div className={styles.region}>
        <div
          className={styles.bar}
          style={{ inlineSize: BAR_WIDTHS.listening }}
          data-state="listening"
          data-mode="type"
        >
          <span className={styles.chip}>{t('Type')}</span>
          <div className={styles.waveArea}>
            <StillWave />
          </div>
          <div className={styles.texts}>
            <span className={styles.status}>00:07</span>
          </div>
          <span className={styles.finish}>
            <Check size={16} strokeWidth={3} />
          </span>
          <span className={styles.discard}>
            <X size={14} strokeWidth={2.5} />
          </span>
        </div>
      </div>
    </div>
  );
}
