import { get, paged, post, refuse } from '../framework/routes'
import { ownRoom, peerIn, say } from './chats'

get('/client/capi/chat/queryByRoom', (call) => paged([...ownRoom(call).messages].reverse(), call.fields))

post<{ body?: { content?: string; url?: string } }>('/client/capi/chat/roomMsg', (call) => {
  const { user, fields, body } = call
  const room = ownRoom(call)
  if (fields.receiverUserId !== peerIn(room, user.userId)) refuse('接收人不在该会话中')
  if (!['1', '3'].includes(fields.msgType)) refuse('消息类型不正确')
  const content = (fields.msgType === '3' ? body.body?.url : body.body?.content) || refuse('消息内容不能为空')
  say(room, user.userId, content, { messageType: fields.msgType })
})
