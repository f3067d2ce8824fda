/*
 * Produces building and landscape surfaces from colours and a few sizes in metres. Most functions
 * describe a single texel, its colour and height at a point, and hand that description to the
 * tiling helper, which stores the finished surface under a key made from the arguments. Patterns
 * are laid out in cells whose wrapped column and row seed the random choices, so a cell cut by the
 * tile's edge looks the same on both sides. The leaf is the exception: it is evaluated on demand
 * and neither tiled nor cached.
 */
import { clamp, fbm, hash, mix, noise, smoothstep } from './noise';
import { blend, type Colour, colour, type Surface, scale, type TexelFunction, tile } from './Surface';

/**
 * The side of the repeating square in metres. With 512 pixels a texel covers about 4 mm. Unit
 * sizes should divide this length evenly, or the pattern breaks at the seam.
 */
const SIDE = 2;
const PIXELS = 512;

/**
 * Lives as long as the module and is never emptied. Callers with equal arguments receive the same
 * object.
 */
const cache = new Map<string, Surface>();
/** Caches materials, since several places share them. */
function cached(key: string, create: () => Surface): Surface {
  let surface = cache.get(key);
  if (!surface) {
    surface = create();
    cache.set(key, surface);
  }
  return surface;
}
/**
 * The key holds neither the relief nor the pixel count, so these must stay fixed for a given
 * material name.
 */
const tiledMaterial = (key: unknown[], evaluate: TexelFunction, relief = 1, metres = SIDE, pixels = PIXELS) =>
  cached(JSON.stringify([...key, metres]), () => tile(metres, pixels, evaluate, relief));

/** Hand-applied lime plaster, with mottling, trowel marks and faint stains. */
export function plaster(hex: string, rough = 1): Surface {
  const base = colour(hex);
  return tiledMaterial(['plaster', hex, rough], (x, y) => {
    // The trailing arguments of the noise calls equal the span that the coordinate covers across
    // the 2 m tile: 1.5 × 2 = 3 here, 14 × 2 = 28 below. Change a frequency and its span together,
    // or the noise will not meet at the seam. The other tiled materials follow the same rule.
    const broad = fbm(x * 1.5, y * 1.5, 3, 4, 3) - 0.5;
    const fine = fbm(x * 14, y * 14, 5, 3, 28) - 0.5;
    const trowel = noise(x * 3 + broad * 2, y * 12, 9, 6, 24) - 0.5;
    // The second colour loses mostly blue, which makes it warmer. Where `broad` is 0 it has a
    // weight of 0.3.
    const warm = blend(base, [base[0] * 1.04, base[1] * 0.94, base[2] * 0.82], clamp(broad * 2 + 0.3));
    return {
      colour: scale(warm, 1 + rough * (0.34 * broad + 0.14 * fine + 0.06 * trowel)),
      height: rough * (0.004 * fine + 0.003 * trowel + 0.004 * broad),
    };
  });
}

/** Running bond bricks with recessed mortar. */
export function brick(hexes: string[], mortar = '#b9ab97', unitWidth = 0.25, unitHeight = 1 / 12): Surface {
  const colours = hexes.map(colour);
  const joint = colour(mortar);
  return tiledMaterial(['brick', hexes, mortar, unitWidth, unitHeight], (x, y) => {
    // The defaults give 24 rows of 8 bricks. The number of rows should be even, because odd rows
    // are shifted by half a brick and the top row has to fit the bottom one.
    const rows = Math.round(SIDE / unitHeight);
    const columns = Math.round(SIDE / unitWidth);
    const row = Math.floor(y / unitHeight) % rows;
    const along = x / unitWidth + (row % 2) * 0.5;
    // Wraps the brick that the right edge cuts in a shifted row to column 0, so both halves share
    // their colour and tone.
    const column = ((Math.floor(along) % columns) + columns) % columns;
    const wobble = 0.003 * (noise(x * 20, y * 20, 4, 40) - 0.5);
    const dx = (along - Math.floor(along)) * unitWidth;
    const dy = y - Math.floor(y / unitHeight) * unitHeight;
    // The distance in metres to the nearest side of the brick, made slightly uneven. Below 4 mm
    // there is mortar, above 9 mm the full face, and a slope in between.
    const edge = Math.min(dx, unitWidth - dx, dy, unitHeight - dy) + wobble;
    const body = smoothstep(0.004, 0.009, edge);
    const pick = colours[Math.floor(hash(row, column, 5) * colours.length)] as Colour;
    const grain = fbm(x * 24, y * 24, 8, 3, 48) - 0.5;
    const face = scale(pick, 0.82 + 0.36 * hash(row, column, 7) + 0.55 * grain);
    const sand = scale(joint, 0.85 + 0.5 * (fbm(x * 40, y * 40, 2, 2, 80) - 0.3));
    return { colour: blend(sand, face, body), height: 0.007 * body + 0.004 * grain * body };
  });
}

