// How a host on which motion is dear asks a page to keep still.

/** On the root element. Motion that only decorates stops meanwhile; motion that says something goes on. */
export const RESTING_ATTRIBUTE = 'data-resting';
