export interface TextFonts {
  /** Whether the 3D view shows anything of a text in the font of that name. */
  canShow(text: string, font: string): boolean;
}
