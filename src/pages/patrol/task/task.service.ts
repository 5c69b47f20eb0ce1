import { Injectable, inject } from '@angular/core';
import type { RecordData } from '../../../components/fields/field';
import { ApiService, UNREADABLE, readable, type Reply } from '../../../core/requests/api.service';
import type { Once } from '../../../core/requests/once';
import { AreasService } from '../../../core/school/areas.service';
import type { AreaNode } from '../../../core/school/school-area';
import { groupBy } from '../../../core/texts/group-by';
import { pathSegment } from '../../../core/texts/texts';
import type { PatrolMember, PatrolTask } from '../patrol';
import type { OpenTask } from './open-task';
import { kindOf, type Ask, type Group } from './task-kind';

type Send = Once<unknown>['send'];

const OVERTAKEN = '该任务已被提交或删除，这里填写的内容不能再提交';
const CHANGED_SINCE = '此次巡查已提交成功，之后的修改不能再提交';
/** How often a question that got lost is repeated. */
const AGAIN = 2;
/** Most gaps in a line are shorter, in milliseconds. */
const GAP = 5000;

/** One patrol task. */
@Injectable({ providedIn: 'any' })
export class TaskService {
  private readonly api = inject(ApiService);
  private readonly areas = inject(AreasService);

  /** Nothing for a task that is gone. */
  read(id: string, again = 0): Promise<Reply<PatrolTask | null>> {
    return this.ask(id, 'read', null, again);
  }

  /**
   * Reads what a task asks about, with the answers that the service has; no more is read once `wanted` says no. A group
   * that is `held` with answers must have a list: without it nobody knows what other members have answered since.
   */
  async groups(task: PatrolTask, wanted = () => true, held: readonly Group[] = []): Promise<Reply<Group[]>> {
    const ask: Ask = async <T>(what: string, id = task.id) => {
      const reply = wanted() ? await this.ask<T[] | '' | null>(id, what) : UNREADABLE;
      if (!reply.ok) return reply;
      // Services may write no list as an empty text, too.
      if (reply.data) return { ok: true, data: reply.data };
      return held.some((group) => group.id === id && group.answers.length) ? UNREADABLE : { ok: true, data: null };
    };
    const reply = await kindOf(task).load(ask, task);
    if (!reply.ok) return reply;
    // Without any list the load has failed: an empty task could be closed with nothing checked.
    return reply.data ? { ok: true, data: reply.data } : UNREADABLE;
  }

  /** Devices of one kind, in areas of one name, also name the area above theirs. Nobody waits for that. */
  async tellApart(groups: readonly Group[]): Promise<void> {
    const devices = groups.filter(({ areaId }) => areaId);
    const alike = [...groupBy(devices, ({ name, place }) => `${name} ${place}`).values()].filter(
      ({ length }) => length > 1,
    );
    const tree = alike.length ? await readable(() => this.areas.tree()) : UNREADABLE;
    if (!tree.ok) return;
    const names = new Map(namesAbove(tree.data));
    for (const { areaId, above } of alike.flat()) above.set(names.get(areaId!) ?? '');
  }

  /**
   * Sends answers on top of what other members have answered since: as it was loaded, a task would undo that. Nothing is
   * sent when it is closed already. If that was a check from here whose answer got lost, this is the answer.
   */
  async send(task: OpenTask, send: Send): ReturnType<Send> {
    const [facts, stored] = await Promise.all([
      this.read(task.facts.id, AGAIN),
      this.groups(task.facts, undefined, task.groups),
    ]);
    if (!facts.ok) return facts;
    if (!facts.data) return void task.overtaken.set(OVERTAKEN);
    if (!stored.ok) return stored;
    if (facts.data.state === 'NEW') {
      task.follow(stored.data);
      return send();
    }
    if (!task.isClosedIn(facts.data, stored.data)) return void task.overtaken.set(OVERTAKEN);
    if (!task.isAsSent()) return void task.overtaken.set(CHANGED_SINCE);
    task.checked.set(true);
    return facts;
  }

  members(id: string): Promise<Reply<PatrolMember[] | null>> {
    return this.ask(id, 'owner');
  }

  /** Its leader stays. */
  changeMembers(id: string, memberIds: readonly string[]): Promise<Reply<unknown>> {
    return this.post(id, 'member/update', { memberIds });
  }

  saveDraft({ facts, kind, answers: own }: OpenTask, answers: RecordData[]): Promise<Reply<unknown>> {
    own.forEach((answer) => answer.drafted());
    return this.post(facts.id, 'temp/save', { [kind.list]: answers });
  }

  /** Closes the task; what failed becomes dangers and repairs. */
  async check(task: OpenTask, contactPhone: string): Promise<Reply<unknown>> {
    const { facts, kind, groups, problems } = task;
    task.unanswered = task.told();
    const reply = await this.post(facts.id, 'check', {
      other: task.unanswered.other,
      suggestion: task.unanswered.suggestion,
      [kind.list]: kind.check(groups, contactPhone),
      dangerList: problems().map(({ finding }) => {
        const { text, images, voice, area } = finding.found();
        return {
          description: text,
          images: images.join() || null,
          audio: voice?.url ?? null,
          areaId: area?.id ?? null,
          state: 'CREATED',
          contactPhone,
        };
      }),
    });
    if (reply.ok || reply.refused) task.unanswered = undefined;
    if (reply.ok) task.checked.set(true);
    return reply;
  }

  /** What got lost is asked again: with one answer missing, hundreds of others would be of no use. */
  private async ask<T>(id: string, step: string, body?: null, again = AGAIN): Promise<Reply<T>> {
    const reply = await this.post<T>(id, step, body);
    if (reply.ok || reply.refused || !again) return reply;
    // Lost twice, it wasn't chance.
    if (again < AGAIN) await new Promise((resolve) => setTimeout(resolve, GAP));
    return this.ask(id, step, body, again - 1);
  }

  private post<T>(id: string, step: string, body: RecordData | null = {}): Promise<Reply<T>> {
    const path = step === 'item' ? '/v1/patrol/device' : '/v1/patrol';
    return this.api.module('patrol_url', `${path}/${pathSegment(id)}/${step}`, body);
  }
}

/** Of each area, by its id, the name of the one that it belongs to. */
function namesAbove(areas: readonly AreaNode[], above = ''): [string, string][] {
  return areas.flatMap(({ id, data, children }) => [[id, above], ...namesAbove(children, data.name)]);
}
