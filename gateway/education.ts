/*
 * Serves a library of safety resources and a weekly lesson plan for each grade. Stages, categories
 * and resources are prepared once when the feature is set up, and their ids come from their
 * positions in the sample data. Lesson plans are not stored but worked out from a grade and a
 * week, which together form the plan's id. A plan's topic is matched against the category names to
 * find the resources that go with it.
 */
import { midnight, monday } from './calendar.ts';
import { paged } from './query.ts';
import { refuse, type Feature } from './router.ts';
import { createLibrary, STAGES, TERM } from './sample-education.ts';
import type { Member } from './school.ts';

const WEEK = 7 * 24 * 3600_000;

/** The grades with weekly lessons, by the type of school. */
const GRADES: Record<string, readonly string[]> = {
  幼儿园: ['小班', '中班', '大班'],
  小学: ['一年级', '二年级', '三年级', '四年级', '五年级', '六年级'],
  初中: ['七年级', '八年级', '九年级'],
};
/**
 * Matches the kindergarten groups and the first three primary grades, which get the simpler
 * version of a lesson; 四年级 and 七年级 do not match.
 */
const YOUNG_GRADES = /班|[一二三]年级/;

/** Returns the number of the current week in the term. Vacations count as the term's last week. */
function schoolWeek(now = Date.now()): number {
  const year = new Date(now).getFullYear();
  // Last year's September term is included because in January neither of this year's terms has
  // begun, and the maximum below would have no dates to choose from.
  const terms = [new Date(year, 1, 17), new Date(year, 8, 1), new Date(year - 1, 8, 1)];
  const begun = Math.max(...terms.map((day) => monday(day.getTime())).filter((day) => day <= now));
  // Rounding absorbs the hour that a clock change adds to or takes from the difference. Two full
  // weeks after the start gives 2 + 1 = 3, and the minimum holds vacations at the last week.
  return Math.min(Math.round((monday(now) - begun) / WEEK) + 1, TERM.length);
}

