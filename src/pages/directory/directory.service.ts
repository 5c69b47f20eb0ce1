import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type PagedRows, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';
import type { Category, Entry } from './category';

/** `student` or `staff` is set, depending on `type`. */
export interface ClubMember {
  name?: string;
  type?: 'STUDENT' | 'STAFF';
  student?: Partial<Entry>;
  staff?: Partial<Entry>;
}

/** A police officer who is responsible for the school. */
export interface Officer {
  name?: string;
  photo?: string;
  phone?: string;
  mobile?: string;
  /** Duties in the police, separated by "；". */
  dutyPolice?: string;
  /** Duties at the school, separated by "；". */
  dutySchool?: string;
}

/** A group of contacts, for example at a police station. */
export interface LinkageUnit {
  type?: string;
  name?: string;
  schoolOrgPersonList?: LinkagePerson[];
}

export interface LinkagePerson {
  name?: string;
  duty?: string;
  mainDuty?: string;
  phone?: string;
  mobile?: string;
}

export interface SchoolFacts {
  name?: string;
  address?: string;
  natureOfRunning?: string;
  dutyCalls?: string;
  staffTotal?: number;
  /** Number of students. */
  nextSemester?: number;
  /** Number of students if `nextSemester` is missing or 0. */
  lastSemester?: number;
  residentStudent?: number;
  principalId?: string;
  /** The person in charge of the boarders. */
  principal?: { name?: string };
  principalDutyCalls?: string;
}

@Injectable({ providedIn: 'any' })
export class DirectoryService {
  private readonly api = inject(ApiService);

  async count({ listUrl, countUrl = listUrl }: Category): Promise<Reply<number | undefined>> {
    const reply = await this.api.businessGet<number | PagedRows<Entry>>(countUrl, { size: 1 });
    if (!reply.ok) return reply;
    const count = typeof reply.data === 'object' ? reply.data?.total : reply.data;
    return { ok: true, data: count === undefined ? undefined : Number(count) };
  }

  find({ listUrl }: Category, name: string, page: number): Promise<Reply<PagedRows<Entry>>> {
    return this.api.businessGet(listUrl, { page, size: 10, name });
  }

  async person(url: string, id: string): Promise<Reply<Entry | undefined>> {
    const reply = await this.api.businessGet<Entry | Entry[] | undefined>(url + pathSegment(id));
    // Some replies are a list with one person.
    return reply.ok ? { ok: true, data: Array.isArray(reply.data) ? reply.data[0] : reply.data } : reply;
  }

  clubMembers(communityId: string, page: number): Promise<Reply<PagedRows<ClubMember>>> {
    return this.api.businessGet('/v1/app/community/getCommunityPersonList', { page, size: 10, communityId });
  }

  officers(): Promise<Reply<Officer[]>> {
    return listOf(this.api.businessGet('/v1/app/addressbook/getAllPolices'));
  }

  linkage(): Promise<Reply<LinkageUnit[]>> {
    return listOf(this.api.businessGet('/v1/app/addressbook/campusPoliceLinkage'));
  }

  async school(): Promise<Reply<SchoolFacts | undefined>> {
    const url = '/v1/school/message/findAllSchool';
    const reply = await listOf<SchoolFacts>(this.api.businessGet(url, {}, 'emergency_url'));
    return reply.ok ? { ok: true, data: reply.data[0] } : reply;
  }
}
