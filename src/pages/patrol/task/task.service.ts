import { Injectable, inject } from '@angular/core';
import type { Told } from '../../../components/fields/field';
import { ApiService, type Reply } from '../../../core/api.service';
import { pathSegment } from '../../../core/texts';
import type { PatrolMember, PatrolTask } from '../patrol';
import type { OpenTask } from './open-task';
import { kindOf, type Ask, type Group } from './task-kind';

/** One patrol task. */
@Injectable({ providedIn: 'any' })
export class TaskService {
  private readonly api = inject(ApiService);

  /** Nothing for a task that is gone. */
  read(id: string): Promise<Reply<PatrolTask | null>> {
    return this.post(id, 'read', null);
  }

  /** What it asks about, with the answers that the service has. */
  groups(task: PatrolTask): Promise<Reply<Group[]>> {
    const ask: Ask = (what, id = task.id) => this.post(id, what);
    return kindOf(task).load(ask, task);
  }

  /**
   * Takes over what other members have answered since: sent as it was loaded, a task would undo that. Nothing when one
   * of them has closed it, and it takes no answers any more.
   */
  async follow(task: OpenTask): Promise<Reply<unknown> | undefined> {
    const [facts, newer] = await Promise.all([this.read(task.facts.id), this.groups(task.facts)]);
    if (!facts.ok) return facts;
    if (facts.data?.state !== 'NEW') return void task.overtaken.set(true);
    if (newer.ok) task.follow(newer.data);
    return newer;
  }

  members(id: string): Promise<Reply<PatrolMember[] | null>> {
    return this.post(id, 'owner');
  }

  changeMembers(id: string, memberIds: readonly string[]): Promise<Reply<unknown>> {
    return this.post(id, 'member/update', { memberIds });
  }

  saveDraft({ facts, kind }: OpenTask, answers: Told[]): Promise<Reply<unknown>> {
    return this.post(facts.id, 'temp/save', { [kind.list]: answers });
  }

  /** Closes the task; what failed becomes dangers and repairs. */
  check(task: OpenTask, contactPhone: string): Promise<Reply<unknown>> {
    const { facts, kind, groups, problems, suggestion } = task;
    const found = problems().map(({ finding }) => finding.found());
    return this.post(facts.id, 'check', {
      other: found.map(({ text }) => text).join(),
      suggestion: suggestion(),
      [kind.list]: kind.check(groups, contactPhone),
      dangerList: found.map(({ text, images, voice, area }) => ({
        description: text,
        images: images.join() || null,
        audio: voice?.url ?? null,
        areaId: area?.id ?? null,
        state: 'CREATED',
        contactPhone,
      })),
    });
  }

  private post<T>(id: string, step: string, body: Told | null = {}): Promise<Reply<T>> {
    const path = step === 'item' ? '/v1/patrol/device' : '/v1/patrol';
    return this.api.module('patrol_url', `${path}/${pathSegment(id)}/${step}`, body);
  }
}
