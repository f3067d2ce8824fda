import type { ImagePicker, Picture } from './types';

async function load(uri: string): Promise<HTMLImageElement> {
  const image = new Image();
  image.src = uri;
  try {
    await image.decode();
  } catch {
    throw new Error('This file is not a picture that the browser can read.');
  }
  return image;
}

function open(camera?: 'front' | 'back'): Promise<Picture | undefined> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = 'image/*';
  if (camera) input.capture = camera === 'front' ? 'user' : 'environment';
  return new Promise((resolve, reject) => {
    input.oncancel = () => resolve(undefined);
    input.onchange = () => {
      const file = input.files?.[0];
      if (!file) return resolve(undefined);
      const uri = URL.createObjectURL(file);
      load(uri).then(
        ({ naturalWidth: width, naturalHeight: height }) => resolve({ uri, width, height }),
        reject,
      );
    };
    input.click();
  });
}

export const imagePicker: ImagePicker = {
  takePhoto: (camera = 'back') => open(camera),
  choosePhoto: () => open(),
  // The browser of a phone offers its camera beside the files by itself.
  pick: () => open(),
  async readJpeg({ uri, width, height }) {
    const canvas = Object.assign(document.createElement('canvas'), { width, height });
    const context = canvas.getContext('2d');
    if (!context) throw new Error('The picture could not be read.');
    // A JPEG has no transparency: what was clear would turn black.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, width, height);
    context.drawImage(await load(uri), 0, 0, width, height);
    return canvas.toDataURL('image/jpeg', 0.9).split(',', 2)[1] ?? '';
  },
};
