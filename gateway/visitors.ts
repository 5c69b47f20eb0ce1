/*
 * Keeps visits in memory and moves them through their states, for parents who book and for staff
 * who host. Parents' routes look up orders by `userId` and staff routes by `intervieweeId`,
 * through the shared `ordersOf` and `find`, which also mark late visits as expired. Bookings start
 * as waiting and need the host's answer, while invitations start as granted. Both are stored by
 * `add`. Sample visits are created at start through the same functions as real requests.
 */
import { midnight } from './calendar.ts';
import { paged } from './query.ts';
import { checkFields, fieldsOf, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { VISITS } from './sample-visits.ts';
import type { Member } from './school.ts';

/**
 * The order of the numbers matters: `ordersOf` treats all states up to `GRANTED` as still open and
 * able to expire.
 */
const BOOKED = 0;
const GRANTED = 1;
const ON_SITE = 2;
const OVER = 3;
const REFUSED = 4;
const EXPIRED = 5;
const CANCELLED = 6;

/** A booking by a parent ("selfOrder") or an invitation by the host. Times are in epoch seconds. */
interface Order {
  id: string;
  domain: string;
  visitType: 'selfOrder' | 'invitation';
  visitorStatus: number;
  name: string;
  /** The member id of the visitor, empty for invited guests. */
  userId: string;
  interviewee: string;
  intervieweeId: string;
  orderTime: number;
  createTime: number;
  /**
   * The time of the host's answer to a booking, null before that.
   */
  auditTime?: number | null;
  visitTime?: number | null;
  leaveTime?: number | null;
  /**
   * Keeps further fields from the client, such as the reason and the licence plate.
   */
  [field: string]: Json;
}

/**
 * Selects the side from which a member sees orders: as the visitor or as the host.
 */
type PersonField = 'userId' | 'intervieweeId';

/**
 * In milliseconds, like `Date.now()`. Times pass through `seconds` before they are stored in an
 * order.
 */
const HOUR = 3_600_000;
const seconds = (time = Date.now()) => Math.floor(time / 1000);

/** Visits to a school: bookings by parents, and invitations by staff. */
export const visitors: Feature = ({ visitor }, world) => {
  const orders = new Map<string, Order>();
  let lastNumber = 0;

  const check = ({ member }: Call, right: string) => {
    if (!world.hasPermission(member, right)) throw refuse(1004, '您没有对应操作权限');
  };

  /**
   * Returns the visits with the member's id in `personField`, the most recently created first. Visits expire if the
   * visitor is 30 minutes late.
   */
  const ordersOf = (personField: PersonField, { member }: Call, query: Record<string, string> = {}): Order[] => {
    const own = [...orders.values()]
      .filter((order) => order[personField] === member.id)
      .sort((a, b) => b.createTime - a.createTime);
    // No timer runs; the expiry is written to the stored order when somebody reads it. This must
    // precede the status filter below, or a late visit would still be listed as waiting. A visit
    // due at 10:00 is open at 10:30:00 and expired at 10:30:01.
    for (const order of own) {
      if (order.visitorStatus <= GRANTED && order.orderTime + 1800 < seconds()) order.visitorStatus = EXPIRED;
    }
    // Query values are text, so the fields are compared as text. A missing or empty value doesn't
    // filter, but "0" is a non-empty string and does select waiting bookings.
    return own.filter((order) =>
      (['visitorStatus', 'visitType'] as const).every((key) => !query[key] || `${order[key]}` === query[key]),
    );
  };
  // Searches only the member's own orders, with their expiry up to date, so callers can rely on
  // `visitorStatus`. The id of somebody else's order is refused like an unknown one.
  const find = (personField: PersonField, id: string | undefined, call: Call): Order => {
    const found = ordersOf(personField, call).find((order) => order.id === id);
    if (!found) throw refuse(1001, '该预约不存在');
    return found;
  };

  const notifyMember = (
    id: string,
    appBundleId: 'accessPar' | 'accessStaf',
    order: Order,
    message: string,
    createTime?: number,
  ) =>
    world.notify(
      world.members.filter((member) => member.id === id),
      { message, appBundleId, recordId: order.id, createTime },
    );

  // Validates and stores an order. Fields after the spread of `sent` override what was sent, so
  // the id, the host and the creation time are set here. The number is taken after the checks, so
  // a refused request uses none up.
  const add = (sent: Json, host: Member, createTime = Date.now()): Order => {
    requireFields(sent, 'sex', 'followNumber', 'licensePlate');
    if (!sent.name || !sent.mobile || !sent.idCard || !sent.reason) throw refuse(400, '请填写完整的来访信息');
    // Compares with the creation time instead of the present, so that samples from past days pass.
    // The negated form also refuses a missing time.
    if (!(sent.orderTime > seconds(createTime))) throw refuse(400, '到访时间不正确');
    const id = `visit-${++lastNumber}`;
    const order: Order = {
      auditTime: null,
      visitTime: null,
      leaveTime: null,
      ...sent,
      // if the visitor comes alone, the service returns null instead of 0
      followNumber: sent.followNumber || null,
      id,
      domain: host.domain,
      domainName: world.school(host.domain).name,
      orderQrCode: `quillon:visit:${id}`,
      interviewee: host.name,
      intervieweeId: host.id,
      intervieweeMobile: host.phone,
      createTime: seconds(createTime),
    };
    orders.set(id, order);
    return order;
  };

  // Looks up the host first, so that an unknown phone number leaves no order behind. The fields
  // after the spread fix the type, state and visitor, whatever was sent.
  const book = (sent: Json, by: Member, createTime?: number): Order => {
    const host = hostOf(sent.intervieweeMobile, by);
    const order = add({ ...sent, visitType: 'selfOrder', visitorStatus: BOOKED, userId: by.id }, host, createTime);
    notifyMember(host.id, 'accessStaf', order, `${order.name}预约来访，请回复`, createTime);
    return order;
  };

  // Records the host's answer and tells the visitor. Any status but `GRANTED` is reported as a
  // refusal, so callers must pass only these two.
  const answer = (order: Order, status: number, time = Date.now()) => {
    Object.assign(order, { visitorStatus: status, auditTime: seconds(time) });
    const text = status === GRANTED ? '已同意您的来访预约' : '拒绝了您的来访预约';
    notifyMember(order.userId, 'accessPar', order, `${order.interviewee}${text}`, time);
  };

  // Finds staff by phone number within the school of the given member only.
  const hostOf = (phone: string, { domain }: Member): Member => {
    const host = world.members.find(
      (member) => member.domain === domain && member.userType === 'STAFF' && member.phone === phone,
    );
    if (!host) throw refuse(404, '被访人不存在');
    return host;
  };

  VISITS.forEach(({ host: key, by, guest, day, hour, state, ...more }, index) => {
    const host = world.member(`primary-${key}`)!;
    const member = by && world.member(`primary-${by}`)!;
    const visitor = member
      ? { name: member.name, sex: member.gender === 'MALE' ? '男' : '女', mobile: member.phone }
      : guest;
    // A visitor on site was due 30 minutes before the last full ten minutes: at 10:47 that is
    // 10:10. With the arrival five minutes later, at 10:15, the visit is already under way
    // whenever the gateway starts.
    const time =
      state === 'on site'
        ? Math.floor(Date.now() / 600_000) * 600_000 - HOUR / 2
        : midnight(Date.now(), day) + hour * HOUR;
    // Created on the day before the visit, or yesterday for visits today or later: `day` 3 gives
    // -1 and `day` -2 gives -3. Each sample is half an hour after the previous one, from 9:00, so
    // the one with index 3 is from 10:30.
    const created = midnight(Date.now(), Math.min(day, 0) - 1) + (9 + index / 2) * HOUR;
    const sent = {
      followNumber: 0,
      licensePlate: '',
      ...more,
      ...visitor,
      orderTime: seconds(time),
      intervieweeMobile: host.phone,
    };
    const order = member
      ? book(sent, member, created)
      : add({ ...sent, visitType: 'invitation', visitorStatus: GRANTED, userId: '' }, host, created);
    // Bookings with any other state were first answered, an hour after their creation. Invitations
    // need no answer, and a booking without a state keeps waiting.
    if (state === 'cancelled') order.visitorStatus = CANCELLED;
    else if (member && state) answer(order, state === 'refused' ? REFUSED : GRANTED, created + HOUR);
    // A finished visit passes through this step too, because it needs an arrival time before its
    // departure is set below.
    if (state === 'on site' || state === 'over') {
      Object.assign(order, { visitorStatus: ON_SITE, visitTime: seconds(time + HOUR / 12) });
    }
    if (state === 'over') Object.assign(order, { visitorStatus: OVER, leaveTime: seconds(time + HOUR) });
  });

  // Clients send the page size as `limit`, but `paged` expects `size`.
  const page = (found: Order[], { page, limit }: Record<string, string>) => paged(found, { page, size: limit });

  visitor.get('/v1/app/selfOrder/page', (call) => {
    check(call, 'accessPar:read');
    checkFields(call.query, { visitorUserId: call.member.id });
    const booked = ordersOf('userId', call, call.query);
    return page(booked, call.query);
  });
  visitor.get('/v1/app/selfOrder/getStaffByMobile/:phone', ({ params, member }) => {
    const { id, name } = hostOf(params.phone, member);
    return { id, name };
  });
  visitor.post('/v1/app/selfOrder', (call) => {
    check(call, 'accessPar:create');
    checkFields(call.body, { visitType: 'selfOrder', userId: call.member.id });
    return book(call.body, call.member);
  });
  visitor.get('/v1/app/selfOrder/updateStatus', (call) => {
    check(call, 'accessPar:update');
    const order = find('userId', call.query['id'], call);
    // A visitor can only cancel, and only while the host hasn't answered and the booking hasn't
    // expired.
    if (order.visitorStatus !== BOOKED || call.query['visitorStatus'] !== `${CANCELLED}`) throw refuse(409, '');
    order.visitorStatus = CANCELLED;
    notifyMember(order.intervieweeId, 'accessStaf', order, `${order.name}取消了来访预约`);
  });
  visitor.get('/v1/app/selfOrder/:id', (call) => find('userId', call.params.id, call));
  visitor.del('/v1/app/selfOrder/:id', (call) => {
    check(call, 'accessPar:update');
    const { id, visitorStatus } = find('userId', call.params.id, call);
    if (![REFUSED, EXPIRED].includes(visitorStatus)) throw refuse(409, '');
    orders.delete(id);
  });

  // Bookings that still need the host's answer. Expired ones have already dropped out in
  // `ordersOf`.
  const waiting = (call: Call) =>
    ordersOf('intervieweeId', call, { visitorStatus: `${BOOKED}`, visitType: 'selfOrder' });
  visitor.get('/v1/app/order/getCountByReservation', (call) => {
    // The list is sorted by creation, so the message is the reason of the latest booking.
    const [newest, ...others] = waiting(call);
    return newest ? { totalNum: others.length + 1, message: newest['reason'] } : { totalNum: 0 };
  });
  visitor.get('/v1/app/order/page', (call) => {
    check(call, 'accessStaf:read');
    checkFields(call.query, { intervieweeId: call.member.id });
    return page(ordersOf('intervieweeId', call, call.query), call.query);
  });
  visitor.get('/v1/app/order/updateStatus', (call) => {
    const order = find('intervieweeId', call.query['id'], call);
    const status = Number(call.query['visitorStatus']);
    // The type decides what the host may do: a waiting booking can be granted or refused, while an
    // invitation was granted from the start and can only be cancelled.
    if (order.visitType === 'selfOrder') {
      check(call, 'accessStaf:update');
      if (![GRANTED, REFUSED].includes(status)) throw refuse(400, '预约状态不正确');
      if (order.visitorStatus !== BOOKED) throw refuse(409, '该预约已取消、过期或回复，请刷新后查看');
      return answer(order, status);
    }
    if (status !== CANCELLED) throw refuse(400, '邀请状态不正确');
    if (order.visitorStatus !== GRANTED) throw refuse(409, '访客已到访或邀请已失效，不能取消');
    order.visitorStatus = CANCELLED;
  });
  visitor.get('/v1/app/order/:id', (call) => find('intervieweeId', call.params.id, call));
  visitor.del('/v1/app/order/:id', (call) => {
    check(call, 'accessStaf:delete');
    const { id, visitType, visitorStatus } = find('intervieweeId', call.params.id, call);
    // An invitation can be deleted once it is over or expired, a booking only after a refusal.
    // Cancelled orders of either type stay.
    const deletable = visitType === 'selfOrder' ? [REFUSED] : [OVER, REFUSED, EXPIRED];
    if (!deletable.includes(visitorStatus)) throw refuse(409, '该预约单不能删除');
    orders.delete(id);
  });
  visitor.post('/v1/app/order', (call) => {
    check(call, 'accessStaf:create');
    const { id: intervieweeId, name: interviewee, phone: intervieweeMobile } = call.member;
    checkFields(call.body, { intervieweeId, interviewee, intervieweeMobile });
    checkFields(call.body, { visitType: 'invitation', visitorStatus: GRANTED, userId: '' });
    return add(call.body, call.member);
  });
  // Sends an expired invitation again with a new time. The order was found by the id in the body,
  // so the assignment below leaves its id, and thus its key in the map, unchanged.
  visitor.put('/v1/app/order', (call) => {
    check(call, 'accessStaf:update');
    const order = find('intervieweeId', call.body.id, call);
    if (order.visitType !== 'invitation' || order.visitorStatus !== EXPIRED) throw refuse(409, '该邀请不能重新发出');
    // Without a future time, the renewed invitation could expire again at the next read.
    if (!(call.body.orderTime > seconds())) throw refuse(400, '到访时间不正确');
    checkFields(call.body, { visitorStatus: GRANTED });
    requireFields(call.body, ...fieldsOf(order));
    Object.assign(order, call.body);
  });
};
