// The main window's own tour: through every page, Settings and the shortcuts.
import { TOUR_SIGNALS, type TourContext, type TourStep } from '../../../shared/onboarding/tour.ts';
import { HOSTED_PAGES, knownPages, PAGES } from '../../../shared/settings/pages.ts';
import { phrase } from '../../kit/language/phrase.ts';

const PAGE_STEPS_FROM = 200;

const hasKeys = (context: TourContext) => context.hasKeys;
const dictatesAnywhere = (context: TourContext) => context.dictatesAnywhere;
const hasViewAll = ({ values }: TourContext) => values.sidebarMode !== 'all';

/** Each page introduces itself with its line from the catalog. */
const pageSteps = PAGES.filter(({ id }) => knownPages(false).includes(id)).map(
  ({ id, label, summary }, index): TourStep => ({
    id: `page.${id}`,
    order: id === 'home' ? 140 : PAGE_STEPS_FROM + index,
    title: label,
    body: summary,
    route: id,
    ...(HOSTED_PAGES.includes(id) && { when: ({ isHosted }) => isHosted }),
  }),
);

export const SHELL_TOUR_STEPS: readonly TourStep[] = [
  {
    id: 'ux.welcome',
    when: dictatesAnywhere,
    order: 100,
    placement: 'center',
    title: phrase('Speak, and it is written'),
    body: phrase(
      'In any app, hold {pushKey} and talk. Let go, and your words land where the cursor is. This window is for everything else.',
    ),
    bodyWhenToggled: phrase(
      'In any app, press {pushKey} and talk. Press it again, and your words land where the cursor is. This window is for everything else.',
    ),
  },
  {
    id: 'ux.rail',
    order: 110,
    target: 'rail-pages',
    placement: 'end',
    title: phrase('Your pages'),
    body: phrase('These pages are always at hand. Rest the pointer on an icon to see its name.'),
  },
  {
    id: 'ux.view-all',
    order: 120,
    // Where the next step is too: a change of page would close the list before it is seen.
    route: 'home',
    target: 'rail-view-all',
    placement: 'end',
    title: phrase('The rest is one click away'),
    body: phrase('View all lists every page, with a line about what it is for.'),
    practice: { signal: TOUR_SIGNALS.viewAllOpened, hint: phrase('Open View all') },
    when: hasViewAll,
  },
  {
    id: 'grow.streak',
    owner: 'GROW',
    order: 150,
    route: 'home',
    target: 'streak-card',
    placement: 'start',
    title: phrase('Your streak and daily goal'),
    body: phrase(
      'Dictating and finished tasks earn XP toward the daily goal that you pick. Use Dorvane each day to grow your streak; a freeze covers a day you miss. Open it to see your level, challenges and achievements.',
    ),
  },
  ...pageSteps,
  {
    id: 'ux.settings',
    order: 300,
    route: 'settings/appearance',
    target: 'settings-nav',
    placement: 'end',
    title: phrase('Settings'),
    body: phrase(
      'How Dorvane works for you is set here, by subject. What you switch or choose holds at once.',
    ),
  },
  {
    id: 'ux.sidebar',
    order: 310,
    route: 'settings/appearance',
    target: 'sidebar-choice',
    title: phrase('Make the sidebar yours'),
    body: phrase('Show the main pages, all of them, or only the ones you pick.'),
    practice: { signal: TOUR_SIGNALS.sidebarChanged, hint: phrase('Try one of the choices') },
  },
  {
    id: 'ux.change-shortcut',
    when: hasKeys,
    order: 320,
    route: 'settings/keys',
    target: 'shortcut-push-to-talk',
    title: phrase('Change your shortcuts'),
    body: phrase(
      'Push-to-talk is {pushKey}. To change a shortcut, press “Change” beside it, then the keys you want.',
    ),
  },
  {
    id: 'ux.turn-off-shortcut',
    when: hasKeys,
    order: 330,
    route: 'settings/keys',
    target: 'shortcut-ctrl-hold',
    title: phrase('Turn off what gets in your way'),
    body: phrase('Every shortcut on this list but push-to-talk has its own switch.'),
    practice: {
      signal: TOUR_SIGNALS.shortcutToggled,
      times: 2,
      hint: phrase('Flip this switch, then flip it back'),
    },
  },
  {
    id: 'ux.done',
    order: 900,
    route: 'home',
    placement: 'center',
    title: phrase("That's the tour"),
    when: dictatesAnywhere,
    body: phrase(
      'Now hold {pushKey} in any app and say something. You can take the tour again from Help, in Settings.',
    ),
    bodyWhenToggled: phrase(
      'Now press {pushKey} in any app and say something. You can take the tour again from Help, in Settings.',
    ),
  },
  {
    id: 'ux.done-without-dictation',
    order: 900,
    route: 'home',
    placement: 'center',
    title: phrase("That's the tour"),
    when: (context) => !context.dictatesAnywhere,
    body: phrase('You can take the tour again from Help, in Settings.'),
  },
];
