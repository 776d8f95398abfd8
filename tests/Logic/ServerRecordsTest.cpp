// The fields of the server's messages, byte by byte: game and sample server share their records, and so would
// share a mistake in them.
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Tasks/Achievements.h"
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
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

TEST(ServerRecords, the_player_data_has_each_value_at_its_byte) {
    using Role = MSG_RESP_ROLEINFO;
    struct Place {
        size_t at, width;
        std::function<int64_t(const Role&)> read;
    };
#define AT(at, width, field)                                      \
    {                                                             \
        at, width, [](const Role& r) { return int64_t(r.field); } \
    }
    const Place places[] = {AT(8, 8, userId),
                            AT(60, 4, credit),
                            AT(64, 4, money),
                            AT(68, 4, honor),
                            AT(72, 4, crystal),
                            AT(76, 4, exp),
                            AT(80, 4, muteTime),
                            AT(84, 4, logoutTime),
                            AT(92, 2, plunderScale),
                            AT(94, 2, flags),
                            AT(96, 1, refuseGift),
                            AT(97, 1, level),
                            AT(98, 1, ban),
                            AT(100, 4, battlePower),
                            AT(104, 1, shopStatus),
                            AT(105, 1, buildingQueueMax),
                            AT(106, 1, heroGrids),
                            AT(107, 1, racingUsed),
                            AT(112, 4, heroClip),
                            AT(116, 4, protectTime),
                            AT(120, 2, deadSoldiers),
                            AT(122, 1, dungeonAttempts),
                            AT(124, 4, dungeonRefreshTime),
                            AT(128, 4, honorRecruits),
                            AT(144, 4, clock),
                            AT(152, 4, cashReward),
                            AT(168, 4, guildWealth),
                            AT(202, 1, socialMails),
                            AT(208, 4, guideStep),
                            AT(216, 1, nobilityAwardTaken),
                            AT(218, 1, presentationKind),
                            AT(219, 1, mayResume),
                            AT(224, 4, presentation),
                            AT(235, 1, goodsMails),
                            AT(289, 1, itemUseLimit),
                            AT(290, 1, leagueWins),
                            AT(291, 1, leagueAttempts),
                            AT(296, 4, leaguePoints),
                            AT(308, 4, merit),
                            AT(312, 1, shopRefreshes),
                            AT(315, 1, itemUseTimes),
                            AT(336, 4, clock2),
                            AT(344, 4, blueEssence),
                            AT(348, 4, redEssence),
                            AT(353, 1, teamDefendUpgrade),
                            AT(360, 4, teamDefendUpgradeTime),
                            AT(364, 1, teamDefendLevels[0].kind),
                            AT(375, 1, teamDefendLevels[5].level),
                            AT(376, 4, score),
                            AT(380, 1, hallows[0]),
                            AT(404, 1, hallows[24]),
                            AT(423, 1, domainBuffer),
                            AT(424, 1, domainBuffers[0]),
                            AT(460, 2, bagCells),
                            AT(462, 2, cashGood34),
                            AT(464, 4, recruitFreeTime),
                            AT(476, 1, guildCheckedIn),
                            AT(478, 2, pendingTalent),
                            AT(488, 8, nobilityGifts),
                            AT(496, 4, recycledMerit),
                            AT(500, 4, talentFreeTime),
                            AT(504, 4, recycled2),
                            AT(508, 2, camp),
                            AT(510, 2, campRewardCount),
                            AT(512, 1, campRewards[0]),
                            AT(552, 8, guides),
                            AT(564, 1, heroInvasion),
                            AT(568, 1, heroInvasions[0].spare),
                            AT(586, 2, heroInvasions[1].heroes[2]),
                            AT(596, 4, teamDungeonReward),
                            AT(600, 4, teamDefendReward),
                            AT(610, 2, guildHeroDonations),
                            AT(612, 4, guildPoints),
                            AT(616, 4, guildDonationTime),
                            AT(620, 4, guildDaily),
                            AT(624, 2, guildDefendReward)};
#undef AT
    for (const Place& place : places) {
        Frame frame(507, 632);
        int64_t value = 0;
        for (size_t i = 0; i < place.width; ++i) {
            frame.put(place.at + i, uint8_t(i + 1));
            value |= int64_t(i + 1) << 8 * i;
        }
        EXPECT_EQ(place.read(frame.message().as<Role>()), value) << "at " << place.at;
    }
}

