// The one field of a page that is there to dictate into. What is said lands in it also after a click beside it.

export const TAKES_DICTATION = 'data-takes-dictation';
