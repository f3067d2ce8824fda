import { useRef, useState } from 'react';
import { imagePicker } from '#/platform/imagePicker';
import { Refusal } from '../refusals';
import type { Step } from '../views/useStep';
import { uploadPicture } from './uploadPicture';

/** A person's picture. It travels while they still fill in the rest. */
export function usePicture(step: Step) {
  const [uri, setUri] = useState<string>();
  const [isUploading, setUploading] = useState(false);
  const upload = useRef<Promise<string>>(undefined);

  const send = (chosen?: string): Promise<string> => {
    const sent = uploadPicture(chosen);
    upload.current = sent;
    // The next try sends it again.
    sent.catch(() => {
      if (upload.current === sent) upload.current = undefined;
    });
    return sent;
  };

  return {
    uri,
    isUploading,
    choose: () =>
      step.run(async () => {
        const picture = await imagePicker.pick('Your photo').catch((error: Error) => {
          throw new Refusal(error.message);
        });
        if (!picture) return;
        setUri(picture.uri);
        setUploading(true);
        await send(picture.uri).finally(() => setUploading(false));
      }),
    /** The address of the picture that was sent, or of the common one. */
    address: () => upload.current ?? send(uri),
  };
}
