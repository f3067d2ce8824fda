import { Image } from 'react-native';
import { AnimatedContainer } from '../appKit/AnimatedContainer';
import { SimpleVirtualizedList } from '../panelKit/SimpleVirtualizedList';
import { DraggableDrawer } from './DraggableDrawer';
import { EmptyStateImage } from './EmptyStateImage';
import { FrameThumbnail } from './FrameThumbnail';
import { GooglePlacesSearchInput } from './GooglePlacesSearchInput';
import { KzText } from './KzText';
import { ScreenEdgeButton } from './ScreenEdgeButton';
import { TwoDimensionalList } from './TwoDimensionalList';
import { VerticalPagedFeed } from './VerticalPagedFeed';
import { Video } from './Video';

/** Drawers, pagers and media components for app screens. */
export const MobileComponents = {
  AnimatedContainer,
  DraggableDrawer,
  EmptyStateImage,
  FrameThumbnail,
  GooglePlacesSearchInput,
  Image,
  ScreenEdgeButton,
  SimpleVirtualizedList,
  Text: KzText,
  TwoDimensionalList,
  Video,
  VerticalPagedFeed,
};
