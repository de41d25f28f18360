// What happens to the files that the program keeps and the user has to know of. See file-notices.ts for the telling.
import { Emitter } from '../../../shared/basics/emitter.ts';

/** For want of space, for a minute whatever the reason, or for good as the program ends. */
export type Unsaved = 'full' | 'lasting' | 'lost';

/** Something could not be written. */
export const unsaved = new Emitter<[why: Unsaved]>();

/** A file that could not be used was renamed to this path. */
export const fileSetAside = new Emitter<[path: string]>();

/** The key of what is encrypted has not opened for a while. */
export const keyShut = new Emitter();
