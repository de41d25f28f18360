// What a host tells a page on its root element.

/** On a host where motion is dear: motion that only decorates stops meanwhile; motion that says something goes on. */
export const RESTING_ATTRIBUTE = 'data-resting';

/** The window counts as hidden but is still open, so the page draws nothing. Its timers and sounds go on. */
export const AWAY_ATTRIBUTE = 'data-away';
