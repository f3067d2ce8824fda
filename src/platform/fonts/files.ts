import Bangers from '@expo-google-fonts/bangers/400Regular/Bangers_400Regular.ttf';
import Light from '@expo-google-fonts/barlow/300Light/Barlow_300Light.ttf';
import Regular from '@expo-google-fonts/barlow/400Regular/Barlow_400Regular.ttf';
import Bold from '@expo-google-fonts/barlow/700Bold/Barlow_700Bold.ttf';
import Lato from '@expo-google-fonts/lato/400Regular/Lato_400Regular.ttf';

/** Font files by font family name. */
export const FILES = {
  'DIN2014-Regular': Regular,
  'DIN2014-Bold': Bold,
  'DIN2014-Light': Light,
  Lato,
  'Brady Bunch Remastered': Bangers,
};
