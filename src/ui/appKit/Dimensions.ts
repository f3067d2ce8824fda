import { screen } from '#/platform/screen';

/** The size available for layout. */
export const Dimensions = {
  get(kind: 'window' | 'screen'): { width: number; height: number } {
    const { width, height } = screen[kind]();
    return { width, height };
  },
};
