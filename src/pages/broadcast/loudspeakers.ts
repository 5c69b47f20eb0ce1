import { Injectable, computed, inject, linkedSignal, signal } from '@angular/core';
import { PermissionService } from '../../core/dialogs/permission.service';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { Appendzero, mToMs, millisecondsOf } from '../../core/texts/times';
import { BroadcastService, type Piece, type Terminal, type Zone } from './broadcast.service';

/** What is on air. */
export interface Broadcast {
  piece: Piece;
  /** The server's handle of it. */
  hashKey: string;
  /** In milliseconds, as is the planned end; that of a piece without a length is never reached. */
  since: number;
  until: number;
  /** The id of its play log, once there is one. */
  log: Promise<number | undefined>;
}

/** The chosen terminals, and the school that they are in. */
const CHOSEN = 'arealist';
const CHOSEN_IN = 'arealistDomain';

/** The milliseconds of a length in seconds; endless without one. */
const lasting = (length: Piece['length']) => Number(length) * 1000 || Infinity;

/** The mean of the terminals that aren't silent, and then the next ten above it; nothing when all are. */
export function startVolume(terminals: readonly Terminal[]): number | undefined {
  const loud = terminals.map(({ volume }) => parseInt(`${volume}`, 10)).filter((volume) => volume > 0);
  if (!loud.length) return undefined;
  const mean = Math.round(loud.reduce((sum, volume) => sum + volume, 0) / loud.length);
  if (mean < 10) return 10;
  return mean < 100 ? mean + 10 - (mean % 10) : mean;
}

/** Minutes and seconds of a broadcast, the first of them from its start on. */
export function counter(since: number, now: number): string {
  // A tick may come a moment early, and a server's clock may be ahead.
  const seconds = Math.max(0, Math.floor((now - since + 100) / 1000)) + 1;
  return `${Appendzero(Math.floor(seconds / 60))}:${Appendzero(seconds % 60)}`;
}

/**
 * The loudspeakers of one school: its server, its terminals, those that were chosen, and what is on air. A page and
 * its parts get those of the page's own school, whatever school the app is in by then. There is one such object for
 * each school, and it lasts as long as the sign-in: a broadcast goes on when its console was left. It acts as the member
 * that first came to it, also for a user who has another relation to the same school.
 */
@Injectable({ providedIn: 'any', useFactory: () => Loudspeakers.here() })
export class Loudspeakers {
  private static token: string | null = null;
  private static schools = new Map<string | undefined, Loudspeakers>();

  static here(): Loudspeakers {
    const profile = inject(ProfileService);
    const school = profile.currentRet()?.domain;
    if (this.token !== profile.token()) {
      this.token = profile.token();
      this.schools.clear();
    }
    const speakers = this.schools.get(school) ?? new Loudspeakers();
    this.schools.set(school, speakers);
    return speakers;
  }

  private readonly service = inject(BroadcastService);
  private readonly permission = inject(PermissionService);
  private readonly profile = inject(ProfileService);
  private readonly token = this.profile.token();
  private readonly relation = this.profile.currentRet();

  /** The address of the school's server, once it has let the user in. */
  private readonly server = signal('');
  readonly signedIn = computed(() => this.server() !== '');
  private entering?: Promise<Reply<unknown>>;

  private readonly held = signal<readonly Zone[] | undefined>(undefined);
  /** Nothing until they are known. */
  readonly zones = this.held.asReadonly();
  private readonly terminals = computed(() => this.held()?.flatMap(({ itcTerminalList }) => itcTerminalList) ?? []);

  private readonly picked = signal<readonly string[]>([]);
  /** The addresses of the chosen terminals, in the order in which they were chosen. */
  readonly chosen = this.picked.asReadonly();
  /** Those that the server knows. */
  readonly chosenTerminals = computed(() =>
    this.chosen().flatMap((address) =>
      this.terminals()
        .filter((terminal) => terminal.address.trim() === address.trim())
        .map(({ name }) => ({ address, name })),
    ),
  );
  /** In place of the chosen ones; only for the visit of the console in which it was said. */
  readonly allSchool = signal(false);
  /** The addresses to which a broadcast goes now; none before the zones are known, nor where nobody would hear it. */
  readonly addressed = computed<readonly string[]>(() => {
    if (this.allSchool()) return [...new Set(this.terminals().map(({ address }) => address.trim()))];
    return this.chosenTerminals().length ? this.chosen() : [];
  });

