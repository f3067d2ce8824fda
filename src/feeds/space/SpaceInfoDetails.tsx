import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SpaceBase } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { RichTextView } from '#/ui/richText/RichTextView';

/** A longer caption scrolls, so that it covers neither the trailer nor, in a low window, the name. */
const maxCaptionLength = (windowHeight: number) => (windowHeight < 600 ? 80 : 200);

export const exploresWord = (count: number) => (count === 1 ? 'explore' : 'explores');

interface Props {
  space: Pick<SpaceBase, 'name' | 'caption' | 'mentions' | 'exploreCount'>;
  testID?: string;
  index?: number;
  /** Uses the full width, and any number of lines for the name. */
  horizontalExpand?: boolean;
  shouldShowExplores?: boolean;
  enableHashTags?: boolean;
  goToOtherUserProfile?(userID: string): void;
  goToHashTagSpaceFeed?(tag: string): void;
}

/** The name and caption of a space, for display over its trailer. */
export function SpaceInfoDetails({
  space: { name, caption, mentions, exploreCount },
  testID = 'default_space_feed',
  index = 0,
  horizontalExpand = false,
  shouldShowExplores = false,
  enableHashTags,
  goToOtherUserProfile,
  goToHashTagSpaceFeed,
}: Props) {
  const { width, height } = useContext(DimensionsContext);
  const explores = exploreCount ?? 0;
  return (
    <View style={[styles.details, { width: width - (horizontalExpand ? 96 : 204) }]}>
      <Text
        testID={`${testID}_space_name_${index}`}
        compact
        bold
        size={18}
        lineHeight={22}
        color={Colors.White}
        numberOfLines={horizontalExpand ? undefined : 2}
        style={[overlayText.shadow, styles.name]}
      >
        {name}
      </Text>
      {!!caption && (
        <RichTextView
          compact
          size={13}
          lineHeight={17}
          color={Colors.White}
          mentionColor={Colors.White}
          style={overlayText.shadow}
          scrollable={caption.length > maxCaptionLength(height) || caption.split('\n').length > 8}
          mentions={mentions}
          enableHashTags={enableHashTags}
          goToUserProfile={goToOtherUserProfile}
          goToHashTagSpaceFeed={goToHashTagSpaceFeed}
        >
          {caption}
        </RichTextView>
      )}
      {shouldShowExplores && (
        <Text
          testID={`${testID}_explores_${index}`}
          compact
          lineHeight={16}
          color={Colors.GreyMediumLight}
          style={overlayText.shadow}
        >
          {explores} {exploresWord(explores)}
        </Text>
      )}
    </View>
  );
}

/** Keeps white text legible over a bright trailer. */
export const overlayText = StyleSheet.create({
  shadow: {
    textShadowColor: 'rgba(0,0,0,0.45)',
    textShadowOffset: { width: 0, height: 1 },
    textShadowRadius: 3,
  },
});

const styles = StyleSheet.create({
  // In a low window, a long caption scrolls in what is left.
  details: { flexShrink: 1, justifyContent: 'flex-end', maxWidth: '100%', gap: 6 },
  name: { flexShrink: 0 },
});
