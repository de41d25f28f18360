import { Slot } from '../../../../shared/basics/slot.ts';

/** The seed colour of the user's brand kit, which belongs to the video features. */
export const brandColour = new Slot<() => string | null | undefined>('brandColour');
