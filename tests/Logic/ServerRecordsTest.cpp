// The fields of the server's messages, byte by byte: game and sample server share their records, and so would
// share a mistake in them.
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/NetCenter/BossRecords.h"
#include "Classes/Net/NetCenter/CashRewardsMessages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/DungeonsRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/InvitationRecords.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Net/NetCenter/SceneSkinMessages.h"
#include "Classes/Net/NetCenter/TownMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Net/TasksRecords.h"
#include "tests/support/Frame.h"

// The numbers of records, and at which byte their values are and how many bytes they have. The compiler checks
// these.
static_assert(numberOf<MSG_RESP_ACTIVE> == 1004 && numberOf<MSG_RESP_UPDATEMONEY> == 1006 &&
              numberOf<MSG_RESP_INITDAILYDATA> == 1047 && numberOf<MSG_RESP_SOLDIERLEVEL> == 1410 &&
              numberOf<MSG_RESP_MAGICINFO> == 1604 && numberOf<MSG_RESP_GAINCASHAWARD> == 1906 &&
              numberOf<MSG_RESP_SCENESKININFO> == 3701 && numberOf<MSG_RESP_EXCHANGESCENESKIN> == 3704 &&
              numberOf<CoopInvitation> == 4123 && numberOf<MSG_RESP_ROLEINFO> == 507 &&
              numberOf<MSG_RESP_ACTIVETASKCOMMENT> == 1910 &&
              numberOf<MSG_RESP_REBATEACHIEVEMENT_INFO> == 1943);
#define IS_AT(at, width, Record, field) \
    static_assert(offsetof(Record, field) == at && sizeof(std::declval<Record>().field) == width)