// The numbers of smaller records, and at which byte their values are. The compiler checks these.
static_assert(numberOf<MSG_RESP_ACTIVE> == 1004 && numberOf<MSG_RESP_UPDATEMONEY> == 1006 &&
              numberOf<MSG_RESP_INITDAILYDATA> == 1047 && numberOf<MSG_RESP_SOLDIERLEVEL> == 1410 &&
              numberOf<MSG_RESP_MAGICINFO> == 1604 && numberOf<MSG_RESP_GAINCASHAWARD> == 1906 &&
              numberOf<MSG_RESP_SCENESKININFO> == 3701 && numberOf<MSG_RESP_EXCHANGESCENESKIN> == 3704 &&
              numberOf<CoopInvitation> == 4123);
#define IS_AT(at, width, Record, field) \
    static_assert(offsetof(Record, field) == at && sizeof(std::declval<Record>().field) == width)
IS_AT(24, 32, MSG_RESP_ROLEINFO, name);
IS_AT(560, 1, MSG_RESP_ROLEINFO, agreement);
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
IS_AT(4, 2, MSG_RESP_ECTYPEBUILDING, storage);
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
#undef IS_AT

namespace {
struct TaskRecordsTest : GameTest {
    TaskRecordsTest() { player->Init(); }
};
}  // namespace

TEST_F(TaskRecordsTest, the_messages_about_tasks_have_each_value_at_its_byte) {
    Frame(1901, 24)
        .put(4, 1)
        .put(16, 7)
        .put(20, uint8_t(12))
        .put(21, uint8_t(2))
        .put(22, uint8_t(1))
        .arrive();
    const AchievementTask* goal = playerAchievements->GetAchievementTask(12);
    ASSERT_TRUE(goal);
    EXPECT_EQ(goal->progress, 7u);
    EXPECT_EQ(goal->level, 2);
    EXPECT_TRUE(goal->isClaimable());
    Frame(1904, 12).put(4, 8).put(8, uint8_t(12)).put(9, uint8_t(2)).put(10, uint16_t(0x101)).arrive();
    EXPECT_TRUE(playerAchievements->GetAchievementTask(12)->isDone());

    // Two tasks of the day; the second one has a description. Its values begin at byte 208 of the message.
    constexpr size_t first = 8, second = 208;
    Frame(1907, 32).put(4, 2).put(20, uint8_t(3)).put(24, 5).put(28, uint8_t(4)).arrive();
    Frame(1910, 408)
        .put(4, 2)
        .put(first + 178, uint8_t(3))
        .put(second + 32, "Win twice")
        .put(second + 160, 2)
        .put(second + 164, 10)
        .put(second + 168, 11)
        .put(second + 172, 12)
        .put(second + 176, uint8_t(1))
        .put(second + 177, uint8_t(9))
        .put(second + 178, uint8_t(4))
        .put(second + 179, uint8_t(13))
        .put(second + 180, 700)
        .put(second + 184, 800)
        .arrive();
    const auto* about = playerAchievements->GetActiveTaskCommentInfo(4);
    ASSERT_TRUE(about && playerAchievements->GetActiveTaskCommentInfo(3));
    EXPECT_EQ(playerAchievements->GetActiveTask(4)->progress, 5u);
    EXPECT_EQ(text(about->text), "Win twice");
    EXPECT_EQ((std::array{about->target, about->credits, about->heroChips, about->honor}),
              (std::array{2, 10, 11, 12}));
    EXPECT_EQ((std::array{about->hidden, about->order, about->kind}), (std::array<uint8_t, 3>{1, 9, 13}));
    EXPECT_EQ(about->blueEssence, 700);
    EXPECT_EQ(about->redEssence, 800);

    Frame(1943, 96)
        .put(4, uint8_t(1))
        .put(8, 3600)
        .put(12, uint8_t(12))
        .put(13, uint8_t(1))
        .put(16, 5)
        .put(20, uint16_t(1501))
        .put(22, uint8_t(6))
        .arrive();
    const auto* more = playerAchievements->GetRebateachievementInfo(12);
    ASSERT_TRUE(more);
    EXPECT_EQ(more->secondsLeft, 3600u);
    EXPECT_EQ(more->rewards[0].amount, 5);
    EXPECT_EQ(more->rewards[0].id, 1501);
    EXPECT_EQ(more->rewards[0].type, 6);
}
