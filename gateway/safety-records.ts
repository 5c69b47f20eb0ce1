/*
 * Registers the routes for four kinds of school safety records and keeps the records in memory.
 * `KINDS` holds what differs between the kinds, and `addKind` gives each one its own store with
 * routes to page, export, read, create, change and delete. New and changed records pass through
 * `save`, which checks them and sets the id, author and creation time; requests for single records
 * pass through `find`, which hides those of other schools. Finally, `addKind` fills the store with
 * samples through the same `save`.
 */
import { midnight } from './calendar.ts';
import { workbook } from './documents.ts';
import { paged, select } from './query.ts';
import { download, refuse, requireFields, type Call, type Feature, type Json } from './router.ts';
import { RECORDS, TOPICS, UNFINISHED, WORK_TYPES, type Sample } from './sample-safety-records.ts';
import type { Member } from './school.ts';
import { contentTypeOf } from './static.ts';

interface Kind {
  resource: string;
  permissionPrefix: string;
  searchField: string;
  /** Whether users' own records come unsorted if the request doesn't sort them. */
  isUnsorted?: true;
  /** The titles of the fields, except the topics and times, which all kinds have. */
  fields: Record<string, string>;
}

/**
 * The order of `fields` matters: `save` checks the required fields in this order, and the Excel
 * exports use it for their columns. The titles serve as headings and in the error for an empty
 * field, such as "记录人不能为空".
 */
const KINDS: Record<keyof typeof RECORDS, Kind> = {
  meeting: {
    resource: 'safetyRecordMeeting',
    permissionPrefix: 'smeeting',
    searchField: 'title',
    fields: {
      site: '会议地点',
      compere: '会议主持',
      record: '记录人',
      attend: '参会人员',
      title: '中心议题',
      content: '会议主要内容',
    },
  },
  work: {
    resource: 'safetyRecordWork',
    permissionPrefix: 'sworking',
    searchField: 'theme',
    isUnsorted: true,
    fields: { workTypeId: '工作分类', theme: '工作标题', concerned: '相关人员', record: '详细记录' },
  },
  training: {
    resource: 'safetyRecordTrain',
    permissionPrefix: 'straning',
    searchField: 'content',
    fields: {
      site: '培训地点',
      sponsor: '主办单位',
      objects: '培训对象',
      number: '培训人数',
      duration: '培训时长',
      content: '教育培训内容',
      assess: '培训效果评估',
    },
  },
  drill: {
    resource: 'safetyRecordDrill',
    permissionPrefix: 'sdrill',
    searchField: 'name',
    isUnsorted: true,
    fields: {
      name: '演练名称',
      way: '演练方式',
      department: '组织部门',
      content: '演练具体内容',
      result: '演练效果',
      issue: '存在问题',
      measure: '改进措施',
    },
  },
};

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const seconds = (time = Date.now()) => Math.floor(time / 1000);
const yearOf = ({ startTime }: Json) => `${new Date(startTime * 1000).getFullYear()}`;
const timeOf = (time: number) =>
  new Date(time * 1000).toLocaleString('zh-CN', { dateStyle: 'short', timeStyle: 'short' });

/**
 * Searches removed topics too, so that records with such topics still get their names. `save`
 * refuses unknown ids before it calls this.
 */
const topicNames = (topicId: string) =>
  topicId
    .split(',')
    .map((id) => TOPICS.find((topic) => `${topic.id}` === id)?.name)
    .join('、');
const typeName = (id: unknown) => WORK_TYPES.find((type) => `${type.id}` === `${id}`)?.type;

