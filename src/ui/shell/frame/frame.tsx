// What stays around every page: the floating layers, the rail, the scrolling page area and the tour.
import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { clampBarScale } from '../../../shared/settings/bar-scale.ts';
import { upperFirst } from '../../../shared/text/strings.ts';
import { Button } from '../../kit/controls/button.tsx';
import { DeletionOffers } from '../../kit/controls/deletions.tsx';
import { IncognitoBanner } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Deferred } from '../../kit/layout/deferred.tsx';
import { Page } from '../../kit/layout/page.tsx';
import { LoadingState, Notice } from '../../kit/status/states.tsx';
import { PageLoadFallback, SurfaceErrorBoundary } from '../../kit/status/surface-error-boundary.tsx';
import { mainViews, preloadPages } from '../main-views.ts';
import type { PageProps } from '../page-props.ts';
import { firstWord, goTo } from '../route.ts';
import { FRAME_LAYERS, pageFor, shellViews } from '../views.ts';
import { GuidedTour } from '../tour/guided-tour.tsx';
import { UpdateBanner } from '../updates/update-banner.tsx';
import styles from './frame.module.css';
import { MicBlockedBanner } from './mic-blocked-banner.tsx';
import { pageNames } from './page-name.ts';
import { Rail } from './rail.tsx';

function FeatureLayers({ isTouring, ...props }: PageProps & { isTouring: boolean }) {
  return FRAME_LAYERS.map((name) => {
    const loader = shellViews().frame[name];
    // It would cover the tour, which comes by that page.
    if (name === 'CelebrationOverlay' && (isTouring || props.route !== 'progress')) return null;
    return (
      <SurfaceErrorBoundary key={name} surface={name}>
        <Deferred cache={mainViews} loader={loader} props={props} />
      </SurfaceErrorBoundary>
    );
  });
}

/** The focus goes with the user from the rail to the page that they open, unless a field there or a dialog takes it. */
function useFocusOnArrival(pageArea: RefObject<HTMLElement | null>, word: string): void {
  const shown = useRef(word);
  useEffect(() => {
    if (shown.current === word) return;
    shown.current = word;
    const focused = document.activeElement;
    if (focused === document.body || focused?.closest('aside:not(main *)'))
      pageArea.current?.focus({ preventScroll: true });
  }, [pageArea, word]);
}

interface FrameProps extends PageProps {
  /** The user came here out of the first welcome. Until it is done, nothing else opens by itself. */
  isWelcomeWaiting: boolean;
}

export function Frame({ isWelcomeWaiting, ...props }: FrameProps) {
  const t = useTranslate();
  const { route, settings, account, unsaved } = props;
  const { word, loader } = pageFor(firstWord(route));
  const pageArea = useRef<HTMLElement>(null);
  const [isTouring, setTouring] = useState(false);
  const name = pageNames(route)
    .map((name) => t(name))
    .join(' — ');
  useFocusOnArrival(pageArea, word);

  useEffect(() => void preloadPages(), []);
  useEffect(() => {
    document.title = `${name} — Dorvane`;
    return () => {
      document.title = 'Dorvane';
    };
  }, [name]);
  useLayoutEffect(() => {
    pageArea.current?.scrollTo(0, 0);
  }, [route]);

  return (
    <div className={styles.frame} style={{ '--bar-scale': clampBarScale(settings.barScale) }}>
      <Button className={styles.skip} onClick={() => pageArea.current?.focus()}>
        {t('Skip to the page')}
      </Button>
      <UpdateBanner />
      <IncognitoBanner />
      {!isWelcomeWaiting && <FeatureLayers {...props} isTouring={isTouring} />}
      <Rail page={word} settings={settings} account={account} />
      <main
        ref={pageArea}
        className={styles.pageArea}
        aria-label={name}
        tabIndex={-1}
        data-tour="page"
        data-route={route}
      >
        {/* Made anew for each page, so that a page starts from fresh state and plays its entry. */}
        <div key={word} className={styles['page-enter']}>
          {isWelcomeWaiting && (
            <Notice
              className={styles.banner}
              action={
                <Button size="sm" onClick={() => goTo('home')}>
                  {t('Back to the welcome')}
                </Button>
              }
            >
              {t('The welcome goes on where you left it.')}
            </Notice>
          )}
          <MicBlockedBanner className={styles.banner} />
          {unsaved && (
            <Notice tone="danger" className={styles.banner} title={t('Your change was not saved')}>
              {t(unsaved)}
            </Notice>
          )}
          <SurfaceErrorBoundary surface={`${upperFirst(word)} page`} fallback={<PageLoadFallback />}>
            {loader && (
              <Deferred
                cache={mainViews}
                loader={loader}
                props={props}
                fallback={
                  <Page>
                    <LoadingState />
                  </Page>
                }
              />
            )}
          </SurfaceErrorBoundary>
        </div>
      </main>
      <div className={styles.offers}>
        <DeletionOffers />
      </div>
      <GuidedTour {...props} onRunning={setTouring} />
    </div>
  );
}
