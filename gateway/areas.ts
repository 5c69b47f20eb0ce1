/*
 * Serves the areas of the caller's school, either as a tree with the school as its root or one at
 * a time by id.
 */
import { refuse, type Feature } from './router.ts';
import type { Area } from './school.ts';

/**
 * `data` is partial because the root stands for the school and has only an id and a name.
 */
interface AreaNode {
  id: string;
  data: Partial<Area>;
  children: AreaNode[];
}

export const areas: Feature = ({ danger }, world) => {
  danger.post('/v1/area/tree', ({ school }): AreaNode => {
    // Top-level areas have a null parent, not the school's id. The recursion ends at areas without
    // children.
    const below = (parent: string | null): AreaNode[] =>
      world.areas
        .filter(({ domain, parentId }) => domain === school.id && parentId === parent)
        .map((data) => ({ id: data.id, data, children: below(data.id) }));
    return { id: school.id, data: { id: school.id, name: school.name }, children: below(null) };
  });

  danger.post('/v1/area/:id/readByIdentity', ({ params, school }) => {
    const area = world.area(params.id);
    if (area && area.domain !== school.id) throw refuse(1005, '没有此区域的权限');
    return area;
  });
};
