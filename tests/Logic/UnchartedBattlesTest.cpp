// Battles on the uncharted map, against monsters and against the boss.
#include "Classes/Logic/Uncharted/UnchartedBattles.h"

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Battle/BattleFrame.h"
#include "server/Heroes.h"
#include "server/Raid.h"
#include "server/ServerBattle.h"
#include "tests/Logic/UnchartedTest.h"

namespace {

struct UnchartedBattlesTest : UnchartedTest {
    ~UnchartedBattlesTest() override { beforeFrame = {}; }  // `beforeFrame` refers to a variable of its test

    // Battles can take longer than `until` waits.
    void waitForBattlesEnd() {
        for (int i = 0; i < 3 && !server.count(Requests::FinishBattle); ++i)
            until([this] { return server.count(Requests::FinishBattle) > 0; });
    }
    void returnToMap() {
        lands->ReturnUnchartedFromBattle();
        ASSERT_TRUE(until([this] { return isMapReady(); }));
    }

    // Uses the line-up for battles against monsters.
    void use(const HeroLineup& lineup) {
        constexpr bool save = false;
        constexpr int firstTeam = 1;
        CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
        teams->UpdateTeam(TeamUncharted, {lineup}, save);
        teams->SetUNCHomeTeamActive(firstTeam);
        teams->RequestUNCSaveLineup(CHeroTeamMgr::unchartedRequest(lineup), LineupSavedSilently);
    }
    // Reports all enemies as dead, as a cheat would.
    void reportAllDead() {
        for (uint32_t foe = 0; foe <= UINT8_MAX; ++foe)
            sample::handleEnemyLoss(me, {.kind = LostHero, .id = foe});
    }

    // Attacks the floor's boss, and waits until the battle is shown.
    void attackBoss(int cell) {
        Screens::show("UNC_BossFrame", {.id = cell});
        tap(Screens::get("UNC_BossFrame"), "CanvasPage_Main.InfoRight.BtnAttack");
        EXPECT_TRUE(Screens::isShown("UNC_BossFrame"))
            << "the map flashes before the loading screen covers it";
        ASSERT_TRUE(until([this] { return game->GetState() == StateUnchartedBoss && battle->IsShow(); }));
    }
    // Sends the next hero against the boss. Returns false if all have been sent.
    bool sendHero() {
        const engine::Point at = SceneManager::GetInstance()->GetCurMap()->grid().GetMapPositionByCell(
            MainArea, 40, 36, CellPoint::Centre);
        battle::Point where{at.x, at.y};
        return battle->Deploy(where);
    }
    // Raises a hero to the last step of his growth and to a high level.
    void raise(sample::Hero& hero) {
        while (const int next = heroTables().GetHeroInfo(hero.kind)->NextID) hero.kind = uint16_t(next);
        hero.exp = 50'000'000;
        receive(MSG_RESP_UPGRADEHERO{
            .exp = hero.exp, .skillExp = hero.skillExp, .kind = hero.kind, .hero = hero.id});
    }

