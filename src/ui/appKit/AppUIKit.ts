import { RichTextInput } from '../richText/RichTextInput';
import { RichTextInputController } from '../richText/RichTextInputController';
import { RichTextSuggestions } from '../richText/RichTextSuggestions';
import { RichTextView } from '../richText/RichTextView';
import { AnimatedToast } from './AnimatedToast';
import { Animations } from './Animations';
import { BlankView } from './BlankView';
import { BrandBackground } from './BrandBackground';
import { Colors } from './Colors';
import { createStyledComponent } from './createStyledComponent';
import { DarkBadge } from './DarkBadge';
import { DateInput } from './DateInput';
import { Dimensions } from './Dimensions';
import { DEVICE_SIZE } from './deviceSize';
import { ExitButton } from './ExitButton';
import { GradientBar } from './GradientBar';
import { GradientPill } from './GradientPill';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';
import { HeaderBar } from './HeaderBar';
import { HeaderBarFlipped } from './HeaderBarFlipped';
import { HorizontalSwiper } from './HorizontalSwiper';
import { Icon } from './icons/Icon';
import { LoadingOverlay } from './LoadingOverlay';
import { MediaQuery } from './MediaQuery';
import { ModalController } from './ModalController';
import { OutlineButton } from './OutlineButton';
import { PhoneInput } from './PhoneInput';
import { PrimaryButton } from './PrimaryButton';
import { PrimaryButtonText } from './PrimaryButtonText';
import { SafeAreaView } from './SafeAreaView';
import { Squircle } from './Squircle';
import { SwitchButton } from './SwitchButton';
import { createSwiperPositions } from './swiperPositions';
import { Text } from './Text';
import { TextInput } from './TextInput';
import { Toast } from './Toast';
import { ToggleButton } from './ToggleButton';

/** UI components for app screens. Inside the kits, import the files directly. */
export const AppUIKit = {
  Animations,
  Colors,
  Text,
  BlankView,
  Squircle,
  PrimaryButton,
  PrimaryButtonText,
  GradientPill,
  ExitButton,
  ToggleButton,
  SwitchButton,
  DarkBadge,
  OutlineButton,
  BrandBackground,
  Icon,
  TextInput,
  PhoneInput,
  DateInput,
  SafeAreaView,
  getSafeAreaViewInset,
  Dimensions,
  MediaQuery,
  DEVICE_SIZE,
  createStyledComponent,
  GradientBar,
  HeaderBar,
  HeaderBarFlipped,
  Toast,
  AnimatedToast,
  HorizontalSwiper,
  createSwiperPositions,
  ModalController,
  LoadingOverlay,
  RichTextInputController,
  RichTextInput,
  RichTextSuggestions,
  RichTextView,
};
