/*
 * Lists the messages of one of the caller's rooms and takes new ones, as text or picture, for the
 * other member only.
 */
import { messageTypes } from '@/study/room/messages/chatMessage'
import { get, paged, post, refuse } from '../framework/routes'
import { ownRoom, peerIn, say } from './chats'

// Reverses a copy, since `reverse` works in place and would turn round the stored messages.
get('/client/capi/chat/queryByRoom', (call) => paged([...ownRoom(call).messages].reverse(), call.fields))

post<{ body?: { content?: string; url?: string } }>('/client/capi/chat/roomMsg', (call) => {
  const { user, fields, body } = call
  const room = ownRoom(call)
  if (fields.receiverUserId !== peerIn(room, user.userId)) refuse('接收人不在该会话中')
  const type = Number(fields.msgType)
  if (type !== messageTypes.text && type !== messageTypes.picture) refuse('消息类型不正确')
  // A picture is kept as its url, so both types pass one piece of text to `say`.
  const content =
    (type === messageTypes.picture ? body.body?.url : body.body?.content) || refuse('消息内容不能为空')
  say(room, user.userId, content, { messageType: fields.msgType })
})
