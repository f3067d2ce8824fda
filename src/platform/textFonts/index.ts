import type { TextFonts } from './types';

export const textFonts: TextFonts = { canShow: (text) => text.trim() !== '' };
