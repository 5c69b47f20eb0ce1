/*
 * Checks the exact wording of the standards and how the bureau's data is merged in. The functions
 * under test only compute values from their arguments, so the tests use the real `STANDARDS` and
 * need no services. Spaces count in the expected texts.
 */
import { withBureauStandard, type GradeCriterion } from './school-figures';
import { STANDARDS, criterionInWords, gradeName, guardsInWords, type GuardRule } from './standard';

const { people, equipment } = STANDARDS;
const range = { studentsSelect: true, studentsLogic: 'RANGE', studentsMin: 1000, studentsMax: 2000 };
/**
 * A lower limit such as `GTE` has its number in the `Max` field, not in `Min`.
 */
const boarders = { boardingStudentsSelect: true, boardingStudentsLogic: 'GTE', boardingStudentsMax: 500 };

// The parts for all people and for boarders are joined by a space even if one is empty, hence the
// trailing space. An unknown logic leaves both parts empty and only the space remains, whereas 暂无
// appears if neither part is selected.
it.each<[GradeCriterion, string, string]>([
  [range, '在校师生1000-2000人 ', '在校师生1000-2000人 '],
  [{ ...range, ...boarders }, '在校师生1000-2000人 寄宿生500人及以上', '在校师生1000-2000人 寄宿学生500人以上'],
  [{ ...range, studentsLogic: 'NEW' }, ' ', ' '],
  [{ ...range, studentsSelect: false }, '暂无', '暂无'],
])('%j reads “%s” for guards, “%s” for equipment', (criterion, forPeople, forEquipment) => {
  expect(criterionInWords(criterion, people)).toBe(forPeople);
  expect(criterionInWords(criterion, equipment)).toBe(forEquipment);
});

// The boarders' half selects neither full-time nor part-time guards, so its sentence has nothing
// between 配备 and the semicolon. Its numbers are texts, which must work like numbers.
it('the guards for all people and those for boarders are separate sentences', () => {
  const rule: GuardRule = {
    studentsSecuritySelect: true,
    studentsFulltimeSelect: true,
    studentsFulltimeLogic: 'GTE',
    studentsFulltimeMax: 2,
    studentsParttimeSelect: true,
    studentsParttimeLogic: 'RANGE',
    studentsParttimeMin: 1,
    studentsParttimeMax: 3,
    studentsAddNum: 500,
    studentsSecurityNum: 1,
    studentsSecurityType: 'FULL_TIME',
    boardingStudentsSecuritySelect: true,
    boardingStudentsAddNum: '300',
    boardingStudentsSecurityNum: '2',
    boardingStudentsSecurityType: 'PART_TIME',
  };
  // Compares only the joined texts, so the colours of the pieces are not checked.
  expect(guardsInWords(rule).map((sentence) => sentence.map(({ text }) => text).join(''))).toEqual([
    '按在校师生人数配置，配备专职安保人员2人及以上兼职安保人员1-3人；每增加500名在校师生增加1名专职安保人员',
    '按寄宿生人数配置，配备；每增加300名寄宿生增加2名兼职安保人员',
  ]);
});

// 12 is beyond the ten numerals and stays in digits. `map` also passes an index, which `gradeName`
// ignores.
it('grades are Chinese numerals up to 9, then digits, and a dash if missing', () => {
  expect([0, '2', 12, undefined].map(gradeName)).toEqual(['零级学校', '二级学校', '12级学校', '-级学校']);
});

// The school's grade is a text and the grade in the list a number, yet they must match. The rate
// 0.95 is below 1, so `met` turns false although it was true before.
it('the bureau decides on `met`, and replaces only the list for the school’s own grade', () => {
  const list = [{ grade: 1, children: [{ number: 9 }] }, { grade: 2 }];
  const standard = { met: true, schoolGrade: '2', list };
  // The bureau's item after the conversion: `standardNum` has become `number`, `realNum` has
  // become `peizhi`, and the school's grade is added.
  const helmets = { equipment_name: '防暴头盔', number: 4, peizhi: 2, school_grades: '2' };
  const bureau = { rate: 0.95, list: [{ name: '防暴头盔', standardNum: 4, realNum: 2 }] };
  expect(withBureauStandard(standard, bureau)).toEqual({
    ...standard,
    met: false,
    list: [list[0], { grade: 2, children: [helmets] }],
  });
  // Without a list from the bureau, the school's own list stays, and a rate of 1 means that the
  // standard is met.
  expect(withBureauStandard(standard, { rate: 1 })).toEqual(standard);
});
