export interface SchoolArea {
  id: string;
  name: string;
  enabled?: boolean;
  /** The kinds of reports that the area's QR code accepts, such as "DANGER,PATROL". In `AreaTasks`: "danger,patrol". */
  codeSupport?: string;
  /** Only set for important areas (重要部位). */
  keyAreaType?: string;
}

export interface AreaNode {
  id: string;
  data: SchoolArea;
  children: AreaNode[];
}
