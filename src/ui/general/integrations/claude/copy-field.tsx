// A text to take elsewhere: the whole of it is selected at once, and a button copies it.
import { CopyButton } from '../../../kit/controls/copy-button.tsx';
import { TextField } from '../../../kit/controls/fields.tsx';
import styles from './claude.module.css';

export function CopyField({ label, text }: { label: string; text: string }) {
  return (
    <div className={styles.copyField}>
      <TextField
        label={label}
        hideLabel
        readOnly
        dir="ltr"
        value={text}
        onChange={() => {}}
        onFocus={(event) => event.target.select()}
      />
      <CopyButton text={text} />
    </div>
  );
}
