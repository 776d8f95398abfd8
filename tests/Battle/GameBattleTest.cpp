// Battles in the whole game: with its tables and its clock, and with the requests that the server gets.
#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Battle/SceneBattleBridge.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/SoldierTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/SceneMap.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/files/Files.h"
#include "server/UnseenFight.h"
#include "tests/support/GameTest.h"

constexpr uint16_t Snail = 40001;  // a pet

// Sets a row of a table that all tests of the process share, and restores the old one at the end.
template <class Table>
class OwnRow {
public:
    OwnRow(Table& table, typename Table::key_type key, typename Table::mapped_type row)
        : m_table(table), m_key(key), m_before(table.extract(key)) {
        table[key] = std::move(row);
    }
    ~OwnRow() {
        m_table.erase(m_key);
        m_table.insert(std::move(m_before));
    }

private:
    Table& m_table;
    typename Table::key_type m_key;
    typename Table::node_type m_before;
};

class GameBattleTest : public GameTest {
protected:
    ~GameBattleTest() override {
        battle->EndBattle();
        for (GameObject* object : m_made) GameObjectManager::Instance()->DestoryObject(object);
    }

    static constexpr int LongestBattle = RaidSeconds * battle::FramesASecond;  // frames
    static constexpr engine::Point Meadow{2000, 2500};                         // beside the Great Lamp

    // Starts a battle against a Great Lamp in the middle of the map, with the values of the game's tables. In
    // the mode `Synchronised`, all operations are sent to the server.
    static constexpr uint16_t Silent = 0, Synchronised = MSG_RESP_BATTLE_OPERATION::Synchronised;
    void begin(uint16_t mode = Silent) {
        if (!player->IsLogined()) enterMainCity();
        receive(MSG_RESP_BATTLE_OPERATION{
            .head = {}, .seed = 5, .mode = mode, .target = MSG_RESP_BATTLE_OPERATION::OfBase});
        battle->InitRegionInfo({});
        startBeforeLamp(StateRaid);
    }
    void startBeforeLamp(E_Game_State mode) {
        battle->PushDungeonBuilding({.id = 1, .x = 40, .y = 40, .level = 3, .staticId = Houses::GreatLamp});
        battles->Start(mode);
    }
    void run(int frames) {
        while (frames-- > 0) battle->Run();
    }
    // Returns a figure at this point, where a unit then lands.
    INode* at(engine::Point point) {
        node = NodeManager::GetInstance()->GetNode(ActionPlayer::SoldierFigures + Panhead);
        node->setPosition(point);
        return node.get();
    }
    // Makes an object that is deleted after the test.
    template <class Object>
    Object* make(E_GameObjectType type, uint16_t id) {
        m_made.push_back(GameObjectManager::Instance()->CreateObject(type, id));
        return static_cast<Object*>(m_made.back());
    }
    Soldier* panhead() { return make<Soldier>(ObjectSoldier, Panhead); }
    // The batches of operations that the server has got.
    std::vector<MSG_REQUEST_CLIENT_OPERATION> batches() {
        frame(10);
        std::vector<MSG_REQUEST_CLIENT_OPERATION> found;
        for (const auto& request : server.requests) {
            if (request.id != Requests::SendMoves) continue;
            found.emplace_back();
            std::memcpy(&found.back(), request.bytes.data(),
                        std::min(request.bytes.size(), sizeof found.back()));
        }
        return found;
    }

    SceneBattleProcessor* battle = SceneBattleProcessor::Instance();
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    engine::Ptr<INode> node;

private:
    std::vector<GameObject*> m_made;
};