/** The library of resources about safety, and the weekly lessons of each grade. */
export const education: Feature = ({ campus }, world) => {
  // Group ids are multiples of ten and their stages follow on: the first group is 10, with stages
  // 11, 12 and so on. A group can therefore have at most nine stages before ids collide.
  const stages = Object.entries(STAGES).map(([name, children], group) => ({
    id: (group + 1) * 10,
    name,
    children: children.map((child, index) => ({ id: (group + 1) * 10 + index + 1, name: child })),
  }));
  const library = createLibrary((caption) => world.photo(caption), world.plan('教学楼一层疏散路线'));
  const categories = Object.keys(library).map((name, index) => ({ id: index + 1, name }));

  // Titles contain Chinese characters, so the name is encoded for use in an address.
  const file = (folder: string, name: string) => `${world.url}/storage/${folder}/${encodeURIComponent(name)}`;
  const addresses = {
    VIDEO: (title: string) => file('clip', `${title}.mp4`),
    AUDIO: (title: string) => file('music/20', `${title}.wav`),
  };
  // A string is used as it stands, while a list of texts becomes a numbered list below the
  // introduction.
  const contentOf = (text: string | readonly string[], introduction: string) =>
    typeof text === 'string'
      ? text
      : `<p>　　${introduction}</p><ol>${text.map((one) => `<li>${one}</li>`).join('\n')}</ol>`;
  // the categories alternate, so that each page of the list shows several categories
  const resources = categories
    .flatMap((category) => library[category.name]!.map((resource, round) => ({ category, resource, round })))
    .sort((a, b) => a.round - b.round)
    .map(({ category, resource: { format, stage, text = [], files = [], by = '', ...resource } }, index) => {
      // A resource may name either a whole group or a single stage. The name has to exist in
      // `STAGES`, or reading the group's id below fails during setup.
      const group = stages.find(
        ({ name, children }) => name === stage || children.some((child) => child.name === stage),
      )!;
      // A resource for a whole group gets the ids of all its stages, and one for a single stage
      // gets just that id. These ids are strings so that they compare equal to query values.
      // `createTime` is in seconds, not milliseconds.
      return {
        ...resource,
        id: index + 1,
        stageGroup: `${group.id}`,
        stages: group.children.filter(({ name }) => name === stage || group.name === stage).map(({ id }) => `${id}`),
        subtitle: format === 'IMAGETEXT' ? resource.introduction : '',
        contentCategory: format,
        content: format === 'IMAGETEXT' ? contentOf(text, resource.introduction) : addresses[format](resource.title),
        thumbnail: world.photo(category.name),
        knowledgePointsCategory: category.id,
        knowledgePointsCategoryName: category.name,
        createName: by,
        createTime: midnight(Date.now(), -index * 3 - 1) / 1000 + 9.5 * 3600,
        url: files.map((name) => file('document', name)).join(),
      };
    });

  const checkPermission = (member: Member, right: string) => {
    if (!world.hasPermission(member, right)) throw refuse(1004, '您没有对应操作权限');
  };
  const basePath = '/v1/app/legalsecurity';
  campus.get(`${basePath}/recoureeducationalstage/listByGroup`, ({ member }) => {
    checkPermission(member, 'education.stage:read');
    return stages;
  });
  campus.get(`${basePath}/resourcecategory/findAll`, ({ member }) => {
    checkPermission(member, 'education.category:read');
    return categories;
  });
  campus.get(`${basePath}/resourceeducationlibrary/appPage`, ({ member, query }) => {
    checkPermission(member, 'education:read');
    const { educationCategory: stage, parentId: stageGroup, knowledgePointsCategory: category, title = '' } = query;
    // A group in the query takes precedence over a stage, and a filter that is missing or empty
    // lets everything through.
    const found = resources.filter(
      (one) =>
        (stageGroup ? one.stageGroup === stageGroup : !stage || one.stages.includes(stage)) &&
        (!category || `${one.knowledgePointsCategory}` === category) &&
        one.title.includes(title),
    );
    return paged(
      found.map(({ id, title, thumbnail, contentCategory, introduction }) => {
        // The content is left out here; the route for a single resource sends it.
        return { id, title, thumbnail, contentCategory, introduction };
      }),
      query,
    );
  });
  campus.get('/v1/legalsecurity/resourceeducationlibrary/:id', ({ params }) => {
    const found = resources.find(({ id }) => `${id}` === params.id);
    if (!found) throw refuse(404, '该资源不存在或已被删除');
    return found;
  });

  // Ids run on across the types of school: 小班 is 1, 大班 is 3, 一年级 is 4 and 七年级 is 10.
  const grades = Object.values(GRADES)
    .flat()
    .map((name, index) => ({ id: index + 1, name }));
  /** The id of a plan combines the grade and the week: 312 is week 12 of the grade with id 3. */
  const planOf = (gradeId: number, week: number) => {
    const grade = grades.find(({ id }) => id === gradeId);
    // Week 0 or a week past the end of the term finds no lesson and is refused below, like an
    // unknown grade.
    const lesson = TERM[week - 1];
    if (!grade || !lesson) throw refuse(404, '该课程不存在或已被删除');
    const [topic, small, large] = lesson;
    const [subject, content, work] = YOUNG_GRADES.test(grade.name) ? small : large;
    return { id: gradeId * 100 + week, weekCount: week, subject, content, work, topic };
  };
  campus.get(`${basePath}/resourceweekplan/getAppGradeList`, ({ school }) =>
    grades.filter(({ name }) => GRADES[school.type]?.includes(name)),
  );
  campus.get(`${basePath}/resourceweekplan/getByGradeId`, ({ member, query }) => {
    checkPermission(member, 'classroom:read');
    const gradeId = Number(query['gradeId']);
    // A missing or non-numeric grade gives an empty page, whereas a number that belongs to no
    // grade makes `planOf` refuse the request.
    const plans = gradeId ? TERM.map((_, index) => planOf(gradeId, index + 1)) : [];
    return {
      resourceWeekPlanPage: paged(
        plans.map(({ id, weekCount, subject }) => ({ id, weekCount, subject })),
        query,
      ),
      week: schoolWeek(),
    };
  });
  // Reverses the id made by `planOf`: 312 splits into grade 3 and week 12. An id that is missing
  // or not a number becomes NaN, matches no grade and is refused.
  const planById = (id: string | undefined) => planOf(Math.floor(Number(id) / 100), Number(id) % 100);
  campus.get(`${basePath}/resourceweekplan/getById/:id`, ({ params }) => planById(params.id));
  campus.get(`${basePath}/resourcePlanLibrary/getLibraryByPlanId`, ({ query }) => {
    // The topic must equal a category name exactly for the plan to have resources. The first one
    // found is marked with 1 and the others with 0.
    const { topic } = planById(query['planId']);
    return resources
      .filter(({ knowledgePointsCategoryName }) => knowledgePointsCategoryName === topic)
      .map(({ id, title, contentCategory }, index) => ({ id, title, contentCategory, mustSpeek: index ? 0 : 1 }));
  });
};
