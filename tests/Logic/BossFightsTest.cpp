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
        giveVerseAndPet();
        HeroIds heroes;
        std::set<int> families;  // heroes of the same family can't fight together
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

    // One hero gets a verse, another one a pet, and the guardians wake, since all of them add to the damage.
    void giveVerseAndPet() {
        constexpr uint16_t pet = 40001;
        constexpr uint8_t poet = 1, petOwner = 2, anyRace = 1;
        constexpr int lines = 4;
        uint16_t line = 1;
        while (!gearTables().GetConsumeItemInfo(line)) ++line;
        sample::put(me, line, lines);
        letWrite(me, poet);
        for (int position = 1; position <= lines; ++position)
            RequestInlayHeroPosy(InlayIntoEmpty, poet, line, position);
        RequestPetPossessionHero(pet, petOwner);
        RequestProtectorActivate(anyRace);
        EXPECT_TRUE(until([this] { return player->GetHeroById(poet)->HasPosys(); }));
        EXPECT_TRUE(until([this] { return player->GetHeroById(petOwner)->companion; }));
    }
    void strengthenHeroes() {
        for (sample::Hero& hero : me.get<sample::Heroes>().crew) {
            hero.skillExp = 50'000;
            hero.peakLevel = 2;
        }
    }

    // --- Battles in which the player sends his heroes himself

    // In each round of a test the heroes land elsewhere and at other times, and every second one has the
    // lighter presentation: none of this may change what game and server compute.
    void beginRound(int number) {
        m_round = number;
        g_bLowConfig = number % 2;
    }
    // Sends the chosen unit or spell. Returns false if there is none left.
    bool deploy() {
        const int column = 40, row = 36 + m_round;
        const engine::Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
            MainArea, column, row, CellPoint::Centre);
        battle::Point where{at.x, at.y};
        return battle->Deploy(where);
    }
    // Sends all chosen heroes against the boss, one after the other, and then casts the spells of the mode.
    // Returns the game's last report.
    template <class Record>
    Record fight(E_Game_State mode) {
        constexpr int untilASpellHasWorked = 200, untilAllHaveFought = 600;  // frames
        server.requests.clear();
        EXPECT_TRUE(until([&] { return game->GetState() == mode && battle->IsShow(); }));
        simulation = me.get<sample::Raid>().simulation;
        int sent = 0;
        for (; deploy(); ++sent) frame(m_round + 1);
        EXPECT_GT(sent, 1);
        auto* spells = control<D_ListBox>(battle, "CanvasMagic.ListBoxMagic");
        for (int i = 0; i < spells->Count(); ++i) {
            tap(spells->Data(i)->Find("ItemCanvas"));
            deploy();
            frame(untilASpellHasWorked);
        }
        frame(untilAllHaveFought);
        if (!server.count(numberOf<Record>)) player->FinishAttack();
        EXPECT_TRUE(until([&] { return server.count(numberOf<Record>) > 0; }));
        frame(10);
        const auto told = server.last<Record>();
        battle->Close();
        game->SetGameState(StateMainCity);
        frame(10);
        EXPECT_TRUE(simulation && simulation->checksumsMatch());
        return told;
    }

    // --- Battles on the Sand Table, which the player only watches

    // `setOut` begins the battle, and `report` is the request that ends it.
    template <class SetOut>
    void watch(E_Game_State mode, uint16_t report, SetOut setOut) {
        game->SetGameState(StateSandTable);
        frame(10);
        server.requests.clear();
        setOut();
        EXPECT_TRUE(until([&] { return game->GetState() == mode; }));
        enemies = int(DungePlayer::Instance()->otherFighters().size());
        // A battle takes longer than one `until` waits.
        for (int i = 0; i < 3 && !server.count(report); ++i) until([&] { return server.count(report) > 0; });
        frame(10);
    }

    sample::Account& me = server.account();
    BattleFrame* battle = BattleFrame::Instance();
    std::shared_ptr<sample::ServerBattle> simulation;  // the server's simulation of the last `fight`
    int enemies = 0;                                   // how many enemies the last battle of `watch` had

