import { useState } from 'react';
import { truncate } from '#/core/truncate';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

const SHORT_LENGTH = 80;
const TEXT = { size: 14, lineHeight: 20, color: Colors.Black, textAlign: 'center' } as const;

/** A bio. A long one is cut short until it is pressed. */
export function BioProfileSection({ bio }: { bio: string }) {
  const [isExpanded, setExpanded] = useState(false);
  if (bio.length <= SHORT_LENGTH) return <Text {...TEXT}>{bio}</Text>;
  return (
    <Touchable state={{ expanded: isExpanded }} onPress={() => setExpanded(!isExpanded)}>
      <Text {...TEXT}>
        {isExpanded ? `${bio}\n` : `${truncate(bio, SHORT_LENGTH)}... `}
        <Text {...TEXT} color={Colors.Purple}>
          {isExpanded ? 'see less' : 'see more'}
        </Text>
      </Text>
    </Touchable>
  );
}
