import { settings } from '#/core/config/settings';
import { imagePicker } from '#/platform/imagePicker';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { ImageButton, type ImageButtonProps } from './ImageButton';

export interface PickedImage {
  /** A data address with the picture as a JPEG. */
  fileData: string;
  path: null;
}

export interface ImageFilePickerProps extends Omit<ImageButtonProps, 'onPress'> {
  onPress?: () => void;
  onPickedCb?: (image: PickedImage) => void;
  onErrorCb?: (error: unknown) => void;
  imagePickerTitle?: string;
}

const DEFAULT_IMAGE_URI = `${settings.assetUrl}/spatial-notes/icons/add_image2.png`;

const PRESET = {
  button: {
    width: Constants.filePickerSize,
    height: Constants.filePickerSize,
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.darkGrayishBlue,
  },
  image: { width: Constants.smallIconSize, opacity: Constants.iconOpacity, alignSelf: 'center' },
} as const;

/** A button through which a picture is taken or chosen. */
export function ImageFilePicker({
  preset = PRESET,
  source = DEFAULT_IMAGE_URI,
  onPress,
  onPickedCb,
  onErrorCb,
  imagePickerTitle = 'Pick an image',
  altText = imagePickerTitle,
  ...other
}: ImageFilePickerProps) {
  const pick = async () => {
    onPress?.();
    let fileData: string;
    try {
      const picture = await imagePicker.pick(imagePickerTitle);
      if (!picture) return;
      fileData = `data:image/jpeg;base64,${await imagePicker.readJpeg(picture)}`;
    } catch (error) {
      onErrorCb?.(error);
      return;
    }
    onPickedCb?.({ fileData, path: null });
  };
  return <ImageButton preset={preset} source={source} altText={altText} {...other} onPress={pick} />;
}
