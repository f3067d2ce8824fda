import { settings } from '#/core/config/settings';
import { imagePicker } from '#/platform/imagePicker';
import type { Photo } from '#/platform/imagePicker/types';
import { images } from '#/platform/images';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { ImageButton, type ImageButtonProps } from './ImageButton';

export interface PickedImage {
  /** The image as a JPEG data URL. */
  fileData: string;
  path: null;
}

export interface ImageFilePickerProps extends Omit<ImageButtonProps, 'onPress'> {
  onPress?: () => void;
  onPickedCb?: (image: PickedImage) => void;
  onErrorCb?: (error: unknown) => void;
  imagePickerTitle?: string;
  /** A larger image is scaled down to this many pixels on its longer side. */
  maxSide?: number;
}

const DEFAULT_IMAGE_URI = `${settings.assetUrl}/spatial-notes/icons/add_image2.png`;

async function scaleDown(image: Photo, maxSide: number): Promise<Photo> {
  const { uri, width, height } = image;
  const scale = maxSide / Math.max(width, height);
  if (!(scale < 1)) return image;
  const size = { width: width * scale, height: height * scale };
  return { uri: await images.crop(uri, { x: 0, y: 0, width, height }, size), ...size };
}

const PRESET = {
  button: {
    width: Constants.filePickerSize,
    height: Constants.filePickerSize,
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.darkGrayishBlue,
  },
  image: { width: Constants.smallIconSize, opacity: Constants.iconOpacity, alignSelf: 'center' },
} as const;

/** A button that takes a photo or picks an image. */
export function ImageFilePicker({
  preset = PRESET,
  source = DEFAULT_IMAGE_URI,
  onPress,
  onPickedCb,
  onErrorCb,
  imagePickerTitle = 'Pick an image',
  altText = imagePickerTitle,
  maxSide = Number.POSITIVE_INFINITY,
  ...other
}: ImageFilePickerProps) {
  const pick = async () => {
    onPress?.();
    let fileData: string;
    try {
      const picked = await imagePicker.pick(imagePickerTitle);
      if (!picked) return;
      fileData = `data:image/jpeg;base64,${await imagePicker.readJpeg(await scaleDown(picked, maxSide))}`;
    } catch (error) {
      onErrorCb?.(error);
      return;
    }
    onPickedCb?.({ fileData, path: null });
  };
  return <ImageButton preset={preset} source={source} altText={altText} {...other} onPress={pick} />;
}
