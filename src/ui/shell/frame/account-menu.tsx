// The user's picture in the rail, and the menu that opens beside it.
import { UserRound } from 'lucide-react';
import { useRef, useState } from 'react';
import { type Account, accountLabel } from '../../../shared/account/account.ts';
import { dorvane } from '../../kit/bridge.ts';
import { moveThroughItems } from '../../kit/controls/menu-keys.ts';
import { useDismiss } from '../../kit/controls/use-dismiss.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Eyebrow } from '../../kit/layout/page.tsx';
import styles from './popovers.module.css';
import { useAccountMenuActions } from './rail-actions.ts';
import railStyles from './rail.module.css';

function accountInitial({ name, email }: Account): string {
  const [first = ''] = name?.trim() || email.trim();
  return first.toLocaleUpperCase();
}

export function AccountMenu({ account }: { account: Account }) {
  const t = useTranslate();
  const picture = useBridgeData(() => dorvane.account.avatar(), { key: account.picture }).data;
  const actions = useAccountMenuActions();
  const [open, setOpen] = useState(false);
  const block = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);

  useDismiss(open, [block], (by) => {
    setOpen(false);
    if (by === 'escape') button.current?.focus();
  });

  return (
    <div ref={block} className={styles.menuAnchor} onKeyDown={moveThroughItems}>
      <button
        ref={button}
        type="button"
        className={railStyles['rail-link']}
        title={accountLabel(account)}
        aria-label={accountLabel(account)}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <span className={railStyles.avatar}>
          {picture ? <img src={picture} alt="" /> : accountInitial(account)}
        </span>
      </button>
      {open && (
        <div className={styles.menu}>
          <div className={styles.menuHeader}>
            <Eyebrow>{t('SIGNED IN AS')}</Eyebrow>
            <strong>
              <Words text={accountLabel(account)} />
            </strong>
          </div>
          <div
            role="menu"
            className={styles.items}
            aria-label={accountLabel(account)}
            onClick={() => setOpen(false)}
          >
            <a role="menuitem" href="#/settings/account">
              <UserRound size={16} aria-hidden />
              {t('Account settings')}
            </a>
            {actions.map(({ label, icon: Icon, run }) => (
              <button key={label} type="button" role="menuitem" onClick={(event) => run(event.currentTarget)}>
                <Icon size={16} aria-hidden />
                {t(label)}
              </button>
            ))}
          </div>
        </div>
      )}
    </div>
  );
}
