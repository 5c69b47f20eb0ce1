/*
 * Reads and changes the bindings between the user's account, school members and children through
 * the platform API. The reading methods pass replies on, mostly through `list`. The methods that
 * change a binding go through `reloadRelationsAfter`, which refreshes the relations in
 * `AccountService` and checks whether a request that reported failure worked after all. Failures
 * are returned as replies with `ok` false, so callers check that rather than catch.
 */
import { Injectable, inject } from '@angular/core';
import { AccountService } from '../../../core/account/account.service';
import type { Relation, UserProfile } from '../../../core/profile.service';
import { ApiService, listOf, type Reply } from '../../../core/requests/api.service';
import { pathSegment, sameId } from '../../../core/texts/texts';

/** A student who is bound to the user's account as a child. */
export interface ChildStudent {
  id: string;
  /** The child's member id. */
  userId: string;
  name: string;
  schoolName?: string;
  /** In milliseconds, or a date as text. */
  entranceTime?: number | string;
  gradeName?: string;
  className?: string;
}

/** The user as a member of one school. */
export interface DomainPerson {
  /** Id of the relation. */
  id: string;
  name: string;
  relation?: { domainInfo?: { name?: string } };
  positions?: { name: string }[];
  /** In milliseconds. */
  createTime?: number;
}

export interface RelatedAccount {
  id: string;
  profile?: UserProfile;
}

export interface Guardian {
  domain: string;
  name: string;
  userId: string;
}

@Injectable({ providedIn: 'any' })
export class BindingService {
  private readonly account = inject(AccountService);
  private readonly api = inject(ApiService);

  children(): Promise<Reply<ChildStudent[]>> {
    return this.list('/v1/school/student/studentList?domain=');
  }

  /**
   * `childrenId` is compared with `ChildStudent.id`, so pass that and not the child's `userId`.
   */
  removeChild(childrenId: string, accountId?: string): Promise<Reply<unknown>> {
    const request = this.api.platform('/profile-app/v1/domainUser/deleteChildrenRelation', {
      childrenId,
      userId: accountId,
    });
    // Children are listed separately from relations, so the check ignores the reloaded relations
    // and fetches the children again. If that fetch fails, the removal counts as unproven and the
    // first failure stands.
    return this.reloadRelationsAfter(request, async () => {
      const children = await this.children();
      return children.ok && !children.data.some(({ id }) => sameId(id, childrenId));
    });
  }

  accountsOf(memberId: string): Promise<Reply<RelatedAccount[]>> {
    return this.list(`/profile-app/v1/relation/findByDomainUserId/${pathSegment(memberId)}`);
  }

  persons(): Promise<Reply<DomainPerson[]>> {
    return this.list('/v1/relation/findDomainPersons');
  }

  removePerson(id: string): Promise<Reply<unknown>> {
    const request = this.api.platform(`/profile-app/v1/relation/remove/${pathSegment(id)}`);
    // If relation 7 is gone from the reloaded list, the removal took effect even though its reply
    // reported a failure.
    return this.reloadRelationsAfter(request, (relations) => !relations.some((one) => sameId(one.id, id)));
  }

  relationsIn(domain: string): Promise<Reply<Relation[]>> {
    return this.list('/profile-app/v1/relation/school', { domain });
  }

  /**
   * The platform wraps the list in a second `data` and each entry in a `guardian` field. Both are
   * unwrapped here, and a missing list becomes an empty one. A failed reply is returned unchanged.
   */
  async guardians(pupilId: string): Promise<Reply<Guardian[]>> {
    const path = `/profile-app/v1/profile/getPatriarch/${pathSegment(pupilId)}`;
    const reply = await this.api.platform<{ data?: { guardian: Guardian }[] }>(path);
    return reply.ok ? { ok: true, data: (reply.data?.data ?? []).map(({ guardian }) => guardian) } : reply;
  }

  school(domain: string): Promise<Reply<{ name?: string } | null>> {
    return this.api.platform(`/profile-app/v1/domain/readEx/${pathSegment(domain)}`);
  }

  pupil(id: string): Promise<Reply<{ data?: { classRoom?: { name?: string } } }>> {
    return this.api.platform(`/profile-app/v1/domainUser/getStudent/${pathSegment(id)}`);
  }

  bind(member: {
    profileId?: string;
    domainUserId: string;
    domain: string;
    name: string;
    userType: string;
  }): Promise<Reply<unknown>> {
    const request = this.api.platform('/profile-app/v1/relation/create', { ...member, state: 'ENABLED' });
    // The id of a new relation isn't known before the request, so the check looks for the member
    // id instead. It also succeeds if the member was already bound.
    return this.reloadRelationsAfter(request, (relations) =>
      relations.some(({ domainUserId }) => sameId(domainUserId, member.domainUserId)),
    );
  }

  /** Reloads the relations after a request. `isDone` finds out whether a failed request took effect. */
  private async reloadRelationsAfter(
    request: Promise<Reply<unknown>>,
    isDone: (relations: Relation[]) => boolean | Promise<boolean>,
  ): Promise<Reply<unknown>> {
    const reply = await request;
    // Must wait for the request, or the list could still show the state before the change. It also
    // runs after a failure, since the check needs current relations.
    const relations = await this.account.loadRelations();
    // The check runs only if the request failed and the relations loaded. When it confirms the
    // change, the successful relations reply replaces the failed one, so callers may rely on `ok`
    // but not on the type of `data`. If a request succeeds and only the reload fails, the result
    // is still a success.
    return !reply.ok && relations.ok && (await isDone(relations.data)) ? relations : reply;
  }

  /**
   * `T` follows from the return type of the calling method and isn't checked at run time, so a
   * changed path needs a matching type there.
   */
  private list<T>(path: string, args = {}): Promise<Reply<T[]>> {
    return listOf(this.api.platform(path, args));
  }
}

/**
 * Two positions named A and B give "A、B". Without positions the text is empty.
 */
export function getPositions({ positions = [] }: DomainPerson): string {
  return positions.map(({ name }) => name).join('、');
}
