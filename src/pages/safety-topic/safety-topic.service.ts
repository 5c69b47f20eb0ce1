import { Injectable, inject } from '@angular/core';
import { ApiService, listOf, type Reply } from '../../core/api.service';

export interface SafetyTopic {
  id: string | number;
  name: string;
}

/** What the school's safety records can be about. */
@Injectable({ providedIn: 'any' })
export class SafetyTopicService {
  private readonly api = inject(ApiService);

  topics(): Promise<Reply<SafetyTopic[]>> {
    return listOf(this.api.businessGet('/v1/appapi/safetyRecordTopic/domainTopicList'));
  }
}
