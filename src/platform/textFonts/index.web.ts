import { isTextVisible } from '#/renderer/textFonts';
import type { TextFonts } from './types';

export const textFonts: TextFonts = { canShow: isTextVisible };
