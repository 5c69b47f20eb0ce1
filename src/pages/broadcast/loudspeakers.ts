import { Injectable, computed, inject, linkedSignal, signal } from '@angular/core';
import { PermissionService } from '../../core/dialogs/permission.service';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { sameId } from '../../core/texts/texts';
import { Appendzero, mToMs, millisecondsOf } from '../../core/texts/times';
import { BroadcastService, type Piece, type Terminal, type Zone } from './broadcast.service';

export interface Broadcast {
  piece: Piece;
  /** The server's key for the broadcast. */
  hashKey: string;
  /** The start, in epoch milliseconds. */
  since: number;
  /** The planned end, in epoch milliseconds. Infinity for a piece without a length. */
  until: number;
  /** The id of the broadcast's log; undefined if the log couldn't be created. */
  logId: Promise<number | undefined>;
}

/** Keys in `localStorage`. */
const CHOSEN_TERMINALS_KEY = 'arealist';
const CHOSEN_SCHOOL_KEY = 'arealistDomain';

const toMilliseconds = (length: Piece['length']) => Number(length) * 1000 || Infinity;

/** Returns the mean volume, raised to the next ten: a mean of 30 or 35 gives 40. Muted terminals don't count. */
export function estimateVolume(terminals: readonly Terminal[]): number | undefined {
  const loud = terminals.map(({ volume }) => parseInt(`${volume}`, 10)).filter((volume) => volume > 0);
  if (!loud.length) return undefined;
  const mean = Math.round(loud.reduce((sum, volume) => sum + volume, 0) / loud.length);
  if (mean < 10) return 10;
  return mean < 100 ? mean + 10 - (mean % 10) : mean;
}

/** Returns the time since the start as "mm:ss", beginning with "00:01". */
export function counter(since: number, now: number): string {
  // The timer can be 100 ms early, and the server's clock can be ahead.
  const seconds = Math.max(0, Math.floor((now - since + 100) / 1000)) + 1;
  return `${Appendzero(Math.floor(seconds / 60))}:${Appendzero(seconds % 60)}`;
}

/**
 * The loudspeakers of one school. All broadcast pages for this school share one instance until the user signs out, so
 * that each page can stop a broadcast that another page has started. Requests always use the relation in which the
 * instance was created.
 */
@Injectable({ providedIn: 'any', useFactory: () => Loudspeakers.ofSelectedSchool() })
export class Loudspeakers {
  private static token: string | null = null;
  private static instances = new Map<string | undefined, Loudspeakers>();

  static ofSelectedSchool(): Loudspeakers {
    const profile = inject(ProfileService);
    const school = profile.currentRet()?.domain;
    if (this.token !== profile.token()) {
      this.token = profile.token();
      this.instances.clear();
    }
    const speakers = this.instances.get(school) ?? new Loudspeakers();
    this.instances.set(school, speakers);
    return speakers;
  }

  private readonly service = inject(BroadcastService);
  private readonly permission = inject(PermissionService);
  private readonly profile = inject(ProfileService);
  private readonly token = this.profile.token();
  private readonly relation = this.profile.currentRet();

  /** The address of the broadcast server; empty while the user isn't signed in there. */
  private readonly server = signal('');
  readonly signedIn = computed(() => this.server() !== '');
  private signingIn?: Promise<Reply<unknown>>;

  private readonly writableZones = signal<readonly Zone[] | undefined>(undefined);
  readonly zones = this.writableZones.asReadonly();
  private readonly terminals = computed(() => this.zones()?.flatMap(({ itcTerminalList }) => itcTerminalList) ?? []);

  private readonly writableChosen = signal<readonly string[]>([]);
  /** The addresses of the chosen terminals, in the order in which the user chose them. */
  readonly chosen = this.writableChosen.asReadonly();
  /** The chosen terminals that the server lists. A terminal in two zones appears twice. */
  readonly chosenTerminals = computed(() =>
    this.chosen().flatMap((address) =>
      this.terminals()
        .filter((terminal) => terminal.address.trim() === address.trim())
        .map(({ name }) => ({ address, name })),
    ),
  );
  /** Whether to broadcast to all terminals. Reset when a `BroadcastPage` opens or closes. */
  readonly allSchool = signal(false);
  readonly targets = computed<readonly string[]>(() => {
    if (this.allSchool()) return [...new Set(this.terminals().map(({ address }) => address.trim()))];
    return this.chosenTerminals().length ? this.chosen() : [];
  });

