import { registerRootComponent } from 'expo';
import { Entry } from '#/app/root/Entry';

registerRootComponent(Entry);
