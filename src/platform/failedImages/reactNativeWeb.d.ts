declare module 'react-native-web/dist/modules/ImageLoader' {
  type Listener = (event?: unknown) => void;
  /** Loads the images of react-native-web. */
  const ImageLoader: {
    /** Returns the id of the request. */
    load(uri: string, onLoad: Listener, onError: Listener): number;
    abort(id: number): void;
  };
  export default ImageLoader;
}
