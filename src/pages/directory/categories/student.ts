/*
 * Describes students for the search list and for the detail page. The row is a short summary of
 * the entry, while the page has a single section with all the facts. The class is put together by
 * one helper for both.
 */
import { ENTRANCE_TYPE, NATIONAL, POLITICAL_ASPECTS_EXT, STUDENT_TYPE, labelOf } from '../../../core/texts/code-tables';
import { formatTime } from '../../../core/texts/days';
import type { Category, PersonKind } from '../category';
import { ageOf, maskedChildNumber } from '../values';

/**
 * Joins grade and class without a separator, so "一年级" and "2班" give "一年级2班". If both are
 * undefined, the result is an empty string.
 */
const classOf = ({ gradeName = '', className = '' }) => gradeName + className;

export const STUDENTS: Category = {
  page: 'Student',
  permission: 'person.student:read',
  title: '学生信息',
  countLabel: '当前在录学生人数',
  unit: '人',
  icon: 'school',
  listUrl: '/v1/app/school/getStudentList',
  searchTitle: '查询学生信息',
  placeholder: '请输入学生姓名',
  rowHeight: 94,
  // `??` replaces null as well as undefined, so a missing number leaves only the label in its
  // line.
  summary: (student) => ({
    picture: student.photo,
    lines: [`学号：${student.studentId ?? ''}`, `电话：${student.mobile ?? ''}`],
    end: classOf(student),
  }),
  open: (nav, { id }) => nav.push('StudentDetailPage', { id }),
};

export const STUDENT: PersonKind = {
  title: '学生信息详情',
  url: '/v1/app/school/getStudentById/',
  linesUnderName: ({ national, birthday }) => [labelOf(NATIONAL, national), `${ageOf(birthday)}岁`],
  // The card number goes through `maskedChildNumber`, whereas the other categories use
  // `maskedNumber`. Keep the two apart when copying facts between categories.
  sections: (student) => [
    {
      title: '学生个人资料',
      facts: [
        ['出生年月：', formatTime(student.birthday, 'yyyy年MM月')],
        ['证件号：', maskedChildNumber(student.cardNum)],
        ['户口所在地：', student.locationOfAccount],
        ['政治面貌：', labelOf(POLITICAL_ASPECTS_EXT, student.politicalAspects)],
        ['联系电话：', student.mobile, 'phone'],
        ['所属班级：', classOf(student)],
        ['学号：', student.studentId],
        ['入学年月：', formatTime(student.entranceTime, 'yyyy年MM月')],
        ['入学方式：', labelOf(ENTRANCE_TYPE, student.entranceType)],
        ['就读方式：', labelOf(STUDENT_TYPE, student.studyType)],
        ['现住址：', student.address],
      ],
    },
  ],
};
