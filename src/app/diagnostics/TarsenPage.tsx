import { TarsenStateTracker } from './TarsenStateTracker';
import { TextPage } from './TextPage';
import { useTracker } from './useTracker';

export function TarsenPage() {
  return <TextPage text={JSON.stringify(useTracker(TarsenStateTracker), null, 2)} />;
}