TEST_F(GameBattleTest, units_have_the_values_of_the_tables) {
    begin();
    const CBaseBuilding& lamp = *battle->region.buildings.at(0);
    constexpr uint8_t level = 4;  // in battles the levels of buildings count from 0, in the tables from 1
    EXPECT_EQ(lamp.maxHp, buildingTables().GetBuildLvlInfo(Houses::GreatLamp, level)->Defense_Hp);
    EXPECT_GT(ParaManager::Instance()->GetAttackRatio(0, 3), 0.9);
    const CBaseSoldier* soldier = battles->AddAttackerSoldier(at(Meadow), panhead());
    ASSERT_TRUE(soldier);
    EXPECT_EQ(soldier->maxHp, soldierTables().GetSoldierLvlInfo(Panhead, soldier->level)->HP);
    EXPECT_EQ(soldier->x, Meadow.x);
    EXPECT_EQ(soldier->target, &lamp);

    // A mode may double a hero's values.
    const Hero& own = *player->GetHeroList().begin()->second;
    constexpr battle::Point beside{Meadow.x, Meadow.y};
    const CBaseSoldier *plain = battles->addAttacker(own, beside),
                       *boosted = battles->addAttacker(own, beside, {.percent = 200});
    EXPECT_EQ(boosted->maxHp, 2 * plain->maxHp);
    EXPECT_EQ(boosted->attack, 2 * plain->attack);
}

TEST_F(GameBattleTest, only_heroes_that_the_server_has_named_may_fight) {
    begin();
    Hero* hero = player->GetHeroList().begin()->second;
    EXPECT_EQ(battles->AddAttackerHero(at(Meadow), hero), nullptr);
    MSG_RESP_BATTLEBASEHERO named{.count = 1};
    named.heroes[0] = uint8_t(hero->GetID());
    receive(named);
    const CBaseSoldier* unit = battles->AddAttackerHero(at(Meadow), hero);
    ASSERT_TRUE(unit);
    EXPECT_EQ(unit->maxHp, hero->GetMaxHP() + hero->GetHpAdd());
    EXPECT_EQ(unit->gameObject, hero);
}

TEST_F(GameBattleTest, operations_are_sent_in_batches_of_sixty_frames) {
    begin(Synchronised);
    constexpr int landing = 5;  // the frame before which the soldiers land
    run(landing);
    battles->AddAttackerSoldier(at(Meadow), panhead());
    battles->AddAttackerSoldier(at({2100, 2500}), panhead());
    run(2 * 60 - landing);
    const auto sent = batches();
    ASSERT_EQ(sent.size(), 2u);
    constexpr size_t empty = offsetof(MSG_REQUEST_CLIENT_OPERATION, operations);
    EXPECT_EQ(sent[0].head.length, empty + 2 * sizeof(ClientOperation));
    EXPECT_EQ(sent[0].frameCount, 60);
    EXPECT_EQ(sent[0].frames[0], 1u << landing);
    EXPECT_EQ(sent[0].operations[0].kind, ClientOperation::SoldierDeployed);
    EXPECT_EQ(sent[0].operations[1].kind, ClientOperation::SoldierDeployed | ClientOperation::LastOfFrame);
    EXPECT_EQ(sent[0].operations[1].x, 2100);
    EXPECT_EQ(sent[1].head.length, empty);
    EXPECT_EQ(sent[1].count, 0);
}

TEST_F(GameBattleTest, a_batch_has_fifty_operations_at_most_and_some_modes_send_none) {
    begin(Synchronised);
    constexpr bool force = true;
    Soldier* soldier = panhead();
    for (int i = 0; i < 51; ++i) battles->AddAttackerSoldier(at(Meadow), soldier);
    EXPECT_EQ(batches().size(), 1u);
    battles->SendRequestOperation(force);
    EXPECT_EQ(batches().size(), 2u);
    battle->EndBattle();
    begin(Silent);
    battles->AddAttackerSoldier(at(Meadow), soldier);
    battles->SendRequestOperation(force);
    EXPECT_EQ(batches().size(), 2u);
}