/** A school's records of safety meetings, safety work, trainings and drills. */
export const safetyRecords: Feature = ({ campus }, world) => {
  campus.get('/v1/appapi/safetyRecordTopic/domainTopicList', () =>
    TOPICS.filter(({ removed }) => !removed).map(({ id, name }) => ({ id, name })),
  );
  campus.get('/v1/webapi/safetyRecordWorkType/findAll', () => WORK_TYPES);

  const file = (text: string) => {
    // A text with an extension becomes a stored file: "a.mp4" goes to the folder `clip`, "a.pdf"
    // to `document`. A text without one becomes a photo with the extension "jpg".
    const [, title, type] = /^(.*)\.(\w+)$/.exec(text) ?? [];
    if (!title) return { fileName: `${text}.jpg`, fileUrl: world.photo(text) };
    const folder = type === 'mp4' ? 'clip' : 'document';
    return { fileName: text, fileUrl: `${world.url}/storage/${folder}/${encodeURIComponent(title)}.${type}` };
  };
  /** Returns a past time. `part` runs from 0 (the start of the year) to 1 (its end, or today). */
  const pastTime = (yearsAgo: number, part: number): number => {
    const now = Date.now();
    const [first, next] = [0, 1].map((more) => new Date(new Date(now).getFullYear() - yearsAgo + more, 0).getTime());
    const day = midnight(first! + part * (Math.min(next!, now) - first!));
    // Aims at 9:30 but stays in the past: at 8:00 today, `day` is 0:00 and the result is 4:00,
    // halfway between. For earlier days, 9:30 is the smaller value.
    return Math.min(day + 9.5 * HOUR, now - (now - day) / 2);
  };

  // `addKind` is hoisted, but it creates samples at once with `file` and `pastTime`, so this loop
  // must come after those two constants.
  for (const [name, kind] of Object.entries(KINDS)) addKind(name as keyof typeof RECORDS, kind);

  function addKind(name: keyof typeof RECORDS, { resource, permissionPrefix, searchField, isUnsorted, fields }: Kind) {
    const records = new Map<string, Json>();
    let lastId = 0;
    let lastFile = 0;

    // One of the actions is enough: for meetings, `create` and `update` pass with either
    // `smeeting:create` or `smeeting:update`.
    const checkPermission = ({ member }: Call, ...actions: string[]) => {
      if (!actions.some((action) => world.hasPermission(member, `${permissionPrefix}:${action}`))) {
        throw refuse(1004, '您没有对应操作权限');
      }
    };

    // A file with an id must already belong to the previous version of the record, and keeps that
    // id. A file without one gets the next number. A new record has no previous files, so a file
    // that brings an id is refused.
    const attach = (files: Json[], previous: Json[], domain: string) =>
      files.map(({ id, fileName, fileUrl }) => {
        if (!fileName || !fileUrl || (id && !previous.some((file) => `${file.id}` === `${id}`))) {
          throw refuse(400, '附件有误，请重新上传');
        }
        return { id: id || ++lastFile, fileName, fileUrl, domain };
      });

    const save = (sent: Json, { id: createBy, domain }: Member, previous?: Json): Json => {
      const topics: string[] = sent.topicId?.split(',') ?? [];
      const known = topics.every((id) => TOPICS.some((topic) => `${topic.id}` === id));
      if (!known || !topics.length || topics.length > 3) throw refuse(400, '请选择一至三个主题');
      // The negation also refuses a missing time, because a comparison with `undefined` is false.
      // Equal times pass.
      if (!(sent.startTime <= sent.endTime)) throw refuse(400, '开始时间不能大于结束时间');
      for (const [field, title] of Object.entries(fields)) {
        // The number 0 passes, for example for `number` in a training; null, a missing field and
        // empty text don't.
        if (`${sent[field] ?? ''}` === '') throw refuse(400, `${title}不能为空`);
      }
      if (![0, 1].includes(sent.state)) throw refuse(400, '记录状态不正确');
      requireFields(sent, 'share', 'fileList.id');
      // The order matters: `site` is a default for kinds without that field, and the values after
      // `...sent` replace whatever the client sent under these names. A change replaces the whole
      // record instead of merging it; only the id, the creation time and the ids of kept files
      // carry over.
      const record = {
        site: null,
        ...sent,
        id: previous?.id ?? ++lastId,
        topicName: topicNames(sent.topicId),
        domain,
        createBy,
        createTime: previous?.createTime ?? seconds(),
        fileList: attach(sent.fileList, previous?.fileList ?? [], domain),
      };
      // Comes last, so that a refusal by `attach` leaves the stored record as it was. The key is
      // text, so that 7 and "7" find the same record.
      records.set(`${record.id}`, record);
      return record;
    };

    /** Returns a record of the member's school. Only the author may read drafts and returned records. */
    const find = (id: unknown, { member }: Call): Json => {
      const record = records.get(`${id}`);
      // Another school's record gives the same answer as a missing one, so the caller can't tell
      // them apart.
      if (!record || record.domain !== member.domain) throw refuse(404, '该记录不存在或已被删除');
      if (record.createBy !== member.id && record.state !== 1) throw refuse(1004, '您没有对应操作权限');
      return record;
    };
    const findOwn = (id: unknown, call: Call): Json => {
      const record = find(id, call);
      if (record.createBy !== call.member.id) throw refuse(1004, '您没有对应操作权限');
      return record;
    };
    const list = (call: Call, { year, type, by }: { year?: string; type?: string; by?: string }): Json[] => {
      const { id, domain } = call.member;
      const { state, keywords, sort = isUnsorted && by === id ? undefined : 'createTime DESC' } = call.query;
      // Users need no permission to list their own records. The list export passes no `by`, so it
      // needs `read` as well as `export`.
      if (by !== id) checkPermission(call, 'read');
      const filters = [
        { name: 'domain', value: domain },
        { name: 'createBy', value: by },
        { name: 'state', value: state },
        { name: searchField, op: '*', value: keywords },
        { name: 'workTypeId', value: type },
      ];
      return select([...records.values()], { sort, filters }).filter((record) => yearOf(record) === year);
    };

    const url = `/v1/appapi/${resource}`;
    campus.get(`${url}/page`, (call) => {
      const { time: year, workTypeId: type, createBy: by } = call.query;
      return paged(list(call, { year, type, by }), call.query);
    });

    const cells = (record: Json) => [
      ...[record.topicName, timeOf(record.startTime), timeOf(record.endTime)],
      ...Object.keys(fields).map((field) => (field === 'workTypeId' ? typeName(record[field]) : record[field])),
    ];
    // Must stay in step with `cells`, because the exports match titles and values by position:
    // three common columns, then the fields.
    const titles = ['主题', '开始时间', '结束时间', ...Object.values(fields)];
    const excel = (rows: Json[][]) => download(workbook(rows), contentTypeOf(`${name}.xls`), `${name}.xls`);
    campus.get(`${url}/exportToList`, (call) => {
      checkPermission(call, 'export');
      requireFields(call.query, 'year', 'state', 'keywords');
      const { year, typeId: type } = call.query;
      return excel([titles, ...list(call, { year, type }).map(cells)]);
    });
    campus.get(`${url}/exportTodetail/:id`, (call) => {
      checkPermission(call, 'export');
      const values = cells(find(call.params.id, call));
      return excel(titles.map((title, index) => [title, values[index]]));
    });

    campus.get(`${url}/:id`, (call) => {
      const record = find(call.params.id, call);
      if (record.createBy !== call.member.id) checkPermission(call, 'read');
      return record;
    });
    campus.post(url, (call) => {
      checkPermission(call, 'create');
      return { id: save(call.body, call.member).id };
    });
    // members who may only create records can still change their own drafts
    campus.put(url, (call) => {
      checkPermission(call, 'create', 'update');
      const record = findOwn(call.body.id, call);
      if (record.state === 1) throw refuse(409, '该记录已提交，不能修改');
      save(call.body, call.member, record);
    });
    campus.put(`${url}/removeByIds`, (call) => {
      checkPermission(call, 'delete');
      // Checks all ids before the first deletion, so that one refused id leaves every record in
      // place.
      const ids = call.body.map((id: unknown) => findOwn(id, call).id);
      for (const id of ids) records.delete(`${id}`);
    });

    const sample = (by: string, [topics, minutes, ownFields, files = []]: Sample, time: number, state = 1) => {
      const member = world.member(`primary-${by}`)!;
      const fileList = files.map((name) => ({ id: null, ...file(name) }));
      const [startTime, endTime, createTime] = [0, minutes, minutes + 20].map((later) =>
        seconds(time + later * MINUTE),
      );
      const sent = { topicId: topics.join(), startTime, endTime, ...ownFields, share: 0, state: 1, fileList };
      // `save` returns the stored object itself, so this changes the record in the map. `save`
      // accepts only the states 0 and 1 and sets the current time, so the sample's own state and
      // creation time have to follow here.
      Object.assign(save(sent, member), { state, createTime: Math.min(createTime!, seconds()) });
    };
    for (const by of ['principal', 'dispatcher', 'supervisor']) {
      UNFINISHED.forEach(({ state, like, topics, files }, index) => {
        const [, minutes, ownFields] = RECORDS[name][like]!;
        sample(by, [topics, minutes, ownFields, files], pastTime(0, 1 - index / 50), state);
      });
    }
    // Up to 12 records for this year and for last year, and 5 for the year before. With 12, the
    // parts run from 12/13 down to 1/13. They stay below 1, because for a past year 1 would give
    // the first day of the next year.
    for (const [year, count] of [12, 12, 5].entries()) {
      RECORDS[name].slice(0, count).forEach((record, index) => {
        const by = index % 4 === 3 ? 'principal' : index === 6 ? 'supervisor' : 'dispatcher';
        sample(by, record, pastTime(year, 1 - (index + 1) / (count + 1)));
      });
    }
  }
};
