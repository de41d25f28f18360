// The search field of a floating panel. It takes the focus when it appears.
import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { IconButton } from '../controls/button.tsx';
import { SearchField } from '../controls/fields.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './floating-panel.module.css';

interface PanelSearchProps {
  label: string;
  placeholder: string;
  className?: string;
  value: string;
  onChange: (query: string) => void;
  /** Clearing gives the focus back to the field. */
  keepsFocus?: boolean;
}

export function PanelSearch({ className, keepsFocus, ...search }: PanelSearchProps) {
  const t = useTranslate();
  const field = useRef<HTMLInputElement>(null);
  useEffect(() => field.current?.focus(), []);

  function clear(): void {
    search.onChange('');
    if (keepsFocus) field.current?.focus();
  }

  return (
    <div className={classNames(styles.search, className)}>
      <SearchField ref={field} {...search} />
      {search.value && (
        <IconButton quiet label={t('Clear the search')} onClick={clear}>
          <X size={14} aria-hidden />
        </IconButton>
      )}
    </div>
  );
}
