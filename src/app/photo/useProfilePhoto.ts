import { messageOf } from '#/core/messageOf';
import { alerts } from '#/platform/alerts';
import type { AlertButton } from '#/platform/alerts/types';
import { keyboard } from '#/platform/keyboard';
import { useUploadImage } from './useUploadImage';

/** @public */
export const ACTION_INDEXES = { CANCEL: 0, LIBRARY: 1, TAKE_PHOTO: 2 } as const;

const UPLOAD_FAILED = 'Your photo did not get through. Please try again.';

/** Prompts for the photo source. The callbacks run within the press event, as a browser's file dialog requires. */
function showImageSourceActionSheet(openLibrary: () => void, openCamera: () => void): void {
  const options: AlertButton[] = [];
  options[ACTION_INDEXES.CANCEL] = { text: 'Cancel', style: 'cancel' };
  options[ACTION_INDEXES.LIBRARY] = { text: 'Choose From Library...', onPress: openLibrary };
  options[ACTION_INDEXES.TAKE_PHOTO] = { text: 'Take a Photo...', onPress: openCamera };
  alerts.show('Image Source', undefined, options);
}

interface Options {
  /** Called with the photo's key, or "" if the upload failed. */
  onImageUpload(key: string): void;
  /** Called with a message for the user; after `onImageUpload` if the upload failed. */
  onFailure(message: string): void;
}

/** The flow from "change photo" to an uploaded profile photo. The caller renders `cropper`. */
export function useProfilePhoto({ onImageUpload, onFailure }: Options) {
  const { openLibrary, openCamera, uploadingImage, cropper } = useUploadImage({
    onImageUpload(key) {
      onImageUpload(key);
      if (!key) onFailure(UPLOAD_FAILED);
    },
    onImageError: () => onFailure(UPLOAD_FAILED),
    imageCameraParams: { useFrontCamera: true },
    imageCropperParams: { cropperCircleOverlay: true },
    finalImageSize: { width: 300, height: 300 },
  });
  const withErrorHandling = (open: () => Promise<void>) => () =>
    open().catch((error) => onFailure(messageOf(error)));
  const changePhoto = () => {
    // It would come back over the cropper.
    keyboard.dismiss();
    showImageSourceActionSheet(withErrorHandling(openLibrary), withErrorHandling(openCamera));
  };
  return { changePhoto, uploadingImage, cropper };
}