    static constexpr int Floors = 3;  // the tests fight on this number of floors
    // `RequestProtectorActivate` needs a race, but wakes all guardians.
    static constexpr uint8_t AnyRace = 1;
    sample::Account& me = server.account();  // the player on the server
    BattleFrame* battle = BattleFrame::Instance();
};

// In this battle the player gives no orders after the start: he can only watch or give up. So the server
// simulates it in advance, to know which monsters can die.
TEST_F(UnchartedBattlesTest, battles_on_the_uncharted_map_end_alike_in_game_and_server) {
    constexpr int snail = 40001, itsHero = 2;
    RequestPetPossessionHero(snail, itsHero);
    RequestProtectorActivate(AnyRace);
    ASSERT_TRUE(until([=, this] { return player->GetHeroById(itsHero)->companion; }));
    enter();
    int victories = 0, defeats = 0;
    const auto fight = [&] {
        const int camp = find(UnchartedField::Monster);
        if (moor->GetHeroCellID() != camp) goTo(camp);
        ASSERT_TRUE(until([this] { return lands->GetMonsterLineUp().has_value(); }));
        server.requests.clear();
        UnchartedBattles::AttackUnchartedMonster(camp);
        ASSERT_TRUE(until([this] { return game->GetState() == StateUnchartedMonster; }));
        reportAllDead();
        const auto foes = int(DungePlayer::Instance()->otherFighters().size());
        waitForBattlesEnd();
        const bool won = server.count(numberOf<MSG_REQUEST_DEFENDERBATTLELOSING>) == foes;
        ++(won ? victories : defeats);
        frame(ForAnswer);
        returnToMap();
        EXPECT_EQ(!lands->GetMonster(camp), won);
    };
    const HeroLineup lineups[] = {{1, 0, 2, 0, 3}, {0, 2}, {0, 0, 0, 0, 1}, {3, 2}};
    for (int floor = 1; floor <= Floors; ++floor) {
        for (const HeroLineup& lineup : lineups) {
            SCOPED_TRACE(testing::Message() << "floor " << floor << ", at first " << lineup[0]);
            use(lineup);
            rest();
            fight();
        }
        goDown();
    }
    EXPECT_GT(victories, 1);
    EXPECT_GT(defeats, 1);
}

// --- The boss

TEST_F(UnchartedBattlesTest, a_group_against_the_boss_has_only_heroes_who_can_fight) {
    constexpr int32_t own = 1, missing = 30'000;
    UnchartedBattles::saveGroups({{own, missing}, {}, {}});
    const auto groups = UnchartedBattles::heroGroups();
    ASSERT_EQ(groups.size(), 3u);
    EXPECT_EQ(std::ranges::count(groups[0], missing), 0);
}

TEST_F(UnchartedBattlesTest, the_chosen_group_fights_the_boss) {
    enter();
    const auto& crew = player->GetHeroList();
    ASSERT_FALSE(crew.empty());
    UnchartedBattles::saveGroups({{int32_t(crew.begin()->first)}, {}, {}});
    const int boss = find(UnchartedField::Boss);
    goTo(boss);
    attackBoss(boss);
    engine::Point meadow{1400, 2560};  // at the map's edge, where units can land
    EXPECT_EQ(battle->SendSoldier(meadow.x, meadow.y), SelectHero);
}

TEST_F(UnchartedBattlesTest, boss_fights_on_the_uncharted_map_end_alike_in_game_and_server) {
    RequestProtectorActivate(AnyRace);
    enter();
    UnchartedBattles::saveGroups({{1, 2, 3, 4, 5}, {}, {}});
    int enemiesLeft = 0;  // how many enemies live in the player's game
    beforeFrame = [&enemiesLeft] {
        const SceneBattleProcessor* seen = SceneBattleProcessor::Instance();
        if (!seen->IsEnd()) enemiesLeft = seen->policy.GetObjectNum(CampDefender);
    };
    int victories = 0;
    for (int floor = 1; floor <= Floors; ++floor) {
        SCOPED_TRACE(floor);
        if (floor > 1) goDown();
        if (floor == 2)  // weak heroes fight on the first floor, strong ones on the others
            for (sample::Hero& hero : me.get<sample::Heroes>().crew) raise(hero);
        rest();
        const int cell = find(UnchartedField::Boss);
        goTo(cell);
        // Each floor has a reward of its own.
        const ItemInfo reward = StaticDB_Uncharted::Instance()
                                    ->GetGroupInfo(lands->info().map.group)
                                    ->BossItem.at(size_t(floor - 1));
        const int had = countOf(me, reward.id);

        server.requests.clear();
        attackBoss(cell);
        const std::shared_ptr<sample::ServerBattle> simulation = me.get<sample::Raid>().simulation;
        constexpr int betweenHeroes = 5;  // frames
        while (sendHero()) frame(betweenHeroes);
        waitForBattlesEnd();
        frame(ForAnswer);
        EXPECT_TRUE(simulation && simulation->checksumsMatch());
        battle->Close();
        returnToMap();

        const bool won = enemiesLeft == 0;
        EXPECT_EQ(lands->hasBoss(cell), !won);
        EXPECT_EQ(countOf(me, reward.id), had + (won ? reward.count : 0));
        victories += won;
    }
    EXPECT_GT(victories, 0);
    EXPECT_LT(victories, Floors);
}

}  // namespace
