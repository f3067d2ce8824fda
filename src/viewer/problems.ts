import { isFinalFailure } from '#/loading/keepLoading';

const UNREACHABLE = "We couldn't access this space!";

interface ProblemText {
  title: string;
  detail: string;
  /** The label of the button that reopens the space, if retrying can help. */
  retry?: string;
  /** The place stays visible and usable behind the message. */
  isBanner?: boolean;
}

/** The user-facing message for each problem. */
const PROBLEMS = {
  badLink: { title: "This link doesn't lead to a space", detail: 'Check that you copied the whole link.' },
  notFound: {
    title: "This space isn't available",
    detail: 'It was deleted, or is not published yet.',
  },
  noMap: { title: "This space isn't ready yet", detail: "It's still being processed.", retry: 'RETRY' },
  network: { title: UNREACHABLE, detail: 'Please check your network connection.', retry: 'RETRY' },
  slow: {
    title: 'This is taking a long time',
    detail: 'Please check your network connection.',
    retry: 'RETRY',
  },
  noMesh: { title: UNREACHABLE, detail: "Its 3D model couldn't be loaded.", retry: 'RETRY' },
  noWebGL: {
    title: "This browser can't show 3D",
    detail: 'Turn on WebGL, or open the link in another browser.',
    retry: 'RETRY',
  },
  contextLost: {
    title: 'The 3D view was interrupted',
    detail: 'Your device may be low on memory.',
    retry: 'RETRY',
  },
  noLayer: {
    title: UNREACHABLE,
    detail: "What was added to this place couldn't be loaded.",
    retry: 'RETRY',
    isBanner: true,
  },
  unsaved: {
    title: 'Your changes are not saved',
    detail: 'Please check your network connection.',
    retry: 'RETRY',
    isBanner: true,
  },
} satisfies Record<string, ProblemText>;

export type Problem = keyof typeof PROBLEMS;

const PASSING: ReadonlySet<Problem> = new Set(['network', 'noMesh', 'noLayer']);

export const getProblemText = (problem: Problem): ProblemText => PROBLEMS[problem];

/** An error that carries the problem to show to the user. */
export class ProblemError extends Error {
  constructor(
    readonly problem: Problem,
    cause?: unknown,
  ) {
    super(cause === undefined ? problem : `${problem}: ${cause}`, { cause });
  }

  /** Whether another attempt would fail in the same way. */
  get isFinal(): boolean {
    return !PASSING.has(this.problem) || isFinalFailure(this.cause);
  }
}
