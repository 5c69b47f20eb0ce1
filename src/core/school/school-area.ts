/** One area of a school. `codeSupport` names the report kinds that its code on the wall accepts, joined by ",". */
export interface SchoolArea {
  id: string;
  name: string;
  enabled?: boolean;
  codeSupport?: string;
  /** Only of a place that needs special care. */
  keyAreaType?: string;
}

/** Node of a school's area tree; a leaf has no children. */
export interface AreaNode {
  id: string;
  data: SchoolArea;
  children: AreaNode[];
}
