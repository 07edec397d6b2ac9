import { get } from '../framework/routes'

/** Whether the reader follows the service's official account, for which a bound WeChat account stands here. */
get('/client/wechatofficial/isFollow', ({ user }) => Boolean(user.wechatId))
