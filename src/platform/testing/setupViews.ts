import { cleanup } from '@testing-library/react';
import { afterEach } from 'vitest';

// React tells of updates outside act() only where a test says that it cares.
Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });

afterEach(cleanup);
