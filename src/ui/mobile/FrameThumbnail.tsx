import { RemoteImage } from '../RemoteImage';
import { type FrameInfo, getPostThumbnailStyleWithWidth } from './frameStyles';

/** Thumbnail of a decorative frame. */
export function FrameThumbnail({ width, frameInfo }: { width: number; frameInfo: FrameInfo }) {
  const { wrapper } = getPostThumbnailStyleWithWidth(width, frameInfo);
  return <RemoteImage uri={frameInfo.preview} style={wrapper} />;
}
