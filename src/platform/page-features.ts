// What the pages need of Chromium beyond what it does by itself.

/** The fields for times and dates speak the language of their page, and not that of the system. */
export const PAGE_FEATURES = 'LangAttributeAwareFormControlUI';
