// What the settings say of a hosted service, and in its place where none stands behind this copy.
import { useIsLocal } from '../../kit/data/use-local-set-up.ts';
import { phrase } from '../../kit/language/phrase.ts';

const HOSTED = {
  deleteTitle: phrase('Delete everything'),
  export: phrase(
    'Everything on this computer and everything our server holds about you, in one .zip file in Downloads. Passwords and payment cards are left out.',
  ),
  deleteAccount: phrase(
    'Your account and everything our server holds about you. Files on this computer stay yours until you remove Dorvane. It cannot be undone.',
  ),
  improvement: phrase(
    'Helps us find and fix what goes wrong: categories and counts only, sent separately from your account and never linked to it. Never your words, files or pages. Turning it off stops it and deletes anything waiting to be sent.',
  ),
  voiceStays: phrase(
    'Dictation is turned into text on this computer only, even when you are online. It is a little less accurate, and the offline version downloads once. Meetings, videos, cleaning up the text and the agent still use the cloud while you are online.',
  ),
  offline: phrase(
    "Dictation goes through Dorvane's servers. With no connection, it is transcribed on this computer instead, so it still works offline, and it goes back to the servers by itself when the connection returns. One offline version is downloaded by itself, and any other when you press Download.",
  ),
  whileDownloading: phrase(
    'Carry on working while this downloads — dictation goes to the cloud as usual until it finishes.',
  ),
};

const LOCAL: Record<keyof typeof HOSTED, string> = {
  deleteTitle: phrase('Delete my account'),
  export: phrase(
    'Everything that Dorvane holds about you, in one .zip file in Downloads. Passwords and payment cards are left out.',
  ),
  deleteAccount: phrase(
    'Your account and everything kept under it. Files on this computer stay yours until you remove Dorvane. It cannot be undone.',
  ),
  improvement: phrase(
    'Categories and counts only, never your words, files or pages. Nobody gets them unless an online service is set up.',
  ),
  voiceStays: phrase(
    'Dictation is turned into text on this computer only, even when you are online. It is a little less accurate, and the offline version downloads once. Meetings and videos still go to your speech provider, if there is one, and what is cleaned up to your language model.',
  ),
  offline: phrase(
    'Without a connection, or without a speech provider, dictation is transcribed on this computer. One offline version is downloaded by itself, and any other when you press Download.',
  ),
  whileDownloading: phrase('Carry on working while this downloads.'),
};

/** In English. */
export const useServiceTexts = () => (useIsLocal() ? LOCAL : HOSTED);
