// Which pages the navigation rail shows. Every operation takes the stored value as it stands and cleans it.
import { asRecord, asStrings, isOneOf, oneOf } from '../basics/records.ts';
import { ALWAYS_PINNED, knownPages, MAIN_PAGES, type PageId } from './pages.ts';

const SIDEBAR_MODES = ['main', 'all', 'custom'] as const;

export type SidebarMode = (typeof SIDEBAR_MODES)[number];

export interface SidebarChoice {
  mode: SidebarMode;
  /** The user's own list, kept while another mode is chosen. */
  pages: PageId[];
}

export interface RailPages {
  pinned: PageId[];
  /** The open page when it is not pinned. */
  visiting: PageId | null;
  /** How many pages are not pinned. */
  hidden: number;
}

const DEFAULT_SIDEBAR: Readonly<SidebarChoice> = { mode: 'main', pages: [...MAIN_PAGES] };

const EVERY_PAGE: readonly PageId[] = knownPages(true);

export function normalizeSidebar(value: unknown, known = EVERY_PAGE): SidebarChoice {
  const { mode, pages } = asRecord(value);
  const listed = new Set([...ALWAYS_PINNED, ...(Array.isArray(pages) ? asStrings(pages) : MAIN_PAGES)]);
  return {
    mode: oneOf(mode, SIDEBAR_MODES, DEFAULT_SIDEBAR.mode),
    pages: [...listed].filter((id) => isOneOf(id, known)),
  };
}

/** The pages on the rail, in the order of `known`. */
export function pinnedPages(value: unknown, known = EVERY_PAGE): PageId[] {
  const { mode, pages } = normalizeSidebar(value, known);
  const chosen = { all: known, main: MAIN_PAGES, custom: pages }[mode];
  return known.filter((id) => ALWAYS_PINNED.includes(id) || chosen.includes(id));
}

export function railPages(value: unknown, current: string, known = EVERY_PAGE): RailPages {
  const pinned = pinnedPages(value, known);
  const visiting = isOneOf(current, known) && !pinned.includes(current) ? current : null;
  return { pinned, visiting, hidden: known.length - pinned.length };
}

export function togglePage(value: unknown, page: string): SidebarChoice {
  if (!isOneOf(page, EVERY_PAGE) || ALWAYS_PINNED.includes(page)) return normalizeSidebar(value);
  const pinned = pinnedPages(value);
  const pages = pinned.includes(page) ? pinned.filter((id) => id !== page) : [...pinned, page];
  return normalizeSidebar({ mode: 'custom', pages });
}

export function withMode(value: unknown, mode: SidebarMode): SidebarChoice {
  const current = normalizeSidebar(value);
  const startsOwnList = mode === 'custom' && current.mode !== 'custom' && current.pages.length <= 1;
  return { mode, pages: startsOwnList ? pinnedPages(current) : current.pages };
}
