import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, withRefusalText, type PageResult, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

export type Id = number | string;

export interface Named {
  id: Id;
  name?: string;
}

/** A type of school, such as "小学", with its stages, such as "低年级". */
export interface StageGroup extends Named {
  children?: Named[];
}

export const RESOURCE_TYPES: Readonly<Record<string, string>> = { VIDEO: '视频', IMAGETEXT: '图文', AUDIO: '音频' };

/** An article, video or audio recording in the library. */
export interface Resource {
  id: Id;
  title?: string;
  /** A key of `RESOURCE_TYPES`. */
  contentCategory?: string;
  /** URL of a preview image. */
  thumbnail?: string;
  introduction?: string;
  subtitle?: string;
  /** Epoch seconds. */
  createTime?: number;
  createName?: string;
  knowledgePointsCategoryName?: string;
  /** HTML of an article, or the URL of a video or audio recording. */
  content?: string;
  /** URLs of the attached files, joined by ",". */
  url?: string;
}

export interface Search {
  /** The id of a stage or, with `wholeGroup`, of a `StageGroup`. "" for all stages. */
  stage: Id;
  wholeGroup: boolean;
  category: Id;
  searchText: string;
}

/** The lesson of a grade in one week of the term. */
export interface Lesson {
  id: Id;
  weekCount?: Id;
  subject?: string;
  content?: string;
  /** Homework. */
  work?: string;
}

/** A resource that is used in a lesson. */
export interface Material extends Pick<Resource, 'id' | 'title' | 'contentCategory'> {
  /** 1 if mandatory. */
  mustSpeek?: Id;
}

const LIBRARY = '/v1/app/legalsecurity';
const LESSONS = `${LIBRARY}/resourceweekplan`;

@Injectable({ providedIn: 'any' })
export class EducationService {
  private readonly api = inject(ApiService);

  stages(): Promise<Reply<StageGroup[]>> {
    // "recoure" is the service's own spelling.
    const stages = this.api.businessGet<StageGroup[]>(`${LIBRARY}/recoureeducationalstage/listByGroup`);
    return listOf(withRefusalText(stages, '获取教育阶段失败'));
  }

  categories(): Promise<Reply<Named[]>> {
    return listOf(
      withRefusalText(this.api.businessGet<Named[]>(`${LIBRARY}/resourcecategory/findAll`), '获取知识分类失败'),
    );
  }

  /** Returns a page of resources. `search` is an optional filter. */
  resources(search: Search | undefined, page: number): Promise<Reply<PageResult<Resource>>> {
    const query = search && {
      educationCategory: search.stage,
      parentId: search.wholeGroup ? search.stage : '',
      knowledgePointsCategory: search.category,
      title: search.searchText,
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

  /** Returns a page of a grade's lessons, and the current week of the term. */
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
