// A wall of many names, which land in rapid order.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { applyPose, makeBox, setStyles, textOf } from '../../drawing/elements.ts';
import { breathe, easeOutBack, easeOutCubic, hashUnit, lerp, progressAt } from '../../drawing/motion.ts';
import { readable, unitsFor } from '../geometry.ts';
import { makeGhost } from '../surfaces.ts';
import { definePlaced, introStart, pointSize, type TemplateContext } from '../template.ts';
import { fittedText, matchTexts, revealWordBlock } from '../text.ts';
import { titledArea, type TitledArea } from '../titled-area.ts';

const MOST_TILES = 24;
const LANDING = 0.55;
const SMALLEST_NAME = 14;
/** A longer one may take two lines. */
const SHORT_NAME = 14;
/** Of a tile, by its width. */
const MOST_UPRIGHT = 0.62;
/** How much of a tile's width a text may have. */
const ROOM_SHARE = 0.82;
/** How much of a tile's height its texts may have. */
const FILLED = 0.9;
/** How much of a tile's height the type of a name may have, alone or above a note, on one line and on two. */
const NAME_SHARES = { alone: [0.5, 0.36], noted: [0.34, 0.26] } as const;
/** By how much fewer columns, or a second line, must enlarge the names. */
const NOTABLY = 1.15;

interface Wall {
  columns: number;
  tileWidth: number;
  tileHeight: number;
  gap: number;
  top: number;
  /** How large a name may be that is not too wide. */
  nameSize: number;
  names: Names;
}

interface Names {
  lines: number;
  /** Of the widest line, for each pixel of its type. */
  width: number;
  /** How much of a tile's height they may have. */
  share: number;
}

/** The names on one line, and on two where one of them is long. */
function readNames({ slots }: TemplateContext, area: Element): Names[] {
  const tiles = asList(slots.tiles).slice(0, MOST_TILES).map(asRecord);
  const fontSize = 100;
  const sample = makeBox(area, 't-caps el', { fontSize, whiteSpace: 'nowrap' });
  const widthOf = (words: readonly string[]) => {
    sample.textContent = words.join(' ');
    return sample.offsetWidth / fontSize;
  };
  const widths = tiles.map(({ name }) => {
    const words = textOf(name).split(' ');
    const torn = words.map((_, at) => Math.max(widthOf(words.slice(0, at)), widthOf(words.slice(at))));
    return [widthOf(words), Math.min(...torn)] as const;
  });
  sample.remove();
  const shares = NAME_SHARES[tiles.some(({ note }) => textOf(note)) ? 'noted' : 'alone'];
  const isLong = tiles.some(({ name }) => textOf(name).length > SHORT_NAME);
  return shares.slice(0, isLong ? 2 : 1).map((share, at) => ({
    lines: at + 1,
    width: Math.max(0.1, ...widths.map((width) => width[at] ?? 0)),
    share,
  }));
}

function wallWith(
  context: TemplateContext,
  { width, height }: TitledArea,
  count: number,
  columns: number,
  names: Names,
): Wall {
  const rows = Math.ceil(count / columns);
  const gap = unitsFor(context, 18, 18, 14);
  const tileWidth = (width - gap * (columns - 1)) / columns;
  const tileHeight = Math.min((height - gap * (rows - 1)) / rows, MOST_UPRIGHT * tileWidth);
  const spare = height - rows * tileHeight - gap * (rows - 1);
  const nameSize = Math.min(pointSize(context), names.share * tileHeight);
  return { columns, tileWidth, tileHeight, gap, top: Math.max(0, spare / 2), nameSize, names };
}

const noteSize = (context: TemplateContext, { nameSize }: Wall) =>
  Math.min(nameSize, readable(context, 0.62 * nameSize));

const inTile = ({ tileWidth }: Wall) => ROOM_SHARE * tileWidth;

function columnsFor({ g }: TemplateContext, count: number): number {
  if (g.o === 'landscape') return count <= 8 ? 4 : count <= 15 ? 5 : 6;
  return count <= 9 ? 3 : 4;
}

/** Names on two lines, or in fewer columns than usual, where that makes long ones notably larger. */
function wallOf(context: TemplateContext, frame: TitledArea, tiles: number): Wall {
  const count = Math.max(1, tiles);
  const usual = Math.min(count, columnsFor(context, count));
  const names = readNames(context, frame.area);
  // As many rows with fewer tiles in each leave none alone in the last one.
  const widths = Array.from({ length: usual }, (_, fewer) =>
    Math.ceil(count / Math.ceil(count / (usual - fewer))),
  );
  const walls = [...new Set(widths)].flatMap((columns) =>
    names.map((set) => wallWith(context, frame, count, columns, set)),
  );
  const size = (wall: Wall) => Math.min(wall.nameSize, inTile(wall) / wall.names.width);
  return walls.reduce((best, wall) => (size(wall) > NOTABLY * size(best) ? wall : best));
}

