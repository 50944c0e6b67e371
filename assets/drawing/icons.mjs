// The icons of the screens, by the names the game gives them.
import { icon, svg, at, shadowed } from './svg.mjs';
import { MARKS, chest } from './marks.mjs';

const M = MARKS;
const WOOD = ['#C9803E', '#A05A28', '#E0A05E'], BLUE = ['#4F9BE0', '#2F74B8', '#86C2F5'], RED = ['#E8505B', '#B8344A', '#FF8A8A'];
const IRON = ['#8FA8BC', '#C5D6E4'], SILVER = ['#DCE8F2', '#FFFFFF'], GOLD = ['#FFC93C', '#FFEDA0'];

export const ICONS = {
  iconFishBook: M.book, iconMenu: M.menu, iconFishingAttributes: M.kit, iconPowerUp: M.power, iconSupport: M.help, iconInbox: M.mail, iconMail: M.mail,
  iconMission: M.mission, iconFriends: M.friends, iconPlayerLevel: M.xp, iconTime: M.clock, lootCoin: M.coin, lootCash: M.cash, iconFishHP: M.heart,
  iconFisherScore: M.medal, iconShare: M.share, closeButton: M.close, iconChatBubble: M.bubble, iconBait: M.BaitWorld0,
  iconChestCommon: () => chest(WOOD, IRON), iconChestRare: () => chest(BLUE, SILVER), iconChestEpic: () => chest(RED, GOLD),
};

export function icons(drawings) {
  for (const [name, draw] of Object.entries(ICONS)) drawings.push([`Icons/${name}`, icon(draw())]);
}