  private readonly onAir = signal<Broadcast | undefined>(undefined);
  readonly running = this.onAir.asReadonly();
  private readonly starting = signal(false);
  /** Something is on air, or about to be. */
  readonly busy = computed(() => this.starting() || !!this.onAir());
  private readonly ending = signal(false);
  /** The server has been asked to stop what is on air. */
  readonly stopping = this.ending.asReadonly();
  private readonly now = signal(0);
  /** How long it has been on air. */
  readonly elapsed = computed(() => counter(this.onAir()?.since ?? 0, this.now()));
  private ticks?: ReturnType<typeof setInterval>;
  /** Counts the broadcasts that were started here. */
  private started = 0;
  private stopped?: string;

  private readonly wantedVolume = signal<number | undefined>(undefined);
  private readonly startVolume = linkedSignal<readonly Terminal[], number>({
    source: this.terminals,
    computation: (terminals, before) => startVolume(terminals) ?? before?.value ?? 0,
  });
  /** Until the user has set it, what the terminals are set to, by and large: that is shown and never sent. */
  readonly volume = computed(() => this.wantedVolume() ?? this.startVolume());
  /** By the server, for the running broadcast. */
  private acceptedVolume?: number;
  private tuned: Promise<Reply<unknown> | undefined> = Promise.resolve(undefined);

  private constructor() {
    const { relation } = this;
    if (relation && localStorage.getItem(CHOSEN_IN) === relation.domain) {
      this.picked.set((localStorage.getItem(CHOSEN) ?? '').split(',').filter(Boolean));
    }
  }

  /** For each visit of the console: finds the school's server, its zones, and what is on air. */
  async visit(): Promise<Reply<unknown>> {
    this.allSchool.set(false);
    this.held.set(undefined);
    void this.resume();
    await this.askForNetwork();
    return this.readZones();
  }

  /**
   * Asks for the permission to reach the school's network, before signing in to its server. Signing in follows whatever
   * the answer: the server may stand elsewhere. Call this before showing a cover, which would lie over the question.
   */
  async askForNetwork(): Promise<void> {
    if (!this.signedIn()) await this.permission.requestLocalNetwork();
  }

  async readZones(): Promise<Reply<Zone[]>> {
    const reply = await this.ask((server) => this.service.zones(server));
    if (reply.ok) this.held.set(reply.data);
    return reply;
  }

  /**
   * Signs in first where that hasn't succeeded yet. The server may also have forgotten who signed in: what it refuses is
   * asked once more after a new sign-in. Who has signed out of the app is heard no more.
   */
  private async ask<T>(question: (server: string) => Promise<Reply<T>>, renewed = false): Promise<Reply<T>> {
    if (this.token !== this.profile.token()) return { ok: false, refused: false, status: 0, message: '' };
    if (!this.signedIn()) {
      const entered = await (this.entering ??= this.enter().finally(() => (this.entering = undefined)));
      return entered.ok ? this.ask(question, true) : entered;
    }
    const reply = await question(this.server());
    if (reply.ok || !reply.refused || renewed) return reply;
    this.server.set('');
    return this.ask(question);
  }

  private async enter(): Promise<Reply<unknown>> {
    const server = await this.service.server();
    if (!server.ok) return server;
    const reply = await this.service.signIn(server.data);
    if (reply.ok) this.server.set(server.data);
    return reply;
  }

  choose(addresses: readonly string[]): void {
    this.picked.set(addresses);
    localStorage.setItem(CHOSEN, addresses.join(','));
    localStorage.setItem(CHOSEN_IN, this.relation?.domain ?? '');
  }

  leaveOut(address: string): void {
    this.choose(this.chosen().filter((one) => one !== address));
  }

  isOnAir({ kind, id }: Piece): boolean {
    const piece = this.running()?.piece;
    return id !== undefined && piece?.kind === kind && piece.id === id;
  }

