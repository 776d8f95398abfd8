#include "Classes/Net/Messages.h"

#include <set>

#include "Classes/Net/RequestLock.h"
#include "engine/base/Log.h"

namespace {

struct Row {
    uint16_t id;
    const char* name;  // of the function that answers it
    Messages::Handler handler;
};

// Every message that the servers send, in their order. The first row of an id counts.
// clang-format off
Row table[] = {
    {11, "RespConnectClose"}, {504, "RespLoginServerValidate"}, {533, "RespClientLogin"},
    {505, "RespGameServerLoginResp"}, {507, "RespRoleInfo"}, {1001, "RespCreateRole"}, {1004, "RespActive"},
    {1006, "RespUpdateMoney"}, {1018, "RespBattlePlayer"}, {1020, "RespFinishBattle"},
    {1007, "RespChargeSucceedToPlayer"}, {1906, "RespGainCashAward"}, {1047, "RespInitdailyData"},
    {5056, "RespDoGetGift"}, {1939, "RespShareInfoStatus"}, {1560, "RespExtendHeroinfo"},
    {1535, "RespExtendHeroinfoEnemy"}, {1046, "RespLeaguePlayer"}, {1055, "RespBattleNum"},
    {1058, "RespBuildingBackTime"}, {1928, "RespGiftTaskStatus"}, {1930, "RespGiftTaskComment"},
    {1931, "RespGiftTaskSubComment"}, {1932, "RespGiftTaskInfo"}, {1933, "RespUpdateGiftTaskInfo"},
    {1937, "RespGainGiftTaskReward"}, {1944, "RespGiftTaskDetailComment"},
    {1957, "RespGiftTaskExtendUrlInfo"}, {1935, "RespBuyGift"}, {1949, "RespGiftTaskHeroManualReward"},
    {1303, "RespBuildingInfo"}, {1301, "RespCreateBuilding"}, {1304, "RespBuildCompleted"},
    {1306, "RespCancelBuild"}, {1314, "RespBuildMove"}, {1322, "RespChangeBuilding"},
    {1326, "RespDelBuilding"}, {1327, "RespDelBuildingCompleted"}, {1320, "RespGainresBuilding"},
    {1329, "RespAddBuildingQueue"}, {1330, "RespRepairBuildComplete"}, {1332, "RespBuildingShoping"},
    {1334, "RespUpgradeWall"}, {1324, "RespFillStorageCredit"}, {1341, "RespSpeedBuildItem"},
    {1351, "RespBuildSkinInfo"}, {1353, "RespBuildSkinExchange"}, {1355, "RespBuildSkinSwitch"},
    {1357, "RespBuildSkinIntensify"}, {1359, "RespBuildSkinSelect"}, {1401, "RespSoldierInfo"},
    {1410, "RespSoldierLevel"}, {1407, "RespSoldierCompleted"}, {1409, "RespBuildSoldierInfo"},
    {1404, "RespCreateSoldier"}, {1412, "RespUpgradeSoldier"}, {1413, "RespUpgradeSoldierComplete"},
    {1406, "RespCancelSoldier"}, {1417, "RespDeleteSoldier"}, {1419, "RespBattleSoldierInfo"},
    {1559, "RespHeroInfo"}, {1503, "RespCreateHero"}, {1539, "RespCreateHeroEx"}, {1505, "RespSetHeroBase"},
    {1507, "RespUpgradeHero"}, {1509, "RespUpgradeHeroStar"}, {1511, "RespHeroClipExchange"},
    {1541, "RespHeroClipExchangeEx"}, {1549, "RespHeroClipBatchExchange"}, {1513, "RespHeroAddHeroGrid"},
    {1521, "RespHeroRefreshHeroTalent"}, {1543, "RespUpgradeHeroTalent"}, {1558, "RespActiveTalentSkill"},
    {1517, "RespTakeHero"}, {1604, "RespMagicInfo"}, {1601, "RespUpgradeMagic"},
    {1602, "RespUpgradeMagicCompleted"}, {1606, "RespBuyMagicProps"}, {1609, "RespSoldMagicProps"},
    {1519, "RespReviveHero"}, {1067, "RespHeroAutoRevive"}, {1336, "RespBuildingBindHero"},
    {1522, "RespMosterAwardHeroExp"}, {1545, "RespHeroAwake"}, {1561, "RespHeroExtendInfo2"},
    {1547, "RespHeroExtendInfoEnemy2"}, {2901, "RespHallowInfo"}, {2903, "RespHallowEqip"},
    {2909, "RespHallowEquipByHero"}, {2905, "RespHallowLevelUp"}, {2907, "RespHallowUnlock"},
    {2911, "RespHallowResRecycle"}, {1551, "RespSetHeroTotemBase"}, {6095, "RespHeroACInfo"},
    {6097, "RespHeroACGet"}, {1562, "RespRunes"}, {1564, "RespExchangeRunes"}, {1566, "RespUpgradeRunes"},
    {6201, "RespHeroTopLvUpgrade"}, {6109, "RespHeroLotteryInfo"}, {6110, "RespHeroLotteryGet"},
    {1801, "RespEctypeInfo"}, {1803, "RespPassEctype"}, {1804, "RespEctypeBuilding"},
    {1805, "RespEctypeSoldier"}, {1806, "RespEctypeHero"}, {1857, "RespEctypePet"},
    {1808, "RespAddEctypeNum"}, {1809, "RespEctypeBuildingPlus"}, {1811, "RespEctypeClean"},
    {1860, "RespEctypeSoulArms"}, {1815, "RespEctypeSectionReward"}, {1814, "RespEctypeReward"},
    {1817, "RespCampDungeonInfo"}, {1818, "RespCampDungeonBuilding"}, {1820, "RespCampDungeonHero"},
    {1821, "RespCampDungeonPet"}, {1824, "RespCampDungeonDayReward"}, {1822, "RespUpdateCampDungeon"},
    {1864, "RespCampBossSeasonInfo"}, {1866, "RespCampBossRankReward"}, {1868, "RespCampBossBuyInfo"},
    {1869, "RespCampBossSynInfo"}, {1871, "RespCampBossBattle"}, {1874, "RespCampBossBattleResult"},
    {1751, "RespRacingInfo"}, {1771, "RespFrontRank"}, {1752, "RespRacingInfoX"}, {1756, "RespRacingHero"},
    {1761, "RespRacingBattle"}, {1753, "RespRacinReward"}, {2050, "RespFightInit"},
    {2051, "RespFightSection"}, {1759, "RespAddRacingNum"}, {1715, "RespRacinRank"},
    {1011, "RespPlayerRankInfo"}, {1027, "RespVelmoraFriendRank"}, {1767, "RespFriendRacingInfo"},
    {1763, "RespRacingBegin"}, {1901, "RespAchievementInfo"}, {1904, "RespUpdateAchievementInfo"},
    {1910, "RespActiveTaskComment"}, {1909, "RespUpdateActiveTask"}, {1907, "RespActiveTaskInfo"},
    {1919, "RespGainOnlineAward"}, {1943, "RespRebateachievementInfo"}, {1941, "RespRebatAchievement"},
    {1940, "RespDeleteAchievement"}, {1914, "RespExtBattletaskInfo"}, {1916, "RespUpdateBattleTaskInfo"},
    {1922, "RespRemainTimeTaskAward"}, {1925, "RespDonateSoldierTask"}, {2500, "RespInitAllItem"},
    {2501, "RespUpateOneItem"}, {2503, "RespUpgradeHeroExp"}, {2506, "RespGetItemGift"},
    {2522, "RespGetItemGiftEx"}, {2507, "RespUpgradeHeroskillexp"}, {2511, "RespItemLotteryTime"},
    {2509, "RespItemLottery"}, {2513, "RespShopItemInfo"}, {2515, "RespSpecialItemLottery"},
    {2517, "RespSpecialItemInfo"}, {2519, "RespAddItemGrid"}, {2520, "RespUseItemInfo"},
    {2524, "RespBuyShopItemEx"}, {1121, "RespChat"}, {1048, "RespVoiceChat"}, {1053, "RespVoiceChatEx"},
    {1014, "RespGetWorldChat"}, {1205, "RespFriendList"}, {1209, "RespFriendStatus"},
    {600, "RespGmBulletin"}, {5014, "RespNotice"}, {5018, "RespDelNotice"}, {6003, "RespAmazonRewardMoment"},
    {1222, "RespAddFriendEX"}, {1226, "RespGetApplyFriendList"}, {1228, "RespRecentContact"},
    {1232, "RespGetBlackList"}, {1230, "RespAddBlackLis"}, {1063, "RespConsortiaChatInfo"},
    {1064, "RespWorldChat"}, {1120, "RespSearchUser"}, {1124, "RespWorldChatHeroInfo"},
    {1122, "RespSocialChatHeroInfo"}, {1123, "RespRoomChat"}, {1135, "RespBlockChatUser"},
    {1137, "RespChatStatus"}, {1244, "RespPlayerFriend"}, {1235, "RespFrdLoveDialInfo"},
    {1239, "RespFriendLoveTurnDial"}, {1237, "RespFriendLoveOperate"}, {2055, "RespReplay_Spell"},
    {2056, "RespReplay_Magic"}, {2057, "RespReplay_Command"}, {2205, "RespCreateConsortia"},
    {2242, "RespRankConsortia"}, {2312, "RespRankConsortiaEx"}, {2229, "RespJoinConsortia"},
    {2203, "RespConsortiaProclaim"}, {2211, "RespEditConsortia"}, {2207, "RespConsortiaMyself"},
    {2209, "RespConsortiaMember"}, {2257, "RespConsortiaChatBro"}, {2278, "RespConsortiaVote"},
    {2276, "RespConsortiaVoteInfo"}, {2303, "RespConsortiaBossInfo"}, {545, "RespOpenConsortiaBoss"},
    {2287, "RespEnterConsortiaBoss"}, {2215, "RespConsortiaDelMember"}, {2220, "RespConsortiaSetJob"},
    {2308, "RespEditConsortiaName"}, {2213, "RespConsortiaPresent"}, {2291, "RespConsortiaAuthUser"},
    {2293, "RespDealConsortiaAuthUser"}, {2294, "RespConsortiaError"}, {2295, "RespConsortiaBossSelfInfo"},
    {2310, "RespConsortiaCheckIn"}, {3101, "RespConsortiaBattleTime"}, {3103, "RespConsortiaBattleInfo"},
    {3105, "RespConsortiaBattleRank"}, {3107, "RespConsortiaBattleMember"}, {3109, "RespConsortiaBattle"},
    {3110, "RespConsortiaBattleResult"}, {3113, "RespConsortiaBattleReward"},
    {3116, "RespConsortiaBattleInfoInactive"}, {3118, "RespConsortiaBattleRankInactive"},
    {3120, "RespConsortiaBattleReport"}, {2306, "RespConsortiaBossSetTime"},
    {2255, "RespConsortiaInvitePlayer"}, {2244, "RespConsortiaInviteNofity"},
    {2301, "RespDealConsortiaInvite"}, {2371, "RespConsortiaRecruiMentPublish"},
    {2373, "RespConsortiaRecruiMentInfo"}, {2375, "RespConsortiaInfo"}, {2376, "RespRecruitJoinConsortia"},
    {2113, "RespSandTableInfo"}, {2116, "RespSandTableBuildInfo"}, {2117, "RespSandTableEvent"},
    {2118, "RespSandTableEctype"}, {2128, "RespGainSandTableBuildRes"}, {2131, "RespGetSandTableEvent"},
    {2130, "RespUpgradeResBuild"}, {2102, "RespSandTablePvpField"}, {2104, "RespCollectPvpField"},
    {2106, "RespSandTableOwnerInfo"}, {2132, "RespSandTablePvp"}, {2157, "RespSandTablePvpEx"},
    {2108, "RespSandTablePlayer"}, {2111, "RespFinishPvpField"}, {2121, "RespSandTableBattle"},
    {2122, "RespSandTableBattleResult"}, {2124, "RespSandTableBattleSnatch"},
    {2112, "RespUpdateSandTableeSsence"}, {2133, "RespUpdateSandTableOwnerInfo"},
    {2135, "RespSandTableAdvancedEvent"}, {2139, "RespUpdateAdvancedEvent"},
    {2137, "RespSTAdvancedEventTrigger"}, {2138, "RespSTUpdateChestInfo"},
    {2140, "RespSTUpdateRandomShopInfo"}, {2142, "RespChestOpen"}, {2147, "RespUpdateSandTableBossInfo"},
    {2146, "RespAddAttackBossNum"}, {2144, "RespSandTableBoss"}, {2156, "RespSandTableBossEX"},
    {2149, "RespBossInviteFirend"}, {2152, "RespBossFriendLineUp"}, {2158, "RespBossFriendLineUpEx"},
    {2155, "RespUpdatePvpField"}, {2403, "RespFlameRank"}, {2407, "RespFlameGrab"},
    {2409, "RespFlameDefendList"}, {2413, "RespFlameDefend"}, {2416, "RespFlameReward"},
    {2401, "RespFlameInfo"}, {2405, "RespFlameGrabHero"}, {2411, "RespFlameDefendHero"},
    {2420, "RespFlameRecord"}, {1534, "RespUpgradePosy"}, {1530, "RespInlayHeroPosy"},
    {1532, "RespComposeHeroPosy"}, {1537, "RespMeltingHeroPosy"}, {1103, "RespEmailInfo"},
    {1106, "RespReadEmail"}, {1112, "RespNewEmailNotice"}, {3001, "RespVersionValid"},
    {1853, "RespInstanceStart"}, {1831, "RespInstanceInfo"}, {1832, "RespInstanceSoldier"},
    {1833, "RespInstanceHero"}, {1858, "RespInstancePet"}, {1839, "RespInstanceRank"},
    {1834, "RespInstanceStatus"}, {1836, "RespInstanceReward"}, {1855, "RespInstanceClean"},
    {4002, "RespVelmoraCash"}, {1717, "RespRacingFriends"}, {1722, "RespBroadCastRacingTimes"},
    {1114, "RespBattleEmailNotice"}, {1036, "RespGainVipAward"}, {1038, "RespGainNobilityAward"},
    {1066, "RespBuyNobilityGift"}, {1216, "RespVelmoraFriendInfo"}, {1039, "RespPresentationNotify"},
    {1913, "RespGainDailyAward"}, {552, "RespWeakNetLogin"}, {4602, "RespBattleKey"},
    {1044, "RespBattleBaseHero"}, {1116, "RespNoticeEmail"}, {5012, "RespBanRole"},
    {1118, "RespGoodsEmailInfo"}, {1108, "RespGoodsEmail"}, {1339, "RespChangeBuildingPos"},
    {1841, "RespHeroBattleInfo"}, {1843, "RespHeroBattleStart"}, {1845, "RespHeroBattleRank"},
    {1847, "RespHeroBattleHero"}, {1848, "RespHeroBattleResult"}, {1850, "RespHeroBattleReward"},
    {1527, "RespSetHeroLineup"}, {1133, "RespAuto_EmailGoods"}, {1862, "RespHeroInvadeRefresh"},
    {2601, "RespJoinRoom"}, {2603, "RespEnterRoom"}, {2613, "RespCreateRoom"},
    {2609, "RespTeamDungeonChangePos"}, {2615, "RespTeamDungeonInvitePlayer"},
    {2616, "RespTeamDungeonInvitetation"}, {2618, "RespTeamDungeonAgreeInvite"}, {2611, "RespTeamExitRoom"},
    {2622, "RespTeamDungeonRoomReady"}, {2623, "RespTeamDungeonStart"}, {2605, "RespRoomPlayerLineup"},
    {2620, "RespRoomKickPlayer"}, {2607, "RespRoomChangeLineup"}, {2630, "RespRoomDungeonResult"},
    {2643, "RespRoomDungeonReward"}, {2633, "RespTeamDungeonEnterNum"}, {2626, "RespTeamDungeonBuilding"},
    {2627, "RespTeamDungeonSoldier"}, {2628, "RespTeamDungeonHero"}, {2638, "RespTeamDungeonPlayPet"},
    {2639, "RespTeamDungeonSoulArms"}, {2644, "RespTeamDungeonHeroAddAttr"}, {2625, "RespTeamDungeonInfo"},
    {607, "RespChargeserverAmazon"}, {2714, "RespTeamDefendCreateRoom"}, {2701, "RespTeamDefendJoinRoom"},
    {2703, "RespTeamDefendEnterRoom"}, {2712, "RespTeamDefendExitRoom"},
    {2716, "RespTeamDefendInvitePlayer"}, {2717, "RespTeamDefendInvitation"},
    {2719, "RespTeamDefendAgreeInvitePlayer"}, {2704, "RespTeamDefendOtherPlayer"},
    {2723, "RespTeamDefendRoomReady"}, {2724, "RespTeamDefendStart"}, {2721, "RespTeamDefendKickPlayer"},
    {2706, "RespTeamDefendChangeBuilding"}, {2708, "RespTeamDefendChangePosition"},
    {2710, "RespTeamDefendChangeRatate"}, {2735, "RespTeamDefendBuildingLevelUp"},
    {2738, "RespTeamDefendBuildingLevelUpComplete"}, {2737, "RespTeamDefendBuildingLevelUpSpeedUp"},
    {2733, "RespTeamDefendNum"}, {2725, "RespTeamDefendBattle"}, {2726, "RespTeamDefendBattlePlayer"},
    {2747, "RespTeamDefendBattlePlayerPos"}, {2728, "RespTeamDefendBattleHero"},
    {2727, "RespTeamDefendBattleSoldier"}, {2730, "RespTeamDefendResult"}, {2746, "RespTeamDefendReward"},
    {2641, "RespRoomBattleAuto"}, {2802, "RespBest3RemainTime"}, {2804, "RespBest3Info"},
    {2806, "RespBest3GetLineup"}, {2808, "RespBest3SetLineup"}, {2810, "RespBest3OpponentLineup"},
    {2812, "RespBest3Refresh"}, {2814, "RespBest3Ranking"}, {2816, "RespBest3BattleOpponent"},
    {2827, "RespBest3Battle"}, {2818, "RespBest3BattleRound"}, {2819, "RespBest3BattleResult"},
    {2821, "RespBest3WinRefresh"}, {2824, "RespBest3Reward"}, {2828, "RespBestSynNumber"},
    {2836, "RespBest3BattleOpponentEx"}, {2840, "RespBest3BattleEx"},
    {2846, "RespBest3BattleOpponentHeroAddAttr"}, {2850, "RespBest3BattleHeroAddAttr"},
    {3201, "RespTerritoryTime"}, {3203, "RespTerritoryEnroll"}, {3221, "RespTerritoryBattleFieldRank"},
    {3219, "RespTerritoryConsortiaRank"}, {3223, "RespTerritoryReward"}, {3205, "RespTerritoryEnter"},
    {3206, "RespTerritoryLineUp"}, {3239, "RespTerritoryLineupPetinfo"}, {3209, "RespTerritorySetLineup"},
    {3211, "RespTerritoryMove"}, {3215, "RespTerritoryRally"}, {3213, "RespTerritoryUpdateLineup"},
    {3224, "RespTerritoryUpdateFort"}, {3125, "RespTerritoryWatch"}, {3126, "RespTerritoryHeroAddAttr"},
    {3225, "RespTerritoryResult"}, {3233, "RespTerritoryFortInfo"}, {3234, "RespTerritorySelfArmyStatus"},
    {3301, "RespWorldBossInfo"}, {3302, "RespWorldBossSelf"}, {3305, "RespChallengeTrick"},
    {3307, "RespGetTrickEvent"}, {3309, "RespDealTrickEvent"}, {3311, "RespDonateres"},
    {3315, "RespWorldBossLegionStart"}, {3317, "RespWorldBossLegionAttackResult"},
    {3319, "RespWorldBossRank"}, {3321, "RespWorldGainReward"}, {3324, "RespWorldBossChallengenum"},
    {3405, "RespPetInfo"}, {3406, "RespUpdatePetInfo"}, {3401, "RespPetGashaponAndEggInfo"},
    {3403, "RespPetGashapon"}, {3404, "RespUpdatePetEggInfo"}, {3408, "RespPetOpenEgg"},
    {3412, "RespPetUpGrade"}, {3411, "RespPetSkillUpGrade"}, {3429, "RespPetSkillUpGradeByCard"},
    {3415, "RespPetEggHatchInfo"}, {3417, "RespPetPossessionHero"}, {3425, "RespPetEggSpeedHelpInfo"},
    {3423, "RespPetEggSpeedHelp"}, {3422, "RespPetEggSelfSpeedHelp"}, {3419, "RespPetEggPublishSpeedHelp"},
    {1552, "RespHeroManualInfo"}, {1553, "RespUpdateHeroManual"}, {1555, "RespHeroManualExchange"},
    {1061, "RespRename"}, {3518, "RespDomainGuildChest"}, {3519, "RespDomainRedPacket"},
    {3521, "RespDomainGainWelfare"}, {3523, "RespDomainRedPacketRecord"}, {3525, "RespDomainChestRank"},
    {3527, "RespDomainBroadcast"}, {3529, "RespWorldServerDomainInfo"}, {2352, "RespDomainGuildSalaryInfo"},
    {2354, "RespDomainGuildSalaryReward"}, {3504, "RespDomainBuildinfo"}, {3514, "RespDomainBufferInfo"},
    {3513, "RespDomainBuyBuffer"}, {3509, "RespDomainBuffUpgrade"}, {3526, "RespDomainBattleBuffer"},
    {3503, "RespDomainOperateBuild"}, {3536, "RespDomainBuildUpdateBroadcast"}, {3532, "RespGuildShopBuy"},
    {3531, "RespGuildShopDB"}, {3539, "RespGuildDonate"}, {3541, "RespGuildDonateNum"},
    {3543, "RespGuildHeroStar"}, {3545, "RespGuildHeroChange"}, {3550, "RespGuildHeroInfo"},
    {3558, "RespGuildDefendGetReward"}, {3552, "RespGuildDefend"}, {3553, "RespGuildDefendBuild"},
    {3554, "RespGuildDefendHero"}, {3555, "RespGuildDefendMonsterSoldier"},
    {3556, "RespGuildDefendMonsterHero"}, {3559, "RespGuildDefendResult"}, {3561, "RespSetGuildHeroBase"},
    {3537, "RespGuildDonateList"}, {3601, "RespWishingWellTheme"}, {3603, "RespWishingWellWishing"},
    {3605, "RespWishingWellRewards"}, {3651, "RespHeroChampionshipInfo"},
    {3655, "RespHeroChampionshipBuyNum"}, {3657, "RespHeroChampionshipReward"},
    {3663, "RespHeroChampionshipUserRankInfo"}, {3658, "RespHeroChampionshipBattleMatching"},
    {3653, "RespHeroChampionshipBattle"}, {3661, "RespHeroChampionshipBattleReport"},
    {3702, "RespUpdateSceneSkin"}, {3701, "RespSceneSkinInfo"}, {3706, "RespSwitchSceneSkin"},
    {3704, "RespExchangeSceneSkin"}, {3353, "RespHeroSkinExchange"}, {3355, "RespUseHeroSkin"},
    {3351, "RespHeroSkinInfo"}, {3356, "RespUpdateHeroSkin"}, {3357, "RespUpdateHeroIdViaSkin"},
    {2165, "RespHeroSkinUpdateUpgrade"}, {2166, "RespHeroSkinUpgradeInfo"}, {4201, "RespProtectorsInfo"},
    {4203, "RespProtectorActivate"}, {4205, "RespProtectorUpgrade"}, {4206, "RespChooseProtectorsInfo"},
    {3357, "RespUpdateHeroIdViaSkin"}, {1946, "RespUpdateTargetTask"}, {1945, "RespTargetTaskInfo"},
    {1948, "RespGainTargetTaskAward"}, {3751, "RespSoulArmsInfo"}, {3765, "RespUseItemSoulArms"},
    {3752, "RespUpdateSoulArmsInfo"}, {3754, "RespActivateSoulArms"}, {3756, "RespEquipSoulArms"},
    {3758, "RespUpgradeSoulArms"}, {3760, "RespAdvanceSoulArms"}, {3762, "RespSoulArmsRefreshAttribute"},
    {3764, "RespSoulArmsResetSkill"}, {3801, "RespUnchartedInfo"}, {3803, "RespUnchartedRefresh"},
    {3804, "RespUnchartedSycnMapinfo"}, {3806, "RespUnchartedSycnLineup"},
    {3808, "RespUnchartedMonsterLineup"}, {3810, "RespUnchartedBattle"}, {3812, "RespUnchartedBattleForce"},
    {3813, "RespUnchartedBattleResult"}, {3816, "RespUnchartedSeasonReward"},
    {1671, "RespResourceRecoveryInfos"}, {1673, "RespGetResourceRecovery"}, {1676, "RespLeagueReset"},
    {1651, "RespSignInfo"}, {1652, "RespSignInfoUpdate"}, {1654, "RespSignUp"}, {1656, "RespSignReward"},
    {3851, "RespSlotMachineInfo"}, {3853, "RespSlotMachineBuyCoins"}, {3855, "RespSlotMachinePull"},
    {3857, "RespSlotMachineReward"}, {6051, "RespAcInfo"}, {6052, "RespAcOutline"}, {6054, "RespAcNotice"},
    {6055, "RespAcTruntableContent"}, {6067, "RespAcNotticeReward"}, {6058, "RespAcTruntableInfo"},
    {6057, "RespAcTruntableGridReward"}, {6060, "RespAcTruntableBegin"}, {6069, "RespAcTruntableGain"},
    {6056, "RespAcTruntableCountReward"}, {6061, "RespAcHeroContent"}, {6062, "RespAcHeroInfo"},
    {6063, "RespAcBingoContent"}, {6065, "RespAcBingoInfo"}, {6064, "RespAcBingoReward"},
    {6072, "RespAcHeroGain"}, {6076, "RespAcBingoGain"}, {6074, "RespAcBingoSign"},
    {6077, "RespAcSmashEggContent"}, {6078, "RespAcSmashEggReward"}, {6079, "RespAcSmashEggInfo"},
    {6081, "RespAcSmashEggBegin"}, {6082, "RespAcSavingBankContent"}, {6083, "RespAcSavingBankInfo"},
    {6085, "RespAcSavingBankGain"}, {6105, "RespAcSavingBankRewardInfo"},
    {6087, "RespAcSavingBankUpdateStatus"}, {6088, "RespAcTreasureContent"}, {6090, "RespAcTreasureText"},
    {6089, "RespAcTreasureReward"}, {6091, "RespAcTreasureInfo"}, {6093, "RespAcTreasureBegin"},
    {610, "RespAcUpdateAccoins"}, {6098, "RespAcLuckMallContent"}, {6103, "RespAcLuckMallBuy"},
    {6104, "RespAcLuckMallReward"}, {6099, "RespAcLuckMallInfo"}, {6101, "RespAcLuckMallReflash"},
    {6106, "RespHolidayGiftInfo"}, {6108, "RespHolidayGiftGet"}, {6112, "RespAcFreeLotteryContent"},
    {6114, "RespAcFreeLotteryInfo"}, {6113, "RespAcFreeLotteryRewardInfo"}, {6116, "RespAcFreeLotteryGet"},
    {6118, "RespAcFreeLotteryGain"}, {3621, "RespHeroFateInfo"}, {3622, "RespChoosePlayerHeroInfo"},
    {3624, "RespHeroFateUpgrade"}, {3625, "RespHeroFateUpdate"}, {3627, "RespHeroFateMapReward"},
    {1342, "RespGoblinEventInfo"}, {1343, "RespGoblinEventUpdata"}, {1345, "RespGoblinEventTrigger"},
    {1347, "RespGoblinReceive"}, {1661, "RespFestivalInfo"}, {1663, "RespFestivalExchange"},
    {1664, "RespFestivalBattleItem"}, {4122, "MultiPve_RespInviteFriend"}, {4123, "MultiPve_RespInvation"},
    {4139, "MultiPve_ResRewardInfo"}, {4140, "MultiPve_State"}, {4103, "MultiPve_RespBattlePlayerExit"},
    {4142, "MultiPve_ResCreateRoom"}, {4101, "MultiPve_RespRoomBattleJoin"},
    {4102, "MultiPve_RespRoomBattleOtherJoin"}, {4107, "MultiPve_RespRoomBattleReady"},
    {4105, "MultiPve_RespRoomBattleExit"}, {4109, "MultiPve_RespKick"}, {4146, "MultiPve_RespPleaseReady"},
    {4111, "MultiPve_RespRoomBattleStart"}, {4112, "MultiPve_RespRoomBattleStartFailed"},
    {4144, "MultiPve_RespChangeLine"}, {4118, "MultiPve_ResRewardList"}, {4120, "MultiPve_RespRewad"},
    {4114, "MultiPve_RespBattleHero"}, {4113, "MultiPve_RespPlayerMagic"},
    {4115, "MultiPve_RespBattleSoularms"}, {4117, "MultiPve_RespBattleHeroAddAttr"},
    {4116, "MultiPve_RespBattlePet"}, {4166, "MultiPve_RespBattleHeroState"},
    {4127, "MultiPve_RespBattlePlaceObject"}, {4128, "MultiPve_RespBattleStepNext"},
    {4129, "MultiPve_RespBattleEnd"}, {4131, "MultiPve_RespBattleInfo"},
    {4132, "MultiPve_RespBattleInfoEnd"}, {4133, "MultiPve_RespDungeonTowers"},
    {4134, "MultiPve_RespDungeonBases"}, {4135, "MultiPve_RespDungeonHeros"},
    {4137, "MultiPve_ResQuickChat"}, {4148, "MultiPve_ResRoomRestart"}, {1951, "RespTriggerGiftInfo"},
    {1953, "RespTriggerGiftBuy"}, {1955, "RespTriggerGiftUpdate"}, {6005, "RespPushReward"},
    {1421, "RespCreateSoldierBatch"},
};
// clang-format on
static_assert(std::size(table) == 624);

Row* find(uint16_t id) {
    auto row = std::find_if(std::begin(table), std::end(table), [id](const Row& r) { return r.id == id; });
    return row == std::end(table) ? nullptr : row;
}

}  // namespace

namespace Messages {

void on(uint16_t id, Handler handler) {
    Row* row = find(id);
    if (!row) return engine::log("messages: %d is not in the table, its handler is never called", id);
    // A second one would silently end the first one's work.
    if (row->handler) engine::log("messages: %d has two handlers", id);
    row->handler = std::move(handler);
}

std::function<void(const Message&)> g_overhears;

bool dispatch(const Message& message) {
    if (g_overhears) g_overhears(message);
    Row* row = find(message.id());
    if (!row) return false;
    RequestLock::answered(row->id);
    if (row->handler) {
        // A copy, since the handler may install another one.
        auto handler = row->handler;
        handler(message);
        return true;
    }
    static std::set<uint16_t> said;
    if (said.insert(row->id).second) engine::log("messages: nobody handles %d %s yet", row->id, row->name);
    return true;
}

std::vector<uint16_t> ids() {
    std::vector<uint16_t> all;
    for (const Row& row : table) all.push_back(row.id);
    return all;
}

std::vector<std::string> missing() {
    std::vector<std::string> rows;
    for (const Row& row : table)
        if (!row.handler && find(row.id) == &row) rows.push_back(std::to_string(row.id) + " " + row.name);
    return rows;
}

}  // namespace Messages
