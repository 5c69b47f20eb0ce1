import { Injectable, inject } from '@angular/core';
import { ApiService, type PageResult, type Reply } from '../../core/requests/api.service';
import { pathSegment } from '../../core/texts/texts';

/** A row in the list of regulations or plans. */
export interface SafetyDocument {
  id: number;
  /** Only for regulations. */
  title?: string;
  /** The office that issued a regulation. */
  unit?: string;
  /** Only for plans. */
  name?: string;
  /** The publisher of a plan. */
  updateBy?: string;
  /** The address of a plan's picture. */
  images?: string;
  /** Epoch seconds. */
  createTime?: number;
}

export interface Regulation {
  title?: string;
  unit?: string;
  createTime?: number;
  /** The content as HTML; the service misspells the name. */
  conext?: string;
  /** Addresses joined by ",". */
  fileUrl?: string;
}

export interface ContingencyPlan {
  name?: string;
  createTime?: number;
  createName?: string;
  /** As HTML. */
  content?: string;
  /** The escape routes, each with a drawing. */
  pictureList?: { title?: string; image?: string }[];
  equipmentList?: { name?: string; number?: number; position?: string }[];
  /** The people to call, in this order. */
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
