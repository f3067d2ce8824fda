import { StatusBar as Native } from 'react-native';
import type { StatusBar } from './types';

export const statusBar: StatusBar = { setStyle: (style) => Native.setBarStyle(style) };
