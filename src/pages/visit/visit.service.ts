/*
 * Reads and changes visits under two paths, one for the visitor's side and one for the host's.
 * Plain reads go through `get`. Changes to an order aren't sent at once: the methods return a
 * `Once`, whose `send` makes the request and whose `find` asks the service whether the change is
 * already there. For that, `find` compares the stored order with the values that were sent.
 */
import { Injectable, inject } from '@angular/core';
import { ProfileService } from '../../core/profile.service';
import { ApiService, type PageResult, type Reply } from '../../core/requests/api.service';
import { findDeleted, hasSameValues, findCreated, type Once } from '../../core/requests/once';
import { pathSegment } from '../../core/texts/texts';

/** A visitor's booking or a host's invitation. Times are epoch seconds. */
export interface VisitOrder {
  id: string;
  visitType?: 'selfOrder' | 'invitation';
  /** A key of `STATUSES`, as a number or as text. */
  visitorStatus?: number | string;
  name?: string;
  sex?: string;
  mobile?: string;
  idCard?: string;
  /** The planned time of the visit. */
  orderTime?: number;
  /** The number of people who accompany the visitor. */
  followNumber?: number;
  licensePlate?: string;
  reason?: string;
  /** The visitor's member id; empty for an invited guest. */
  userId?: string;
  /** The name of the host. */
  interviewee?: string;
  intervieweeMobile?: string;
  intervieweeId?: string;
  domainName?: string;
  createTime?: number;
  /** The time of the host's answer. */
  auditTime?: number;
  visitTime?: number;
  leaveTime?: number;
  orderQrCode?: string;
}

export type VisitPages = Reply<PageResult<VisitOrder> | null>;

/**
 * The keys are also the two values of `Side`.
 */
const PATHS = { visitor: '/v1/app/selfOrder', host: '/v1/app/order' };
export type Side = keyof typeof PATHS;

@Injectable({ providedIn: 'any' })
export class VisitService {
  private readonly api = inject(ApiService);
  private readonly profile = inject(ProfileService);

  /**
   * Read anew for each request rather than stored, so a change of the current profile counts from
   * the next call on.
   */
  private get memberId(): string {
    return this.profile.currentRet()?.domainUserId ?? '';
  }

  /** An empty `visitorStatus` means any. */
  booked(visitorStatus: number | '', page: number): Promise<VisitPages> {
    return this.get('visitor', '/page', { page, visitorStatus, visitorUserId: this.memberId, limit: 10 });
  }

  /** Returns a page of the visits to the user: bookings or invitations. */
  received(visitType: VisitOrder['visitType'], visitorStatus: number | '', page: number): Promise<VisitPages> {
    return this.get('host', '/page', { page, visitorStatus, visitType, intervieweeId: this.memberId });
  }

  unanswered(page: number): Promise<VisitPages> {
    // Only bookings can wait for an answer: `invite` creates its orders with status 1, already
    // granted.
    const query = { page, visitorStatus: 0, visitType: 'selfOrder', intervieweeId: this.memberId };
    return this.get('host', '/page', { ...query, limit: 10, isUpcoming: true });
  }

  read(side: Side, id: string): Promise<Reply<VisitOrder | null>> {
    return this.get(side, `/${pathSegment(id)}`);
  }

  /** Grants (1), refuses (4) or cancels (6) a visit. */
  change(side: Side, { id }: VisitOrder, visitorStatus: 1 | 4 | 6): Once<unknown> {
    return {
      send: () => this.get(side, '/updateStatus', { id, visitorStatus }),
      // Reads the order again: after a refusal it is found once its status is 4, and as long as it
      // is still 0 the result is undefined.
      find: () => this.findWith(side, id, { visitorStatus }),
    };
  }

  remove(side: Side, { id }: VisitOrder): Once<unknown> {
    return {
      send: () => this.api.businessDelete(`${PATHS[side]}/${pathSegment(id)}`, 'visitor_url'),
      find: () =>
        findDeleted(this.read(side, id), side === 'visitor' ? this.booked('', 1) : this.received('selfOrder', '', 1)),
    };
  }

