import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, plain, type PageResult, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

export type Id = number | string;

export interface Named {
  id: Id;
  name?: string;
}

/** For whom resources are, as one kind of school: "小学" with "低年级" and so on. */
export interface StageGroup extends Named {
  children?: Named[];
}

/** What each sort of resource is called. */
export const SORTS: Readonly<Record<string, string>> = { VIDEO: '视频', IMAGETEXT: '图文', AUDIO: '音频' };

/** An article, a film or a sound of the library. */
export interface Resource {
  id: Id;
  title?: string;
  /** A key of `SORTS`. */
  contentCategory?: string;
  /** In a list: the address of its picture, and what it is about. */
  thumbnail?: string;
  introduction?: string;
  subtitle?: string;
  /** In seconds. */
  createTime?: number;
  createName?: string;
  knowledgePointsCategoryName?: string;
  /** An article with markup, or the address of a film or a sound. */
  content?: string;
  /** The files that come with it: addresses joined by ",". */
  url?: string;
}

/** What the user looks for in the library. */
export interface Search {
  /** A stage or a whole group of them; "" for all. */
  stage: Id;
  wholeGroup: boolean;
  category: Id;
  words: string;
}

/** What a grade learns in one week of the term. */
export interface Lesson {
  id: Id;
  weekCount?: Id;
  subject?: string;
  content?: string;
  /** To be done at home. */
  work?: string;
}

/** A resource that a lesson is taught with. */
export interface Material extends Pick<Resource, 'id' | 'title' | 'contentCategory'> {
  /** 1 for one that must be taught. */
  mustSpeek?: Id;
}

const LIBRARY = '/v1/app/legalsecurity';
const LESSONS = `${LIBRARY}/resourceweekplan`;

@Injectable({ providedIn: 'any' })
export class EducationService {
  private readonly api = inject(ApiService);

  stages(): Promise<Reply<StageGroup[]>> {
    // The server writes it so.
    const stages = this.api.businessGet<StageGroup[]>(`${LIBRARY}/recoureeducationalstage/listByGroup`);
    return listOf(plain(stages, '获取教育阶段失败'));
  }

  categories(): Promise<Reply<Named[]>> {
    return listOf(plain(this.api.businessGet<Named[]>(`${LIBRARY}/resourcecategory/findAll`), '获取知识分类失败'));
  }

  /** All resources, until there is a search. */
  resources(search: Search | undefined, page: number): Promise<Reply<PageResult<Resource>>> {
    const query = search && {
      educationCategory: search.stage,
      parentId: search.wholeGroup ? search.stage : '',
      knowledgePointsCategory: search.category,
      title: search.words,
      size: 10,
    };
    return this.api.businessGet(`${LIBRARY}/resourceeducationlibrary/appPage`, { ...query, page });
  }

  resource(id: Id): Promise<Reply<Resource | undefined>> {
    return this.api.businessGet(`/v1/legalsecurity/resourceeducationlibrary/${pathSegment(id)}`);
  }

  grades(): Promise<Reply<Named[]>> {
    return listOf(this.api.businessGet(`${LESSONS}/getAppGradeList`));
  }

  /** The lessons of a grade, and which week it is. */
  lessons(gradeId: Id, page: number): Promise<Reply<{ resourceWeekPlanPage?: PageResult<Lesson>; week?: Id } | null>> {
    return this.api.businessGet(`${LESSONS}/getByGradeId`, { gradeId, page });
  }

  lesson(id: Id): Promise<Reply<Lesson | undefined>> {
    return this.api.businessGet(`${LESSONS}/getById/${pathSegment(id)}`);
  }

  materials(planId: Id): Promise<Reply<Material[]>> {
    return listOf(this.api.businessGet(`${LIBRARY}/resourcePlanLibrary/getLibraryByPlanId`, { planId }));
  }
}
