import { Platform } from 'react-native';

/** Font family for all panel text. */
export const fontFamily = Platform.OS === 'web' ? 'din-2014, DIN2014-Regular, sans-serif' : 'DIN2014-Regular';
