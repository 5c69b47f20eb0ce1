/** An area of a school. `codeSupport` lists the kinds of reports that the area's code accepts, joined by ",". */
export interface SchoolArea {
  id: string;
  name: string;
  enabled?: boolean;
  codeSupport?: string;
  /** Only set for areas that need special care. */
  keyAreaType?: string;
}

export interface AreaNode {
  id: string;
  data: SchoolArea;
  children: AreaNode[];
}
