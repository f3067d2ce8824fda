import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';

export const MAX_CAPTION_LENGTH = 100;
export const CAPTION_PLACEHOLDER = 'Write a caption...';

export const CaptionCounter = ({ caption }: { caption: string }) => (
  <Text size={12} lineHeight={20} color={Colors.Grey} textAlign="right">
    {`(${caption.length}/${MAX_CAPTION_LENGTH})`}
  </Text>
);