  /**
   * Looked up on the visitor's side, by the phone number of the person to be visited.
   */
  hostOf(phone: string): Promise<Reply<{ name?: string } | null>> {
    return this.get('visitor', `/getStaffByMobile/${pathSegment(phone)}`);
  }

  book(entered: Partial<VisitOrder>): Once<VisitOrder | undefined> {
    // The spread comes first so that `entered` can't override the member id or the type.
    const order = { ...entered, userId: this.memberId, visitType: 'selfOrder' as const };
    return this.create('visitor', order, 'intervieweeMobile', () => this.booked('', 1));
  }

  /**
   * The user is the host here, so the member id goes into `intervieweeId` and the guest's `userId`
   * stays empty. The fixed values follow the spread and win over anything in `entered`.
   */
  invite(entered: Partial<VisitOrder>): Once<VisitOrder | undefined> {
    const order = {
      ...entered,
      intervieweeId: this.memberId,
      userId: '',
      visitType: 'invitation' as const,
      visitorStatus: 1,
    };
    return this.create('host', order, 'intervieweeId', () => this.received('invitation', '', 1));
  }

  /** Renews an expired invitation. */
  inviteAgain(order: VisitOrder, entered: Partial<VisitOrder>): Once<VisitOrder | undefined> {
    // The request carries the whole old order with these changes laid over it, but `find` compares
    // only the changes. The status is among them, so an order that is still expired (5) isn't
    // taken for a renewed one.
    const changes = { ...entered, visitorStatus: 1 };
    return {
      send: () => this.api.businessPost(PATHS.host, { ...order, ...changes }, 'visitor_url', 'put'),
      find: () => this.findWith('host', order.id, changes),
    };
  }

  schools(): Promise<Reply<unknown>> {
    return this.api.businessPost('/v1/school/search', {}, 'emergency_url');
  }

  private create(
    side: Side,
    order: Partial<VisitOrder>,
    hostField: keyof VisitOrder,
    loadNewest: () => Promise<VisitPages>,
  ): Once<VisitOrder | undefined, Partial<VisitOrder>> {
    // What makes a stored order count as the one sent. `hostField` differs because a booking names
    // the host by phone number and an invitation by member id. `sex` and `idCard` aren't compared.
    const fields = ['name', 'mobile', hostField, 'orderTime', 'followNumber', 'licensePlate', 'reason'];
    const isSame = (made: VisitOrder, sent: Partial<VisitOrder>) => isAsSent(made, sent, fields);
    return {
      content: order,
      send: () => this.api.businessPost(PATHS[side], order, 'visitor_url'),
      // `loadNewest` is a function so that the list is fetched when `find` runs. A list loaded
      // along with the `Once` would be older than the order it should contain.
      find: (lost) => findCreated(loadNewest(), lost, isSame),
    };
  }

  /** Returns undefined if the order doesn't contain these `values`. */
  private async findWith(side: Side, id: string, values: object): Promise<Reply<VisitOrder | undefined> | undefined> {
    const reply = await this.read(side, id);
    // A failed read is passed on as it is, which keeps "couldn't ask" apart from "not there", the
    // undefined below.
    if (!reply.ok) return reply;
    const order = reply.data ?? undefined;
    return order && isAsSent(order, values, Object.keys(values)) ? { ok: true, data: order } : undefined;
  }

  /**
   * `T` follows from the return type of the calling method; the data isn't checked against it
   * here.
   */
  private get<T>(side: Side, path: string, query = {}): Promise<Reply<T>> {
    return this.api.businessGet(PATHS[side] + path, query, 'visitor_url');
  }
}

/** The service may omit `followNumber` if the visitor comes alone. */
function isAsSent(order: VisitOrder, sent: object, fields: readonly string[]): boolean {
  // A missing number counts as 0, so an order sent with 0 companions still matches a stored one
  // that lacks the field.
  return hasSameValues({ ...order, followNumber: order.followNumber || 0 }, sent, fields);
}
