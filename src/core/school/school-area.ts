/**
 * An area of a school. `codeSupport` lists the kinds of reports that the area's code accepts, such as "DANGER,PATROL",
 * or "danger,patrol" in `AreaTasks`.
 */
export interface SchoolArea {
  id: string;
  name: string;
  enabled?: boolean;
  codeSupport?: string;
  /** Only set for important areas (重要部位). */
  keyAreaType?: string;
}

export interface AreaNode {
  id: string;
  data: SchoolArea;
  children: AreaNode[];
}
