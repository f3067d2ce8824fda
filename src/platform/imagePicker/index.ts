import {
  CameraType,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { alerts } from '../alerts';
import { images } from '../images';
import type { ImagePicker, Photo } from './types';

const picked = ({ assets }: ImagePickerResult): Photo | undefined => assets?.[0];

const takePhoto: ImagePicker['takePhoto'] = async (camera = 'back') => {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) throw new Error('The camera may not be used. Allow it in the settings of the phone.');
  return picked(await launchCameraAsync({ cameraType: CameraType[camera] }));
};

const choosePhoto: ImagePicker['choosePhoto'] = async () => picked(await launchImageLibraryAsync());

export const imagePicker: ImagePicker = {
  takePhoto,
  choosePhoto,
  pick: (title) =>
    new Promise((resolve, reject) => {
      const choice = (text: string, open: () => Promise<Photo | undefined>) => ({
        text,
        onPress: () => open().then(resolve, reject),
      });
      alerts.show(title, undefined, [
        choice('Take a photo', takePhoto),
        choice('Choose from library', choosePhoto),
        { text: 'Cancel', style: 'cancel', onPress: () => resolve(undefined) },
      ]);
    }),
  readJpeg: ({ uri }) => images.readBase64(uri),
};