private:
    int m_round = 0;
};

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_each_legion_leader) {
    constexpr int64_t aDay = 86'400, evening = 19 * aDay / 24;  // seconds; the leaders appear in the evening
    const int64_t midnight = testMoment() / aDay * aDay;
    WorldBossMgr* boss = WorldBossMgr::Instance();
    for (int day = 1; day <= 3; ++day) {
        SCOPED_TRACE(day);
        beginRound(day);
        engine::Time::setCalendar(midnight + day * aDay + evening);
        boss->Clear();
        boss->MyRequestWorldBossInfo();
        ASSERT_TRUE(until([&] { return boss->IsInit() && boss->IsSelfInit(); }));
        boss->DoRequestWorldBossLegionStart();
        const auto told = fight<MSG_REQUEST_WORLDBOSSLEADERATTACKHP>(StateWorldBossLegion);
        const int32_t life = worldTables().GetWorldBossLeaderRes(boss->info().leader)->HP;
        EXPECT_GT(sample::shareOf(me).leader, 0);
        EXPECT_EQ(sample::shareOf(me).kills, told.kills);
        EXPECT_EQ(sample::shareOf(me).leader, told.damage + int64_t(told.kills) * life);
    }
}

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_guild_boss) {
    constexpr bool paid = false;
    RequestJoinConsortia(sample::SoupClub);
    ASSERT_TRUE(until([] { return Guild::isMember() && Guild::record().bossOpen; }));
    sample::ClubBoss& boss = sample::bossOf(me.world, *sample::clubOf(me));
    for (int round = 1; round <= 2; ++round) {
        SCOPED_TRACE(round);
        beginRound(round);
        boss.damage.clear();
        playerGuildBoss->EnterConsortiaBoss(paid);
        const auto told = fight<MSG_REQUEST_ATTACKCONSORTIABOSSHPEX>(StateGuildBoss);
        EXPECT_GT(told.damage[0], 0);
        EXPECT_EQ(boss.damage[me.userId], uint32_t(told.damage[0]));
    }
}

TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_camp_boss) {
    constexpr int pepTalk = 18;  // a spell that strengthens the heroes
    constexpr uint16_t bossId = 1;
    battle = CampBattleFrame::Instance();
    RequestCampBossSeasonInfo();
    RequestCampBossBuyInfo(pepTalk, BuyCampBuff);
    ASSERT_TRUE(until([] { return playerCamp->seasonInfo().buff == pepTalk; }));
    for (int round = 1; round <= 2; ++round) {
        SCOPED_TRACE(round);
        beginRound(round);
        CampTeams::setOutToBoss();
        const auto told = fight<MSG_REQUEST_ATTACKCAMPBOSSHP>(StateCampBoss);
        EXPECT_GT(told.damage, 0);
        EXPECT_EQ(simulation->damageTo(bossId), told.damage);
    }
}

// In this battle the player gives no orders after the start, so that the server simulates it to the end in
// advance.
TEST_F(BossFightsTest, game_and_server_count_the_same_damage_to_the_sand_table_boss) {
    constexpr int64_t nobody = 0, neighbour = sample::FirstSimulated + 4;
    constexpr double longEnough = 1e6;  // milliseconds
    strengthenHeroes();
    sample::SandTable& table = me.get<sample::SandTable>();
    for (int32_t kind : {1, 2, 3}) {
        SCOPED_TRACE(kind);
        const int32_t before = sample::SandTable::bossHealth(kind) - 1'000;  // the boss was hurt already
        table.boss = kind;
        table.bossHP = before;
        table.bossEnds = sample::now() + longEnough;
        // Against the second boss, a neighbour's heroes help.
        watch(StateSandTableBoss, Requests::ReportTableBoss,
              [=] { SandTableBattles::AttackSandTableBoss(FreeAttack, kind == 2 ? neighbour : nobody); });
        const auto told = server.last<MSG_REQUEST_VALUE>(Requests::ReportTableBoss);
        EXPECT_LT(told.value, before);
        EXPECT_EQ(table.bossHP, told.value);
    }
}

TEST_F(BossFightsTest, battles_on_the_sand_table_end_alike_in_game_and_server) {
    constexpr int enoughStamina = 65, lineup = 1;
    strengthenHeroes();
    sample::SandTable& table = me.get<sample::SandTable>();
    RequestSandTableInfo(StaticDB_ST::Instance()->bossVersion());
    ASSERT_TRUE(until([&] { return !table.meetings.empty(); }));
    // Returns whether all enemies have died in the player's game.
    const auto beats = [&](E_Game_State mode, auto setOut) {
        table.stamina = enoughStamina;
        watch(mode, Requests::FinishBattle, setOut);
        return server.count(numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>) == enemies;
    };

    // Four groups of guards on the same field, each stronger than the last.
    const auto isGuarded = [](const auto& entry) { return sample::fieldKind(entry.first) == sample::Guards; };
    const auto field = std::ranges::find_if(table.meetings, isGuarded);
    ASSERT_NE(field, table.meetings.end());
    auto& [cell, guards] = *field;
    for (int stronger = 0; stronger < 4; ++stronger, ++guards.id) {
        SCOPED_TRACE(guards.id);
        guards.over = 0;
        table.cell = cell;
        const bool won =
            beats(StateSandTableMonster, [] { SandTableBattles::AttackSandTableMonster(lineup); });
        EXPECT_EQ(guards.over > 0, won);
    }

    // The fields of other players.
    ASSERT_FALSE(table.holders.empty());
    for (auto& [shared, holder] : table.holders) {
        SCOPED_TRACE(shared);
        holder.since = 0;
        table.cell = shared;
        const int64_t fieldId = shared + 1;
        const bool won =
            beats(StateSandTablePlayer, [=] { SandTableBattles::AttackSandTablePlayer(fieldId); });
        EXPECT_EQ(holder.owner == me.userId, won);
    }
}

}  // namespace
