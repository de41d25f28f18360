// What counts as a version of the program: 1.4.2 or 1.5.0-beta.3, with no build metadata.

export const VERSION_SHAPE = /^\d+\.\d+\.\d+(?:-[0-9A-Za-z.-]+)?$/;
