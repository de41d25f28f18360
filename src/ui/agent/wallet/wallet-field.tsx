// A field of the wallet's forms. The web view may neither fill in a secret nor check its spelling.
import type { ComponentProps } from 'react';
import { Badge } from '../../kit/controls/chips.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import styles from './wallet.module.css';

type WalletFieldProps = ComponentProps<typeof TextField> & { secret?: boolean; revealed?: boolean };

export function WalletField({ secret, revealed, autoComplete = 'off', ...rest }: WalletFieldProps) {
  const t = useTranslate();
  return (
    <div className={styles.field}>
      <TextField
        {...rest}
        type={secret && !revealed ? 'password' : 'text'}
        autoComplete={autoComplete}
        spellCheck={false}
      />
      {secret && <Badge className={styles.secretTag}>{t('secret')}</Badge>}
    </div>
  );
}
