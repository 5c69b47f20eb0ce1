/**
 * Holds fixed patrols of one police officer as plain data, with no logic. An entry stores clock
 * times but no date, so the day has to come from elsewhere. Only the two times frame a patrol; the
 * report itself may be text, photos, a clip, a voice note or nothing, as in the entry with an
 * empty `position`.
 */
interface Patrol {
  position: string;
  signInTime: string;
  /**
   * Missing only in the first sample, so the list holds a single patrol without a sign-off.
   */
  signOffTime?: string;
  text?: string;
  photos?: string[];
  clip?: string;
  voice?: true;
}

/** The latest patrols of an officer, the newest first. Earlier patrols repeat this list. */
export const PATROLS: Patrol[] = [
  {
    position: '北门',
    signInTime: '16:05:12',
    text: '放学护学，门口有三辆电动车乱停，已劝离两辆',
    photos: ['北门乱停的电动车'],
  },
  {
    position: '南大门',
    signInTime: '07:21:40',
    signOffTime: '08:32:05',
    voice: true,
    text: '早高峰护学。家长接送车辆即停即走，秩序良好；门卫赵铁山在岗，防暴器械齐全，访客登记完整。',
    photos: ['早高峰的南大门', '防暴器械柜'],
    clip: '护学岗',
  },
  { position: '食堂后门', signInTime: '10:02:18', signOffTime: '10:40:51', text: '送货车辆已查验登记，后门随手上锁。' },
  {
    position: '南大门',
    signInTime: '16:10:33',
    signOffTime: '17:25:09',
    text: '放学时有两名校外青年在门口逗留，经核查为本校毕业生，已劝离。',
    photos: ['放学时的南大门'],
  },
  { position: '操场东侧围栏', signInTime: '14:15:27', signOffTime: '14:48:30', voice: true },
  {
    position: '南大门',
    signInTime: '07:18:02',
    signOffTime: '08:30:44',
    text: '雨天，提醒学生走人行道，协助两名低年级学生进校。',
  },
  { position: '', signInTime: '12:30:55', signOffTime: '13:05:16' },
  {
    position: '周边商铺',
    signInTime: '15:32:10',
    signOffTime: '16:20:38',
    text: '走访校门口五家商铺，未发现管制刀具和“三无”食品，一家小卖部的消防通道堆放纸箱，已当场清理。',
    photos: ['清理后的通道', '小卖部货架'],
  },
];
