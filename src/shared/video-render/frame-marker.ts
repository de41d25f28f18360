// The rows under a drawn picture whose colour says which frame it is. The page paints them; whoever takes a picture of
// the page reads them, so that no picture is ever taken for the wrong frame.

/** How many rows the marker has. */
export const MARKER_ROWS = 4;

/** The marker's blue, which no other colour of the strip has. */
const MARKER_TAG = 90;

/** Where the marker is read, counted from the picture's lower left corner. */
export const MARKER_AT = { x: 2, y: 1 };

const NUMBERS = 65_536;

/** Red, green and blue. */
export function markerColour(frame: number): [red: number, green: number, blue: number] {
  return [frame % 256, Math.floor(frame / 256) % 256, MARKER_TAG];
}

/** Frame numbers beyond 65,535 begin again at 0. */
export function isMarkedAs(frame: number, red: number, green: number, blue: number): boolean {
  return blue === MARKER_TAG && red + 256 * green === frame % NUMBERS;
}
