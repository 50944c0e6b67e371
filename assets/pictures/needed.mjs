// What the game asks for by name: its code names some pictures, the game data the others.
import { SHEETS } from '../drawing/sheets.mjs';

const icons = `
  bannerBurst bannerInUse closeButton emoteAngry emoteConfused emoteHappy emoteNeutral redX whiteX rightArrow trayIcon
  speechBubbleNotch warningArrow licenseAdventureVIP lootCoin lootCash lootAdWatched lootUpgradeToken ratingD ratingC
  ratingB ratingA ratingS starX1 starX2 starX3 starX4 starX5 iconAccount iconActivityCoop iconActivityPVP
  iconAddFriends iconBadge iconBait iconCatchFish iconChatBubble iconCheckboxFalse iconCheckboxTrue iconCheckmark
  iconChestCommon iconChestEpic iconDash iconFinger iconDiscord iconEdit iconExternal iconFishBook iconFishHP iconFishIndicator
  iconFisherScore iconFishingAttributes iconFriends iconGearLock iconGearUnlock iconGooglePlayGames iconHelp iconInbox
  iconInvite iconJoin iconLanguageEnglish iconLanguageFrench iconLanguageSpanish iconLanguageItalian
  iconLanguageGerman iconLanguagePortugueseBrazil iconLevelUpBox iconLevelUpBoxOpen iconLevelUpBoxVIP
  iconLevelUpBoxVIPOpen iconLoadingWheel iconLock iconLowPower iconMail iconMap iconMenu iconMission iconMusicOff
  iconMusicOn iconOffline iconOnline iconOptions iconPlayerFrame iconPlayerLevel iconPlayerLevelBig iconPowerUp
  iconRemoveFriend iconSellFishAmount iconShare iconShop iconShuffle iconSoundsOff iconSoundsOn iconSpeechBubbleCloud
  iconSupport iconTextCursor iconTime iconVibrationOff iconVibrationOn iconWatchVideo iconXP iconWeatherDawn
  iconWeatherDay iconWeatherDusk iconWeatherNight iconWeatherRain iconWeatherStorm iconShopTabGear iconShopTabBait
  iconShopTabPowerUp iconShopTabCoin iconProductCoin1 iconProductCoin2 iconProductCoin3 iconProductCoin4`;
const slices = `
  BannerTitle BlackDualGradient BlackGradient BrownSquared ButtonBlack ButtonBlackPressed ButtonShop ButtonShopPressed
  ButtonWhite ButtonWhitePressed CardRarity1 CardRarity2 CardRarity3 CardRarity4 CardRarity5 Dark DarkBrown
  DarkWithBorder FishScoreHud Frame ItemDetails LadderPosition PrizeBackground Selector Separator Toast
  TransparentWithBorder WhiteGradient WhiteRounded WindowContentHole WindowFrame WindowFrameTitle`;
const backgrounds = `
  Background Button1 Button1Pressed Button2 Button2Pressed Button3 Button3Pressed ButtonDisabled MeterBase MeterFill
  MeterFillGlow Panel PanelInsert Popup PopupInsert Scroller SliderIndicator TabOff TabOn Viewport WindowContent`;
const named = (folder, names) =>
  names
    .trim()
    .split(/\s+/)
    .map(name => folder + name);

const upper = id => id[0].toUpperCase() + id.slice(1);

// Paths without their final "Prefab". What ends in "/" is a folder of parts.
export function needed() {
  const gear = SHEETS.Gear.flatMap(({ Id, Type }) => {
    const folder = Type.endsWith('s') ? Type : Type + 's',
      name = upper(Id);
    return [
      `${folder}/Menu/${name}Icon`,
      ...(Type == 'AvatarFrame' ? [] : [`${folder}/Game/${name}${/Boat|Fisher/.test(Type) ? '/' : ''}`]),
    ];
  });
  return [
    ...named('Icons/', icons),
    ...named('Slice9/Slice9', slices),
    'Slice9/slice9PolaroidFrame',
    'Slice9/slice9SpeechBubble',
    ...named('Background/Slice9', backgrounds),
    ...Array.from({ length: 27 }, (_, i) => `TextSprites/${i}`),
    'Menu/menuBackground',
    'Menu/menuLogo',
    'Environment/Skybox',
    'Entity/SquareRed',
    'Entity/SquareBlue',
    'Entity/SquareYellow',
    ...gear,
    ...SHEETS.Bait.flatMap(({ Id }) => [`Baits/Game/${upper(Id)}`, `Baits/Menu/${upper(Id)}Icon`]),
    ...SHEETS.PowerUp.map(({ Id }) => `Icons/icon${upper(Id)}`),
    ...SHEETS.Loot.map(({ Id }) => `Icons/loot${Id}`),
    ...SHEETS.World.flatMap(({ Id, SkinId }) => [`Icons/menuBackground${upper(Id)}`, `World/${SkinId}/`]),
    ...SHEETS.Chest.flatMap(({ ID, AssetID }) => [`Icons/icon${upper(AssetID || ID)}`, `Icons/icon${upper(AssetID || ID)}Open`]),
  ];
}
