// One term: its spelling, its switches, and the heard forms that become it.
import { Pencil, Pin, Sparkles, Trash2, Zap, ZapOff } from 'lucide-react';
import { useState } from 'react';
import type { LexiconEntry, LexiconEntryPatch } from '../../../../shared/data/lexicon.ts';
import { IconButton } from '../../../kit/controls/button.tsx';
import { Badge, RemovableChip } from '../../../kit/controls/chips.tsx';
import { isEnter } from '../../../kit/controls/enter-key.ts';
import { TextField } from '../../../kit/controls/fields.tsx';
import { RenameField } from '../../../kit/controls/rename-field.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { OneLine } from '../../../kit/language/one-line.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import styles from '../dictionary.module.css';
import { kindLabel } from '../tables.ts';

interface EntryRowProps {
  entry: LexiconEntry;
  /** Whether a rule under "Always fixed" writes the term, which its own switch does not stop. */
  ruled: boolean;
  onUpdate: (patch: LexiconEntryPatch) => void;
  onDelete: () => void;
  onAddVariant: (variant: string) => void;
  onBlockVariant: (variant: string) => void;
}

function VariantField({ onAdd }: { onAdd: (variant: string) => void }) {
  const t = useTranslate();
  const [text, setText] = useState('');
  const label = t('+ misspelling to catch');

  function add() {
    if (!text.trim()) return;
    onAdd(text.trim());
    setText('');
  }

  return (
    <TextField
      className={styles.variantField}
      label={label}
      hideLabel
      placeholder={label}
      value={text}
      onChange={setText}
      onBlur={add}
      onKeyDown={(event) => isEnter(event) && add()}
    />
  );
}

export function DictionaryEntryRow({
  entry,
  ruled,
  onUpdate,
  onDelete,
  onAddVariant,
  onBlockVariant,
}: EntryRowProps) {
  const t = useTranslate();
  const [renaming, setRenaming] = useState(false);
  const { canonical, autoFix, locked } = entry;
  const watching = ruled ? 'Fixing only what “Always fixed” lists' : 'Only watching';

  function endRenaming(changed?: string) {
    setRenaming(false);
    if (changed) onUpdate({ canonical: changed });
  }

  return (
    <li className={styles.entry}>
      <div className={styles.entryLine}>
        {renaming ? (
          <RenameField name={canonical} onDone={endRenaming} />
        ) : (
          <OneLine as="strong" text={canonical} />
        )}
        <Badge>{t(kindLabel(entry.kind))}</Badge>
        {entry.source === 'learned' && (
          <Sparkles className={styles.learnedMark} size={14} role="img" aria-label={t('Learned')} />
        )}
        {entry.fixes > 0 && <span className={styles.note}>{t('fixed {n}x', { n: entry.fixes })}</span>}
        <div className={styles.entryTools}>
          <IconButton quiet className={styles.onHover} label={t('Rename')} onClick={() => setRenaming(true)}>
            <Pencil size={15} />
          </IconButton>
          <IconButton quiet className={styles.onHover} label={t('Forget this term')} onClick={onDelete}>
            <Trash2 size={15} />
          </IconButton>
          <IconButton
            quiet
            className={styles.toggle}
            label={t(autoFix ? 'Fixing automatically' : watching)}
            aria-pressed={autoFix}
            onClick={() => onUpdate({ autoFix: !autoFix })}
          >
            {autoFix ? <Zap size={15} /> : <ZapOff size={15} />}
          </IconButton>
          <IconButton
            quiet
            className={styles.toggle}
            label={t(locked ? 'Pinned — never forgotten' : 'Pin this term')}
            aria-pressed={locked}
            onClick={() => onUpdate({ locked: !locked })}
          >
            <Pin size={15} fill={locked ? 'currentColor' : 'none'} />
          </IconButton>
        </div>
      </div>
      <Row gap={1}>
        {entry.variants.map((variant) => (
          <RemovableChip
            key={variant}
            removeLabel={t('This is not the same word')}
            onRemove={() => onBlockVariant(variant)}
          >
            {variant}
          </RemovableChip>
        ))}
        <VariantField onAdd={onAddVariant} />
      </Row>
    </li>
  );
}