/** Cut stone in courses of equal height, with staggered joints. */
export function ashlar(hex: string, unitHeight = 0.25, unitLength = 0.5, joint = 0.006): Surface {
  const base = colour(hex);
  return tiledMaterial(['ashlar', hex, unitHeight, unitLength, joint], (x, y) => {
    const rows = Math.round(SIDE / unitHeight);
    const columns = Math.round(SIDE / unitLength);
    const row = Math.floor(y / unitHeight) % rows;
    // Each row slides by its own random amount. The shift does not disturb the seam, because a row
    // still advances by a whole number of stones across the tile.
    const along = x / unitLength + hash(row, 3) * columns;
    const column = Math.floor(along) % columns;
    const dx = (along - Math.floor(along)) * unitLength;
    const dy = y - Math.floor(y / unitHeight) * unitHeight;
    const wobble = 0.006 * (fbm(x * 8, y * 8, 4, 3, 16) - 0.5);
    const edge = Math.min(dx, unitLength - dx, dy, unitHeight - dy) + wobble;
    const body = smoothstep(joint * 0.4, joint * 1.6, edge);
    const grain = fbm(x * 10, y * 10, 8, 5, 20) - 0.5;
    const tone = 0.86 + 0.26 * hash(row, column, 7);
    const warm: Colour = [base[0] * 1.05, base[1] * 0.97, base[2] * 0.85];
    const face = scale(blend(base, warm, hash(row, column, 2)), tone + 0.5 * grain);
    // The joint has no colour of its own: it is the stone's face darkened to 42%.
    return { colour: scale(face, mix(0.42, 1, body)), height: 0.008 * body + 0.009 * grain };
  });
}

/** Rounded stones of varying tone, with `soil` between them. */
export function cobbles(hexes: string[], soil: string, across = 0.125, round = 1): Surface {
  const colours = hexes.map(colour);
  const gap = colour(soil);
  const cells = Math.round(SIDE / across);
  return tiledMaterial(['cobbles', hexes, soil, across, round], (x, y) => {
    const [px, py] = [x / across, y / across];
    const [cx, cy] = [Math.floor(px), Math.floor(py)];
    // The start values exceed any distance possible within the nine cells searched, so the first
    // stones found always replace them.
    let [first, second, nearest] = [9, 9, 0];
    for (let j = -1; j <= 1; j++) {
      for (let i = -1; i <= 1; i++) {
        // The wrapped cell seeds the hash while the unwrapped one gives the position. Stones near
        // an edge thus match those across the seam and still lie at the right distance.
        const column = (cx + i + cells) % cells;
        const row = (cy + j + cells) % cells;
        const dx = cx + i + 0.5 + 0.62 * (hash(column, row, 1) - 0.5) - px;
        const dy = cy + j + 0.5 + 0.62 * (hash(column, row, 2) - 0.5) - py;
        const distance = Math.hypot(dx, dy);
        if (distance < first) {
          second = first;
          first = distance;
          nearest = row * cells + column;
        } else if (distance < second) second = distance;
      }
    }
    // Half the difference between the distances to the two nearest stones, in cell units. It is 0
    // on the border between them and grows towards a centre.
    const edge = (second - first) * 0.5;
    const body = smoothstep(0.03, 0.12, edge);
    const grain = fbm(x * 16, y * 16, 8, 4, 32) - 0.5;
    const pick = colours[Math.floor(hash(nearest, 5) * colours.length)] as Colour;
    const face = scale(pick, 0.75 + 0.5 * hash(nearest, 7) + 0.5 * grain);
    // The square root rises steeply at the rim and flattens towards the top. An edge value of 0.1
    // gives a dome of 0.57, which is about 11 mm for stones 12.5 cm across.
    const dome = Math.sqrt(clamp(edge * 3.2));
    return {
      colour: blend(scale(gap, 0.7 + 0.7 * (grain + 0.5)), face, body),
      height: across * 0.16 * round * dome + 0.004 * grain,
    };
  });
}

