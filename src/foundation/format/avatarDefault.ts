// By itself, since the local server, which reads pictures' ids too, can't load a drawing.
import { settings } from '../settings'
import avatar from './avatar.svg'
import { imgHttp } from './images'

export const avatarDefault = () => (settings.defaultAvatarId ? imgHttp() + settings.defaultAvatarId : avatar)