TEST_F(GameBattleTest, an_attack_without_attackers_ends_after_two_seconds) {
    begin();
    bool ended = false;
    // `begin` leaves the game in the town, so that `finishAttack` of the town's mode is called.
    const OwnRow mode(BattleHub::get().modes, StateMainCity, {.finishAttack = [&] { ended = true; }});
    constexpr bool starts = true;
    constexpr int halfTime = battle::FramesASecond, lastFrame = 2 * battle::FramesASecond - 1;
    battles->InitFinishFlag(starts);
    run(halfTime);
    battles->InitFinishFlag(starts);  // the two seconds don't start again
    run(lastFrame - 1 - halfTime);
    EXPECT_FALSE(ended);
    run(1);
    EXPECT_TRUE(ended);
}

TEST_F(GameBattleTest, waves_enter_in_their_frame_and_the_defence_ends_when_all_are_dead) {
    begin();
    battle->EndBattle();
    std::vector<DefenceWave> waves(2);
    waves[0] = {.frame = 6,
                .soldiers = {{.id = Panhead, .level = 1, .count = 3}},
                .heroes = {{.firstId = 100, .kind = MartaRye, .level = 5, .skillLevel = 1, .count = 2}}};
    waves[1] = {.frame = 12, .soldiers = {{.id = Pebbler, .level = 1, .count = 1}}};
    BattleMode defence = BattleHub::get().mode(StateGuildDefend);
    defence.waves = [&]() -> const std::vector<DefenceWave>& { return waves; };
    const OwnRow mode(BattleHub::get().modes, StateGuildDefend, defence);
    startBeforeLamp(StateGuildDefend);
    run(waves[0].frame - 1);
    const auto& attackers = battle->policy.sides[CampAttacker];
    EXPECT_TRUE(attackers.soldiers.empty());
    run(1);
    EXPECT_EQ(attackers.soldiers.size(), 3u);
    ASSERT_EQ(attackers.heroes.size(), 2u);
    EXPECT_EQ(attackers.heroes[1]->objectId, 101);
    run(waves[1].frame - waves[0].frame);
    EXPECT_EQ(attackers.soldiers.size(), 4u);
    EXPECT_FALSE(battle->IsEnd());
    battle->ClearBattleObject(CampAttacker);
    run(20);
    EXPECT_TRUE(battle->IsEnd());
}

TEST_F(GameBattleTest, the_race_with_the_most_heroes_brings_its_guardian) {
    enterMainCity();
    constexpr int none = -1, lampfolk = 1;
    EXPECT_EQ(GameInstanceManager::GetProtectorRace({}), none);
    // Marta and Fenn belong to the Lampfolk, Bodkin and Burl to the Mossfolk.
    EXPECT_EQ(GameInstanceManager::GetProtectorRace({MartaRye, FennRushlight, OldBodkin}), lampfolk);
    EXPECT_EQ(GameInstanceManager::GetProtectorRace({MartaRye, FennRushlight, OldBodkin, Burl}), none);
}

// This battle is fought on the arena's own map, with the player's own heroes.
TEST_F(GameBattleTest, an_arena_battle_reports_its_winner_and_the_honour) {
    struct Screen : ArenaScreen {
        Screen() { SceneArenaInterface::Instance()->screen = this; }
        ~Screen() override { SceneArenaInterface::Instance()->screen = nullptr; }
        void InitArenaProgressMax(E_Game_Camp_State camp, int32_t hp) override { most[camp] = hp; }
        void SetArenaProgress(E_Game_Camp_State camp, int32_t hp) override { now[camp] = hp; }
        void ArenaBattleEnd(int32_t earned, bool attacker) override { honor = earned, won = attacker; }
        int32_t most[2] = {}, now[2] = {}, honor = 0;
        std::optional<bool> won;
    };
    enterMainCity();
    Screen screen;
    auto* arena = SceneArenaInterface::Instance();
    receive(MSG_RESP_BATTLE_OPERATION{.head = {}, .seed = 9, .target = MSG_RESP_BATTLE_OPERATION::OfArena});
    uint8_t road = 0;
    for (const auto& [id, hero] : player->GetHeroList())
        if (road < 3 && hero->GetLvl() > 1) {
            hero->SetNode(at({2700, float(2400 + 100 * road)}));
            arena->AddAttackerHero(hero->GetNode(), hero, road++);
        }
    ASSERT_EQ(road, 3);
    Hero* rival = make<Hero>(ObjectHero, MartaRye);
    rival->SetLvl(1);
    arena->AddDefenderHero(node.get(), rival, 1);
    EXPECT_TRUE(arena->StartBattle());
    EXPECT_FALSE(arena->StartBattle());
    EXPECT_GT(screen.most[CampAttacker], screen.most[CampDefender]);
    auto* battle = SceneArenaProcessor::Instance();
    while (!battle->IsEnd() && battle->GetCurrFPS() < LongestBattle) battle->Run();
    EXPECT_EQ(screen.won, true);
    EXPECT_EQ(screen.now[CampDefender], 0);
    EXPECT_EQ(screen.honor, 100);
    for (const auto& [id, hero] : player->GetHeroList()) hero->SetNode(nullptr);
}

