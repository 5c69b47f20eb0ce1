import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../requests/api.service';

/** A parent's child at the current school. */
export interface PatriarchStudent {
  id: string;
  name?: string;
  gender?: string;
  classId?: string;
  className?: string;
  gradeId?: string;
  gradeIdName?: string;
  /** The pupil's number. */
  studentId?: string;
  /** The head teacher of the class, who grants leave. */
  owner?: { userId?: string; name?: string };
}

/** Whose parents are whose, as the business platform knows it. */
@Injectable({ providedIn: 'any' })
export class ChildrenService {
  private readonly api = inject(ApiService);

  /** Of a parent at the current school, by the member id. */
  of(parentId: string): Promise<Reply<PatriarchStudent[]>> {
    return listOf(this.api.businessGet('/v1/app/school/getStudentByPatriarch', { patriarchId: parentId }));
  }
}
