// Small pieces that several panes and the welcome are made of. Other texts than a choice's are given translated.
import type { ComponentProps, ReactNode } from 'react';
import { Chip, type Tone } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import styles from './panes.module.css';

interface PillChoiceProps<Id extends string> {
  label: string;
  value: string;
  choices: readonly { id: Id; label: string }[];
  onChange: (id: Id) => void;
}

/** One of several, as pills that wrap, with labels in English. With a value that is not among them, none is pressed. */
export function PillChoice<Id extends string>({ label, value, choices, onChange }: PillChoiceProps<Id>) {
  const t = useTranslate();
  return (
    <Row role="group" aria-label={label}>
      {choices.map((choice) => (
        <Chip key={choice.id} selected={choice.id === value} onClick={() => onChange(choice.id)}>
          {t(choice.label)}
        </Chip>
      ))}
    </Row>
  );
}

/** A line of small print. */
export function Note({ tone, ...rest }: ComponentProps<'p'> & { tone?: Tone }) {
  return <p className={styles.note} data-tone={tone} {...rest} />;
}

/** A row that its section's heading names already. */
export function PlainRow({ children }: { children: ReactNode }) {
  return <div className={styles.plainRow}>{children}</div>;
}

export function Percentage({ of }: { of: number }) {
  return (
    <strong className={styles.figure} dir="ltr">
      {Math.round(of * 100)}%
    </strong>
  );
}

export function TextButton(props: ComponentProps<'button'>) {
  return <button type="button" className={styles.textButton} {...props} />;
}
