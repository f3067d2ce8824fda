import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { SvgXml } from 'react-native-svg';

type Flags = Record<string, string>;

let flags: Flags | undefined;

export interface FlagProps {
  /** Two letters. Without them there is an empty flag. */
  country?: string;
  width: number;
  height: number;
}

/** The flag of a country. The drawings are fetched when the first one is shown. */
export function Flag({ country, width, height }: FlagProps) {
  const [held, setHeld] = useState(flags);
  useEffect(() => {
    if (held) return;
    let gone = false;
    import('country-flag-icons/string/3x2').then((loaded) => {
      flags = loaded as unknown as Flags;
      if (!gone) setHeld(flags);
    });
    return () => {
      gone = true;
    };
  }, [held]);
  const xml = country && held?.[country];
  return (
    <View style={{ width, height, borderRadius: 4, overflow: 'hidden', backgroundColor: '#D6DBE5' }}>
      {!!xml && <SvgXml xml={xml} width={width} height={height} preserveAspectRatio="xMidYMid slice" />}
    </View>
  );
}