const grainOf = (x: number, y: number, seed: number, length: number) => {
  // Shifts the rings sideways so that they wander along the board. Without it they would be
  // straight stripes about 9 cm apart.
  const bend = fbm(x * 1, y * 3, seed, 2, length, length * 3) * 1.6;
  const rings = Math.sin((y * 34 + bend * 9 + hash(seed) * 9) * 2);
  // The frequency is 30 times higher across the grain than along it, which draws the noise out
  // into long fibres.
  const fibre = fbm(x * 3, y * 90, seed + 3, 3, length * 3, length * 90) - 0.5;
  return { rings, fibre };
};

/** Planed wood; the grain runs along x. */
export function wood(hex: string, contrast = 1): Surface {
  const base = colour(hex);
  return tiledMaterial(['wood', hex, contrast], (x, y) => {
    const { rings, fibre } = grainOf(x, y, 11, SIDE);
    const tone = 1 + contrast * (0.1 * rings + 0.42 * fibre + 0.3 * (fbm(x, y * 2, 4, 3, 2, 4) - 0.5));
    return { colour: scale(base, tone), height: 0.0018 * fibre };
  });
}

/** Parallel boards along x, each with its own tone and grain. */
export function boards(hexes: string[], unitWidth = 0.125, unitLength = 2, gap = 0.0035): Surface {
  const colours = hexes.map(colour);
  return tiledMaterial(['boards', hexes, unitWidth, unitLength, gap], (x, y) => {
    const rows = Math.round(SIDE / unitWidth);
    const row = Math.floor(y / unitWidth) % rows;
    const shift = hash(row, 8) * SIDE;
    // The number of boards laid end to end in a row: 1 with the default length, 4 with a length of
    // 0.5.
    const ends = Math.max(1, Math.round(SIDE / unitLength));
    const along = ((x + shift) / unitLength) % ends;
    // Numbers the boards, which seeds their colour, tone and grain. Up to seven boards per row
    // keep distinct numbers; beyond that they would run into the next row's.
    const board = row * 7 + Math.floor(along);
    const dx = (along - Math.floor(along)) * unitLength;
    const dy = y - Math.floor(y / unitWidth) * unitWidth;
    const { rings, fibre } = grainOf(x, y, 30 + board, SIDE);
    const edge = Math.min(dy, unitWidth - dy, dx, unitLength - dx);
    const body = smoothstep(gap * 0.4, gap * 1.4, edge);
    const pick = colours[Math.floor(hash(board, 2) * colours.length)] as Colour;
    const tone = 0.86 + 0.26 * hash(board, 4) + 0.08 * rings + 0.4 * fibre;
    return { colour: scale(pick, tone * mix(0.2, 1, body)), height: 0.004 * body + 0.001 * fibre };
  });
}

/** Square tiles. `pattern` returns the colour at a point (0..1) of the tile in a given column and row. */
export function tiles(
  key: string,
  tileSize: number,
  grout: string,
  pattern: (x: number, y: number, column: number, row: number) => Colour,
  joint = 0.004,
): Surface {
  // `key` stands for `pattern` in the cache, since a function cannot be part of the JSON key. Two
  // patterns under one key would both return the surface that was made first.
  const line = colour(grout);
  const cells = Math.round(SIDE / tileSize);
  return tiledMaterial(['tiles', key, tileSize, grout], (x, y) => {
    const column = Math.floor(x / tileSize) % cells;
    const row = Math.floor(y / tileSize) % cells;
    const [u, v] = [x / tileSize - Math.floor(x / tileSize), y / tileSize - Math.floor(y / tileSize)];
    // Scaled back to metres, so the joint keeps its width whatever the tile size.
    const edge = Math.min(u, 1 - u, v, 1 - v) * tileSize;
    const body = smoothstep(joint * 0.5, joint, edge);
    const grain = fbm(x * 9, y * 9, 8, 4, 18) - 0.5;
    const face = scale(pattern(u, v, column, row), 0.92 + 0.16 * hash(column, row, 4) + 0.3 * grain);
    return {
      colour: blend(scale(line, 0.8 + grain), face, body),
      height: 0.003 * body + 0.0012 * grain + 0.002 * smoothstep(joint, joint * 4, edge),
    };
  });
}

