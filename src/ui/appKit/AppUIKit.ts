import { Animations } from './Animations';
import { BlankView } from './BlankView';
import { Colors } from './Colors';
import { createStyledComponent } from './createStyledComponent';
import { Dimensions } from './Dimensions';
import { DEVICE_SIZE } from './deviceSize';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';
import { MediaQuery } from './MediaQuery';
import { SafeAreaView } from './SafeAreaView';
import { Squircle } from './Squircle';
import { Text } from './Text';

/** What the screens of the app are built from. Inside the kits, members import each other's files. */
export const AppUIKit = {
  Animations,
  Colors,
  Text,
  BlankView,
  Squircle,
  SafeAreaView,
  getSafeAreaViewInset,
  Dimensions,
  MediaQuery,
  DEVICE_SIZE,
  createStyledComponent,
};
