import { type ReactNode, useContext, useState } from 'react';
import { messageOf } from '#/core/messageOf';
import { imagePicker } from '#/platform/imagePicker';
import type { Photo } from '#/platform/imagePicker/types';
import { images } from '#/platform/images';
import type { ImageSize } from '#/platform/images/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { useStableCallback } from '#/ui/useStableCallback';
import { VeskContext } from '../services/VeskContext';
import type { CropRegion } from './cropRegion';
import { ImageCropper } from './ImageCropper';
import { uploadImage } from './uploadImage';

const log = new ChannelLogger('UploadImage');

export interface UploadImageOptions {
  /** Called with the asset's key, or "" if the upload failed. */
  onImageUpload(key: string): void;
  /** The image could not be scaled or read, so nothing was uploaded. */
  onImageError?(error: unknown): void;
  imageCameraParams?: { useFrontCamera?: boolean };
  imageCropperParams?: { cropperCircleOverlay?: boolean };
  finalImageSize: ImageSize;
}

export interface ImageUpload {
  /** Both resolve once the crop is accepted or the user cancels, and reject if access is denied. */
  openCamera(): Promise<void>;
  openLibrary(): Promise<void>;
  uploadingImage: boolean;
}

interface Crop {
  image: Photo;
  finish(region?: CropRegion): void;
}

/** Picks a photo, lets the user crop it, and uploads it. The caller renders `cropper`. */
export function useUploadImage(options: UploadImageOptions): ImageUpload & { cropper: ReactNode } {
  const { imageCameraParams, imageCropperParams, finalImageSize } = options;
  const { client } = useContext(VeskContext).halcyra;
  const onImageUpload = useStableCallback(options.onImageUpload);
  const [crop, setCrop] = useState<Crop>();
  const [uploadingImage, setUploadingImage] = useState(false);

  async function upload(image: Photo, { x, y, side }: CropRegion) {
    setUploadingImage(true);
    try {
      const scaled = await images.crop(image.uri, { x, y, width: side, height: side }, finalImageSize);
      onImageUpload(await uploadImage(client, await images.readBase64(scaled)));
    } catch (error) {
      log.error(`Failed to scale the image: ${messageOf(error)}`);
      options.onImageError?.(error);
    } finally {
      setUploadingImage(false);
    }
  }

  async function cropAndUpload(picked: Promise<Photo | undefined>) {
    const image = await picked;
    if (!image) return;
    const region = await new Promise<CropRegion | undefined>((finish) => setCrop({ image, finish }));
    setCrop(undefined);
    if (region) void upload(image, region);
  }

  return {
    openCamera: () =>
      cropAndUpload(imagePicker.takePhoto(imageCameraParams?.useFrontCamera ? 'front' : 'back')),
    openLibrary: () => cropAndUpload(imagePicker.choosePhoto()),
    uploadingImage,
    cropper: crop && (
      <ImageCropper
        key={crop.image.uri}
        image={crop.image}
        isCircular={imageCropperParams?.cropperCircleOverlay}
        onAccept={crop.finish}
        onCancel={() => crop.finish()}
      />
    ),
  };
}