/** Woven cloth. */
export function cloth(hex: string, thread = 0.008): Surface {
  const base = colour(hex);
  return tiledMaterial(
    ['cloth', hex, thread],
    (x, y) => {
      // The absolute sine falls to 0 at each multiple of `thread`, so one bump spans one thread.
      // At 8 mm, 125 threads fit the tile exactly.
      const [u, v] = [(x / thread) * Math.PI, (y / thread) * Math.PI];
      const weave = Math.abs(Math.sin(u)) * Math.abs(Math.sin(v));
      const fold = fbm(x * 6, y * 6, 3, 3, 6) - 0.5;
      return { colour: scale(base, 0.78 + 0.3 * weave + 0.3 * fold), height: 0.0016 * weave + 0.004 * fold };
    },
    1,
    1,
  );
}

/** Worn metal: dull, with scuffs and darker patches. */
export function metal(hex: string, worn = 0.4): Surface {
  const base = colour(hex);
  const rust = colour('#7a4a2c');
  return tiledMaterial(['metal', hex, worn], (x, y) => {
    const patch = fbm(x * 5, y * 5, 6, 5, 10);
    const brushed = noise(x * 4, y * 120, 2, 8, 240) - 0.5;
    const tone = 0.85 + 0.5 * (patch - 0.5) + 0.14 * brushed;
    return {
      colour: blend(scale(base, tone), rust, worn * smoothstep(0.56, 0.72, patch)),
      height: 0.0008 * brushed + 0.002 * patch,
    };
  });
}

/** Gravel, soil or sand: many small grains of the given colours. */
export function grit(hexes: string[], size = 0.02): Surface {
  // Reuses the cobbles at a small scale, with the first colour also serving as the soil between
  // the grains.
  return cobbles(hexes, hexes[0] as string, size, 0.8);
}

/** Grass or moss seen from above. */
export function turf(hexes: string[]): Surface {
  // Needs at least three colours: the first two alternate in broad patches, and the third tints
  // the blades by up to 70%.
  const colours = hexes.map(colour);
  return tiledMaterial(['turf', hexes], (x, y) => {
    const patch = fbm(x * 2, y * 2, 6, 4, 4);
    const blade = fbm(x * 34, y * 34, 3, 3, 68);
    const other = fbm(x * 11, y * 11, 5, 3, 22);
    const pick = blend(colours[0] as Colour, colours[1] as Colour, smoothstep(0.3, 0.7, patch));
    return {
      colour: scale(
        blend(pick, colours[2] as Colour, smoothstep(0.5, 0.8, blade) * 0.7),
        0.3 + 0.8 * blade + 0.6 * other,
      ),
      height: 0.012 * blade + 0.03 * other,
    };
  });
}

