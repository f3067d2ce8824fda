import { Image, type ImageProps } from 'react-native';
import { useImageFailure } from './useImageFailure';

/** An image that is requested again after a failed download. It shows only its style until then. */
export function RemoteImage({ uri, ...props }: Omit<ImageProps, 'source' | 'onError'> & { uri: string }) {
  const { failed, onError } = useImageFailure(uri);
  return <Image {...props} source={failed ? undefined : { uri }} onError={onError} />;
}
