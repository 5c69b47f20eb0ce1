export type Params = Record<string, unknown>;

/** How the sweep opens a page. */
export interface Opening {
  name: string;
  params: Params;
  /** What the services reply: all data, records with gaps, numbers as texts, no records, refusals or nothing. */
  answers: 'normal' | 'sparse' | 'texts' | 'empty' | 'refused' | 'lost';
  /** Whether the user leaves the page before the replies arrive. */
  left?: boolean;
  /** Whether to check the accessibility of the page. */
  usable?: boolean;
  /** Whether to check for texts and controls that are cut off. */
  legible?: boolean;
}

type Json = Record<string, unknown>;
type Change = (data: unknown) => unknown;

/* These exist in the browser. */
declare const browserDevice: { open(name: string, params: Params): Promise<boolean> };
declare const illegible: (layer: Element) => string[];
declare const axe: typeof import('axe-core');
/** Runs in the browser. Takes over the replies to all requests and defines `problemsOf`. */
export async function prepare(): Promise<void> {
  const { nav, profile, util } = await service('http');
  /** The toasts since the page was opened or left. */
  let said: string[] = [];
  let signedOut = false;
  util.presentToast = (text: string) => text && said.push(text);
  profile.clear = () => (signedOut = true);
  await nav.setRoot('WelcomePage');

  const send = window.fetch;
  const unknown: string[] = [];
  let answers: Opening['answers'] = 'normal';
  let answering: Promise<void> | undefined;
  let running = 0;
  let asked = 0;
  /** Pages that send no request. They are opened only once, because replies make no difference to them. */
  const alone = new Set<string>();
  /** The text of each page with normal replies. */
  const usual = new Map<string, string>();

  /** Returns the data of a service without records. */
  const emptied = (data: unknown) => {
    if (Array.isArray(data)) return [];
    if (typeof data !== 'object' || !data) return data;
    if ('rows' in data) return { rows: [], total: 0 };
    return 'records' in data ? { records: [], current: 1, pages: 0 } : null;
  };

  const KEPT = /^(id|domain|bundleId|state)$|Ids?$/;
  /** Returns a record with its ids, its state and its flags, but without other values. */
  const bare = (record: unknown): unknown => {
    if (typeof record !== 'object' || !record) return record;
    const fields = Object.entries(record).map(([name, value]) => {
      if (KEPT.test(name) || typeof value === 'boolean') return [name, value];
      return [name, Array.isArray(value) || typeof value !== 'object' ? null : bare(value)];
    });
    return Object.fromEntries(fields);
  };
  const sparse = (data: unknown): unknown => {
    if (Array.isArray(data)) return data.map(bare);
    for (const list of ['rows', 'records', 'children', 'data']) {
      const held = (data as Json | null)?.[list];
      if (Array.isArray(held)) return { ...(data as Json), [list]: held.map(bare) };
    }
    return bare(data);
  };
  const withTexts = (data: unknown): unknown =>
    data === undefined
      ? data
      : JSON.parse(JSON.stringify(data), (_, one) => (typeof one === 'number' ? `${one}` : one));

  /** Changes to the data of replies, and to the records among the parameters of a page. */
  const changes: Partial<Record<Opening['answers'], { answer: Change; record?: Change }>> = {
    empty: { answer: emptied },
    sparse: { answer: sparse, record: bare },
    texts: { answer: withTexts, record: withTexts },
  };
  /** Changes the records among the parameters of a page, because these come from a service, too. */
  const changedParams = (value: unknown, change: Change): unknown => {
    if (Array.isArray(value)) return value.map((one) => changedParams(one, change));
    if (typeof value !== 'object' || !value) return value;
    if ('id' in value) return JSON.parse(JSON.stringify(change(value)), (_, one) => one ?? undefined);
    return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, changedParams(one, change)]));
  };

  const answer = async (address: string, init?: RequestInit) => {
    const how = answers;
    await answering;
    if (how === 'lost') throw new TypeError('Failed to fetch');
    if (how === 'refused') return Response.json({ status: 1, code: 500, message: '暂时无法处理' });
    const response = await send(address, init);
    if (response.status === 404) unknown.push(new URL(address, location.href).pathname);
    const change = changes[how]?.answer;
    if (!change) return response;
    const reply = await response.json();
    return Response.json({ ...reply, data: change(reply.data), result: change(reply.result) });
  };
  window.fetch = async (address, init) => {
    running++;
    asked++;
    try {
      return await answer(String(address), init);
    } finally {
      running--;
    }
  };

  const turn = () => new Promise((resolve) => setTimeout(resolve, 4));
  const until = async (ready: () => boolean) => {
    for (const start = performance.now(); !ready() && performance.now() - start < 3000;) await turn();
    return ready();
  };
  /** Waits until no request is pending and the replies are drawn. */
  const settled = async () => {
    let quiet = 0;
    await until(() => (quiet = running ? 0 : quiet + 1) > 5);
  };

  /** Returns the serious violations of WCAG 2.2, levels A and AA. */
  const obstacles = async () => {
    const { violations } = await axe.run({
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      resultTypes: ['violations'],
      iframes: false,
    });
    return violations
      .filter(({ impact }) => impact === 'serious' || impact === 'critical')
      .flatMap(({ id, help, nodes }) => nodes.map(({ html }) => `${help} (${id}): ${html}`));
  };

  const SHOWS = 'img, svg, video, canvas, iframe, input, textarea';
  const shows = (part: HTMLElement) =>
    part.localName !== 'ion-header' &&
    part.checkVisibility() &&
    (part.innerText.trim() !== '' || part.matches(SHOWS) || part.querySelector(SHOWS) !== null);
  const NAMES = '[aria-label], [alt]:not([alt=""])';
  const isBlank = (button: HTMLElement) =>
    button.checkVisibility() && !button.innerText.trim() && !button.matches(NAMES) && !button.querySelector(NAMES);

  const words = () => document.querySelector('ion-nav')!.innerText.replace(/\s+/g, ' ');
  /** Shows where two texts begin to differ. */
  const difference = (one: string, other: string) => {
    const at = [...one].findIndex((letter, index) => letter !== other[index]);
    return [one, other].map((text) => `"${text.slice(Math.max(0, at - 20), at + 40)}"`).join(' in place of ');
  };

  const dialog = () => document.querySelector<HTMLElement>('ion-alert, ion-action-sheet');
  const leave = async () => {
    const clear = nav.pages()[0].name === 'WelcomePage' && nav.front() === nav.pages().at(-1) && !dialog();
    await (clear ? nav.popToRoot() : nav.setRoot('WelcomePage'));
  };

  const lookAt = async ({ usable, legible }: Pick<Opening, 'usable' | 'legible'>) => {
    const page = [...document.querySelectorAll('ion-nav > .ion-page')].at(-1);
    const parts = () => [...(page?.children ?? []), ...document.querySelectorAll('ion-alert')] as HTMLElement[];
    const problems = (await until(() => said.length > 0 || parts().some(shows))) ? [] : ['shows nothing'];
    const blank = [...(page?.querySelectorAll('button') ?? [])].find(isBlank);
    if (legible) {
      // Waits for the end of a long form, which is drawn last.
      await new Promise((resolve) => requestIdleCallback(resolve));
      await turn();
      problems.push(...[page!, ...document.querySelectorAll('ion-alert')].flatMap(illegible));
    }
    if (usable) problems.push(...(await obstacles()));
    else if (blank) problems.push(`a button says nothing: ${blank.outerHTML}`);
    const html = page?.outerHTML ?? '';
    const gap = html.search(/\b(undefined|null|NaN)\b/);
    if (gap >= 0) problems.push(`shows a value that isn't there: ${html.slice(Math.max(0, gap - 60), gap + 30)}`);
    return problems;
  };
  /** Returns the toasts, dialogs and pages that a page has opened after it was left. Only a sign-out may do so. */
  const lookBack = () => {
    if (signedOut) return [];
    const question = dialog();
    const { name } = nav.front();
    return [
      ...said.map((text) => `says "${text}" after it was left`),
      ...(question ? [`asks "${question.innerText}" after it was left`] : []),
      ...(name === 'WelcomePage' ? [] : [`opens ${name} after it was left`]),
    ];
  };

  /** Opens a page, leaves it again and returns its problems. */
  const problemsOf = async ({ name, params, answers: how, left, ...look }: Opening): Promise<string[]> => {
    const change = changes[how]?.record;
    if (alone.has(name) && !(change && Object.keys(params).length)) return [];
    asked = 0;
    let release: (() => void) | undefined;
    answering = left ? new Promise((resolve) => (release = resolve)) : undefined;
    answers = how;
    signedOut = false;
    said = [];
    const problems: string[] = [];
    if (!(await browserDevice.open(name, change ? (changedParams(params, change) as Params) : params)))
      problems.push('does not open');
    if (left) {
      await leave();
      said = [];
      release?.();
    }
    await settled();
    problems.push(...(left ? lookBack() : await lookAt(look)));
    const key = JSON.stringify([name, params]);
    if (how === 'normal' && !left) {
      await until(() => !words().includes('加载中'));
      usual.set(key, words());
    }
    if (how === 'texts' && !(await until(() => words() === usual.get(key))))
      problems.push(`doesn't read as usual: ${difference(words(), usual.get(key) ?? '')}`);
    if (!(await until(() => !util.cover()))) problems.push('leaves a cover up');
    if (unknown.length) problems.push(`asks for what no server has: ${unknown.splice(0)}`);
    util.dismissLoading();
    await leave();
    if (!asked) alone.add(name);
    return problems.map((problem) =>
      problem
        .replace(/ _ng[\w-]+=""/g, '')
        .replace(/\s+/g, ' ')
        .slice(0, 300),
    );
  };
  Object.assign(window, { problemsOf });
}