  /** Plays a piece on the addressed terminals. Nothing is sent to none, nor beside another broadcast. */
  async play(piece: Piece): Promise<Reply<unknown> | undefined> {
    const terminals = this.addressed();
    if (!terminals.length || this.busy()) return undefined;
    this.starting.set(true);
    this.started++;
    const reply = await this.ask((server) => this.service.play(server, piece, terminals));
    this.starting.set(false);
    if (!reply.ok) return reply;
    const since = Date.now();
    const until = since + lasting(piece.length);
    const log = this.service.openLog({
      logHashKey: reply.data,
      taskName: piece.name,
      playLength: until === Infinity ? undefined : until,
      playLengthStr: piece.length,
    });
    this.hold({
      piece,
      hashKey: reply.data,
      since,
      until,
      log: log.then((opened) => (opened.ok ? opened.data?.id : undefined)),
    });
    return reply;
  }

  /** Plays a spoken message once, beside whatever is on air, on the terminals that were addressed when it was spoken. */
  async speak(url: string, terminals: readonly string[]): Promise<Reply<unknown> | undefined> {
    return terminals.length ? this.ask((server) => this.service.speak(server, url, terminals)) : undefined;
  }

  async stop(broadcast: Broadcast): Promise<Reply<unknown> | undefined> {
    if (broadcast !== this.running() || this.stopping()) return undefined;
    this.ending.set(true);
    const reply = await this.ask((server) => this.service.stop(server, broadcast.hashKey, broadcast.piece.kind));
    this.ending.set(false);
    if (!reply.ok) return reply;
    this.forget(broadcast);
    void broadcast.log.then((id) => (id === undefined ? undefined : this.service.closeLog(id)));
    return reply;
  }

  /** Shows it no more. */
  forget(broadcast: Broadcast): void {
    this.stopped = broadcast.hashKey;
    if (broadcast === this.running()) this.hold(undefined);
  }

  /** One after the other reaches the server. A refused one returns to the last that was accepted. */
  setVolume(volume: number): Promise<Reply<unknown> | undefined> {
    this.wantedVolume.set(volume);
    return (this.tuned = this.tuned.then(() => this.sendVolume()));
  }

  private async sendVolume(): Promise<Reply<unknown> | undefined> {
    const [broadcast, volume] = [this.running(), this.wantedVolume()];
    if (!broadcast || volume === undefined || volume === this.acceptedVolume) return undefined;
    const reply = await this.ask((server) => this.service.volume(server, broadcast.hashKey, volume));
    if (broadcast !== this.running()) return undefined;
    if (reply.ok) this.acceptedVolume = volume;
    // Another one follows.
    else if (volume !== this.wantedVolume()) return undefined;
    else this.wantedVolume.set(this.acceptedVolume);
    return reply;
  }

  /** Finds out what the user has left on air before the app was closed. */
  private async resume(): Promise<void> {
    const { started } = this;
    if (this.busy() || !this.relation) return;
    const reply = await this.service.lastLog(this.relation.domainUserId);
    if (!reply.ok || started !== this.started || this.running()) return;
    const { id, logStatus, logHashKey, taskName = '', playLength, playLengthStr, createTime } = reply.data ?? {};
    const until = millisecondsOf(playLength);
    if (Number(logStatus) !== 1 || !logHashKey || logHashKey === this.stopped || !(until > Date.now())) return;
    this.hold({
      piece: { kind: 'music', name: taskName, url: '', length: playLengthStr },
      hashKey: logHashKey,
      since: mToMs(createTime) || Date.now(),
      until,
      log: Promise.resolve(id),
    });
  }

  /** Until its planned end, by the clock on the wall: a phone that sleeps counts no seconds. */
  private hold(broadcast: Broadcast | undefined): void {
    clearInterval(this.ticks);
    this.acceptedVolume = undefined;
    this.wantedVolume.set(undefined);
    this.onAir.set(broadcast);
    if (!broadcast) return;
    this.now.set(Date.now());
    this.ticks = setInterval(() => {
      this.now.set(Date.now());
      if (Date.now() >= broadcast.until) this.hold(undefined);
    }, 1000);
  }
}
