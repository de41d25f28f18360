// The main process opens the Study page with a topic, which it leaves in the window's session storage.

export const STUDY_SEED = 'dorvane.studySeed';
