// The route: what follows "#/" in the window's address.
import { useEffect, useState } from 'react';

/** Pages that have moved, with everything that lay under them. */
const MOVED_ROUTES = [
  { from: 'meetings/ask', to: 'ask' },
  { from: 'folders', to: 'team-chat/folders' },
];

export function normaliseRoute(route: string): string {
  return MOVED_ROUTES.find(({ from }) => route === from || route.startsWith(`${from}/`))?.to ?? route;
}

/** The word that picks the page. The rest of the route belongs to the page. */
export function firstWord(route: string): string {
  return route.split(/[/?]/, 1)[0] || 'home';
}

export function goTo(route: string): void {
  location.hash = `#/${route}`;
}

function routeInAddress(): string {
  return location.hash.replace('#/', '') || 'home';
}

export function useRoute(): string {
  const [route, setRoute] = useState(() => normaliseRoute(routeInAddress()));
  useEffect(() => {
    const follow = () => {
      const current = normaliseRoute(routeInAddress());
      if (current !== routeInAddress()) history.replaceState(null, '', `#/${current}`);
      setRoute(current);
    };
    follow();
    window.addEventListener('hashchange', follow);
    return () => window.removeEventListener('hashchange', follow);
  }, []);
  return route;
}
