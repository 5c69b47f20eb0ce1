import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../requests/api.service';

/** A parent's child at the selected school. */
export interface PatriarchStudent {
  id: string;
  name?: string;
  gender?: string;
  classId?: string;
  className?: string;
  gradeId?: string;
  gradeIdName?: string;
  /** The number that the school has given to the pupil. */
  studentId?: string;
  /** The head teacher of the class, who decides on leave. */
  owner?: { userId?: string; name?: string };
}

@Injectable({ providedIn: 'any' })
export class ChildrenService {
  private readonly api = inject(ApiService);

  /** Returns a parent's children at the selected school. `parentId` is the parent's member id. */
  childrenOf(parentId: string): Promise<Reply<PatriarchStudent[]>> {
    return listOf(this.api.businessGet('/v1/app/school/getStudentByPatriarch', { patriarchId: parentId }));
  }
}
