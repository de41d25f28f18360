// The Settings page: the sections down its side, and one section's blocks in a card. Every change is stored at once.
import { Fragment } from 'react';
import { useWhatWorks } from '../../kit/data/what-works.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Deferred } from '../../kit/layout/deferred.tsx';
import { Eyebrow, PageHeader } from '../../kit/layout/page.tsx';
import { MoreSettingsFold, SettingsCard, SettingsSectionTitle } from '../../kit/settings/settings-rows.tsx';
import { PageLoadFallback, SurfaceErrorBoundary } from '../../kit/status/surface-error-boundary.tsx';
import { mainViews } from '../main-views.ts';
import type { PageProps } from '../page-props.ts';
import { goTo } from '../route.ts';
import { SECTION_ICONS } from './section-icons.ts';
import { blocksOf, sectionForRoute, sectionSlug, sectionTitles, SETTINGS_SECTIONS } from './sections.ts';
import styles from './settings.module.css';

const KEYS_LEDE = phrase(
  'Push-to-talk is always on. Every other shortcut below has its own switch: turn off any that gets in your way.',
);

export function SettingsPage(props: PageProps) {
  const t = useTranslate();
  const { noKeys } = useWhatWorks();
  const selected = sectionForRoute(props.route);
  const blocks = blocksOf(selected);
  const folded = blocks.filter((block) => block.folded);

  const renderBlock = ({ block, heading, loader }: (typeof blocks)[number]) => (
    <Fragment key={block}>
      {heading && <SettingsSectionTitle title={heading} />}
      <Deferred cache={mainViews} loader={loader} props={props} fallback={<div aria-busy />} />
    </Fragment>
  );

  return (
    <div className={styles.page}>
      <nav className={styles.side} aria-label={t('Settings')} data-tour="settings-nav">
        <Eyebrow>{t('SETTINGS')}</Eyebrow>
        {SETTINGS_SECTIONS.map((section) => {
          const Icon = SECTION_ICONS[section];
          return (
            <button
              key={section}
              type="button"
              aria-current={section === selected ? 'page' : undefined}
              onClick={() => goTo(`settings/${sectionSlug(section)}`)}
            >
              <Icon size={16} strokeWidth={1.8} aria-hidden />
              {t(sectionTitles[section] ?? section)}
            </button>
          );
        })}
      </nav>
      <div key={selected} className={styles.pane} data-tour="settings-pane">
        <PageHeader
          title={sectionTitles[selected] ?? selected}
          lede={selected === 'Keys' && !noKeys ? KEYS_LEDE : undefined}
        />
        <SettingsCard>
          <SurfaceErrorBoundary surface={`${selected} settings`} fallback={<PageLoadFallback />}>
            {blocks.filter((block) => !block.folded).map(renderBlock)}
            {folded.length > 0 && <MoreSettingsFold>{folded.map(renderBlock)}</MoreSettingsFold>}
          </SurfaceErrorBoundary>
        </SettingsCard>
      </div>
    </div>
  );
}