TEST_F(GameBattleTest, an_attack_ends_by_itself_when_its_last_unit_has_died) {
    begin();
    // The battle screen of a mode
    struct Screen : BattleScreen {
        Screen() { BattleHub::get().screens.push_back(this); }
        ~Screen() override { std::erase(BattleHub::get().screens, this); }
        E_BattleStatus GetStatus() const override { return BattleRuns; }
    } screen;
    player->battleSet = {};
    player->battleSet.soldiers[Panhead] = {.count = 1, .level = 1};
    const int32_t trained = player->GetTrainedSoldiers().begin()->second.at(Panhead);
    CBaseSoldier* last = battles->AddAttackerSoldier(at(Meadow), panhead());
    last->hp = 0;
    battle->magic.AffectObjectLoss(*last);
    EXPECT_EQ(player->GetTrainedSoldiers().begin()->second.at(Panhead), trained - 1);
    run(2 * battle::FramesASecond);
    frame(10);
    EXPECT_EQ(server.count(Requests::ReportLosses), 1);
    EXPECT_EQ(server.count(Requests::FinishBattle), 1);
}

TEST_F(GameBattleTest, a_video_from_the_mail_is_played_on_the_map) {
    enterMainCity();
    constexpr uint16_t lamp = 51, raider = 52, post = 53;
    constexpr uint8_t skin = 2;
    constexpr uint8_t stops = video::Stop | video::ClearPath;
    video::Video video{.head = {.kind = video::Head::OfRaid}, .foot = {.frames = 40}};
    video.frames[0].inits = {{.id = lamp,
                              .level = 4,
                              .typeAndCamp = video::Init::unitOf(UnitType::Building, CampDefender),
                              .staticId = Houses::GreatLamp,
                              .x = 40,
                              .y = 40,
                              .maxHp = 500},
                             {.id = post,
                              .heroId = MartaRye,
                              .level = 1,
                              .typeAndCamp = video::Init::unitOf(UnitType::Building, CampDefender),
                              .skin = skin,
                              .staticId = Houses::CarvedPost,
                              .x = 60,
                              .y = 60,
                              .maxHp = 500,
                              .value = MartaRye},
                             {.id = raider,
                              .heroId = 7,
                              .facing = 2,
                              .level = 3,
                              .typeAndCamp = video::Init::unitOf(UnitType::Hero, CampAttacker),
                              .heroFlags = video::Init::SoulArms | video::Init::Fate20,
                              .staticId = MartaRye,
                              .x = 4000,
                              .y = 2500,
                              .maxHp = 900}};
    video.frames[5].commands = {{.unit = raider, .flags = stops, .data = {30, 30, 38, 38}}};
    video.frames[20].sections = {{.unit = raider,
                                  .target = lamp,
                                  .result = AttackHit,
                                  .flags = stops,
                                  .x = 40,
                                  .y = 40,
                                  .damage = 500}};
    std::optional<ReplayResult> told;
    VideoFileManager* files = VideoFileManager::Instance();
    const OwnRow back(files->ReplayBack, VideoOfRacing, [&](ReplayResult result) { told = result; });
    GameBattlePlayer* replay = GameBattlePlayer::Instance();
    ASSERT_TRUE(replay->Play(std::move(video)));
    EXPECT_EQ(game->GetState(), StateRaidReplay);
    replay->GameVideoPlay();
    const CBaseObject* hero = replay->unit(raider);
    ASSERT_TRUE(hero && hero->gameObject && hero->gameObject->GetNode());
    const auto& figure = static_cast<const Hero&>(*hero->gameObject);
    EXPECT_TRUE(figure.IsEquipSoulArms());  // his health bar shows his soul arms and the level of his fate
    EXPECT_EQ(figure.GetFateLvl(), 20);
    EXPECT_TRUE(replay->unit(lamp)->gameObject->GetNode());
    const auto& carved = static_cast<const Building&>(*replay->unit(post)->gameObject);
    EXPECT_EQ(carved.GetStored(), MartaRye);  // the hero who comes out of the post
    EXPECT_EQ(carved.GetSkinMarkID(), skin);
    EXPECT_TRUE(until([&] { return told == ReplayEnded; }));
    EXPECT_FALSE(replay->GetVideoPlaying());
}

