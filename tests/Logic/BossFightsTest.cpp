// Fights with bosses, and battles on the Sand Table. The server simulates each battle and counts only its own
// result, so the game has to compute the same one.
#include "Classes/Data/EventTables.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/StaticDB_ST.h"
#include "Classes/Logic/Camp/CampTeams.h"
#include "Classes/Logic/Camp/Player_Camp.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildBoss/GuildBoss.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/CampMessages.h"
#include "Classes/Net/NetCenter/DungeonsMessages.h"
#include "Classes/Net/NetCenter/GuildBossMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/RunesMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "Classes/UI/Camp/CampBattleFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/Bag.h"
#include "server/GuildBoss.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/SandTable.h"
#include "server/ServerBattle.h"
#include "server/WorldBoss.h"
#include "tests/support/GameTest.h"
#include "tests/support/Moment.h"
#include "tests/support/Writing.h"

namespace {

struct BossFightsTest : GameTest {
    BossFightsTest() {
        enterMainCity();
        // One hero has a verse, another one a pet, and there is a guardian.
        constexpr uint16_t pet = 40001;
        constexpr int places = 4;
        uint16_t line = 1;
        while (!gearTables().GetConsumeItemInfo(line)) ++line;
        sample::put(me, line, places);
        letWrite(me, 1);
        for (int place = 1; place <= places; ++place) RequestInlayHeroPosy(InlayIntoEmpty, 1, line, place);
        RequestPetPossessionHero(pet, 2);
        RequestProtectorActivate(1);
        EXPECT_TRUE(until([this] { return player->GetHeroById(1)->HasPosys(); }));
        EXPECT_TRUE(until([this] { return player->GetHeroById(2)->companion; }));
        HeroIds heroes;
        std::set<int> families;
        for (const auto& [id, hero] : player->GetHeroList())
            if (hero->fights() && families.insert(hero->GetHeroInfo()->Mark).second)
                heroes.push_back(int32_t(id));
        for (E_UserLocalDataType mode : {LocalWorldBoss, LocalGuildBoss, LocalCampBoss})
            UserLocalData::Instance()->heroes(mode) = heroes;
    }
    ~BossFightsTest() override {
        g_bLowConfig = false;
        engine::Time::setCalendar(testMoment());
    }

    // Sends all chosen heroes against the boss, one after the other, and then casts the spells of the mode.
    // Returns the game's last report.
    template <class Record>
    Record fight(E_Game_State mode, int cell) {
        server.requests.clear();
        EXPECT_TRUE(until([&] { return game->GetState() == mode && battle->IsShow(); }));
        simulation = me.get<sample::Raid>().simulation;
        const auto deploy = [&] {
            const engine::Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
                MainArea, 40, cell, CellPoint::Centre);
            battle::Point where{at.x, at.y};
            return battle->Deploy(where);
        };
        int sent = 0;
        for (; deploy(); ++sent) frame(cell % 7);
        EXPECT_GT(sent, 1);
        auto* spells = control<D_ListBox>(battle, "CanvasMagic.ListBoxMagic");
        for (int i = 0; i < spells->Count(); ++i, frame(200))
            tap(spells->Data(i)->Find("ItemCanvas")), deploy();
        frame(600);
        if (!server.count(numberOf<Record>)) player->FinishAttack();
        EXPECT_TRUE(until([&] { return server.count(numberOf<Record>) > 0; }));
        frame(10);
        const auto told = lastRequest<Record>();
        battle->Close();
        game->SetGameState(StateMainCity);
        frame(10);
        EXPECT_TRUE(simulation && simulation->checksumsMatch());
        return told;
    }

