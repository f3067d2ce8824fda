import { registerRootComponent } from 'expo';
import { debugPage } from '#/app/root/debugPages';
import { Entry } from '#/app/root/Entry';

registerRootComponent(debugPage() ?? Entry);