TEST_F(GameBattleTest, a_damaged_video_is_deleted_so_that_it_can_be_downloaded_again) {
    enterMainCity();
    VideoFileManager* files = VideoFileManager::Instance();
    std::optional<ReplayResult> told;
    const OwnRow back(files->ReplayBack, VideoOfRacing, [&](ReplayResult result) { told = result; });
    clientConfig().videoPull = server.httpAddress();
    const std::string damaged = engine::writablePath() + "DOWN/5";
    engine::makeFolder(engine::writablePath() + "DOWN/");
    ASSERT_TRUE(engine::writeFile(damaged, "not a video"));
    EXPECT_FALSE(files->RequestDownload(5, VideoOfRacing));
    EXPECT_EQ(told, NoReplay);
    EXPECT_LT(engine::fileSize(damaged), 0);
}

// --- Attackers that the server sends

TEST_F(GameBattleTest, attackers_enter_when_the_last_message_about_them_has_arrived) {
    begin();
    battle->EndBattle();
    game->SetGameState(StateDefence);
    startBeforeLamp(StateDefence);
    constexpr uint8_t marta = 9, last = 0;  // a hero's id, and the value of `more` in the last message
    const MSG_RESP_INSTANCE_HERO first{
        .count = 1, .entries = {{.kind = MartaRye, .skillLevel = 1, .level = 5, .id = marta}}};
    const MSG_RESP_INSTANCE_SOLDIER soldiers{
        .wave = 1, .more = last, .count = 1, .entries = {{.kind = Panhead, .level = 2, .count = 3}}};
    const auto& attackers = battle->policy.sides[CampAttacker];
    receive(first);
    receive(MSG_RESP_INSTANCE_PET{.count = 1,
                                  .entries = {{.skillLevel = 1, .kind = Snail, .level = 3, .owner = marta}}});
    // A damaged message: it claims more heroes than it can hold.
    receive(
        MSG_RESP_INSTANCE_HERO{.wave = 1,
                               .continues = 1,
                               .count = 200,
                               .entries = {{.kind = FennRushlight, .skillLevel = 1, .level = 5, .id = 8}}});
    EXPECT_TRUE(attackers.heroes.empty());
    receive(soldiers);
    EXPECT_EQ(attackers.soldiers.size(), 3u);
    ASSERT_GE(attackers.heroes.size(), 2u);
    ASSERT_TRUE(attackers.heroes[0]->bound);
    EXPECT_EQ(attackers.heroes[0]->bound->staticId, Snail);
    EXPECT_EQ(attackers.heroes[0]->bound->level, 3);
    EXPECT_EQ(attackers.heroes[0]->ownerId, SceneBattleInterface::NoOwner);

    // In the town these messages are ignored.
    game->SetGameState(StateMainCity);
    receive(first);
    receive(soldiers);
    EXPECT_TRUE(attackers.soldiers.empty());
}