IS_AT(8, 8, MSG_RESP_ROLEINFO, userId);
IS_AT(24, 32, MSG_RESP_ROLEINFO, name);
IS_AT(60, 4, MSG_RESP_ROLEINFO, credit);
IS_AT(64, 4, MSG_RESP_ROLEINFO, money);
IS_AT(68, 4, MSG_RESP_ROLEINFO, honor);
IS_AT(72, 4, MSG_RESP_ROLEINFO, crystal);
IS_AT(76, 4, MSG_RESP_ROLEINFO, exp);
IS_AT(80, 4, MSG_RESP_ROLEINFO, muteTime);
IS_AT(84, 4, MSG_RESP_ROLEINFO, logoutTime);
IS_AT(92, 2, MSG_RESP_ROLEINFO, plunderScale);
IS_AT(94, 2, MSG_RESP_ROLEINFO, flags);
IS_AT(96, 1, MSG_RESP_ROLEINFO, refuseGift);
IS_AT(97, 1, MSG_RESP_ROLEINFO, level);
IS_AT(98, 1, MSG_RESP_ROLEINFO, ban);
IS_AT(100, 4, MSG_RESP_ROLEINFO, battlePower);
IS_AT(104, 1, MSG_RESP_ROLEINFO, shopStatus);
IS_AT(105, 1, MSG_RESP_ROLEINFO, buildingQueueMax);
IS_AT(106, 1, MSG_RESP_ROLEINFO, heroGrids);
IS_AT(107, 1, MSG_RESP_ROLEINFO, racingUsed);
IS_AT(112, 4, MSG_RESP_ROLEINFO, heroClip);
IS_AT(116, 4, MSG_RESP_ROLEINFO, protectTime);
IS_AT(120, 2, MSG_RESP_ROLEINFO, deadSoldiers);
IS_AT(122, 1, MSG_RESP_ROLEINFO, dungeonAttempts);
IS_AT(124, 4, MSG_RESP_ROLEINFO, dungeonRefreshTime);
IS_AT(128, 4, MSG_RESP_ROLEINFO, honorRecruits);
IS_AT(144, 4, MSG_RESP_ROLEINFO, clock);
IS_AT(152, 4, MSG_RESP_ROLEINFO, cashReward);
IS_AT(168, 4, MSG_RESP_ROLEINFO, guildWealth);
IS_AT(202, 1, MSG_RESP_ROLEINFO, socialMails);
IS_AT(208, 4, MSG_RESP_ROLEINFO, guideStep);
IS_AT(216, 1, MSG_RESP_ROLEINFO, nobilityAwardTaken);
IS_AT(218, 1, MSG_RESP_ROLEINFO, presentationKind);
IS_AT(219, 1, MSG_RESP_ROLEINFO, mayResume);
IS_AT(224, 4, MSG_RESP_ROLEINFO, presentation);
IS_AT(235, 1, MSG_RESP_ROLEINFO, goodsMails);
IS_AT(289, 1, MSG_RESP_ROLEINFO, itemUseLimit);
IS_AT(290, 1, MSG_RESP_ROLEINFO, leagueWins);
IS_AT(291, 1, MSG_RESP_ROLEINFO, leagueAttempts);
IS_AT(296, 4, MSG_RESP_ROLEINFO, leaguePoints);
IS_AT(308, 4, MSG_RESP_ROLEINFO, merit);
IS_AT(312, 1, MSG_RESP_ROLEINFO, shopRefreshes);
IS_AT(315, 1, MSG_RESP_ROLEINFO, itemUseTimes);
IS_AT(336, 4, MSG_RESP_ROLEINFO, clock2);
IS_AT(344, 4, MSG_RESP_ROLEINFO, blueEssence);
IS_AT(348, 4, MSG_RESP_ROLEINFO, redEssence);
IS_AT(353, 1, MSG_RESP_ROLEINFO, teamDefendUpgrade);
IS_AT(360, 4, MSG_RESP_ROLEINFO, teamDefendUpgradeTime);
IS_AT(364, 1, MSG_RESP_ROLEINFO, teamDefendLevels[0].kind);
IS_AT(375, 1, MSG_RESP_ROLEINFO, teamDefendLevels[5].level);
IS_AT(376, 4, MSG_RESP_ROLEINFO, score);
IS_AT(380, 1, MSG_RESP_ROLEINFO, hallows[0]);
IS_AT(404, 1, MSG_RESP_ROLEINFO, hallows[24]);
IS_AT(423, 1, MSG_RESP_ROLEINFO, domainBuffer);
IS_AT(424, 1, MSG_RESP_ROLEINFO, domainBuffers[0]);
IS_AT(460, 2, MSG_RESP_ROLEINFO, bagCells);
IS_AT(462, 2, MSG_RESP_ROLEINFO, cashGood34);
IS_AT(464, 4, MSG_RESP_ROLEINFO, recruitFreeTime);
IS_AT(476, 1, MSG_RESP_ROLEINFO, guildCheckedIn);
IS_AT(478, 2, MSG_RESP_ROLEINFO, pendingTalent);
IS_AT(488, 8, MSG_RESP_ROLEINFO, nobilityGifts);
IS_AT(496, 4, MSG_RESP_ROLEINFO, recycledMerit);
IS_AT(500, 4, MSG_RESP_ROLEINFO, talentFreeTime);
IS_AT(504, 4, MSG_RESP_ROLEINFO, recycled2);
IS_AT(508, 2, MSG_RESP_ROLEINFO, camp);
IS_AT(510, 2, MSG_RESP_ROLEINFO, campRewardCount);
IS_AT(512, 1, MSG_RESP_ROLEINFO, campRewards[0]);
IS_AT(552, 8, MSG_RESP_ROLEINFO, guides);
IS_AT(560, 1, MSG_RESP_ROLEINFO, agreement);
IS_AT(564, 1, MSG_RESP_ROLEINFO, heroInvasion);
IS_AT(568, 1, MSG_RESP_ROLEINFO, heroInvasions[0].spare);
IS_AT(586, 2, MSG_RESP_ROLEINFO, heroInvasions[1].heroes[2]);
IS_AT(596, 4, MSG_RESP_ROLEINFO, teamDungeonReward);
IS_AT(600, 4, MSG_RESP_ROLEINFO, teamDefendReward);
IS_AT(610, 2, MSG_RESP_ROLEINFO, guildHeroDonations);
IS_AT(612, 4, MSG_RESP_ROLEINFO, guildPoints);
IS_AT(616, 4, MSG_RESP_ROLEINFO, guildDonationTime);
IS_AT(620, 4, MSG_RESP_ROLEINFO, guildDaily);
IS_AT(624, 2, MSG_RESP_ROLEINFO, guildDefendReward);
IS_AT(8, 4, MSG_RESP_ACTIVE, clock2);
IS_AT(16, 4, MSG_RESP_ACTIVE, clock);
IS_AT(4, 1, MSG_RESP_UPDATEMONEY, kind);
IS_AT(8, 4, MSG_RESP_UPDATEMONEY, value);
IS_AT(8, 4, MSG_RESP_INITDAILYDATA, clock);
IS_AT(16, 4, MSG_RESP_INITDAILYDATA, clock2);
IS_AT(8, 8, MSG_REQUEST_SOCIAL_CHAT, sender);
IS_AT(16, 8, MSG_REQUEST_SOCIAL_CHAT, target);
IS_AT(28, 1, MSG_REQUEST_SOCIAL_CHAT, channel);
IS_AT(30, 32, MSG_REQUEST_SOCIAL_CHAT, name);
IS_AT(62, 64, MSG_REQUEST_SOCIAL_CHAT, text);
IS_AT(8, 8, MSG_RESP_SOLDIERLEVEL, userId);
IS_AT(24, 4, MSG_RESP_SOLDIERLEVEL, seconds);
IS_AT(28, 2, MSG_RESP_SOLDIERLEVEL, upgrading);
IS_AT(30, 2, MSG_RESP_SOLDIERLEVEL, count);
IS_AT(32, 2, MSG_RESP_SOLDIERLEVEL, levels[0].soldier);
IS_AT(34, 1, MSG_RESP_SOLDIERLEVEL, levels[0].level);
IS_AT(36, 2, MSG_RESP_SOLDIERLEVEL, levels[1].soldier);
IS_AT(4, 4, MSG_RESP_UPGRADESOLDIER, soldier);
IS_AT(4, 4, MSG_RESP_MAGIC, spell);
IS_AT(16, 4, MSG_RESP_MAGICINFO, seconds);
IS_AT(20, 4, MSG_RESP_MAGICINFO, refining);
IS_AT(24, 4, MSG_RESP_MAGICINFO, heldCount);
IS_AT(28, 4, MSG_RESP_MAGICINFO, held[0]);
IS_AT(68, 4, MSG_RESP_MAGICINFO, levelCount);
IS_AT(72, 2, MSG_RESP_MAGICINFO, levels[0].level);
IS_AT(74, 2, MSG_RESP_MAGICINFO, levels[0].spell);
IS_AT(4, 4, MSG_RESP_GAINCASHAWARD, mask);
IS_AT(56, 4, RoomInvitation, id);
IS_AT(4, 4, MSG_RESP_SCENESKININFO, current);
IS_AT(24, 4, MSG_RESP_SCENESKININFO, skins[0].id);
IS_AT(28, 4, MSG_RESP_SCENESKININFO, skins[0].secondsLeft);
IS_AT(32, 1, MSG_RESP_SCENESKININFO, skins[0].owned);
IS_AT(36, 4, MSG_RESP_SCENESKININFO, skins[1].id);
IS_AT(624, 2, MSG_RESP_SCENESKININFO, count);
IS_AT(4, 4, MSG_RESP_EXCHANGESCENESKIN, skin.id);
IS_AT(8, 4, MSG_RESP_EXCHANGESCENESKIN, skin.secondsLeft);
IS_AT(16, 1, MSG_RESP_EXCHANGESCENESKIN, error);
IS_AT(7, 1, MSG_RESP_INSTANCE_HERO, count);
IS_AT(8, 2, MSG_RESP_INSTANCE_HERO, entries[0].kind);
IS_AT(14, 1, MSG_RESP_INSTANCE_HERO, entries[0].id);
IS_AT(6, 1, MSG_RESP_INSTANCE_SOLDIER, more);
IS_AT(8, 1, MSG_RESP_INSTANCE_SOLDIER, entries[0].kind);
IS_AT(10, 2, MSG_RESP_INSTANCE_SOLDIER, entries[0].count);
IS_AT(5, 1, MSG_RESP_INSTANCE_PET, count);
IS_AT(8, 2, MSG_RESP_INSTANCE_PET, entries[0].kind);
IS_AT(12, 2, MSG_RESP_INSTANCE_PET, entries[0].owner);
IS_AT(8, 8, CoopInvitation, userId);
IS_AT(16, 8, CoopInvitation, inviter);
IS_AT(56, 4, CoopInvitation, id);
IS_AT(4, 1, MSG_RESP_PRESENTATIONNOTIFY, kind);
IS_AT(8, 4, MSG_RESP_PRESENTATIONNOTIFY, value);
IS_AT(12, 4, MSG_RESP_PRESENTATIONNOTIFY, hero);
IS_AT(4, 4, MSG_RESP_CHARGESUCCEED, sparks);
IS_AT(8, 32, MSG_RESP_BATTLEEMAILNOTICE, attacks[0].name);
IS_AT(20, 4, MSG_ZDOP_DO_SEND_NOTICE_REQ, notice.start);
IS_AT(24, 4, MSG_ZDOP_DO_SEND_NOTICE_REQ, notice.end);
IS_AT(28, 4, MSG_ZDOP_DO_SEND_NOTICE_REQ, notice.id);
IS_AT(44, 4, MSG_ZDOP_DO_SEND_NOTICE_REQ, notice.interval);
IS_AT(48, 4, MSG_ZDOP_DO_SEND_NOTICE_REQ, notice.playsLeft);
IS_AT(16, 4, MSG_ZDOP_DO_DEL_NOTICE_REQ, notice);
IS_AT(8, 4, MSG_RESP_MOSTERAWARDHEROEXP, heroes[0].hero);
IS_AT(12, 4, MSG_RESP_MOSTERAWARDHEROEXP, heroes[0].exp);
IS_AT(4, 4, MSG_RESP_ECTYPEINFO, dungeon);
IS_AT(4, 2, MSG_RESP_ECTYPEBUILDING, isLast);
IS_AT(6, 2, MSG_RESP_ECTYPEBUILDING, count);
IS_AT(8, 4, MSG_RESP_ECTYPEBUILDING, buildings[0].value);
IS_AT(12, 2, MSG_RESP_ECTYPEBUILDING, buildings[0].id);
IS_AT(14, 2, MSG_RESP_ECTYPEBUILDING, buildings[0].x);
IS_AT(16, 2, MSG_RESP_ECTYPEBUILDING, buildings[0].y);
IS_AT(18, 1, MSG_RESP_ECTYPEBUILDING, buildings[0].level);
IS_AT(19, 1, MSG_RESP_ECTYPEBUILDING, buildings[0].staticId);
IS_AT(8, 2, MSG_RESP_ECTYPEHERO, heroes[0].building);
IS_AT(10, 2, MSG_RESP_ECTYPEHERO, heroes[0].kind);
IS_AT(12, 1, MSG_RESP_ECTYPEHERO, heroes[0].level);
IS_AT(13, 1, MSG_RESP_ECTYPEHERO, heroes[0].id);
IS_AT(14, 1, MSG_RESP_ECTYPEHERO, heroes[0].skillLevel);
IS_AT(8, 2, MSG_RESP_CAMPDUNGEONPET, pets[0].skillLevel);
IS_AT(10, 2, MSG_RESP_CAMPDUNGEONPET, pets[0].kind);
IS_AT(12, 2, MSG_RESP_CAMPDUNGEONPET, pets[0].level);
IS_AT(14, 2, MSG_RESP_CAMPDUNGEONPET, pets[0].hero);
IS_AT(6, 2, MSG_RESP_ECTYPEBUILDINGPLUS, towers[0].building);
IS_AT(8, 3, MSG_RESP_ECTYPEBUILDINGPLUS, towers[0].levels);
IS_AT(16, 1, MSG_RESP_ECTYPESECTIONREWARD, count);
IS_AT(18, 2, MSG_RESP_ECTYPESECTIONREWARD, groups[0].group);
IS_AT(20, 2, MSG_RESP_ECTYPESECTIONREWARD, groups[0].reward);
IS_AT(4, 4, MSG_RESP_ENTERCONSORTIABOSS, onlyHP);
IS_AT(16, 1, MSG_RESP_ENTERCONSORTIABOSS, boss);
IS_AT(17, 1, MSG_RESP_ENTERCONSORTIABOSS, count);
IS_AT(6, 1, MSG_RESP_SAND_TABLE_BATTLE, foeCount);
IS_AT(7, 1, MSG_RESP_SAND_TABLE_BATTLE, ownCount);
IS_AT(8, 2, MSG_RESP_SAND_TABLE_BATTLE, foes[0].x);
IS_AT(14, 2, MSG_RESP_SAND_TABLE_BATTLE, foes[0].kind);
IS_AT(16, 1, MSG_RESP_SAND_TABLE_BATTLE, foes[0].id);
IS_AT(17, 1, MSG_RESP_SAND_TABLE_BATTLE, foes[0].level);
IS_AT(120, 2, MSG_RESP_SAND_TABLE_BATTLE, own[0].kind);
IS_AT(132, 1, MSG_RESP_SAND_TABLE_BATTLE, own[0].id);
IS_AT(134, 1, MSG_RESP_SAND_TABLE_BATTLE, own[0].level);
IS_AT(656, 1, MSG_RESP_SAND_TABLE_BATTLE, petCount);
IS_AT(664, 2, MSG_RESP_SAND_TABLE_BATTLE, pets[0].kind);
IS_AT(666, 2, MSG_RESP_SAND_TABLE_BATTLE, pets[0].level);
IS_AT(668, 2, MSG_RESP_SAND_TABLE_BATTLE, pets[0].hero);
IS_AT(4, 4, MSG_RESP_ACHIEVEMENTINFO, count);
IS_AT(16, 4, MSG_RESP_ACHIEVEMENTINFO, tasks[0].progress);
IS_AT(20, 1, MSG_RESP_ACHIEVEMENTINFO, tasks[0].id);
IS_AT(21, 1, MSG_RESP_ACHIEVEMENTINFO, tasks[0].level);
IS_AT(22, 1, MSG_RESP_ACHIEVEMENTINFO, tasks[0].finished);
IS_AT(24, 4, MSG_RESP_ACHIEVEMENTINFO, tasks[1].progress);
IS_AT(28, 1, MSG_RESP_ACHIEVEMENTINFO, tasks[1].id);
IS_AT(4, 4, MSG_RESP_UPDATEACHIEVEMENT, task.progress);
IS_AT(8, 1, MSG_RESP_UPDATEACHIEVEMENT, task.id);
IS_AT(9, 1, MSG_RESP_UPDATEACHIEVEMENT, task.level);
IS_AT(10, 1, MSG_RESP_UPDATEACHIEVEMENT, task.finished);
IS_AT(11, 1, MSG_RESP_UPDATEACHIEVEMENT, task.taken);
IS_AT(4, 4, MSG_RESP_ACTIVETASKCOMMENT, count);
IS_AT(186, 1, MSG_RESP_ACTIVETASKCOMMENT, tasks[0].id);
IS_AT(240, 128, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].text);
IS_AT(368, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].target);
IS_AT(372, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].credits);
IS_AT(376, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].heroChips);
IS_AT(380, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].honor);
IS_AT(384, 1, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].hidden);
IS_AT(385, 1, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].order);
IS_AT(386, 1, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].id);
IS_AT(387, 1, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].kind);
IS_AT(388, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].blueEssence);
IS_AT(392, 4, MSG_RESP_ACTIVETASKCOMMENT, tasks[1].redEssence);
IS_AT(4, 1, MSG_RESP_REBATEACHIEVEMENT_INFO, count);
IS_AT(8, 4, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].secondsLeft);
IS_AT(12, 1, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].id);
IS_AT(13, 1, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].rewardCount);
IS_AT(16, 4, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].rewards[0].amount);
IS_AT(20, 2, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].rewards[0].id);
IS_AT(22, 1, MSG_RESP_REBATEACHIEVEMENT_INFO, tasks[0].rewards[0].type);
#undef IS_AT

TEST(ServerRecords, numbers_begin_with_their_lowest_byte) {
    constexpr size_t money = offsetof(MSG_RESP_ROLEINFO, money);
    Frame frame(numberOf<MSG_RESP_ROLEINFO>, sizeof(MSG_RESP_ROLEINFO));
    for (size_t i = 0; i < sizeof(int32_t); ++i) frame.put(money + i, uint8_t(i + 1));
    EXPECT_EQ(frame.message().as<MSG_RESP_ROLEINFO>().money, 0x04030201);
}
