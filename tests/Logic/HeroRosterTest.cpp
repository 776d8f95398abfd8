// The player's own heroes: what the server sends about them, and what the game requests.
#include <algorithm>
#include <numeric>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Heroes/FBHeroLvlStatistics.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/LocalFile.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t MartaWithFiveStars = MartaRye + 4, HighestMarta = MartaRye + 7;  // kinds
constexpr uint16_t UnknownKind = 9999;
constexpr uint8_t MartasId = 1, FennsId = 2, TamsId = 6, StrawsId = 7;  // the player's heroes
constexpr uint8_t NewId = 100, UnknownId = 99;

struct HeroRosterTest : GameTest {
    HeroRosterTest() { enterMainCity(); }

    // Adds a hero, or changes the one with this id.
    Hero* add(uint8_t id, uint16_t kind, int level) {
        const uint32_t exp = level > 1 ? heroTables().GetHeroUpgradeExp(kind, uint8_t(level - 1)) : 0;
        return player->SetHeroListData({.exp = exp, .kind = kind, .id = id});
    }
};

TEST_F(HeroRosterTest, a_hero_of_an_unknown_kind_becomes_a_known_one) {
    const int before = player->GetHeroNumByBaseID(SomebodyElse);
    EXPECT_EQ(add(NewId, UnknownKind, 1)->GetBaseID(), SomebodyElse);
    MSG_RESP_HEROINFOEX heroes{.count = 2, .userId = player->GetUserId()};  // the second entry is empty
    heroes.heroes[0] = {.kind = UnknownKind, .id = NewId};
    receive(heroes);
    EXPECT_EQ(player->GetHeroNumByBaseID(SomebodyElse), before + 1);
    EXPECT_TRUE(player->IsHaveEnoughtHeroNumByBaseID(MartaRye, 1));
    EXPECT_FALSE(player->IsHaveEnoughtHeroNumByBaseID(MartaRye, 2));
}

