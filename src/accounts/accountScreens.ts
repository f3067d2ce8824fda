import type { NoParams } from '#/core/types/ScreenDescriptor';
import type { useSession } from './session/SessionContext';

type SessionState = ReturnType<typeof useSession>;

declare module '#/core/types/ScreenDescriptor' {
  interface ScreenParams {
    LOGIN: { codeSentTo?: SessionState['codeSentTo'] };
    DELETED: NoParams;
    ONBOARDING: NoParams;

    WHITELIST: NoParams;
    BIRTHDAY: NoParams;
    PHONE_EMAIL: NoParams;
    CODE: NoParams;
    FIRST_NAME: NoParams;
    LAST_NAME: NoParams;
    NICKNAME: NoParams;
    USER_INFO: NoParams;
  }
}
