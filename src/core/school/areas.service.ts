import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../requests/api.service';
import { NAMELESS } from '../texts/texts';
import type { AreaNode } from './school-area';

/** The areas of the selected school. */
@Injectable({ providedIn: 'any' })
export class AreasService {
  private readonly api = inject(ApiService);

  async tree(): Promise<Reply<AreaNode[]>> {
    const reply = await this.api.module<AreaNode | undefined>('danger_url', '/v1/area/tree');
    return reply.ok ? { ok: true, data: (reply.data?.children || []).map(withDefaults) } : reply;
  }
}

/** The service may leave out `data`, `data.name` or `children`, or send empty `children` as "". */
function withDefaults({ id, data, children }: Partial<AreaNode> & Pick<AreaNode, 'id'>): AreaNode {
  return { id, data: { id, ...data, name: data?.name || NAMELESS }, children: (children || []).map(withDefaults) };
}
