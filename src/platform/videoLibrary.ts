/** What the app needs of the library, so that only this is downloaded. */
export {
  AppendOnlyStreamTarget,
  BlobSource,
  Conversion,
  getFirstEncodableVideoCodec,
  Input,
  MediaStreamVideoTrackSource,
  Mp4OutputFormat,
  Output,
  Quality,
  WEBM,
} from 'mediabunny';
