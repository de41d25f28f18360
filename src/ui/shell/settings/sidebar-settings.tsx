// Chooses which pages the rail shows.
import { emitTourSignal, TOUR_SIGNALS } from '../../../shared/onboarding/tour.ts';
import { ALWAYS_SHOWN, PAGES } from '../../../shared/settings/pages.ts';
import {
  normalizeSidebar,
  pinnedPages,
  togglePage,
  withMode,
  type SidebarChoice,
} from '../../../shared/settings/sidebar.ts';
import { SegmentedChoice } from '../../kit/controls/choices.tsx';
import { Checkbox } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import type { SettingsAccess } from '../../kit/data/use-settings.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { SettingsRow } from '../../kit/settings/settings-rows.tsx';
import { PageIcon } from '../frame/page-icons.ts';
import { useKnownPages } from '../frame/use-known-pages.ts';
import styles from './settings.module.css';

const sidebarModeChoices = [
  { value: 'main', label: phrase('Main pages') },
  { value: 'all', label: phrase('All pages') },
  { value: 'custom', label: phrase('Choose') },
] as const;

export function SidebarSettings({ settings, updateSettings }: SettingsAccess) {
  const t = useTranslate();
  const value = normalizeSidebar(settings.sidebar);
  const pinned = pinnedPages(value);
  const known = useKnownPages();
  const write = useAction(async (sidebar: SidebarChoice) => {
    await updateSettings({ sidebar });
    emitTourSignal(TOUR_SIGNALS.sidebarChanged);
  });

  return (
    <SettingsRow
      tour="sidebar-choice"
      title="Sidebar"
      description={
        value.mode === 'all'
          ? 'Every page is in the sidebar.'
          : 'The pages in the sidebar. The rest are under View all.'
      }
      control={
        <SegmentedChoice
          label={t('Sidebar')}
          value={value.mode}
          options={sidebarModeChoices}
          onChange={(mode) => write.run(withMode(value, mode))}
        />
      }
    >
      {value.mode !== 'all' && (
        <div className={styles.pageChoices}>
          {PAGES.filter(({ id }) => known.includes(id)).map(({ id, label }) => (
            <Checkbox
              key={id}
              checked={pinned.includes(id)}
              disabled={id === ALWAYS_SHOWN}
              title={id === ALWAYS_SHOWN ? t('Home is always in the sidebar.') : undefined}
              onChange={() => write.run(togglePage(value, id))}
            >
              <PageIcon id={id} size={15} />
              {t(label)}
            </Checkbox>
          ))}
        </div>
      )}
    </SettingsRow>
  );
}
