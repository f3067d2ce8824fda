import { images } from '../images';
import type { ImagePicker, Photo } from './types';

function open(camera?: 'front' | 'back'): Promise<Photo | undefined> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  if (camera) input.capture = camera === 'front' ? 'user' : 'environment';
  // Safari deletes an input outside the document while the user is still choosing.
  input.hidden = true;
  document.body.append(input);
  return new Promise<Photo | undefined>((resolve, reject) => {
    input.oncancel = () => resolve(undefined);
    input.onchange = () => {
      const file = input.files?.[0];
      if (!file) return resolve(undefined);
      const uri = URL.createObjectURL(file);
      images.size(uri).then((size) => resolve({ uri, ...size }), reject);
    };
    input.click();
  }).finally(() => input.remove());
}

export const imagePicker: ImagePicker = {
  takePhoto: (camera = 'back') => open(camera),
  choosePhoto: () => open(),
  // Mobile browsers already offer the camera in their file picker.
  pick: () => open(),
  readJpeg: ({ uri }) => images.readBase64(uri),
};