  private readonly writableRunning = signal<Broadcast | undefined>(undefined);
  readonly running = this.writableRunning.asReadonly();
  private readonly starting = signal(false);
  readonly busy = computed(() => this.starting() || !!this.writableRunning());
  private readonly writableStopping = signal(false);
  readonly stopping = this.writableStopping.asReadonly();
  private readonly now = signal(0);
  /** How long the broadcast has been running, as "mm:ss". */
  readonly elapsed = computed(() => counter(this.writableRunning()?.since ?? 0, this.now()));
  private timer?: ReturnType<typeof setInterval>;
  private startCount = 0;
  private stoppedKey?: string;

  private readonly wantedVolume = signal<number | undefined>(undefined);
  private readonly estimatedVolume = linkedSignal<readonly Terminal[], number>({
    source: this.terminals,
    computation: (terminals, before) => estimateVolume(terminals) ?? before?.value ?? 0,
  });
  readonly volume = computed(() => this.wantedVolume() ?? this.estimatedVolume());
  private acceptedVolume?: number;
  private volumeRequests: Promise<Reply<unknown> | undefined> = Promise.resolve(undefined);

  private constructor() {
    const { relation } = this;
    if (relation && localStorage.getItem(CHOSEN_SCHOOL_KEY) === relation.domain) {
      this.writableChosen.set((localStorage.getItem(CHOSEN_TERMINALS_KEY) ?? '').split(',').filter(Boolean));
    }
  }

  /** Loads the zones for a `BroadcastPage`, and looks for a running broadcast. */
  async prepareConsole(): Promise<Reply<unknown>> {
    this.allSchool.set(false);
    this.writableZones.set(undefined);
    void this.resume();
    await this.askForNetwork();
    return this.readZones();
  }

  /**
   * Asks for the permission to use the local network. The server may be elsewhere, so the answer doesn't matter. Call
   * this before showing a cover, which would hide the question.
   */
  async askForNetwork(): Promise<void> {
    if (!this.signedIn()) await this.permission.requestLocalNetwork();
  }

  async readZones(): Promise<Reply<Zone[]>> {
    const reply = await this.request((server) => this.service.zones(server));
    if (reply.ok) this.writableZones.set(reply.data);
    return reply;
  }

  /**
   * Sends a request, after signing in if necessary. The session may have ended, so a refused request is sent once more
   * after a new sign-in. Fails without a message if the user has signed out of the app.
   */
  private async request<T>(send: (server: string) => Promise<Reply<T>>, justSignedIn = false): Promise<Reply<T>> {
    if (this.token !== this.profile.token()) return { ok: false, refused: false, status: 0, message: '' };
    if (!this.signedIn()) {
      const reply = await (this.signingIn ??= this.signIn().finally(() => (this.signingIn = undefined)));
      return reply.ok ? this.request(send, true) : reply;
    }
    const reply = await send(this.server());
    if (reply.ok || !reply.refused || justSignedIn) return reply;
    this.server.set('');
    return this.request(send);
  }

  private async signIn(): Promise<Reply<unknown>> {
    const server = await this.service.server();
    if (!server.ok) return server;
    const reply = await this.service.signIn(server.data);
    if (reply.ok) this.server.set(server.data);
    return reply;
  }

  chooseTerminals(addresses: readonly string[]): void {
    this.writableChosen.set(addresses);
    localStorage.setItem(CHOSEN_TERMINALS_KEY, addresses.join(','));
    localStorage.setItem(CHOSEN_SCHOOL_KEY, this.relation?.domain ?? '');
  }

  removeTerminal(address: string): void {
    this.chooseTerminals(this.chosen().filter((one) => one !== address));
  }

  isOnAir({ kind, id }: Piece): boolean {
    const piece = this.running()?.piece;
    return piece?.kind === kind && sameId(piece.id, id);
  }

