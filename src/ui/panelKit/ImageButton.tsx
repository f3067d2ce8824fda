import { memo } from 'react';
import { ImageBackground, type ImageResizeMode, type ImageSourcePropType, StyleSheet } from 'react-native';
import { selectedProps } from '../accessibilityProps';
import { useImageFailure } from '../useImageFailure';
import { NO_RETENTION } from './ButtonWrapper';
import { Constants } from './Constants';
import { KzTouchableOpacity, type KzTouchableOpacityProps } from './KzTouchableOpacity';
import { KzView } from './KzView';
import { mergePresets, type Preset } from './presets';
import { Spinner } from './Spinner';

export interface ImageButtonProps extends Omit<KzTouchableOpacityProps, 'children'> {
  preset?: Preset;
  styleOverrides?: Preset;
  selected?: boolean;
  /** Accessibility text for the image. */
  altText?: string;
  /** An image source or URL. */
  source?: ImageSourcePropType | string;
  showSpinner?: boolean;
  resizeMode?: ImageResizeMode;
  stopEventPropagation?: boolean;
}

const uriOf = (source: ImageSourcePropType | undefined) =>
  typeof source === 'object' && 'uri' in source ? source.uri : undefined;

export const ImageButton = memo(function ImageButton({
  preset,
  styleOverrides,
  selected,
  altText,
  source,
  showSpinner,
  resizeMode = 'contain',
  stopEventPropagation = true,
  ...other
}: ImageButtonProps) {
  const merged = mergePresets([preset, styleOverrides]);
  const buttonStyle = [styles.button, merged.button, selected && merged.buttonSelected];
  const spinner = showSpinner && <Spinner />;
  const image = typeof source === 'string' ? { uri: source } : source;
  const { failed, onError } = useImageFailure(uriOf(image));
  return (
    <KzView stopEventPropagation={stopEventPropagation}>
      <KzTouchableOpacity
        aria-label={altText}
        {...selectedProps(selected)}
        style={buttonStyle}
        pressRetentionOffset={NO_RETENTION}
        {...other}
      >
        <KzView style={buttonStyle}>
          {source ? (
            <ImageBackground
              source={failed ? undefined : image}
              onError={onError}
              accessibilityLabel={altText}
              style={[styles.image, merged.image, selected && merged.imageSelected]}
              resizeMode={resizeMode}
            >
              {spinner}
            </ImageBackground>
          ) : (
            spinner
          )}
        </KzView>
      </KzTouchableOpacity>
    </KzView>
  );
});

const styles = StyleSheet.create({
  button: {
    borderColor: 'transparent',
    height: Constants.buttonHeight,
    width: Constants.buttonWidth,
    margin: Constants.margins,
    overflow: 'hidden',
    borderRadius: Constants.cornerRadius,
    alignItems: 'center',
    justifyContent: 'center',
  },
  image: {
    height: Constants.buttonHeight,
    width: Constants.buttonWidth,
    // Stays centred even when a border leaves less space than the image needs.
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
