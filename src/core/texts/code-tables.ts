/** An option of a picker, with the text shown and the code that services store. */
export interface CodeRow {
  label: string;
  value: string | null;
}

function rows(labels: Record<string, string>): readonly CodeRow[] {
  return Object.entries(labels).map(([value, label]) => ({ label, value }));
}

/** The fields of a profile that `ModifyInfoPage` edits. */
export const MY_TYPE = { NICKNAME: 'nickName', REALNAME: 'realName', ADDRESS: 'address' } as const;

export const AttendanceType: Readonly<Record<number, string>> = {
  0: '无进出方向',
  1: '到校签到',
  2: '离校签退',
  3: '午休签到',
  4: '午休签退',
};

export const REPORT_SOURCE = rows({ APP: 'app上报', WEB: '扫码上报' });

export const STAFF_TYPE = rows({
  teacher: '专任教师',
  administration: '行政人员',
  teachingAuxiliary: '教辅人员',
  worker: '工勤人员',
  counselor: '专职辅导员',
  manager: '校办企业员工',
});

export const JOB_STATE = rows({ on: '在岗', out: '离岗' });

export const POLITICAL_ASPECTS_EXT = rows({
  PARTYMEMBER: '共产党党员',
  LEAGUEMEMBER: '中国共青团团员',
  MASS: '群众',
});

export const EDUCATION = rows({
  primary: '小学',
  junior: '初中',
  high: '高中',
  specialized: '专科',
  undergraduate: '本科',
  master: '硕士研究生',
  doctor: '博士研究生',
  postdoctoral: '博士后',
});

export const USER_JOBPOSITION: readonly CodeRow[] = [
  ...rows({
    teacher: '教师岗位',
    manager: '管理岗位',
    workforce: '工勤技能岗位',
    technology: '其他专业技术岗位',
    other: '其他岗位类别',
  }),
  { label: '无', value: null },
];

export const ENTRANCE_TYPE = rows({
  normal: '统一招生考试/普通入学',
  sports: '体育特招',
  art: '艺术特招',
  near: '就近入学',
  other: '其他',
});

export const STUDENT_TYPE = rows({ day: '走读', inSchool: '在校' });

export const NATIONAL = rows({
  Han: '汉族',
  MengGu: '蒙古族',
  Hui: '回族',
  Tibetan: '藏族',
  Uyghur: '维吾尔族',
  Miao: '苗族',
  Yi: '彝族',
  Zhuang: '壮族',
  Buyei: '布依族',
  Korean: '朝鲜族',
  Manchu: '满族',
  Dong: '侗族',
  Yao: '瑶族',
  Bai: '白族',
  Tujia: '土家族',
  Hani: '哈尼族',
  Kazakh: '哈萨克族',
  Dai: '傣族',
  Li: '黎族',
  Lisu: '傈僳族',
  Va: '佤族',
  She: '畲族',
  Gaoshan: '高山族',
  Lahu: '拉祜族',
  Shui: '水族',
  Dongxiang: '东乡族',
  Nakhi: '纳西族',
  Jingpo: '景颇族',
  Kyrgyz: '柯尔克孜族',
  Monguor: '土族',
  Daur: '达斡尔族',
  Mulao: '仫佬族',
  Qiang: '羌族',
  Blang: '布朗族',
  Salar: '撒拉族',
  Maonan: '毛南族',
  Gelao: '仡佬族',
  Xibe: '锡伯族',
  Achang: '阿昌族',
  Pumi: '普米族',
  Tajik: '塔吉克族',
  Nu: '怒族',
  Uzbek: '乌孜别克族',
  Russian: '俄罗斯族',
  Evenk: '鄂温克族',
  Deang: '德昂族',
  Bonan: '保安族',
  Yughur: '裕固族',
  Kinh: '京族',
  Tatar: '塔塔尔族',
  Derung: '独龙族',
  Oroqen: '鄂伦春族',
  Nanai: '赫哲族',
  Monpa: '门巴族',
  Lhoba: '珞巴族',
  Jino: '基诺族',
});

const DAYOFWEEEK = ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'];

/** Returns the label of a code (case-insensitive), or the code itself if the table lacks it. */
export function labelOf(table: readonly CodeRow[], code: string | number | null | undefined): string {
  const stored = `${code ?? ''}`;
  return stored && (table.find(({ value }) => value?.toLowerCase() === stored.toLowerCase())?.label ?? stored);
}

/** 0 is Sunday. */
export function convertDayOfWeek(dayOfWeek: number | null | undefined): string {
  return DAYOFWEEEK[dayOfWeek ?? -1] ?? '';
}
