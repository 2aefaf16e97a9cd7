/*
 * Changes the caller's own person record: the WeChat link, the phone number or the password. The
 * handlers make their checks before they write, because `refuse` ends the call and whatever was
 * written before it stays.
 */
import { callerOf, people } from '../company/people'
import { isLastCode, isStaff, moveLoginCodes } from '../login/sign-in'
import { refuse, type Area } from '../world'

// Users change their phone number or password here, and unlink WeChat.

export const main: Area = server => {
  const fields = ['userId', 'identityType']

  for (const path of ['/app/customer/unbinding/weChat', '/app/employee/unbinding/openId'])
    server.route(path, { fields }, call => {
      const person = callerOf(call)
      if (!person.openId) refuse('您还没有绑定微信！')
      person.openId = ''
      // The app knows by this text that WeChat is unlinked.
      refuse('解除微信绑定成功！', 0)
    })

  server.route(
    '/app/user/setting/set/mobile',
    { fields: [...fields, 'mobile', 'verificationCode'] },
    call => {
      const { mobile = '', verificationCode = '' } = call.fields
      const person = callerOf(call)
      if (!isLastCode(call.world, mobile, verificationCode)) refuse('验证码错误或已失效，请重新输入！')
      // Staff and other users are separate groups here, so a member may have the same number as an
      // employee, but not as another member.
      const others = people(call.world).filter(one => one !== person && isStaff(one) === isStaff(person))
      if (others.some(({ user }) => user.mobile === mobile)) refuse('该手机号已被其他账号使用！')
      // Needs the old number, so it must run before `mobile` is replaced.
      moveLoginCodes(call.world, person.user.mobile, mobile)
      person.user.mobile = mobile
    },
  )

  server.route('/app/employee/password/edit', { fields: [...fields, 'oldPassword', 'newPassword'] }, call => {
    const { oldPassword = '', newPassword = '' } = call.fields
    const person = callerOf(call)
    // The app sends passwords in Base64: a stored `abc` matches `YWJj`.
    if (btoa(person.password) !== oldPassword) refuse('原密码错误，请重新输入！')
    person.password = atob(newPassword)
    delete person.user.info
  })
}
