/**
 * Fixed sample data for tasks and for the work log of one task. `state` sorts the tasks into the
 * three groups given below. `log` is not linked to a task by id: it repeats the title and deadline
 * of task 1 as text, so change both together.
 */
export interface Task {
  id: number
  title: string
  person: string
  /**
   * Dates are text in the form YYYY-MM-DD with leading zeros, so comparing them as text also
   * orders them by time.
   */
  deadline: string
  publisher: string
  /**
   * In each sample row this day is before `deadline`, as with 2020-07-10 and 2020-12-12 in task 1.
   */
  date: string
  /** 0: to do, 1: done, 2: assigned to others. */
  state: number
}

/* eslint-disable style/max-len -- one row a line */
export const tasks: Task[] = [
  { id: 1, title: '入户核对低保家庭收入情况', person: '王建军', deadline: '2020-12-12', publisher: '李国强', date: '2020-07-10', state: 0 },
  { id: 2, title: '秋季秸秆禁烧宣传', person: '王建军', deadline: '2020-10-30', publisher: '李国强', date: '2020-09-01', state: 0 },
  { id: 3, title: '村道两侧垃圾清理', person: '张秀兰', deadline: '2020-06-20', publisher: '李国强', date: '2020-06-01', state: 1 },
  { id: 4, title: '城乡居民医保参保登记', person: '刘志明', deadline: '2020-05-31', publisher: '李国强', date: '2020-04-08', state: 1 },
  { id: 5, title: '统计各组春播面积', person: '赵海燕', deadline: '2020-04-30', publisher: '王建军', date: '2020-04-10', state: 2 },
  { id: 6, title: '排查老旧房屋安全隐患', person: '陈玉林', deadline: '2020-08-15', publisher: '王建军', date: '2020-07-20', state: 2 },
  { id: 7, title: '组织村民参加农机培训', person: '杨春梅', deadline: '2020-09-25', publisher: '王建军', date: '2020-09-05', state: 2 },
]
/* eslint-enable style/max-len */

export const log = {
  name: '入户核对低保家庭收入情况',
  deadline: '2020-12-12',
  hours: '-',
  content: '逐户了解家庭成员、务工和种养收入，填写核查表，由户主签字确认。',
  people: ['责任人一', '责任人二', '责任人三', '责任人四'],
  progress: [
    { date: '2020-07-10', title: '完成第一、二村民小组入户', pictures: ['hot2', 'slideL7'] },
    { date: '2020-07-08', title: '召开碰头会，分配走访名单', pictures: ['top', 'slideL5'] },
  ],
}
