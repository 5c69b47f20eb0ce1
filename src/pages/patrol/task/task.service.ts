import { Injectable, inject } from '@angular/core';
import type { RecordData } from '../../../components/fields/field';
import { ApiService, UNREADABLE, catchUnreadable, isSessionOver, type Reply } from '../../../core/requests/api.service';
import type { Once } from '../../../core/requests/once';
import { AreasService } from '../../../core/school/areas.service';
import type { AreaNode } from '../../../core/school/school-area';
import { groupBy } from '../../../core/texts/group-by';
import { pathSegment, sameId } from '../../../core/texts/texts';
import type { PatrolMember, PatrolTask } from '../patrol';
import type { OpenTask } from './open-task';
import { kindOf, type Ask, type Group } from './task-kind';

type Send = Once<unknown>['send'];

const TASK_CLOSED = '该任务已被提交或删除，这里填写的内容不能再提交';
const CHANGED_SINCE = '此次巡查已提交成功，之后的修改不能再提交';
const MAX_RETRIES = 2;
/** The pause before the second retry. Most interruptions of a connection are shorter. */
const RETRY_DELAY_MS = 5000;

@Injectable({ providedIn: 'any' })
export class TaskService {
  private readonly api = inject(ApiService);
  private readonly areas = inject(AreasService);

  /** `data` is null if the task has been deleted. */
  read(id: string, retries = 0): Promise<Reply<PatrolTask | null>> {
    return this.ask(id, 'read', null, retries);
  }

  /**
   * Reads the groups with their stored answers, until `wanted` returns false. `previous` are the groups of the open
   * task, if any. Fails if one of them has answers, but the service sends no list for it: newer answers of other
   * members would be unknown, and a draft could overwrite them.
   */
  async groups(task: PatrolTask, wanted = () => true, previous: readonly Group[] = []): Promise<Reply<Group[]>> {
    const ask: Ask = async <T>(what: string, id = task.id) => {
      const reply = wanted() ? await this.ask<T[] | null>(id, what) : UNREADABLE;
      if (!reply.ok || reply.data) return reply;
      return previous.some((group) => sameId(group.id, id) && group.answers.length)
        ? UNREADABLE
        : { ok: true, data: null };
    };
    const reply = await kindOf(task).load(ask, task);
    if (!reply.ok) return reply;
    // Without any list, the task would seem empty, and the user could submit it.
    return reply.data ? { ok: true, data: reply.data } : UNREADABLE;
  }

  /** Sets `parentArea` for groups with the same device and area names. */
  async tellApart(groups: readonly Group[]): Promise<void> {
    const devices = groups.filter(({ areaId }) => areaId);
    const alike = [...groupBy(devices, ({ name, areaName }) => `${name} ${areaName}`).values()].filter(
      ({ length }) => length > 1,
    );
    const tree = alike.length ? await catchUnreadable(() => this.areas.tree()) : UNREADABLE;
    if (!tree.ok) return;
    const names = new Map(parentNames(tree.data));
    for (const { areaId, parentArea } of alike.flat()) parentArea.set(names.get(areaId!) ?? '');
  }

  /**
   * Takes over other members' newer answers, and then calls the parameter `send`, which would otherwise overwrite them.
   * Sends nothing if the task is closed. Returns a success if an earlier submission of the same form closed the task,
   * but its reply was lost.
   */
  async send(task: OpenTask, send: Send): ReturnType<Send> {
    const [facts, stored] = await Promise.all([
      this.read(task.facts.id, MAX_RETRIES),
      this.groups(task.facts, undefined, task.groups),
    ]);
    if (!facts.ok) return facts;
    if (!facts.data) return void task.closedReason.set(TASK_CLOSED);
    if (!stored.ok) return stored;
    if (facts.data.state === 'NEW') {
      task.merge(stored.data);
      return send();
    }
    if (!task.isClosedBySubmission(facts.data, stored.data)) return void task.closedReason.set(TASK_CLOSED);
    if (!task.isUnchangedSinceSubmission()) return void task.closedReason.set(CHANGED_SINCE);
    task.submitted.set(true);
    return facts;
  }

  members(id: string): Promise<Reply<PatrolMember[] | null>> {
    return this.ask(id, 'owner');
  }

  /** Replaces the members of a task, but not its leader. */
  changeMembers(id: string, memberIds: readonly string[]): Promise<Reply<unknown>> {
    return this.post(id, 'member/update', { memberIds });
  }

  saveDraft({ facts, kind, answers: own }: OpenTask, answers: RecordData[]): Promise<Reply<unknown>> {
    own.forEach((answer) => answer.rememberDraft());
    return this.post(facts.id, 'temp/save', { [kind.answersField]: answers });
  }

  /** Closes the task. The service turns failed answers and `problems` into dangers and repairs. */
  async submit(task: OpenTask, contactPhone: string): Promise<Reply<unknown>> {
    const { facts, kind, groups, problems } = task;
    task.unconfirmedSubmission = task.content();
    const reply = await this.post(facts.id, 'check', {
      other: task.unconfirmedSubmission.other,
      suggestion: task.unconfirmedSubmission.suggestion,
      [kind.answersField]: kind.submittedAnswers(groups, contactPhone),
      dangerList: problems().map(({ finding }) => {
        const { text, images, voice, area } = finding.content();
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
    if (reply.ok || reply.refused) task.unconfirmedSubmission = undefined;
    if (reply.ok) task.submitted.set(true);
    return reply;
  }

  /** Retries after a lost reply: some tasks need hundreds of requests, and all must succeed. */
  private async ask<T>(id: string, step: string, body?: null, retries = MAX_RETRIES): Promise<Reply<T>> {
    const reply = await this.post<T>(id, step, body);
    if (reply.ok || reply.refused || isSessionOver(reply) || !retries) return reply;
    if (retries < MAX_RETRIES) await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
    return this.ask(id, step, body, retries - 1);
  }

  private post<T>(id: string, step: string, body: RecordData | null = {}): Promise<Reply<T>> {
    const path = step === 'item' ? '/v1/patrol/device' : '/v1/patrol';
    return this.api.module('patrol_url', `${path}/${pathSegment(id)}/${step}`, body);
  }
}

/** Returns each area's id with the name of its parent. */
function parentNames(areas: readonly AreaNode[], parent = ''): [string, string][] {
  return areas.flatMap(({ id, data, children }) => [[id, parent], ...parentNames(children, data.name)]);
}
