import { Injectable, inject } from '@angular/core';
import { ApiService, type Reply } from '../requests/api.service';
import { NAMELESS } from '../texts/texts';
import type { AreaNode } from './school-area';

/** The areas of the current school. */
@Injectable({ providedIn: 'any' })
export class AreasService {
  private readonly api = inject(ApiService);

  /** The topmost ones, with those below them. */
  async tree(): Promise<Reply<AreaNode[]>> {
    const reply = await this.api.module<AreaNode | undefined>('danger_url', '/v1/area/tree');
    return reply.ok ? { ok: true, data: (reply.data?.children ?? []).map(whole) } : reply;
  }
}

/** A server may leave out all that it knows of an area, or the name alone, and the children of a leaf. */
function whole({ id, data, children = [] }: Partial<AreaNode> & Pick<AreaNode, 'id'>): AreaNode {
  return { id, data: { id, ...data, name: data?.name || NAMELESS }, children: children.map(whole) };
}
