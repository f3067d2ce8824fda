import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { SvgXml } from 'react-native-svg';
import { keepLoading } from '#/loading/keepLoading';

type Flags = Record<string, string>;

let flags: Flags | undefined;

export interface FlagProps {
  /** Two-letter country code. An empty flag is shown if omitted. */
  country?: string;
  width: number;
  height: number;
}

/** A country flag. The artwork is loaded on first render. */
export function Flag({ country, width, height }: FlagProps) {
  const [loadedFlags, setLoadedFlags] = useState(flags);
  useEffect(() => {
    if (loadedFlags) return;
    return keepLoading(() => import('country-flag-icons/string/3x2'), {
      onLoaded(loaded) {
        flags = loaded as unknown as Flags;
        setLoadedFlags(flags);
      },
    });
  }, [loadedFlags]);
  const xml = country && loadedFlags?.[country];
  return (
    <View style={{ width, height, borderRadius: 4, overflow: 'hidden', backgroundColor: '#D6DBE5' }}>
      {!!xml && <SvgXml xml={xml} width={width} height={height} preserveAspectRatio="xMidYMid slice" />}
    </View>
  );
}
