/** A font file: a URL on web, an asset id on native. */
declare module '*.ttf' {
  const file: string | number;
  export default file;
}