/** Dense overlapping leaves, for hedges and trees seen from a distance. */
export function foliage(hexes: string[], shade: string, size = 0.1): Surface {
  const colours = hexes.map(colour);
  const dark = colour(shade);
  // Cells are smaller than a leaf, so that leaves overlap: a size of 0.1 gives 32 cells of 6.25
  // cm.
  const cells = Math.round((SIDE / size) * 1.6);
  const cell = SIDE / cells;
  return tiledMaterial(['foliage', hexes, shade, size], (x, y) => {
    const [column, row] = [Math.floor(x / cell), Math.floor(y / cell)];
    let [top, tone, rise] = [0, dark, 0];
    for (let j = -2; j <= 2; j++) {
      for (let i = -2; i <= 2; i++) {
        const [a, b] = [(column + i + cells) % cells, (row + j + cells) % cells];
        const level = hash(a, b, 1);
        // Each cell holds one leaf with a random level, and the highest leaf covering the point
        // wins. Points that no leaf covers keep the shade colour and height 0.
        if (level <= top) continue;
        const turn = hash(a, b, 2) * Math.PI * 2;
        const dx = x - (column + i + hash(a, b, 3)) * cell;
        const dy = y - (row + j + hash(a, b, 4)) * cell;
        const along = (dx * Math.cos(turn) + dy * Math.sin(turn)) / (size * 0.62);
        const across = (dy * Math.cos(turn) - dx * Math.sin(turn)) / (size * 0.27);
        // The outline narrows from full width in the middle to a point at both ends. Anything
        // beyond it does not belong to the leaf.
        const width = 1 - Math.abs(along) ** 1.7;
        if (width <= 0 || Math.abs(across) > width) continue;
        top = level;
        const pick = colours[Math.floor(hash(a, b, 5) * colours.length)] as Colour;
        // One half of the leaf is lighter (1.08) than the other (0.68). The two meet at the middle
        // line, which makes it look folded.
        const side = 0.88 + 0.2 * Math.sign(across) * smoothstep(0, 0.12, Math.abs(across));
        tone = scale(pick, (0.3 + 0.95 * level) * side * (0.9 + 0.25 * along));
        rise = 0.02 * level;
      }
    }
    return { colour: tone, height: rise };
  });
}

/** A leaf with its rib and a lighter rim. */
export function leaf(hex: string, rib = '#c8d49a'): Surface {
  const base = colour(hex);
  const light = colour(rib);
  return {
    mean: base,
    // Fills the caller's array with five numbers: the colour first, then two zeros, as no height
    // is computed here.
    sample(x, y, out) {
      const tone = 0.8 + 0.4 * noise(x * 30, y * 30, 2);
      const rim = 0.16 * noise(x * 90, y * 20, 4);
      for (let i = 0; i < 3; i++) out[i] = (base[i] as number) * tone + (light[i] as number) * rim * 0.4;
      out[3] = 0;
      out[4] = 0;
    },
  };
}

/** Half-round roof tiles in rows that overlap; the rows run along x. */
export function pantiles(hexes: string[]): Surface {
  const colours = hexes.map(colour);
  return tiledMaterial(
    ['pantiles', hexes],
    (x, y) => {
      const [unitWidth, unitHeight] = [0.2, 0.25];
      // The 10 columns and 8 rows follow from the 2 m tile and the unit sizes above, and have to
      // change with them.
      const column = Math.floor(x / unitWidth) % 10;
      const row = Math.floor(y / unitHeight) % 8;
      const [u, v] = [x / unitWidth - Math.floor(x / unitWidth), y / unitHeight - Math.floor(y / unitHeight)];
      const round = Math.sin(u * Math.PI);
      const pick = colours[Math.floor(hash(column, row, 3) * colours.length)] as Colour;
      const grain = fbm(x * 12, y * 12, 8, 4, 24) - 0.5;
      const tone = (0.45 + 0.6 * round) * (0.8 + 0.4 * hash(column, row, 5) + 0.6 * grain);
      return {
        colour: scale(pick, tone * mix(0.5, 1, smoothstep(0, 0.12, v))),
        height: 0.05 * round + 0.02 * (1 - v),
      };
    },
    0.5,
  );
}

/** Calm water: the deep colour, with the sky reflected in its ripples. */
export function water(deep: string, sky: string, waves = 1): Surface {
  // Here `unitHeight` holds the sky colour, not a length.
  const [low, unitHeight] = [colour(deep), colour(sky)];
  return tiledMaterial(['water', deep, sky, waves], (x, y) => {
    const bend = fbm(x * 1.5, y * 1.5, 4, 3, 3) * 2;
    // The noise runs three times faster along y than along x, so ripples stretch along x, and
    // `bend` keeps them from being straight.
    const a = noise(x * 3 + bend, y * 9, 2, 6, 18);
    const b = noise(x * 7 + bend, y * 20, 6, 14, 40);
    const wave = 0.65 * a + 0.35 * b;
    const glint = smoothstep(0.72, 0.86, wave) * waves;
    return {
      colour: blend(low, unitHeight, clamp(0.18 + 0.75 * smoothstep(0.3, 0.8, wave) + glint * 0.6)),
      height: 0.004 * wave,
    };
  });
}
