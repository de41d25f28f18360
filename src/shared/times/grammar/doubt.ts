/**
 * How far words can be trusted to speak of a time. A "word" such as "Friday" needs another one beside it, or a place
 * where times stand. A "number" needs the first, or the place right beside a request.
 */
export type Doubt = 'none' | 'word' | 'number';