    static constexpr int64_t Day = 86'400;
    sample::Account& me = server.account();
    BattleFrame* battle = BattleFrame::Instance();
    std::shared_ptr<sample::ServerBattle> simulation;
};

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_each_legion_leader) {
    WorldBossMgr* boss = WorldBossMgr::Instance();
    for (int day = 1; day <= 3; ++day) {
        SCOPED_TRACE(day);
        g_bLowConfig = day % 2;
        engine::Time::setCalendar(testMoment() / Day * Day + day * Day + 19 * Day / 24);
        boss->Clear();
        boss->MyRequestWorldBossInfo();
        ASSERT_TRUE(until([&] { return boss->IsInit() && boss->IsSelfInit(); }));
        boss->DoRequestWorldBossLegionStart();
        const auto told = fight<MSG_REQUEST_WORLDBOSSLEADERATTACKHP>(StateWorldBossLegion, 36 + day);
        const int32_t life = worldTables().GetWorldBossLeaderRes(boss->info().leader)->HP;
        EXPECT_GT(sample::shareOf(me).leader, 0);
        EXPECT_EQ(sample::shareOf(me).kills, told.kills);
        EXPECT_EQ(sample::shareOf(me).leader, told.damage + int64_t(told.kills) * life);
    }
}

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_guild_boss) {
    RequestJoinConsortia(1);
    ASSERT_TRUE(until([] { return Guild::isMember() && Guild::record().bossOpen; }));
    sample::ClubBoss& boss = sample::bossOf(me.world, *sample::clubOf(me));
    for (int time = 1; time <= 2; ++time) {
        SCOPED_TRACE(time);
        g_bLowConfig = time % 2;
        boss.damage.clear();
        playerGuildBoss->EnterConsortiaBoss(false);
        const auto told = fight<MSG_REQUEST_ATTACKCONSORTIABOSSHPEX>(StateGuildBoss, 36 + time);
        EXPECT_GT(told.damage[0], 0);
        EXPECT_EQ(boss.damage[me.userId], uint32_t(told.damage[0]));
    }
}

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_camp_boss) {
    constexpr int help = 18;
    battle = CampBattleFrame::Instance();
    RequestCampBossSeasonInfo();
    RequestCampBossBuyInfo(help, BuyCampBuff);
    ASSERT_TRUE(until([] { return playerCamp->seasonInfo().buff == help; }));
    for (int time = 1; time <= 2; ++time) {
        SCOPED_TRACE(time);
        g_bLowConfig = time % 2;
        CampTeams::setOutToBoss();
        const auto told = fight<MSG_REQUEST_ATTACKCAMPBOSSHP>(StateCampBoss, 36 + time);
        EXPECT_GT(told.damage, 0);
        EXPECT_EQ(simulation->damageTo(1), told.damage);
    }
}

// In this battle the player gives no orders after the start, so that the server simulates it to the end in
// advance.
TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_sand_table_boss) {
    for (sample::Hero& hero : me.get<sample::Heroes>().crew) hero.skillExp = 50'000, hero.peakLevel = 2;
    sample::SandTable& table = me.get<sample::SandTable>();
    for (int32_t kind = 1; kind <= 3; ++kind) {
        SCOPED_TRACE(kind);
        table.boss = kind;
        const int32_t hale = table.bossHP = sample::SandTable::bossHealth(kind) - 1'000;
        table.bossEnds = sample::now() + 1e6;
        game->SetGameState(StateSandTable);
        frame(10);
        server.requests.clear();
        SandTableBattles::AttackSandTableBoss(FreeAttack, kind == 2 ? sample::FirstSimulated + 4 : 0);
        ASSERT_TRUE(until([this] { return game->GetState() == StateSandTableBoss; }));
        for (int i = 0; i < 3 && !server.count(Requests::ReportTableBoss); ++i)
            until([this] { return server.count(Requests::ReportTableBoss) > 0; });
        frame(10);
        const auto told = lastRequest<MSG_REQUEST_VALUE>(Requests::ReportTableBoss);
        EXPECT_LT(told.value, hale);
        EXPECT_EQ(table.bossHP, told.value);
    }
}

TEST_F(BossFightsTest, battles_on_the_sand_table_end_alike_in_game_and_server) {
    for (sample::Hero& hero : me.get<sample::Heroes>().crew) hero.skillExp = 50'000, hero.peakLevel = 2;
    sample::SandTable& table = me.get<sample::SandTable>();
    RequestSandTableInfo(StaticDB_ST::Instance()->bossVersion());
    ASSERT_TRUE(until([&] { return !table.meetings.empty(); }));
    // Returns whether all enemies have died in the player's game.
    const auto beats = [&](E_Game_State mode, auto setOut) {
        table.stamina = 65;
        game->SetGameState(StateSandTable);
        frame(10);
        server.requests.clear();
        setOut();
        EXPECT_TRUE(until([&] { return game->GetState() == mode; }));
        const auto foes = int(DungePlayer::Instance()->otherFighters().size());
        for (int i = 0; i < 3 && !server.count(Requests::FinishBattle); ++i)
            until([this] { return server.count(Requests::FinishBattle) > 0; });
        frame(10);
        return server.count(numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>) == foes;
    };
    const auto isGuarded = [](const auto& entry) { return sample::fieldKind(entry.first) == sample::Guards; };
    const auto field = std::ranges::find_if(table.meetings, isGuarded);
    ASSERT_NE(field, table.meetings.end());
    auto& [cell, guards] = *field;
    for (int stronger = 0; stronger < 4; ++stronger, ++guards.id) {
        SCOPED_TRACE(guards.id);
        guards.over = 0;
        table.cell = cell;
        const bool won = beats(StateSandTableMonster, [] { SandTableBattles::AttackSandTableMonster(1); });
        EXPECT_EQ(guards.over > 0, won);
    }
    ASSERT_FALSE(table.holders.empty());
    for (auto& [shared, holder] : table.holders) {
        SCOPED_TRACE(shared);
        holder.since = 0;
        table.cell = shared;
        const int64_t number = shared + 1;
        const bool won =
            beats(StateSandTablePlayer, [=] { SandTableBattles::AttackSandTablePlayer(number); });
        EXPECT_EQ(holder.owner == me.userId, won);
    }
}

}  // namespace
