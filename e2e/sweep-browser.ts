export type Params = Record<string, unknown>;

export interface Opening {
  name: string;
  params: Params;
  /** The replies of the services. `sparse`: records have gaps. `texts`: numbers are texts. `empty`: no records. */
  replies: 'normal' | 'sparse' | 'texts' | 'empty' | 'refused' | 'lost';
  /** Whether the user leaves the page before the replies arrive. */
  leaveEarly?: boolean;
  checkAccessibility?: boolean;
  checkCutOff?: boolean;
}

type Json = Record<string, unknown>;
type Change = (data: unknown) => unknown;

/* These only exist in the browser. */
declare const browserDevice: { open(name: string, params: Params): Promise<boolean> };
declare const cutOffParts: (layer: Element) => string[];
declare const axe: typeof import('axe-core');

/** Runs in the browser. Replaces `fetch` to change the replies of the services, and defines `problemsOf`. */
export async function defineProblemsOf(): Promise<void> {
  const { nav, profile, util } = await service('http');
  /** The toasts since the page was opened or, with `leaveEarly`, left. */
  let toasts: string[] = [];
  let signedOut = false;
  util.presentToast = (text: string) => text && toasts.push(text);
  profile.clear = () => (signedOut = true);
  await nav.setRoot('WelcomePage');

  const originalFetch = window.fetch;
  const unknownPaths: string[] = [];
  let currentReplies: Opening['replies'] = 'normal';
  /** All replies wait for this promise. */
  let repliesHeld: Promise<void> | undefined;
  let pendingRequests = 0;
  let requestCount = 0;
  /**
   * Pages that send no request. Changed replies don't affect them, so they are skipped unless their parameters are
   * changed, too.
   */
  const pagesWithoutRequests = new Set<string>();
  const normalTexts = new Map<string, string>();

  const withoutRecords = (data: unknown) => {
    if (Array.isArray(data)) return [];
    if (typeof data !== 'object' || !data) return data;
    if ('rows' in data) return { rows: [], total: 0 };
    return 'records' in data ? { records: [], current: 1, pages: 0 } : null;
  };

  const KEPT_FIELDS = /^(id|domain|bundleId|state)$|Ids?$/;
  /** Keeps only the ids, the state and the flags of a record. */
  const withoutValues = (record: unknown): unknown => {
    if (typeof record !== 'object' || !record) return record;
    const fields = Object.entries(record).map(([name, value]) => {
      if (KEPT_FIELDS.test(name) || typeof value === 'boolean') return [name, value];
      return [name, Array.isArray(value) || typeof value !== 'object' ? null : withoutValues(value)];
    });
    return Object.fromEntries(fields);
  };
  const withGaps = (data: unknown): unknown => {
    if (Array.isArray(data)) return data.map(withoutValues);
    for (const list of ['rows', 'records', 'children', 'data']) {
      const held = (data as Json | null)?.[list];
      if (Array.isArray(held)) return { ...(data as Json), [list]: held.map(withoutValues) };
    }
    return withoutValues(data);
  };
  const withTexts = (data: unknown): unknown =>
    data === undefined
      ? data
      : JSON.parse(JSON.stringify(data), (_, one) => (typeof one === 'number' ? `${one}` : one));

  /** How to change a reply's data, and the records among a page's parameters. */
  const changes: Partial<Record<Opening['replies'], { reply: Change; record?: Change }>> = {
    empty: { reply: withoutRecords },
    sparse: { reply: withGaps, record: withoutValues },
    texts: { reply: withTexts, record: withTexts },
  };
  /** Changes the records among a page's parameters, because the app takes them from replies. */
  const changeParams = (value: unknown, change: Change): unknown => {
    if (Array.isArray(value)) return value.map((one) => changeParams(one, change));
    if (typeof value !== 'object' || !value) return value;
    if ('id' in value) return JSON.parse(JSON.stringify(change(value)), (_, one) => one ?? undefined);
    return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, changeParams(one, change)]));
  };

  const replyTo = async (address: string, init?: RequestInit) => {
    const replies = currentReplies;
    await repliesHeld;
    if (replies === 'lost') throw new TypeError('Failed to fetch');
    if (replies === 'refused') return Response.json({ status: 1, code: 500, message: '暂时无法处理' });
    const response = await originalFetch(address, init);
    if (response.status === 404) unknownPaths.push(new URL(address, location.href).pathname);
    const change = changes[replies]?.reply;
    if (!change) return response;
    const reply = await response.json();
    return Response.json({ ...reply, data: change(reply.data), result: change(reply.result) });
  };
  window.fetch = async (address, init) => {
    pendingRequests++;
    requestCount++;
    try {
      return await replyTo(String(address), init);
    } finally {
      pendingRequests--;
    }
  };

  const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 4));
  const until = async (ready: () => boolean) => {
    for (const start = performance.now(); !ready() && performance.now() - start < 3000;) await nextTurn();
    return ready();
  };
  /** Waits until no request is pending and the replies are drawn. */
  const untilSettled = async () => {
    let quiet = 0;
    await until(() => (quiet = pendingRequests ? 0 : quiet + 1) > 5);
  };

  const accessibilityProblems = async () => {
    const { violations } = await axe.run({
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      resultTypes: ['violations'],
      iframes: false,
    });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, help, nodes }) => nodes.map(({ html }) => `${help} (${id}): ${html}`));
  };

  const VISIBLE_ELEMENTS = 'img, svg, video, canvas, iframe, input, textarea';
  const hasContent = (element: HTMLElement) =>
    element.localName !== 'ion-header' &&
    element.checkVisibility() &&
    (element.innerText.trim() !== '' ||
      element.matches(VISIBLE_ELEMENTS) ||
      element.querySelector(VISIBLE_ELEMENTS) !== null);
  const NAMED_ELEMENTS = '[aria-label], [alt]:not([alt=""])';
  const hasNoName = (button: HTMLElement) =>
    button.checkVisibility() &&
    !button.innerText.trim() &&
    !button.matches(NAMED_ELEMENTS) &&
    !button.querySelector(NAMED_ELEMENTS);

  const pageText = () => document.querySelector('ion-nav')!.innerText.replace(/\s+/g, ' ');
  const difference = (one: string, other: string) => {
    const start = [...one].findIndex((letter, index) => letter !== other[index]);
    return [one, other].map((text) => `"${text.slice(Math.max(0, start - 20), start + 40)}"`).join(' in place of ');
  };

  const dialog = () => document.querySelector<HTMLElement>('ion-alert, ion-action-sheet');
  const leave = async () => {
    const onlyPagesAreOpen = nav.pages()[0].name === 'WelcomePage' && nav.front() === nav.pages().at(-1) && !dialog();
    await (onlyPagesAreOpen ? nav.popToRoot() : nav.setRoot('WelcomePage'));
  };

  const checkPage = async ({
    checkAccessibility,
    checkCutOff,
  }: Pick<Opening, 'checkAccessibility' | 'checkCutOff'>) => {
    const page = [...document.querySelectorAll('ion-nav > .ion-page')].at(-1);
    const parts = () => [...(page?.children ?? []), ...document.querySelectorAll('ion-alert')] as HTMLElement[];
    const problems = (await until(() => toasts.length > 0 || parts().some(hasContent))) ? [] : ['shows nothing'];
    const namelessButton = [...(page?.querySelectorAll('button') ?? [])].find(hasNoName);
    if (checkCutOff) {
      // Waits for the end of a long form, which is drawn last.
      await new Promise((resolve) => requestIdleCallback(resolve));
      await nextTurn();
      problems.push(...[page!, ...document.querySelectorAll('ion-alert')].flatMap(cutOffParts));
    }
    if (checkAccessibility) problems.push(...(await accessibilityProblems()));
    else if (namelessButton) problems.push(`a button without a name: ${namelessButton.outerHTML}`);
    const html = page?.outerHTML ?? '';
    const gap = html.search(/\b(undefined|null|NaN)\b/);
    if (gap >= 0) problems.push(`shows undefined, null or NaN: ${html.slice(Math.max(0, gap - 60), gap + 30)}`);
    return problems;
  };
  const checkAfterLeaving = () => {
    if (signedOut) return [];
    const question = dialog();
    const { name } = nav.front();
    return [
      ...toasts.map((text) => `shows the toast "${text}" after it was left`),
      ...(question ? [`shows the dialog "${question.innerText}" after it was left`] : []),
      ...(name === 'WelcomePage' ? [] : [`opens ${name} after it was left`]),
    ];
  };

  /** Opens a page, leaves it again and returns its problems. */
  const problemsOf = async ({ name, params, replies, leaveEarly, ...checks }: Opening): Promise<string[]> => {
    const change = changes[replies]?.record;
    if (pagesWithoutRequests.has(name) && !(change && Object.keys(params).length)) return [];
    requestCount = 0;
    let release: (() => void) | undefined;
    repliesHeld = leaveEarly ? new Promise((resolve) => (release = resolve)) : undefined;
    currentReplies = replies;
    signedOut = false;
    toasts = [];
    const problems: string[] = [];
    if (!(await browserDevice.open(name, change ? (changeParams(params, change) as Params) : params)))
      problems.push('does not open');
    if (leaveEarly) {
      await leave();
      toasts = [];
      release?.();
    }
    await untilSettled();
    problems.push(...(leaveEarly ? checkAfterLeaving() : await checkPage(checks)));
    const key = JSON.stringify([name, params]);
    if (replies === 'normal' && !leaveEarly) {
      await until(() => !pageText().includes('加载中'));
      normalTexts.set(key, pageText());
    }
    if (replies === 'texts' && !(await until(() => pageText() === normalTexts.get(key))))
      problems.push(
        `shows another text than with normal replies: ${difference(pageText(), normalTexts.get(key) ?? '')}`,
      );
    if (!(await until(() => !util.cover()))) problems.push('leaves a cover open');
    if (unknownPaths.length) problems.push(`requests unknown paths: ${unknownPaths.splice(0)}`);
    util.dismissLoading();
    await leave();
    if (!requestCount) pagesWithoutRequests.add(name);
    return problems.map((problem) =>
      problem
        .replace(/ _ng[\w-]+=""/g, '')
        .replace(/\s+/g, ' ')
        .slice(0, 300),
    );
  };
  Object.assign(window, { problemsOf });
}