function makeTile(
  context: TemplateContext,
  area: Element,
  item: unknown,
  { index, count, wall }: { index: number; count: number; wall: Wall },
) {
  const { g, rtl } = context;
  const { columns, tileWidth, tileHeight, gap, top, nameSize: max, names } = wall;
  const { name, note } = asRecord(item);
  const row = Math.floor(index / columns);
  const column = index % columns;
  // The last row stands in the middle.
  const inRow = Math.min(columns, count - row * columns);
  const place = {
    x: ((rtl ? inRow - 1 - column : column) + (columns - inRow) / 2) * (tileWidth + gap),
    y: top + row * (tileHeight + gap),
  };
  const tile = makeGhost(area, 'card', 'el', {
    left: place.x,
    top: place.y,
    width: tileWidth,
    height: tileHeight,
    '--r': `${20 * g.u}px`,
  });
  setStyles(tile.content, {
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4 * g.u,
    height: '100%',
  });
  const room = inTile(wall);
  const min = SMALLEST_NAME * g.u;
  const nameSlot = `tiles.${index}.name`;
  const label = fittedText(context, tile.content, textOf(name), {
    cls: 't-caps',
    slot: nameSlot,
    width: room,
    max,
    min,
    lines: names.lines,
    align: 'center',
  });
  label.style.whiteSpace = names.lines > 1 ? 'normal' : 'nowrap';
  const noteText = textOf(note);
  const told = noteText
    ? fittedText(context, tile.content, noteText, {
        cls: 't-lbl t-muted',
        slot: `tiles.${index}.note`,
        width: room,
        max: noteSize(context, wall),
        min: 12 * g.u,
        lines: 2,
        maxH: FILLED * tileHeight - names.lines * max,
        align: 'center',
      })
    : null;
  const centre = { x: place.x + tileWidth / 2, y: place.y + tileHeight / 2 };
  return { el: tile.el, label, note: told, row, column, centre };
}

type Tile = ReturnType<typeof makeTile>;

/** The tiles' numbers in the order in which they land. */
function landingOrder(tiles: readonly Tile[], variant: string, centre: { x: number; y: number }): number[] {
  const keyOf = (tile: Tile, index: number) => {
    if (variant === 'cascade') return tile.row * 100 + tile.column;
    if (variant === 'spiral_in') return Math.hypot(tile.centre.x - centre.x, tile.centre.y - centre.y);
    return index;
  };
  const sorted = tiles
    .map((tile, index) => ({ index, key: keyOf(tile, index) }))
    .toSorted((one, other) => one.key - other.key);
  return tiles.map((_, index) => sorted.findIndex((entry) => entry.index === index));
}

export const gridWall = definePlaced('grid_wall', (context) => {
  const { slots, variant, seed } = context;
  const items = asList(slots.tiles).slice(0, MOST_TILES);
  const frame = titledArea(context);
  const { area, width, height } = frame;
  const wall = wallOf(context, frame, items.length);
  const tiles = items.map((item, index) =>
    makeTile(context, area, item, { index, count: items.length, wall }),
  );
  matchTexts(
    context,
    tiles.map(({ label }) => label),
    wall.nameSize,
  );
  matchTexts(
    context,
    tiles.flatMap(({ note }) => note ?? []),
    noteSize(context, wall),
  );

  const centre = { x: width / 2, y: height / 2 };
  const order = landingOrder(tiles, variant, centre);
  const spread = Math.min(1, 0.06 * Math.max(1, tiles.length) + 0.3);
  const settled = introStart + spread + LANDING;

  /** Where a tile comes from, and how far it is turned. */
  function origin({ centre: own }: Tile, index: number): { x: number; y: number; r: number; s: number } {
    if (variant === 'cascade') return { x: 0, y: -0.5 * height, r: 0, s: 1 };
    if (variant === 'spiral_in') return { x: centre.x - own.x, y: centre.y - own.y, r: 0, s: 0.2 };
    return {
      x: (hashUnit(seed, 3 * index) - 0.5) * 0.9 * width,
      y: (hashUnit(seed, 3 * index + 1) - 0.5) * 0.9 * height,
      r: (hashUnit(seed, 3 * index + 2) - 0.5) * 36,
      s: 0.5,
    };
  }

  return {
    at(t) {
      revealWordBlock(frame.title, t, introStart + 0.5 * spread);
      tiles.forEach((tile, index) => {
        const landing = order[index] ?? 0;
        const start = introStart + (spread * landing) / Math.max(1, tiles.length - 1);
        const progress = progressAt(t, start, LANDING);
        const bounced = easeOutBack(progress, 1.3);
        const away = 1 - (variant === 'cascade' ? bounced : easeOutCubic(progress));
        const from = origin(tile, index);
        applyPose(tile.el, {
          x: from.x * away,
          y: from.y * away,
          r: from.r * away,
          s: lerp(from.s, 1, bounced) * breathe(Math.max(0, t - settled), 0.02, 2.4, 0.45 * landing),
          o: easeOutCubic(Math.min(1, 2.2 * progress)),
        });
      });
    },
    events: () => [
      { t: introStart, type: 'sweep', gain: 0.45, dur: spread + LANDING },
      { t: settled, type: 'thunk', gain: 0.55 },
    ],
  };
});