TEST_F(HeroRosterTest, with_more_heroes_than_places_no_place_is_free) {
    player->SetUnlockedHeroGridNum(-1'000);
    EXPECT_EQ(player->GetEmptyHeroGridNum(), 0);  // the number isn't negative
}

TEST_F(HeroRosterTest, a_hero_who_is_used_up_leaves_his_porch_and_all_lineups) {
    Hero* marta = player->GetHeroById(MartasId);
    Building* porch = player->GetBuilding(marta->site);
    ASSERT_TRUE(porch);
    player->AddPreferenceHero(MartasId);
    player->AddPreferenceHero(FennsId);
    EXPECT_FALSE(player->RemovePreferenceHero(UnknownId));
    std::vector<LocalData_Lineup> lineups(3);
    lineups[1].heroes = {0, MartasId, FennsId};
    UserLocalData::Instance()->UpdateLocalLineup(LocalSandTable, lineups);

    receive(MSG_RESP_UPGRADEHERO{.count = 1,
                                 .materials = {MartasId},
                                 .exp = 19'000,
                                 .skillExp = 400,
                                 .kind = FennRushlight,
                                 .hero = FennsId});
    EXPECT_FALSE(player->GetHeroById(MartasId));
    // A purple hero reaches level 2 with 200 points.
    EXPECT_EQ(player->GetHeroById(FennsId)->GetSkillLvl(), 2);
    EXPECT_EQ(porch->GetStored(), -1);
    EXPECT_EQ(UserLocalData::Instance()->heroes(LocalHeroPreference), HeroIds{FennsId});
    EXPECT_EQ(UserLocalData::Instance()->GetLocalLineup(LocalSandTable, 1)->heroes[1], 0);
}

TEST_F(HeroRosterTest, two_heroes_of_a_family_cannot_have_the_same_kind_of_post) {
    Hero *marta = player->GetHeroById(MartasId), *fenn = player->GetHeroById(FennsId),
         *tam = player->GetHeroById(TamsId), *straw = player->GetHeroById(StrawsId),
         *twin = add(NewId, MartaRye, 1);
    constexpr int nobody = 0;  // stands for the family of a replaced hero: there is none
    EXPECT_FALSE(player->IsCanFightHero(straw, PorchPost, nobody));
    EXPECT_TRUE(player->IsCanFightHero(tam, PorchPost, nobody));
    // Marta is on a porch. Her twin can get a porch only by replacing her.
    EXPECT_FALSE(player->IsCanFightHero(twin, PorchPost, nobody));
    EXPECT_TRUE(player->IsCanFightHero(twin, PorchPost, marta->GetHeroInfo()->Mark));
    EXPECT_TRUE(player->IsCanFightHero(twin, CarvedPost, nobody));
    EXPECT_FALSE(player->IsCanFightHero(fenn, CarvedPost, nobody));  // Fenn is on a porch, too
    tam->tower = 5;
    EXPECT_FALSE(player->IsCanFightHero(tam, PorchPost, nobody));
}

TEST_F(HeroRosterTest, a_tower_gets_stronger_with_the_levels_of_its_crew) {
    const Building* tower = player->GetBuildingByBaseId(Houses::SlingerTower);
    ASSERT_TRUE(tower);
    const int id = tower->GetID();
    RequestBuildingBindHero(uint16_t(id), {TamsId, StrawsId});
    ASSERT_TRUE(until([&] { return player->GetHeroById(TamsId)->tower == id; }));
    const auto exp = [&] {
        const auto& levels = player->GetBuildingBindHeroLevelInfo(id);
        return std::accumulate(levels.begin(), levels.end(), 0u,
                               [](unsigned sum, const auto& l) { return sum + l.exp; });
    };
    const unsigned before = exp();
    EXPECT_GT(before, 0u);
    constexpr uint32_t expForLevel20 = 19'000;
    receive(MSG_RESP_UPGRADE_HEROEXP{.hero = TamsId, .exp = expForLevel20});
    EXPECT_EQ(exp(), before + 19);  // one for each level that Tam has risen
    RequestBuildingBindHero(uint16_t(id), {StrawsId});
    ASSERT_TRUE(until([&] { return player->GetHeroById(TamsId)->tower == 0; }));
    EXPECT_EQ(player->GetHeroById(StrawsId)->tower, id);
}

TEST_F(HeroRosterTest, new_guardians_also_strengthen_existing_heroes) {
    // The guardians' levels by race; heroes without a race have no guardian.
    constexpr int levels[] = {0, 4, 5, 6};
    receive(MSG_RESP_PROTECTORS_INFO{.levels = {4, 5, 6}});
    for (auto [id, hero] : player->GetHeroList())
        EXPECT_EQ(hero->GetProtectorLv(), levels[hero->GetHeroInfo()->Race]) << id;
}

TEST_F(HeroRosterTest, the_recovery_time_of_a_hero_depends_on_his_level) {
    // The altar and the snail, a pet of the sample account, shorten the time.
    const float altar = float(100 - player->GetHeroAltar()->GetBuildLvlInfo()->Resurrection) / 100;
    const int snail = Player_Pet::Instance()->percent(PetsRecovery);
    ASSERT_GT(snail, 0);
    const std::pair<int, float> usualSeconds[] = {{39, 390.f}, {40, 600.f}};  // by level
    for (const auto& [level, usual] : usualSeconds) {
        Hero* hero = add(TamsId, MartaWithFiveStars, level);
        ASSERT_EQ(int(hero->GetLvl()), level);
        player->_recordBattleLostHero(TamsId);
        EXPECT_EQ(hero->reviveTime, 0);  // he recovers only once the result of the battle is known
        player->DeadBattleRecordLostHero(player->undecided.heroes);
        EXPECT_FLOAT_EQ(hero->reviveTime, usual * altar * float(100 - snail) / 100);
        player->_heroUpdate(hero->reviveTime);
        EXPECT_EQ(hero->reviveTime, 0);
    }
    player->_doDeadHero(UnknownId);  // does nothing
}

TEST_F(HeroRosterTest, heroes_of_high_levels_are_reported_once_a_day) {
    static std::vector<std::string> told;
    told.clear();
    g_nLoginTime = 0;
    NC::AddListener(NC::HeroesGrown, [] { told.push_back(NC::GetCurrentArg<std::string>(1)); });
    uint8_t id = NewId;
    for (int level : {99, 100, 129, 130, 200}) add(id++, HighestMarta, level);
    for (int messages = 0; messages < 2; ++messages) {  // the second one on the same day reports nothing
        receive(MSG_RESP_MOSTERAWARDHEROEXP{});
        for (int tick = 0; tick < 4; ++tick) heroLevelStatistics->Update();
    }
    // The sample account has one more hero of each of the groups 100 and 200.
    EXPECT_EQ(told, (std::vector<std::string>{"fb_level:100&fb_num_items:3", "fb_level:130&fb_num_items:1",
                                              "fb_level:200&fb_num_items:2"}));
}

// The server sends the hero's new total each time, and may send values that are too large.
TEST_F(HeroRosterTest, experience_from_a_defence_adds_up) {
    const int32_t before = add(NewId, MartaRye, 1)->GetExp();
    constexpr uint32_t last = 400;
    for (uint32_t exp : {150u, 0x7fffffffu, 0xffffffffu, 0x7fffffffu, last})
        receive(MSG_RESP_MOSTERAWARDHEROEXP{.count = 1, .heroes = {{.hero = NewId, .exp = exp}}});
    EXPECT_EQ(player->GetHeroById(NewId)->GetExp(), int32_t(last));
    EXPECT_EQ(player->defensiveHeroExp, (std::map<uint32_t, int32_t>{{NewId, int32_t(last) - before}}));
}

TEST_F(HeroRosterTest, requests_have_the_lengths_that_the_server_expects) {
    struct Case {
        uint16_t id;  // number of the request
        size_t length;
        std::function<void()> ask;
    };
    const Case cases[] = {
        {1500, 8, RequestHeroInfo},
        {1538, 16, [] { RequestCreateHeroEx(RecruitHonor, 1); }},
        {1506, 36,
         [] {
             RequestUpgradeHero(1, {2, 3});
         }},
        {1510, 12, [] { RequestExchangeHeroChip(MartaRye); }},
        {1548, 20, [] { RequestBatchExchangeHeroChip(false, MartaRye, 2); }},
        {1520, 16, [] { RequestRefreshHeroTalent(1, TalentKeep); }},
        {1542, 12, [] { RequestUpgradeHeroTalent(1); }},
        {1557, 16, [] { RequestActiveTalentSkill(1, TalentExchange); }},
        {1518, 12, [] { RequestReviveHero(1); }},
        {1335, 16,
         [] {
             RequestBuildingBindHero(9, {1, 2, 3});
         }},
        {2502, 816,
         [] {
             RequestUseConsumeItem(1, {{202, 1}});
         }},
        {1544, 28,
         [] {
             RequestHeroAwake(1, {.chips = 1, .heroes = {4}, .item = {203, 5}});
         }},
        {3354, 16, [] { RequestUseHeroSkin(2111, false, MartaRye); }},
        {4207, 76,
         [] {
             RequestProtectorLineup(1, {1, 2});
         }},
    };
    for (const Case& c : cases) {
        c.ask();
        ASSERT_TRUE(until([&] { return server.count(c.id) > 0; })) << c.id;
        const auto sent = std::find_if(server.requests.rbegin(), server.requests.rend(),
                                       [&](const auto& request) { return request.id == c.id; });
        EXPECT_EQ(sent->bytes.size(), c.length) << c.id;
    }
}

TEST_F(HeroRosterTest, a_request_to_awaken_a_hero_names_what_is_used_up) {
    RequestHeroAwake(1, {.chips = 1, .heroes = {4}, .item = {203, 5}});
    ASSERT_TRUE(until([&] { return server.count(Requests::AwakenHero) > 0; }));
    const std::string& awake =
        std::ranges::find(server.requests, Requests::AwakenHero, &SampleServer::Request::id)->bytes;
    // One byte each: the hero, the chips, the number of heroes, and the hero who is used up. Behind the list
    // of heroes, two bytes each: the item and its count.
    constexpr size_t heroByte = 8, itemByte = 22;
    EXPECT_EQ(awake.substr(heroByte, 4), std::string("\1\1\1\4"));
    EXPECT_EQ(awake.substr(itemByte, 4), std::string("\xcb\0\5\0", 4));
}

TEST_F(HeroRosterTest, a_lesson_with_too_many_teachers_is_not_requested) {
    const int before = server.count(Requests::TeachHero);
    RequestUpgradeHero(1, {2, 3, 4, 5, 6, 7});
    frame(5);
    EXPECT_EQ(server.count(Requests::TeachHero), before);
}

}  // namespace
