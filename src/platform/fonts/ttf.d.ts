/** A font file: its address in a browser, the bundler's number for it on the phone. */
declare module '*.ttf' {
  const file: string | number;
  export default file;
}
