/** A picture of the app, as the platform's image views take it. */
declare module '*.png' {
  import type { ImageRequireSource } from 'react-native';

  const picture: ImageRequireSource;
  export default picture;
}
