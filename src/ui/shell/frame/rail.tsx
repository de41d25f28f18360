// The column at the window's start edge: the mark, the pages, and what is always within reach.
import { Settings as SettingsIcon } from 'lucide-react';
import { BrandMarkTwoTone } from '../../kit/brand/brand-marks.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { runningBeta } from '../build-facts.ts';
import type { PageProps } from '../page-props.ts';
import { AccountMenu } from './account-menu.tsx';
import { NavRail } from './nav-rail.tsx';
import { useRailActions } from './rail-actions.ts';
import styles from './rail.module.css';

function BetaBadge() {
  const t = useTranslate();
  return <Badge tone="accent">{t('Beta')}</Badge>;
}

export function Rail({
  page,
  settings,
  account,
}: { page: string } & Pick<PageProps, 'settings' | 'account'>) {
  const t = useTranslate();
  const actions = useRailActions();
  return (
    <aside className={styles.rail}>
      <a href="#/home" className={styles.mark} aria-label="Dorvane">
        <BrandMarkTwoTone size={26} />
      </a>
      {runningBeta && <BetaBadge />}
      <NavRail page={page} settings={settings} />
      {actions.map(({ label, icon: Icon, run }) => (
        <button
          key={label}
          type="button"
          className={styles['rail-link']}
          title={t(label)}
          aria-label={t(label)}
          onClick={(event) => run(event.currentTarget)}
        >
          <Icon size={19} strokeWidth={1.8} aria-hidden />
        </button>
      ))}
      {account && <AccountMenu account={account} />}
      <a
        href="#/settings"
        className={styles['rail-link']}
        title={t('Settings')}
        aria-label={t('Settings')}
        aria-current={page === 'settings' ? 'page' : undefined}
      >
        <SettingsIcon size={19} strokeWidth={1.8} aria-hidden />
      </a>
    </aside>
  );
}
