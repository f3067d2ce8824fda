/*
 * Turns five hand-written tutorials into entries of an asset table keyed by output path. Data
 * flows one way: the record holds a background path and an ordered list of steps per tutorial, and
 * the export at the end hands each of them to `tutorialImage` and stores the result under a PNG
 * name built from the record's key. This runs once, while the module loads.
 */
import type { Assets } from '../Asset';
import { type Tutorial, tutorialImage } from './tutorialImage';

/**
 * Has no slash at either end, so a user adds the separator, as `explore` does. The other four
 * backgrounds lie in a different folder and are written out in full.
 */
const STILLS = 'service/places/files/trailers';

/**
 * A key becomes part of the output name, so renaming one renames the asset. A step has either a
 * `gesture` placed by `at`, or an `icon` without a position. `drag` and `twoFingerDrag` also carry
 * `to`, where the movement ends; `tap` and `pinch` stay at one point. Positions are fractions
 * between 0 and 1, not pixels: the first drag of `explore` covers 0.72 - 0.25 = 0.47 of the range
 * in its first coordinate.
 */
const TUTORIALS: Record<string, Tutorial> = {
  explore: {
    background: `${STILLS}/courtyard-morning.jpg`,
    steps: [
      {
        gesture: 'drag',
        at: [0.25, 0.72],
        to: [0.72, 0.76],
        title: 'Drag to look around',
        hint: 'Mouse: left button',
      },
      { gesture: 'pinch', at: [0.27, 0.32], title: 'Pinch to move closer', hint: 'Mouse: wheel' },
      {
        gesture: 'twoFingerDrag',
        at: [0.76, 0.5],
        to: [0.76, 0.24],
        title: 'Drag with two fingers to pan',
        hint: 'Mouse: right button',
      },
      {
        icon: 'general/third_person.png',
        title: 'Switch between orbit and first person',
        hint: 'First person: walk with W A S D or the arrows',
      },
    ],
  },
  notes: {
    background: 'tools/assets/images/backgrounds/notes.jpg',
    steps: [
      {
        gesture: 'drag',
        at: [0.59, 0.91],
        to: [0.86, 0.68],
        title: 'Drag + into the space to add a note',
        hint: 'Release it over the button to cancel',
      },
      {
        gesture: 'tap',
        at: [0.647, 0.373],
        title: 'Tap a marker to open its note',
        hint: 'Then edit its title, text and images',
      },
      {
        gesture: 'drag',
        at: [0.12, 0.62],
        to: [0.36, 0.6],
        title: 'Drag to choose the viewpoint',
        hint: 'After you save, visitors fly to this view',
      },
    ],
  },
  crop: {
    background: 'tools/assets/images/backgrounds/crop.jpg',
    steps: [
      {
        gesture: 'tap',
        at: [0.19, 0.43],
        title: 'Tap the box to select it',
        hint: 'Tap again for one side, double-tap for two',
      },
      {
        gesture: 'drag',
        at: [0.78, 0.56],
        to: [0.6, 0.56],
        title: 'Drag the box or a selected side',
        hint: 'Drag beside the box to look around',
      },
      {
        gesture: 'pinch',
        at: [0.5, 0.3],
        title: 'Pinch to resize, twist to turn',
        hint: 'Mouse: right button; hold Shift to turn',
      },
      {
        gesture: 'twoFingerDrag',
        at: [0.41, 0.72],
        to: [0.41, 0.54],
        title: 'Slide two fingers to raise or lower',
        hint: 'Mouse: middle button',
      },
    ],
  },
  trailers: {
    background: 'tools/assets/images/backgrounds/trailers.jpg',
    steps: [
      {
        gesture: 'drag',
        at: [0.25, 0.42],
        to: [0.75, 0.38],
        title: 'Move the camera to a view you like',
        hint: 'Drag, pinch and pan as usual',
      },
      {
        icon: 'trailers/icons/add_frame.png',
        title: '+FRAME records the view',
        hint: 'A clip flies through two or more frames',
      },
      {
        icon: 'trailers/icons/add_clip.png',
        title: '+CLIP starts the next shot',
        hint: 'DELETE takes back the last step',
      },
      {
        icon: 'trailers/icons/play.png',
        title: 'Play to preview, then SAVE',
        hint: 'SAVE shows while the preview runs',
      },
    ],
  },
  objects: {
    background: 'tools/assets/images/backgrounds/objects.jpg',
    steps: [
      {
        gesture: 'drag',
        at: [0.38, 0.94],
        to: [0.36, 0.72],
        title: 'Drag a thumbnail into the space',
        hint: 'In AR: aim at a surface and tap',
      },
      {
        gesture: 'drag',
        at: [0.83, 0.84],
        to: [0.9, 0.64],
        title: 'Tap an object, then drag to move it',
        hint: 'Mouse: left button',
      },
      {
        gesture: 'pinch',
        at: [0.74, 0.45],
        title: 'Pinch to resize, twist to turn',
        hint: 'Mouse: Ctrl + drag, Alt + drag',
      },
      {
        gesture: 'twoFingerDrag',
        at: [0.2, 0.52],
        to: [0.2, 0.27],
        title: 'Slide two fingers to lift',
        hint: 'Mouse: Shift + drag',
      },
    ],
  },
};

/**
 * A new tutorial needs an entry above and no edit here: `explore` ends up under
 * `tutorials/tutorial_explore.png`. Record keys are unique, so no entry can overwrite another.
 */
export const tutorials: Assets = Object.fromEntries(
  Object.entries(TUTORIALS).map(([name, tutorial]) => [
    `tutorials/tutorial_${name}.png`,
    tutorialImage(tutorial),
  ]),
);
