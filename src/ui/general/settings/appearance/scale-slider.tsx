// Sizes a floating window. Every movement is stored, so the window changes under the user's hand.
import { BAR_SCALE_MAX, BAR_SCALE_MIN, BAR_SCALE_STEP } from '../../../../shared/settings/bar-scale.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsSlider } from '../../../kit/settings/settings-fields.tsx';
import { TextButton } from '../pane-parts.tsx';
import styles from './appearance.module.css';

export interface ScaleProps {
  value: number;
  onChange: (scale: number) => void;
}

export function ScaleSlider(props: ScaleProps & { label: string }) {
  return (
    <div className={styles.scale}>
      <span aria-hidden>S</span>
      <SettingsSlider {...props} min={BAR_SCALE_MIN} max={BAR_SCALE_MAX} step={BAR_SCALE_STEP} />
      <span aria-hidden>L</span>
    </div>
  );
}

export function StandardSizeButton({ value, onChange }: ScaleProps) {
  const t = useTranslate();
  return value !== 1 && <TextButton onClick={() => onChange(1)}>{t('Back to the standard size')}</TextButton>;
}
