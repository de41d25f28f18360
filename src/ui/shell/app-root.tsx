// What a window is depends only on the route it was opened at.
import { useLayoutEffect } from 'react';
import { useShortcutSpace } from '../kit/keys/use-shortcut-space.ts';
import { SmallWindowLanguage } from '../kit/language/small-window-language.tsx';
import { Deferred, ViewCache } from '../kit/layout/deferred.tsx';
import { PageLoadFallback, SurfaceErrorBoundary } from '../kit/status/surface-error-boundary.tsx';
import { useRoute } from './route.ts';
import { smallWindowFor } from './views.ts';

const windowViews = new ViewCache<object>();
const mainWindowView = new ViewCache<{ route: string }>();

// The small windows open often and must be quick, so they never load the main window's code.
const loadMainWindow = async () => (await import('./main-window.tsx')).MainWindow;

export function AppRoot() {
  useShortcutSpace();
  const route = useRoute();
  const small = smallWindowFor(route);
  const transparent = small?.transparent ?? false;

  useLayoutEffect(() => {
    document.documentElement.classList.toggle('pill-document', transparent);
  }, [transparent]);

  if (!small) {
    return (
      <SurfaceErrorBoundary surface="main window" fallback={<PageLoadFallback />}>
        <Deferred cache={mainWindowView} loader={loadMainWindow} props={{ route }} />
      </SurfaceErrorBoundary>
    );
  }
  const view = (
    <SurfaceErrorBoundary
      key={route}
      surface={`${route} window`}
      fallback={!transparent && <PageLoadFallback />}
    >
      <Deferred cache={windowViews} loader={small.loader} props={{}} />
    </SurfaceErrorBoundary>
  );
  return small.language ? <SmallWindowLanguage>{view}</SmallWindowLanguage> : view;
}