TEST_F(GameBattleTest, the_player_may_be_on_either_side_of_a_championship) {
    enterMainCity();
    MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_MATCHING match{.head = {}, .seed = 3, .map = Maps::FairRing};
    match.first.userId = SceneBattleInterface::NoOwner, match.second.userId = player->GetUserId();
    for (auto* side : {&match.first, &match.second}) {
        side->count = 2;
        for (uint8_t i = 0; i < 2; ++i)
            side->heroes[i] = {
                .level = 9, .cell = i, .kind = MartaRye, .id = uint8_t(i + 1), .skillLevel = 1};
    }
    receive(match);
    EXPECT_EQ(game->GetState(), StateChampionship);
    BattleWatchPlayer* watch = GetBattleWatchPlayer();
    EXPECT_FALSE(watch->IsLeftAttack());
    // The result is 1 for the camps 0 and 1, but also for negative numbers.
    EXPECT_EQ(watch->GetWaitingEnterHeroCount(-1), 1);
    EXPECT_EQ(watch->GetWaitingEnterHeroCount(2), 0);
    // The screen sends the heroes into the battle, one side after the other.
    ASSERT_TRUE(until([&] { return battle->region.heroes.size() == 4; }));
    EXPECT_EQ(battle->region.heroes[0]->ownerId, player->GetUserId());
    EXPECT_EQ(battle->region.heroes[2]->camp, CampAttacker);
    EXPECT_EQ(battle->region.heroes[2]->ownerId, SceneBattleInterface::NoOwner);
    battles->Start(StateChampionship);
    while (!battle->IsEnd() && battle->GetCurrFPS() < LongestBattle) battle->Run();
    EXPECT_TRUE(battle->IsEnd());
    watch->ResetAll();
    EXPECT_EQ(watch->GetWaitingEnterHeroCount(0), 1);
    Screens::close("HeroChampionshipBattleFrame", false);
    game->SetGameState(StateMainCity);
    EXPECT_EQ(watch->GetWaitingEnterHeroCount(0), 0);
}

TEST_F(GameBattleTest, a_duel_is_fought_with_a_copy_of_the_players_hero) {
    begin();
    battle->EndBattle();
    Hero* own = player->GetHeroList().begin()->second;
    MSG_RESP_FLAME_DEFEND flame{
        .ownHero = own->GetID(), .enemyHero = 4, .kind = MartaRye, .level = 7, .pet = Snail};
    const CBaseSoldier* enemy = SceneBattleBridge::Instance()->PushFlameGrabHero(flame);
    const CBaseSoldier* mine = SceneBattleBridge::Instance()->PushFlameSelfHero(flame);
    ASSERT_TRUE(enemy && mine);
    EXPECT_TRUE(enemy->bound);
    EXPECT_NE(mine->gameObject, own);
    EXPECT_EQ(mine->staticId, own->GetBaseID());
    flame.ownHero = 250;  // the player has no such hero
    EXPECT_EQ(SceneBattleBridge::Instance()->PushFlameSelfHero(flame), nullptr);
}

TEST_F(GameBattleTest, a_battle_without_a_screen_deletes_all_its_units) {
    enterMainCity();
    const auto side = [](uint32_t level, uint16_t x) {
        return [=](const SceneStage&) {
            return std::vector{HeroSpec{.kind = MartaRye,
                                        .id = 1,
                                        .level = level,
                                        .x = x,
                                        .y = 2500,
                                        .pet = {.kind = Snail, .id = 2}}};
        };
    };
    const sample::UnseenFight fight{.mode = StateTerritoryWatch,
                                    .seed = 5,
                                    .seconds = 120,
                                    .attackers = side(50, 2000),
                                    .defenders = side(1, 2400)};
    const size_t objects = GameObjectManager::Instance()->GetObjectCout();
    EXPECT_GT(fight.play().winner, 0);
    EXPECT_EQ(GameObjectManager::Instance()->GetObjectCout(), objects);
}