  /** Plays a piece on the terminals in `targets`. Does nothing without terminals or during another broadcast. */
  async play(piece: Piece): Promise<Reply<unknown> | undefined> {
    const terminals = this.targets();
    if (!terminals.length || this.busy()) return undefined;
    this.starting.set(true);
    this.startCount++;
    const reply = await this.request((server) => this.service.play(server, piece, terminals));
    this.starting.set(false);
    if (!reply.ok) return reply;
    const since = Date.now();
    const until = since + toMilliseconds(piece.length);
    const log = this.service.openLog({
      logHashKey: reply.data,
      taskName: piece.name,
      playLength: until === Infinity ? undefined : until,
      playLengthStr: piece.length,
    });
    this.setRunning({
      piece,
      hashKey: reply.data,
      since,
      until,
      logId: log.then((opened) => (opened.ok ? opened.data?.id : undefined)),
    });
    return reply;
  }

  /** Plays a voice message, even during a broadcast. */
  async speak(url: string, terminals: readonly string[]): Promise<Reply<unknown> | undefined> {
    return terminals.length ? this.request((server) => this.service.speak(server, url, terminals)) : undefined;
  }

  async stop(broadcast: Broadcast): Promise<Reply<unknown> | undefined> {
    if (broadcast !== this.running() || this.stopping()) return undefined;
    this.writableStopping.set(true);
    const reply = await this.request((server) => this.service.stop(server, broadcast.hashKey, broadcast.piece.kind));
    this.writableStopping.set(false);
    if (!reply.ok) return reply;
    this.forget(broadcast);
    void broadcast.logId.then((id) => (id === undefined ? undefined : this.service.closeLog(id)));
    return reply;
  }

  /** Hides a broadcast for good. Sends nothing to the server. */
  forget(broadcast: Broadcast): void {
    this.stoppedKey = broadcast.hashKey;
    if (broadcast === this.running()) this.setRunning(undefined);
  }

  /**
   * Waits for the pending request, then sends the latest volume. After a failure, `volume` is again the last value
   * that the server accepted, or the estimate if there is none.
   */
  setVolume(volume: number): Promise<Reply<unknown> | undefined> {
    this.wantedVolume.set(volume);
    return (this.volumeRequests = this.volumeRequests.then(() => this.sendVolume()));
  }

  private async sendVolume(): Promise<Reply<unknown> | undefined> {
    const broadcast = this.running();
    const volume = this.wantedVolume();
    if (!broadcast || volume === undefined || volume === this.acceptedVolume) return undefined;
    const reply = await this.request((server) => this.service.volume(server, broadcast.hashKey, volume));
    if (broadcast !== this.running()) return undefined;
    if (reply.ok) this.acceptedVolume = volume;
    // Ignores the failure: the user has set another volume, which is sent next.
    else if (volume !== this.wantedVolume()) return undefined;
    else this.wantedVolume.set(this.acceptedVolume);
    return reply;
  }

  /**
   * Restores the last broadcast, for example after a restart. Does nothing if the broadcast was stopped, or if its
   * planned end isn't in the future.
   */
  private async resume(): Promise<void> {
    const { startCount } = this;
    if (this.busy() || !this.relation) return;
    const reply = await this.service.lastLog(this.relation.domainUserId);
    // If the user has started a broadcast since, the log is out of date.
    if (!reply.ok || startCount !== this.startCount || this.running()) return;
    const { id, logStatus, logHashKey, taskName = '', playLength, playLengthStr, createTime } = reply.data ?? {};
    const until = millisecondsOf(playLength);
    if (Number(logStatus) !== 1 || !logHashKey || logHashKey === this.stoppedKey || !(until > Date.now())) return;
    this.setRunning({
      piece: { kind: 'music', name: taskName, url: '', length: playLengthStr },
      hashKey: logHashKey,
      since: mToMs(createTime) || Date.now(),
      until,
      logId: Promise.resolve(id),
    });
  }

  /**
   * Sets the running broadcast, and removes it at its planned end. Compares times instead of counting seconds, because
   * timers stop while the phone sleeps.
   */
  private setRunning(broadcast: Broadcast | undefined): void {
    clearInterval(this.timer);
    this.acceptedVolume = undefined;
    this.wantedVolume.set(undefined);
    this.writableRunning.set(broadcast);
    if (!broadcast) return;
    this.now.set(Date.now());
    this.timer = setInterval(() => {
      this.now.set(Date.now());
      if (Date.now() >= broadcast.until) this.setRunning(undefined);
    }, 1000);
  }
}
