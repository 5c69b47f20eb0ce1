import { Injectable, inject } from '@angular/core';
import { ApiService, type PageResult, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

/** A regulation or a plan in its list. */
export interface SafetyDocument {
  id: number;
  /** A regulation's, and the office that has issued it. */
  title?: string;
  unit?: string;
  /** A plan's, and who has published it. */
  name?: string;
  updateBy?: string;
  /** The address of a plan's picture. */
  images?: string;
  /** In seconds. */
  createTime?: number;
}

export interface Regulation {
  title?: string;
  unit?: string;
  createTime?: number;
  /** Its text with markup, by the name that the server has for it. */
  conext?: string;
  /** Addresses joined by ",". */
  fileUrl?: string;
}

export interface ContingencyPlan {
  name?: string;
  createTime?: number;
  createName?: string;
  /** With markup. */
  content?: string;
  /** The ways out, each drawn. */
  pictureList?: { title?: string; image?: string }[];
  equipmentList?: { name?: string; number?: number; position?: string }[];
  /** Whom to call, the first one first. */
  personList?: { name?: string; mobile?: string }[];
}

@Injectable({ providedIn: 'any' })
export class SafetyDocumentService {
  private readonly api = inject(ApiService);

  regulations(page: number): Promise<Reply<PageResult<SafetyDocument>>> {
    return this.api.businessGet('/v1/appapi/safetyDocument/page', { page, state: 1 });
  }

  regulation(id: number): Promise<Reply<Regulation | undefined>> {
    return this.api.businessGet(`/v1/appapi/safetyDocument/${pathSegment(id)}`);
  }

  plans(page: number): Promise<Reply<PageResult<SafetyDocument>>> {
    return this.api.businessGet('/v1/app/emergencyPlan/page', { page, enabled: 0 });
  }

  plan(id: number): Promise<Reply<ContingencyPlan | undefined>> {
    return this.api.businessGet(`/v1/app/emergencyPlan/${pathSegment(id)}`);
  }
}
