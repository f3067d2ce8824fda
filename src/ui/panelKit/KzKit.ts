import {
  Animated,
  Easing,
  Image,
  ImageBackground,
  Platform,
  ScrollView,
  StyleSheet,
  Switch,
} from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { Dimensions } from '../appKit/Dimensions';
import { BidirectionalAnimation, UnidirectionalAnimation } from './animations';
import { ButtonWrapper } from './ButtonWrapper';
import { Coachmark } from './Coachmark';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { ConfirmDialog, OkayDialog } from './dialogs';
import { Grid, GridStyles } from './Grid';
import { ImageButton } from './ImageButton';
import { ImageFilePicker } from './ImageFilePicker';
import { Input } from './Input';
import { initialCanvas } from './initialCanvas';
import { KeyboardSpacer } from './KeyboardSpacer';
import { KzText } from './KzText';
import { KzTouchableOpacity } from './KzTouchableOpacity';
import { KzView } from './KzView';
import { List, ListStyles } from './List';
import { MobileFriendlyTextInputTracker } from './MobileFriendlyTextInputTracker';
import { NoSelect } from './NoSelect';
import { SimpleVirtualizedList } from './SimpleVirtualizedList';
import { Spacer } from './Spacer';
import { Spinner } from './Spinner';
import { TextButton } from './TextButton';
import { TextStyles } from './TextStyles';
import { TutorialScreen } from './TutorialScreen';
import { asyncSetTimeout, UI_DEBOUNCE_TIME_MS, waitForUIPressDebounce } from './timing';

/** UI components for panels over a 3D view. */
export const KzKit = {
  View: KzView,
  TouchableOpacity: KzTouchableOpacity,
  ButtonWrapper,
  Text: KzText,
  TextStyles,
  Colors,
  Constants,
  Grid,
  GridStyles,
  Spacer,
  Spinner,
  ImageButton,
  Switch,
  StyleSheet,
  Dimensions,
  Platform,
  Image,
  ImageBackground,
  ScrollView,
  Animated,
  AnimatedValue: Animated.Value,
  Easing,
  KeyboardSpacer,
  UnidirectionalAnimation,
  BidirectionalAnimation,
  Input,
  MobileFriendlyTextInputTracker,
  UI_DEBOUNCE_TIME_MS,
  asyncSetTimeout,
  waitForUIPressDebounce,
  List,
  ListStyles,
  SimpleVirtualizedList,
  TextButton,
  ImageFilePicker,
  ConfirmDialog,
  OkayDialog,
  Coachmark,
  TutorialScreen,
  NoSelect,
  initialCanvas,
  LinearGradient,
};
