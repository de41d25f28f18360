// The fix chip: one button beside the pointer that offers to correct the selection, and then tells how it went.
import { useEffect, useState } from 'react';
import { roundTo } from '../../../shared/basics/numbers.ts';
import type { FixState } from '../../../shared/commands/fix-state.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';
import { BrandMark, CheckMark } from '../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { keyComboLabel } from '../../kit/keys/key-names.ts';
import { Spinner } from '../../kit/status/progress.tsx';
import styles from './fix-chip.module.css';

function labelOf({ phase, progress, message }: FixState): Sayable {
  if (phase === 'idle') return phrase('Fix with Dorvane');
  if (phase !== 'working') return message || phrase('Done');
  if (!progress || progress.total <= 1) return phrase('Fixing…');
  return said('Fixing… {done} of {total}', { done: progress.done, total: progress.total });
}

function shortCount(chars: number | undefined): string {
  if (chars === undefined) return '';
  return chars < 1000 ? String(chars) : `${roundTo(chars / 1000, 1)}k`;
}

function PhaseIcon({ phase }: Pick<FixState, 'phase'>) {
  if (phase === 'working') return <Spinner />;
  return phase === 'done' ? <CheckMark size={14} /> : <BrandMark size={20} />;
}

export function FixChipWindow() {
  const t = useTranslate();
  const [state, setState] = useState<FixState>({ phase: 'idle' });
  const settings = useBridgeData(() => dorvane.settings.get(), { follow: dorvane.settings.onChanged }).data;
  const fix = useAction(() => dorvane.fix.run());
  useEffect(() => dorvane.fix.onState(setState), []);

  const isOffer = state.phase === 'idle';
  const aside = keyComboLabel(settings?.fixHotkey) || shortCount(state.chars);
  return (
    <div className={styles.frame}>
      <button
        type="button"
        className={styles.chip}
        data-surface="dark"
        data-phase={state.phase}
        disabled={!isOffer}
        onClick={() => fix.run()}
      >
        <PhaseIcon phase={state.phase} />
        <bdi aria-live="polite">{t(labelOf(state))}</bdi>
        {isOffer && aside && <span className={styles.aside}>{aside}</span>}
      </button>
    </div>
  );
}
