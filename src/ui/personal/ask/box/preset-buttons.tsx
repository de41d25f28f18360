// Ready-made questions, a press each.
import { recipeSlots } from '../../../../shared/ask/blanks.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import type { Preset } from '../presets.ts';
import styles from './box.module.css';

interface PresetButtonsProps {
  recipes: readonly Preset[];
  disabled: boolean;
  onAsk: (question: string) => void;
  /** Gets a question that has blanks. */
  onFill: (prompt: string) => void;
  variant?: 'chips' | 'cards';
}

export function PresetButtons({ recipes, disabled, onAsk, onFill, variant = 'chips' }: PresetButtonsProps) {
  const t = useTranslate();
  return (
    <div className={variant === 'cards' ? styles.cards : styles.chips}>
      {recipes.map(({ id, label, prompt }) => {
        const question = t(prompt);
        const hasSlots = recipeSlots(question).length > 0;
        const choose = () => (hasSlots ? onFill : onAsk)(question);
        if (variant === 'chips')
          return (
            <Chip key={id} disabled={disabled} onClick={choose}>
              {t(label)}
            </Chip>
          );
        return (
          <button key={id} type="button" disabled={disabled} onClick={choose}>
            <b>{t(label)}</b>
            {hasSlots && <small>{t('You fill in the blanks')}</small>}
          </button>
        );
      })}
    </div>
  );
}
