import { Platform } from 'react-native';

/** Of all texts of the panels. */
export const fontFamily = Platform.OS === 'web' ? 'din-2014, DIN2014-Regular, sans-serif' : 'DIN2014-Regular';
