/*
 * Fetches the topics for safety records with one GET request. It takes no parameters, and nothing
 * is cached here.
 */
import { Injectable, inject } from '@angular/core';
import type { Option } from '../../components/fields/field';
import { ApiService, listOf, type Reply } from '../../core/requests/api.service';

@Injectable({ providedIn: 'any' })
export class SafetyTopicService {
  private readonly api = inject(ApiService);

  topics(): Promise<Reply<Option[]>> {
    return listOf(this.api.businessGet('/v1/appapi/safetyRecordTopic/domainTopicList'));
  }
}
