/*
 * Requests the data for the safety pages and brings the replies into the shape that the pages
 * expect. Except for `school`, the requests are posts through `ask`. A failed reply is returned
 * unchanged, so callers must check `ok` before they use `data`. The service keeps no data between
 * calls, so it doesn't matter if there are several instances.
 */
import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';
import {
  studentsOf,
  type BureauStandard,
  type EquipmentStandard,
  type Figure,
  type GradeCriterion,
  type GuardTeam,
  type PeopleStandard,
  type SchoolFacts,
} from './school-figures';
import type { GuardRule } from './standard';

export interface Staffing {
  /** The number of guards above the age limit, despite the name. */
  belowAge?: Figure;
  /** The number of high-risk guards. */
  gwCount?: Figure;
  map_r?: PeopleStandard;
  /**
   * `staffing` renames the fields in its `group`, so that they match `GradeCriterion`.
   */
  map_w?: EquipmentStandard;
}

export interface SafetyGroup {
  groupkey?: Figure;
  teamname?: string;
  count?: Figure;
}

export interface SafetyGroups {
  list?: SafetyGroup[];
  patrol?: GuardTeam;
  otherList?: SafetyGroup[];
}

export interface GroupMember {
  name?: string;
  /** Some members have this field instead of `name`. */
  Aname?: string;
  phone?: string;
  /** Some members have this field instead of `phone`. */
  mobile?: string;
  duty?: string;
  responsibility?: string;
  /** If set, the member's responsibilities are unfolded at first. */
  state?: unknown;
}

export interface Guard {
  name?: string;
  age?: Figure;
  /** 1 and 3 mean a high risk. */
  state?: Figure;
  post?: string;
  phone?: string;
  idFrontUrl?: string;
  idRearUrl?: string;
  certificationUrl?: string;
}

/**
 * For each grade, `group` says which schools belong to it, and `list` how many guards they need.
 * `schoolGrades` connects the two.
 */
export interface StaffingStandard {
  group?: GradeCriterion[];
  list?: GuardRule[];
}

/** Data about the selected school, its safety staff, its standards and its faulty equipment. */
@Injectable({ providedIn: 'any' })
export class PrecautionService {
  private readonly api = inject(ApiService);

  /**
   * Uses only the first school of the list. An empty list is a success with `data` undefined.
   */
  async school(): Promise<Reply<SchoolFacts | undefined>> {
    const url = '/v1/school/message/findAll';
    const reply = await listOf<SchoolFacts>(this.api.businessGet(url, {}, 'emergency_url'));
    return reply.ok ? { ok: true, data: reply.data[0] } : reply;
  }

  /**
   * Needs the result of `school`, as the numbers of students and boarders are sent along. If
   * `nextSemester` is 0 and `lastSemester` is 800, `studentNum` is 800.
   */
  async staffing(school: SchoolFacts): Promise<Reply<Staffing | undefined>> {
    const reply = await this.ask<Staffing | undefined>('/v1/patrol/findPatrol', {
      studentNum: studentsOf(school),
      boardingStudentNum: school.residentStudent,
    });
    // False after a failure and undefined without `map_w`. In both cases the renaming is skipped.
    const equipment = reply.ok && reply.data?.map_w;
    // Changes the object inside `reply`, so the reply returned below contains the new names.
    if (equipment) equipment.group = equipment.group?.map(withCamelCaseNames);
    return reply;
  }

  /**
   * The standard is nested in a second `data` field, which is unwrapped here. If it is missing,
   * the reply is still a success.
   */
  async bureauStandard(): Promise<Reply<BureauStandard | undefined>> {
    const reply = await this.ask<{ data?: BureauStandard } | undefined>('/v2/material/standards');
    return reply.ok ? { ok: true, data: reply.data?.data } : reply;
  }

  equipmentFaults(): Promise<Reply<{ faultNumber?: Figure; expiredNumber?: Figure } | undefined>> {
    return this.ask('/v2/material/staticsFaultAndExpiredNumber');
  }

  systemFaults(): Promise<Reply<{ faultNumber?: Figure } | undefined>> {
    return this.ask('/v2/technical/staticsFaultNumber');
  }

  groups(): Promise<Reply<SafetyGroups | undefined>> {
    return this.ask('/v1/dcGroups/teams/findAll');
  }

  /**
   * Uses the same address as `groups`, but with a `groupkey`, and reads `list` as people instead
   * of groups. Without a list, the result is an empty array, so callers can loop over it after a
   * success.
   */
  async members(groupkey: Figure): Promise<Reply<GroupMember[]>> {
    const reply = await this.ask<{ list?: GroupMember[] } | undefined>('/v1/dcGroups/teams/findAll', { groupkey });
    return reply.ok ? { ok: true, data: reply.data?.list ?? [] } : reply;
  }

  guards(): Promise<Reply<Guard[]>> {
    return listOf(this.ask('/v1/patrol/findAll'));
  }

  staffingStandard(): Promise<Reply<StaffingStandard | undefined>> {
    return this.ask('/v1/standard/findRfStandard');
  }

  private ask<T>(url: string, args: object = {}): Promise<Reply<T>> {
    return this.api.businessPost(url, args, 'emergency_url');
  }
}

/** Renames fields such as `students_select` to `studentsSelect`, as in other replies. */
function withCamelCaseNames(criterion: object): GradeCriterion {
  // Each underscore is dropped and the character after it becomes upper case:
  // `boarding_students_max` turns into `boardingStudentsMax`. Names without underscores stay as
  // they are.
  const named = Object.entries(criterion).map(([name, value]) => [
    name.replace(/_(.)/g, (_, first: string) => first.toUpperCase()),
    value,
  ]);
  return Object.fromEntries(named);
}
