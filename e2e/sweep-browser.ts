/*
 * Runs in the app's browser and puts `problemsOf` on the window, which opens one page with chosen
 * replies of the services and returns what is wrong as texts. `defineProblemsOf` first replaces
 * the toasts, the sign-out and `fetch`, and keeps the state of the current opening in variables
 * that its helpers share. Openings must therefore run one after another. A page's opening with
 * normal replies has to come before those with `texts` or numeric ids, because its text is what
 * they are compared with.
 */
import type { RealIds } from './real-ids.ts';

export type Params = Record<string, unknown>;

export interface Opening {
  name: string;
  params: Params;
  /**
   * The replies of the services. `sparse`: records have gaps. `texts`: numbers are texts. `empty`: no records. The
   * others are explained in `RealIds`.
   */
  replies: 'normal' | 'sparse' | 'texts' | 'numericIds' | 'numericReferences' | 'empty' | 'refused' | 'lost';
  /** Whether the user leaves the page before the replies arrive. */
  leaveEarly?: boolean;
  checkAccessibility?: boolean;
  checkCutOff?: boolean;
}

type Json = Record<string, unknown>;
type Change = (data: unknown) => unknown;

/* These only exist in the browser. */
declare const browserDevice: { open(name: string, params: Params): Promise<boolean> };
declare const createRealIds: () => RealIds;
declare const cutOffParts: (layer: Element) => string[];
declare const axe: typeof import('axe-core');

