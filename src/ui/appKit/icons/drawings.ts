/** Icon paths on a 24x24 grid. */
export interface Drawing {
  /** Stroked path. */
  line?: string;
  /** Filled and stroked path. */
  solid?: string;
}

const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0z`;

const box = (x: number, y: number, w: number, h: number, r: number) =>
  `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}z`;

/** A dot slightly larger than the stroke width. */
const dot = (x: number, y: number) => circle(x, y, 0.4);

const ROUND = circle(12, 12, 9);
const LENS = `${circle(10.5, 10.5, 7)}M20.5 20.5l-5-5`;
const HEART = 'M12 20.2l-7.6-7.7a4.95 4.95 0 0 1 7-7l.6.6.6-.6a4.95 4.95 0 0 1 7 7z';
const BELL = 'M12 3a6 6 0 0 0-6 6c0 4.8-1.2 6.6-3 8.2h18c-1.8-1.6-3-3.4-3-8.2a6 6 0 0 0-6-6z';
const CLAPPER = 'M10 20.8a2.6 2.6 0 0 0 4 0';
const SHEET = 'M14 20.5H6.5a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3h11a3 3 0 0 1 3 3V14z';
const FOLD = 'M14 20.5V17a3 3 0 0 1 3-3h3.5';
const GEAR = gear(8, 9.4, 7);

/** A gear outline between two radii. */
function gear(teeth: number, outer: number, inner: number): string {
  const points: string[] = [];
  const step = (2 * Math.PI) / teeth;
  const at = (angle: number, r: number) =>
    `${(12 + r * Math.sin(angle)).toFixed(2)} ${(12 - r * Math.cos(angle)).toFixed(2)}`;
  for (let i = 0; i < teeth; i++) {
    const middle = i * step;
    points.push(
      at(middle - step * 0.3, inner),
      at(middle - step * 0.17, outer),
      at(middle + step * 0.17, outer),
      at(middle + step * 0.3, inner),
    );
  }
  return `M${points.join('L')}z`;
}

/** Icon paths by name. */
export const drawings = {
  'add-new': { line: `${ROUND}M12 8v8M8 12h8` },
  add: { line: 'M12 4v16M4 12h16' },
  back: { line: 'M16 4l-8 8 8 8' },
  'bell-solid': { solid: BELL, line: CLAPPER },
  bell: { line: BELL + CLAPPER },
  bulb: { line: 'M9 17.2c0-2.4-3.5-3.4-3.5-7.7a6.5 6.5 0 0 1 13 0c0 4.3-3.5 5.3-3.5 7.7zM10 21h4' },
  'camera-path': {
    line: `${circle(5.5, 18.5, 2.5)}${circle(18.5, 5.5, 2.5)}M8 18.5h6.7a3.25 3.25 0 0 0 0-6.5H9.3a3.25 3.25 0 0 1 0-6.5H16`,
  },
  'check-14': { line: 'M3.5 12.5l5.5 5.5L20.5 6' },
  close: { line: 'M4.5 4.5l15 15M19.5 4.5l-15 15' },
  brightness: {
    line: `${circle(12, 12, 4.2)}M12 2.5v2M12 19.5v2M2.5 12h2M19.5 12h2M5.3 5.3l1.4 1.4M17.3 17.3l1.4 1.4M5.3 18.7l1.4-1.4M17.3 6.7l1.4-1.4`,
  },
  cloud: { line: 'M7 19a4.8 4.8 0 0 1-.6-9.56 6 6 0 0 1 11.5-.4A5 5 0 0 1 17 19z' },
  collapse: { line: 'M20.5 3.5L14 10M14 4.5V10h5.5M3.5 20.5L10 14M4.5 14H10v5.5' },
  comment: {
    line: 'M12 3.8c5 0 9 3.4 9 7.7s-4 7.7-9 7.7c-1.2 0-2.3-.2-3.4-.5L4 20.4l1.2-3.9A7 7 0 0 1 3 11.5c0-4.3 4-7.7 9-7.7z',
  },
  'copy-link': {
    line: 'M9.2 14.8l5.6-5.6M11 6.8l2.3-2.3a4.4 4.4 0 0 1 6.2 6.2L17.2 13M13 17.2l-2.3 2.3a4.4 4.4 0 0 1-6.2-6.2L6.8 11',
  },
  delete: {
    line: 'M3.5 6.5h17M8.5 6.2V5a2 2 0 0 1 2-2h3a2 2 0 0 1 2 2v1.2M5.8 6.5l.8 11.7A3 3 0 0 0 9.6 21h4.8a3 3 0 0 0 3-2.8l.8-11.7M10 11v5.5M14 11v5.5',
  },
  dots: { solid: circle(4.5, 12, 1) + circle(12, 12, 1) + circle(19.5, 12, 1) },
  download: { line: 'M12 3.5v12M6.5 10.5l5.5 5.5 5.5-5.5M3.5 20.5h17' },
  'edit-info': { line: 'M16 3.8L20.2 8 8.5 19.7l-5 .8.8-5zM13 6.8L17.2 11' },
  email: { line: `${box(3, 4.5, 18, 15, 3)}M3.8 7.5l8.2 6 8.2-6` },
  enterVR: {
    line: 'M5.5 6.5h13a3 3 0 0 1 3 3v5a3 3 0 0 1-3 3h-2.2a2.5 2.5 0 0 1-2.1-1.2l-.7-1.1a1.8 1.8 0 0 0-3 0l-.7 1.1a2.5 2.5 0 0 1-2.1 1.2H5.5a3 3 0 0 1-3-3v-5a3 3 0 0 1 3-3zM7 11h2M15 11h2',
  },
  expand: { line: 'M14 10l6.5-6.5M15 3.5h5.5V9M10 14l-6.5 6.5M3.5 15v5.5H9' },
  explored: { line: `${ROUND}M16 8l-2.3 5.7L8 16l2.3-5.7z` },
  flag: { line: 'M5 21V4c4.5-2.2 8 2.2 14.5 0v10c-6.5 2.2-10-2.2-14.5 0' },
  forward: { line: 'M8 4l8 8-8 8' },
  grid: {
    line:
      box(3.5, 3.5, 6.5, 6.5, 1.8) +
      box(14, 3.5, 6.5, 6.5, 1.8) +
      box(3.5, 14, 6.5, 6.5, 1.8) +
      box(14, 14, 6.5, 6.5, 1.8),
  },
  hashtag: { line: 'M9.8 3.5l-2.6 17M16.8 3.5l-2.6 17M4.5 8.7h16M3.5 15.3h16' },
  help: { line: `${ROUND}M9.4 9.5a2.7 2.7 0 1 1 4.2 2.3c-1 .7-1.6 1.2-1.6 2.2`, solid: dot(12, 16.7) },
  home: { line: 'M3 11.2l9-7.7 9 7.7M5.5 9.5V17.5a3 3 0 0 0 3 3h7a3 3 0 0 0 3-3V9.5M12 20.5v-5' },
  hourglass: {
    line: 'M5 3h14M5 21h14M7 3v3.5a3 3 0 0 0 1.1 2.3L12 12l3.9-3.2A3 3 0 0 0 17 6.5V3M7 21v-3.5a3 3 0 0 1 1.1-2.3L12 12l3.9 3.2a3 3 0 0 1 1.1 2.3V21',
  },
  images: {
    line: `${box(3, 7, 14, 14, 3)}M7.5 3h9.5a4 4 0 0 1 4 4v9.5M3.5 18l3.7-3.7a2 2 0 0 1 2.8 0l5.8 5.8`,
    solid: dot(12.7, 11.3),
  },
  info: { line: `${ROUND}M12 11.5v5`, solid: dot(12, 7.7) },
  'invite-friends': { line: `${circle(9.5, 8, 4)}M2.5 20c.5-4 3.2-6 7-6s6.5 2 7 6M19 6.5v6M16 9.5h6` },
  layer: { line: 'M12 3l9 4.8-9 4.8-9-4.8zM3 12.2l9 4.8 9-4.8M3 16.5l9 4.8 9-4.8' },
  leaderboard: {
    line: 'M9 20.5V5.5a2 2 0 0 1 2-2h2a2 2 0 0 1 2 2v15M9 10H5.5a2 2 0 0 0-2 2v8.5h17V15.5a2 2 0 0 0-2-2H15',
  },
  'left-arrow': { line: 'M20.5 12h-17M10.5 5l-7 7 7 7' },
  left: { solid: 'M16 5v14l-9-7z' },
  'like-false': { line: HEART },
  'like-true': { solid: HEART },
  list: { line: 'M9 5.5h11.5M9 12h11.5M9 18.5h11.5', solid: dot(4, 5.5) + dot(4, 12) + dot(4, 18.5) },
  'more-info': { line: `${box(3, 3, 18, 18, 4)}M12 11.5v5`, solid: dot(12, 7.7) },
  'more-menu': { line: 'M3.5 6h17M3.5 12h17M3.5 18h17' },
  'more-options': { solid: circle(12, 4.5, 1) + circle(12, 12, 1) + circle(12, 19.5, 1) },
  map: { line: 'M3.5 6.8L9 4.2l6 2.6 5.5-2.6v13L15 19.8l-6-2.6-5.5 2.6zM9 4.2v13M15 6.8v13' },
  more: { line: ROUND, solid: dot(8, 12) + dot(12, 12) + dot(16, 12) },
  'notes-back': { line: 'M18.5 4.5L11 12l7.5 7.5M5.5 4.5v15' },
  'notes-closed': { solid: SHEET, line: FOLD },
  'notes-forward': { line: 'M5.5 4.5L13 12l-7.5 7.5M18.5 4.5v15' },
  'notes-link-notes': {
    line: `${box(3, 3, 7.5, 7.5, 2)}${box(13.5, 13.5, 7.5, 7.5, 2)}M14 6.5h.5a3 3 0 0 1 3 3v.5M10 17.5h-.5a3 3 0 0 1-3-3V14`,
  },
  'notes-link-to-note': {
    line: `M11 20.5H6.5a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3h11a3 3 0 0 1 3 3V10M7.5 8.5h8M7.5 12.5h3.5M13.5 17h7M17.5 14l3 3-3 3`,
  },
  'notes-no-content': { line: SHEET + FOLD },
  'notes-opened': { line: `${SHEET}${FOLD}M7.5 8.5h9M7.5 12.5h4` },
  'notes-reorder': { line: 'M3.5 6h9M3.5 12h7M3.5 18h9M18 4v16M15 7l3-3 3 3M15 17l3 3 3-3' },
  'notes-star': {
    solid: 'M12 3.5l2.6 5.5 6 .8-4.4 4.2 1.1 6-5.3-2.9-5.3 2.9 1.1-6L3.4 9.8l6-.8z',
  },
  personal: { line: `${box(4.5, 10.5, 15, 10.5, 3)}M8 10.5V7a4 4 0 0 1 8 0v3.5M12 14.7v2` },
  phone: {
    line: 'M5.5 3.5h3l1.8 4.6-2.2 1.8a12 12 0 0 0 6 6l1.8-2.2 4.6 1.8v3a2 2 0 0 1-2 2 15 15 0 0 1-15-15 2 2 0 0 1 2-2z',
  },
  photo: {
    line: `M8.2 5.7l.9-1.3A2 2 0 0 1 10.7 3.5h2.6a2 2 0 0 1 1.6.9l.9 1.3h2.2a3 3 0 0 1 3 3V17a3 3 0 0 1-3 3H6a3 3 0 0 1-3-3V8.7a3 3 0 0 1 3-3z${circle(12, 12.6, 3.7)}`,
  },
  pin: {
    line: `M12 21.3c-4.7-4.4-7.2-8-7.2-11.3a7.2 7.2 0 0 1 14.4 0c0 3.3-2.5 6.9-7.2 11.3z${circle(12, 10, 2.5)}`,
  },
  public: { line: `${ROUND}M3 12h18M12 3c2.7 2.6 4 5.6 4 9s-1.3 6.4-4 9c-2.7-2.6-4-5.6-4-9s1.3-6.4 4-9z` },
  report: {
    line: 'M10.3 4.4L2.9 17.3A2 2 0 0 0 4.6 20.3h14.8a2 2 0 0 0 1.7-3L13.7 4.4a2 2 0 0 0-3.4 0zM12 9.5v4',
    solid: dot(12, 16.7),
  },
  right: { solid: 'M8 5v14l9-7z' },
  save: {
    line: 'M6.5 3.5h9.3l4.7 4.7v9.3a3 3 0 0 1-3 3h-11a3 3 0 0 1-3-3v-11a3 3 0 0 1 3-3zM8 3.5v5h6.5M7.5 20.5V14h9v6.5',
  },
  search: { line: LENS },
  send: { line: 'M20.5 3.5l-5.8 17-3.6-7.6-7.6-3.6zM20.5 3.5l-9.4 9.4' },
  settings: { line: GEAR + circle(12, 12, 3) },
  share: { line: 'M13.5 4l8 7.7-8 7.7v-4.6c-4.7 0-8.2 1.4-11 4.9.9-5.7 4.7-10.5 11-11.2z' },
  undo: { line: 'M8.5 4L3.5 9l5 5M3.5 9h11a5.7 5.7 0 0 1 0 11.4H8' },
  'up-arrow': { line: 'M12 20.5v-17M5 10.5l7-7 7 7' },
  user: { line: `${circle(12, 7.7, 4.2)}M4 20.7c.7-4.2 3.7-6.2 8-6.2s7.3 2 8 6.2` },
  'web-back': { line: `${ROUND}M16 12H8M11.5 8.5L8 12l3.5 3.5` },
  'web-close-panel': { line: `${box(3, 4, 18, 16, 3)}M15 4v16M7 9l3 3-3 3` },
  'web-forward': { line: `${ROUND}M8 12h8M12.5 8.5L16 12l-3.5 3.5` },
  'web-movement': {
    line: 'M12 3v18M3 12h18M9.5 5.5L12 3l2.5 2.5M9.5 18.5L12 21l2.5-2.5M5.5 9.5L3 12l2.5 2.5M18.5 9.5L21 12l-2.5 2.5',
  },
  'web-orbit-around': { line: `${circle(12, 12, 2.8)}M20.7 12a8.7 8.7 0 1 1-2.8-6.4M18.3 2v4.2h-4.2` },
  'web-page-transition': {
    line: `${box(3, 4, 8, 16, 2)}M15 4h3.5A2.5 2.5 0 0 1 21 6.5v11a2.5 2.5 0 0 1-2.5 2.5H15M14 12h3.5M15.5 9.5L18 12l-2.5 2.5`,
  },
  'web-zoom': { line: `${LENS}M10.5 7.5v6M7.5 10.5h6` },
} as const satisfies Record<string, Drawing>;
