// What happens to the files that the program keeps and the user has to know of. See file-notices.ts for the telling.
import { Emitter } from '../../../shared/basics/emitter.ts';

/** Something could not be written for want of space, or has been failing for a minute for whatever reason. */
export const unsaved = new Emitter<[why: 'full' | 'lasting']>();

/** A file that could not be used was renamed to this path. */
export const fileSetAside = new Emitter<[path: string]>();

/** The key of what is encrypted has not opened for a while. */
export const keyShut = new Emitter();
