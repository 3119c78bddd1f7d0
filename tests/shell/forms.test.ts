/*
 * Runs the common form tests on three account forms: nickname, password and real name. Each entry
 * says who signs in, where, how to fill in the form, and which button, method and messages belong
 * to it.
 */
import { villagers } from '@platform/zara/villagers'
import { fill, platform, text } from '../app'
import { testForms } from '../form-troubles'

testForms({
  'a nickname': {
    as: 'test4',
    route: '/pages/user/account',
    async fill(page) {
      await text(page, '昵称').click()
      // Calls the imported `fill`, not this method, because a method's name is not in scope in its
      // own body.
      await fill(page, { '请输入您的昵称~': '老张' })
    },
    send: '确认',
    method: 'updateUserInfo',
    done: '修改昵称成功',
  },
  'a password': {
    as: 'test4',
    route: '/pages/user/editPassword',
    fill(page) {
      const { password } = platform.accounts.find(({ userName }) => userName === 'test4')!
      return fill(page, { 旧密码: password, 新密码: 'new2025', 确认新密码: 'new2025' })
    },
    send: '确定修改',
    method: 'changePwd',
    done: '修改密码成功',
    refused: '修改密码失败',
  },
  'a real name': {
    as: 'test5',
    route: '/pages/user/auth',
    fill(page) {
      // Looks for a villager who is not yet linked to a user, so that the name and ID number are
      // still free to claim.
      const { realName, paperNumber } = villagers.all.find(({ userId, age }) => !userId && age > 30)!
      return fill(page, { 姓名: realName, 身份证: paperNumber })
    },
    send: '立即认证',
    method: 'addPersonMessage',
    done: '认证成功',
    refused: '认证失败，请重试',
  },
})