/** Runs in the browser. Replaces `fetch` to change the replies of the services, and defines `problemsOf`. */
export async function defineProblemsOf(): Promise<void> {
  const { nav, profile, util } = await service('http');
  /** The toasts since the page was opened or, with `leaveEarly`, left. */
  let toasts: string[] = [];
  let signedOut = false;
  util.presentToast = (text: string) => text && toasts.push(text);
  // Only noted, so that the user stays signed in for the next openings.
  profile.clear = () => (signedOut = true);
  // The page that every opening starts from, and that `leave` goes back to.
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
    if (typeof data !== 'object' || !data) return data;
    // For example, { rows: [one, two], total: 2 } becomes { rows: [], total: 0 }, while a record
    // such as { id: 4 } becomes an empty text.
    if ('rows' in data) return { rows: [], total: 0 };
    // Some services send an empty text in place of a list or a record.
    return 'records' in data ? { records: '', current: 1, pages: 0 } : '';
  };

  const KEPT_FIELDS = /^(id|domain|bundleId|state)$|Ids?$/;
  /** Keeps only the ids, the state and the flags of a record. */
  const withoutValues = (record: unknown): unknown => {
    if (typeof record !== 'object' || !record) return record;
    const fields = Object.entries(record).map(([name, value]) => {
      if (KEPT_FIELDS.test(name) || typeof value === 'boolean') return [name, value];
      // For example, { id: 4, name: 'A', area: { areaId: 2, size: 9 }, tags: [1] } becomes { id:
      // 4, name: null, area: { areaId: 2, size: null }, tags: null }.
      return [name, Array.isArray(value) || typeof value !== 'object' ? null : withoutValues(value)];
    });
    return Object.fromEntries(fields);
  };
  const withGaps = (data: unknown): unknown => {
    if (Array.isArray(data)) return data.map(withoutValues);
    // In the first of these fields that holds a list, the records lose their values; the fields
    // beside it, such as a total, stay.
    for (const list of ['rows', 'records', 'children', 'data']) {
      const held = (data as Json | null)?.[list];
      if (Array.isArray(held)) return { ...(data as Json), [list]: held.map(withoutValues) };
    }
    return withoutValues(data);
  };
  // 3 becomes '3' at any depth. `undefined` is passed through, because it has no JSON text to
  // parse.
  const withTexts = (data: unknown): unknown =>
    data === undefined
      ? data
      : JSON.parse(JSON.stringify(data), (_, one) => (typeof one === 'number' ? `${one}` : one));

  const realIds = createRealIds();

  /** How to change a reply's data, and a page's parameters or only the records among them. */
  const changes: Partial<Record<Opening['replies'], { reply: Change; record?: Change; params?: Change }>> = {
    empty: { reply: withoutRecords },
    sparse: { reply: withGaps, record: withoutValues },
    texts: { reply: withTexts, record: withTexts },
    numericIds: { reply: realIds.numericIds, params: realIds.texts },
    numericReferences: { reply: realIds.numericReferences, params: realIds.texts },
  };
  /** Changes the records among a page's parameters, because the app takes them from replies. */
  const changeParams = (value: unknown, change: Change): unknown => {
    if (Array.isArray(value)) return value.map((one) => changeParams(one, change));
    if (typeof value !== 'object' || !value) return value;
    // A reviver that returns undefined removes the field, so { id: 4, name: null } becomes { id: 4
    // }: the page gets a missing field, not null.
    if ('id' in value) return JSON.parse(JSON.stringify(change(value)), (_, one) => one ?? undefined);
    return Object.fromEntries(Object.entries(value).map(([name, one]) => [name, changeParams(one, change)]));
  };

  /** Returns the same object if nothing in it changes. */
  const changedParams = (replies: Opening['replies'], given: Params): Params => {
    const { record, params } = changes[replies] ?? {};
    // Handing back `given` itself matters: `problemsOf` compares the objects to see whether a page
    // can be skipped.
    if (!Object.keys(given).length || !(record ?? params)) return given;
    return (record ? changeParams(given, record) : params!(given)) as Params;
  };

  /** The user's relations and permissions with the sample ids, while `realIds` has replaced them. */
  let sampleUser: unknown[] | undefined;
  const useRealIds = (wanted: boolean) => {
    // Already in the wanted state. Without this, a second call would keep the replaced ids as the
    // samples.
    if (wanted === !!sampleUser) return;
    const held = [profile.relationArr(), profile.permissions(), profile.currentRet()];
    const [relations, permissions, relation] = sampleUser ?? held.map(realIds.texts);
    sampleUser = wanted ? held : undefined;
    profile.setRelationArr(relations);
    profile.setPermissions(permissions);
    profile.setCurrentRet(relation);
  };

  const replyTo = async (address: string, init?: RequestInit) => {
    // Read before the wait, so a request that is held keeps the replies of the opening that sent
    // it.
    const replies = currentReplies;
    await repliesHeld;
    if (replies === 'lost') throw new TypeError('Failed to fetch');
    // The refusal is in the body; the HTTP status stays 200. A lost reply rejects instead, as
    // `fetch` does without a connection.
    if (replies === 'refused') return Response.json({ status: 1, code: 500, message: '暂时无法处理' });
    // The page may send replaced ids, but the services know only the samples, so the address and
    // the body are translated back.
    const response = await originalFetch(realIds.restore(address), {
      ...init,
      body: init?.body && realIds.restore(`${init.body}`),
    });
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
      // Also reached when a reply is lost. Otherwise the count would never fall to 0, and every
      // later `untilSettled` would take its full 3 seconds.
      pendingRequests--;
    }
  };

  const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 4));
  const until = async (ready: () => boolean) => {
    // Gives up after 3 seconds without an error; the caller decides what a false result means.
    for (const start = performance.now(); !ready() && performance.now() - start < 3000;) await nextTurn();
    return ready();
  };
  /** Waits until no request is pending and the replies are drawn. */
  const untilSettled = async () => {
    let quiet = 0;
    // Needs six quiet checks in a row, at least 20 ms. A request that starts in between, such as
    // one that follows another reply, sets the count back to 0.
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
    // With the first difference at letter 50, both texts are cut from 30 up to 90, so they show
    // the same surroundings.
    const start = [...one].findIndex((letter, index) => letter !== other[index]);
    return [one, other].map((text) => `"${text.slice(Math.max(0, start - 20), start + 40)}"`).join(' in place of ');
  };

  const dialog = () => document.querySelector<HTMLElement>('ion-alert, ion-action-sheet');
  const leave = async () => {
    // Going back is enough if the pages lie on WelcomePage and nothing covers the topmost one.
    // Otherwise the root is set anew.
    const onlyPagesAreOpen = nav.pages()[0].name === 'WelcomePage' && nav.front() === nav.pages().at(-1) && !dialog();
    await (onlyPagesAreOpen ? nav.popToRoot() : nav.setRoot('WelcomePage'));
  };

  const checkPage = async ({
    checkAccessibility,
    checkCutOff,
  }: Pick<Opening, 'checkAccessibility' | 'checkCutOff'>) => {
    const page = [...document.querySelectorAll('ion-nav > .ion-page')].at(-1);
    const parts = () => [...(page?.children ?? []), ...document.querySelectorAll('ion-alert')] as HTMLElement[];
    // A toast counts as content, so a page that only reports a failure passes.
    const problems = (await until(() => toasts.length > 0 || parts().some(hasContent))) ? [] : ['shows nothing'];
    const namelessButton = [...(page?.querySelectorAll('button') ?? [])].find(hasNoName);
    if (checkCutOff) {
      // Waits for the end of a long form, which is drawn last.
      await new Promise((resolve) => requestIdleCallback(resolve));
      await nextTurn();
      problems.push(...[page!, ...document.querySelectorAll('ion-alert')].flatMap(cutOffParts));
    }
    // The accessibility rules already cover nameless buttons, so the simpler check is for openings
    // without them.
    if (checkAccessibility) problems.push(...(await accessibilityProblems()));
    else if (namelessButton) problems.push(`a button without a name: ${namelessButton.outerHTML}`);
    const html = page?.outerHTML ?? '';
    // Searches the markup, so attributes count too. The word boundaries let a word like nullable
    // pass.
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

  /** A reply without the record of these pages counts as unreadable. */
  const PAGES_OF_ONE_RECORD = /^(StudentCheck(Detail|Edit)|PoliceSignin(Detail|Add))Page$/;

  /** Opens a page, leaves it again and returns its problems. */
  const problemsOf = async ({ name, params, replies, leaveEarly, ...checks }: Opening): Promise<string[]> => {
    const usedParams = changedParams(replies, params);
    if (pagesWithoutRequests.has(name) && usedParams === params) return [];
    useRealIds(replies.startsWith('numeric'));
    requestCount = 0;
    let release: (() => void) | undefined;
    // Must be set before the page opens, so that its first requests already wait.
    repliesHeld = leaveEarly ? new Promise((resolve) => (release = resolve)) : undefined;
    currentReplies = replies;
    signedOut = false;
    toasts = [];
    const problems: string[] = [];
    if (!(await browserDevice.open(name, usedParams))) problems.push('does not open');
    if (leaveEarly) {
      await leave();
      // The order matters: toasts from before the leaving are dropped, and only then may the
      // replies arrive.
      toasts = [];
      release?.();
    }
    await untilSettled();
    problems.push(...(leaveEarly ? checkAfterLeaving() : await checkPage(checks)));
    const key = JSON.stringify([name, params]);
    if (replies === 'normal' && !leaveEarly) {
      // Some requests wait until the browser is idle.
      await new Promise((resolve) => requestIdleCallback(resolve));
      await untilSettled();
      await until(() => !/加载中|正在连接/.test(pageText()));
      normalTexts.set(key, pageText());
    }
    // Tried until the texts agree, as drawing can lag behind the replies. Without a stored text
    // they can never agree, and the page is reported.
    if (/^(texts|numeric)/.test(replies) && !(await until(() => pageText() === normalTexts.get(key))))
      problems.push(
        `shows another text than with normal replies: ${difference(pageText(), normalTexts.get(key) ?? '')}`,
      );
    if (
      replies === 'empty' &&
      !PAGES_OF_ONE_RECORD.test(name) &&
      [pageText(), ...toasts].some((text) => text.includes('网络连接失败'))
    )
      problems.push('reports a lost connection');
    if (!(await until(() => !util.cover()))) problems.push('leaves a cover open');
    // `splice` also empties the list, so the paths aren't reported again by the next opening.
    if (unknownPaths.length) problems.push(`requests unknown paths: ${unknownPaths.splice(0)}`);
    util.dismissLoading();
    await leave();
    if (!requestCount) pagesWithoutRequests.add(name);
    // Angular's empty marker attributes, such as _ngcontent-abc-c1, are removed before the cut, so
    // that the 300 letters are left for the useful part.
    return problems.map((problem) =>
      problem
        .replace(/ _ng[\w-]+=""/g, '')
        .replace(/\s+/g, ' ')
        .slice(0, 300),
    );
  };
  Object.assign(window, { problemsOf });
}
