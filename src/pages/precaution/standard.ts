import type { Piece } from '../../components/records/coloured-text.component';
import type { Reply } from '../../core/requests/api.service';
import { sameId } from '../../core/texts/texts';
import type { PrecautionService, StaffingStandard } from './precaution.service';
import type { Bound, EquipmentStandardItem, Figure, GradeCriterion, SchoolFigures } from './school-figures';

/** How many guards the schools of a grade must have for all their people, and how many for their boarders. */
export type GuardRule = { schoolGrades?: Figure } & Guards<'students'> & Guards<'boardingStudents'>;

type Guards<By extends string> = Bound<`${By}Fulltime`> &
  Bound<`${By}Parttime`> &
  Partial<
    Record<`${By}SecuritySelect`, boolean> &
      // `SecurityNum` more guards for every `AddNum` more people.
      Record<`${By}AddNum` | `${By}SecurityNum`, Figure> &
      Record<`${By}SecurityType`, string>
  >;

/** The differences between the standards for guards and for equipment. */
export interface Standard {
  name: '人防' | '物防';
  /** The word for boarders in this standard. */
  boarders: string;
  /** The words for "or more people" in this standard. */
  atLeast: string;
  gradeOf(school: SchoolFigures): Figure | undefined;
  /** Returns the end of the summary on `StandardPage`: what the school's grade demands. */
  demand(grade: Piece, school: SchoolFigures): Piece[];
  /** Loads the part of the standard that `SchoolFigures` doesn't contain. */
  rules(precaution: PrecautionService): Promise<Reply<StaffingStandard | undefined>>;
  criteria(school: SchoolFigures, rules: StaffingStandard): GradeCriterion[] | undefined;
  /** Returns the requirements for a grade, as sentences or as a table. */
  content(
    grade: string,
    school: SchoolFigures,
    rules: StaffingStandard,
  ): { guards?: Piece[][]; items?: EquipmentStandardItem[] };
}

export const STANDARDS = {
  people: {
    name: '人防',
    boarders: '寄宿生',
    atLeast: '人及以上',
    gradeOf: ({ people }) => people?.schoolGrades,
    demand: (grade, { people }) => [
      { text: '，按' },
      grade,
      { text: '的建设标准需配备安保人员：' },
      { text: people?.patrolInfo ?? '-', colour: 'blue' },
    ],
    rules: (precaution) => precaution.staffingStandard(),
    criteria: (_, { group }) => group,
    content: (grade, _, { list }) => {
      const rule = list?.findLast(({ schoolGrades }) => sameId(schoolGrades, grade));
      return { guards: rule && guardsInWords(rule) };
    },
  },
  equipment: {
    name: '物防',
    boarders: '寄宿学生',
    atLeast: '人以上',
    gradeOf: ({ equipment }) => equipment?.schoolGrade,
    demand: (grade) => [{ text: '，需按' }, grade, { text: '的建设标准配置物防设备' }],
    rules: async () => ({ ok: true, data: undefined }),
    criteria: ({ equipment }) => equipment?.group,
    content: (grade, { equipment }) => ({
      items: equipment?.list?.findLast((one) => sameId(one.grade, grade))?.children ?? [],
    }),
  },
} satisfies Record<string, Standard>;

export function gradeName(grade?: Figure): string {
  return `${'零一二三四五六七八九'[Number(grade ?? -1)] ?? grade ?? '-'}级学校`;
}

/** Returns a text such as "1-3人" for the `Bound` in `row` whose field names begin with `name`. */
function inWords(row: object, name: string, atLeast = '人及以上'): string {
  const fields = row as Record<string, Figure | undefined>;
  const min = fields[`${name}Min`] ?? '-';
  const max = fields[`${name}Max`] ?? '-';
  switch (fields[`${name}Logic`]) {
    case 'GTE':
      return `${max}${atLeast}`;
    case 'GT':
      return `${max}人以上`;
    case 'EQ':
      return `${max}人`;
    case 'LT':
      return `${max}人以下`;
    case 'RANGE':
      return `${min}-${max}人`;
    default:
      return '';
  }
}

/** Says for how many people and boarders a grade applies. */
export function criterionInWords(criterion: GradeCriterion | undefined, { boarders, atLeast }: Standard): string {
  if (!criterion?.studentsSelect && !criterion?.boardingStudentsSelect) return '暂无';
  const part = (selected: boolean | undefined, people: string, name: string) => {
    const number = selected && inWords(criterion, name, atLeast);
    return number ? people + number : '';
  };
  const students = part(criterion.studentsSelect, '在校师生', 'students');
  return `${students} ${part(criterion.boardingStudentsSelect, boarders, 'boardingStudents')}`;
}

const FULL_TIME: Piece = { text: '专职安保人员', colour: 'blue' };
const PART_TIME: Piece = { text: '兼职安保人员', colour: 'blue' };

/** Returns up to two sentences: for all people, and for boarders. */
export function guardsInWords(rule: GuardRule): Piece[][] {
  return [
    ...(rule.studentsSecuritySelect ? [guardsBy(rule, 'students', '在校师生')] : []),
    ...(rule.boardingStudentsSecuritySelect ? [guardsBy(rule, 'boardingStudents', '寄宿生')] : []),
  ];
}

function guardsBy(rule: GuardRule, by: 'students' | 'boardingStudents', people: string): Piece[] {
  const figure = (value: Figure): Piece => ({ text: `${value}`, colour: 'orange' });
  const needed = (kind: 'Fulltime' | 'Parttime', role: Piece) =>
    rule[`${by}${kind}Select`] ? [role, figure(inWords(rule, `${by}${kind}`))] : [];
  const sentence = [
    { text: `按${people}人数配置，配备` },
    ...needed('Fulltime', FULL_TIME),
    ...needed('Parttime', PART_TIME),
  ];
  const step = rule[`${by}AddNum`];
  const more = rule[`${by}SecurityNum`];
  const type = rule[`${by}SecurityType`];
  if (!type || !Number(step) || !Number(more)) return sentence;
  return [
    ...sentence,
    { text: '；每增加' },
    figure(step!),
    { text: `名${people}增加` },
    figure(more!),
    { text: '名' },
    type === 'FULL_TIME' ? FULL_TIME : PART_TIME,
  ];
}
