// A battle of two teammates: two games and the server compute the same rounds with the same hits.
#include <fcntl.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include <fstream>
#include <set>

#include "Classes/Auth/VekUms.h"
#include "Classes/Battle/CoopField.h"
#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Battle/kernel/SceneBattleProcessor.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Coop/CoopBattle.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Logic/TeamRooms/TeamRooms.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Coop/InviteMultiPveFrame.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Coop/MultiPveBattleFrame.h"
#include "Classes/UI/Coop/MultiPveReportFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Time.h"
#include "server/Coop.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "tests/support/GameTest.h"
#include "tests/support/Requests.h"

namespace {

// Ids of messages that have no content.
enum : uint16_t { RoomIsLeft = 4105, RoundStarts = 4111, InfoIsComplete = 4132 };

struct CoopTest : GameTest {
    ~CoopTest() override {
        for (BaseFrame* screen :
             std::initializer_list<BaseFrame*>{report, MultiPveBattleFrame::Instance(), room, mode})
            screen->Close();
        if (game->GetState() == StateCoopRoom) GameStateMgr::Instance()->PopGameState(StateCoopRoom);
    }
    void chooseHeroes(size_t count) {
        HeroIds& heroes = UserLocalData::Instance()->heroes(LocalCoop);
        heroes.clear();
        for (auto [id, hero] : player->GetHeroList())
            if (heroes.size() < count && !hero->GetHeroInfo()->UnFight) heroes.push_back(int32_t(id));
    }
    // Enters a battle with any free player.
    void joinOne() {
        tap(mode, "CanvsMain.CanvasPageReward.CanvasAutoMatch");
        ASSERT_TRUE(until([&] { return game->GetState() == StateCoopRoom; }));
    }
    // Returns the values of heroes that matter in a battle, with the kinds of their pets.
    template <class Heroes>
    static auto strengthOf(const Heroes& heroes) {
        std::multiset<std::tuple<int, int, int, int, int, int, int>> all;
        for (const Hero* hero : heroes)
            all.insert({hero->GetBaseID(), hero->GetMaxHP(), hero->GetAttack(), hero->GetSkillLvlAll(),
                        hero->GetSoulArmsId(), hero->hallow,
                        hero->companion ? hero->companion->GetBaseID() : 0});
        return all;
    }
    size_t lengthOf(uint16_t id) {
        for (const auto& request : server.requests)
            if (request.id == id) return request.bytes.size();
        return 0;
    }
    // Called in each frame: sends a hero every 40 frames. Fails if the game is ahead of the last frame that
    // the server has released.
    void fight() {
        constexpr int pause = 40;  // frames
        const SceneBattleProcessor* kernel = SceneBattleProcessor::Instance();
        EXPECT_LE(battle->serverEnded() || battle->roundEnded() ? 0 : kernel->GetCurrFPS(),
                  std::max(battle->releasedFrame(), 0));
        if (!battle->mayPlace() || ++m_waited % pause) return;
        battle::Point at = kernel->region.stage.GetMapPositionByCell(10 + m_waited / pause % 10 * 5, 5, true);
        MultiPveBattleFrame::Instance()->Deploy(at);
    }

    MultiBattleFrame* mode = MultiBattleFrame::Instance();
    InviteMultiPveFrame* room = InviteMultiPveFrame::Instance();
    MultiPveReportFrame* report = MultiPveReportFrame::Instance();
    CoopBattle* battle = CoopBattle::Instance();

private:
    int m_waited = 0;
};

using Checksums = std::map<int, CoopField::Checksums>;

std::string written(const Checksums& seen) {
    std::ostringstream text;
    for (const auto& [round, frames] : seen) {
        text << round << ' ' << frames.size();
        for (uint64_t frame : frames) text << ' ' << frame;
        text << '\n';
    }
    return text.str();
}
Checksums readSights(const std::string& file) {
    Checksums seen;
    std::ifstream in(file);
    for (size_t round, count; in >> round >> count;) {
        auto& frames = seen[int(round)];
        frames.resize(count);
        for (uint64_t& frame : frames) in >> frame;
    }
    return seen;
}

// Compares the checksums of all frames up to the end of each round on the server.
void expectSame(const Checksums& theirs, const Checksums& servers) {
    ASSERT_FALSE(servers.empty());
    for (const auto& [round, frames] : servers) {
        const CoopField::Checksums& seen = theirs.contains(round) ? theirs.at(round) : CoopField::Checksums();
        ASSERT_GE(seen.size(), frames.size()) << "round " << round;
        const auto differs = std::mismatch(frames.begin(), frames.end(), seen.begin()).first;
        EXPECT_EQ(differs, frames.end()) << "round " << round << ", frame " << differs - frames.begin();
    }
}

// The second device is a process of its own. It runs one frame for each byte that it receives, and returns
// the byte.
constexpr char Handover[] = "COOP_SECOND_DEVICE";

struct CoopPartner : CoopTest {
    CoopPartner() {
        const char* given = getenv(Handover);
        if (!given) return;
        std::istringstream(given) >> line >> serverAddress >> file;
        device.name = "another device";
        VekUms::Instance().addresses = {serverAddress};
        configure({serverAddress});
    }
    // Runs a frame. Returns false once the first device has closed the connection.
    bool next() {
        char byte;
        if (read(line, &byte, 1) != 1) return false;
        frame();
        return write(line, &byte, 1) == 1;
    }
    int line = -1;
    std::string file;
};

class SecondDevice {
public:
    explicit SecondDevice(const std::string& serverAddress) {
        int ends[2];
        socketpair(AF_UNIX, SOCK_STREAM, 0, ends);
        fcntl(ends[0], F_SETFD, FD_CLOEXEC);
        m_line = ends[0];
        const std::string given = std::to_string(ends[1]) + ' ' + serverAddress + ' ' + m_file;
        setenv(Handover, given.c_str(), 1);
        // The second process runs only its own test, even if this one was started as a part of several.
        for (const char* share : {"GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX"}) unsetenv(share);
        const char* arguments[] = {"second-device", "--gtest_also_run_disabled_tests",
                                   "--gtest_filter=CoopPartner.*", nullptr};
        posix_spawn(&m_process, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ);
        unsetenv(Handover);
        close(ends[1]);
    }
    ~SecondDevice() { finish(); }
    void frame() {
        char byte = 0;
        ASSERT_TRUE(write(m_line, &byte, 1) == 1 && read(m_line, &byte, 1) == 1)
            << "the second device is gone";
    }
    Checksums finish() {
        if (m_line < 0) return {};
        close(std::exchange(m_line, -1));
        int status = 0;
        waitpid(m_process, &status, 0);
        EXPECT_EQ(status, 0);
        return readSights(m_file);
    }

private:
    const std::string m_file = testing::TempDir() + "second-device";
    pid_t m_process = 0;
    int m_line = -1;
};

}  // namespace

TEST_F(CoopPartner, DISABLED_plays_along) {
    ASSERT_GE(line, 0) << "two_games_and_the_server_see_the_same_hits_on_any_connection starts it";
    login();
    bool says = false;
    while (next()) {
        // During a change of the game state rooms can't be opened.
        if (!invitations->coop().empty() && isWhereRoomsOpen() && !room->IsShow()) {
            chooseHeroes(CoopTeam::Heroes);
            mode->join(invitations->coop().front().id);
        }
        if (room->IsShow() && !std::exchange(says, true)) tap(room, "CanvasRight.StartCanvas");
        if (game->GetState() == StateCoopRoom) fight();
    }
    std::ofstream(file) << written(battle->field().checksums());
}

TEST_F(CoopTest, an_invitation_is_marked_on_the_page_of_team_battles) {
    enterMainCity();
    mode->Show(MultiBattleFrame::FromElsewhere);
    const auto* sign = control<D_Control>(mode, "RoomCanvas");
    EXPECT_FALSE(sign->isVisible());
    receive(CoopInvitation{.id = 7});
    EXPECT_TRUE(sign->IsVisibleEx());
    // After accepting, the player sees who has invited him.
    CoopInvitation friendly{};
    friendly.id = 8, friendly.inviter = sample::Pim;
    receive(friendly);
    room->AccepteInvite(8);
    EXPECT_EQ(mode->GetOtherPlayerInfo().userId, sample::Pim);
    mode->SetOtherPlayerInfo({});
    tap(mode, "RoomCanvas");
    ASSERT_TRUE(until([] { return Screens::isShown("InvitationNotifysFrame"); }));
    BaseFrame* asked = Screens::get("InvitationNotifysFrame");
    auto* list = control<D_ListBox>(asked, "CanvasInvitation.InvitationListBox");
    for (int i = list->Count(); i-- > 0 && !invitations->coop().empty();)
        tap(list->Data(i)->Find("ItemCanvas.NoCanvs"));
    EXPECT_TRUE(invitations->coop().empty());
    asked->Close(false);
    frame(30);  // otherwise the next tap at the same place counts as a double tap
}

TEST_F(CoopTest, a_team_battle_needs_enough_heroes) {
    enterMainCity();
    mode->Show(MultiBattleFrame::FromElsewhere);
    chooseHeroes(1);
    tap(mode, "CanvsMain.CanvasPageReward.CanvasTeamMode");
    EXPECT_TRUE(until([&] { return alert() == AlertNoCoopTeam; }));
    EXPECT_EQ(server.count(Requests::OpenCoopRoom), 0);
}

TEST_F(CoopTest, closing_the_window_cancels_the_search_for_a_teammate) {
    enterMainCity();
    server.answer(Requests::JoinCoop, [](const auto&) {});
    chooseHeroes(CoopTeam::Heroes);
    mode->Show(MultiBattleFrame::FromElsewhere);
    tap(mode, "CanvsMain.CanvasPageReward.CanvasAutoMatch");
    ASSERT_TRUE(until([&] { return server.count(Requests::JoinCoop) == 1; }));
    tap(mode, "CloseImg");
    MSG_RESP_MPVE_JOIN found{};
    found.user = player->GetUserId();
    found.room = 7;
    receive(found);
    receive(MsgHead{sizeof(MsgHead), RoundStarts});
    EXPECT_FALSE(InterludeFrame::Instance()->IsShow());
    EXPECT_TRUE(until([&] { return server.count(Requests::LeaveCoop) == 1; }));
}

TEST_F(CoopTest, two_games_and_the_server_see_the_same_hits_on_any_connection) {
    enterMainCity();
    RequestProtectorActivate(1);  // a guardian joins the battle
    SecondDevice second(serverAddress);
    beside = [&] { second.frame(); };
    chooseHeroes(CoopTeam::Heroes);
    mode->Show(MultiBattleFrame::FromElsewhere);
    tap(mode, "CanvsMain.CanvasPageReward.CanvasTeamMode");
    ASSERT_TRUE(until([&] { return room->IsShow(); }));
    EXPECT_EQ(lengthOf(Requests::OpenCoopRoom), 40u);
    // Repeats the invitation, since the servers refuse it as long as the second game isn't online.
    ASSERT_TRUE(until([&, waits = 0]() mutable {
        usleep(1'000);
        if (++waits % 100 == 0) MultiPve_RequestInviteFriend(mode->room(), sample::Pim, 0, false);
        return room->mayStart();
    }));
    tap(room, "CanvasRight.StartCanvas");
    ASSERT_TRUE(until([&] { return game->GetState() == StateCoopRoom; }));

    const auto fightUntil = [&](auto condition) {
        return until([&] {
            fight();
            return condition() || battle->serverEnded();
        });
    };
    const auto decided = [&](size_t round) {
        return fightUntil([&] { return sample::coopChecksums(server.account()).size() >= round; });
    };
    // The teammate receives each frame 200 frames late. In the second round he receives nothing for three
    // seconds, then his connection is cut.
    SampleServer::Link& link = server.links[sample::Pim];
    link = {.delay = 6'667, .jitter = 400};
    ASSERT_TRUE(decided(1));
    constexpr int wellInto = 300;
    ASSERT_TRUE(fightUntil([&] { return battle->round() == 2 && battle->releasedFrame() > wellInto; }));
    link = {.jitter = 100, .pausedUntil = sample::now() + 3'000};
    ASSERT_TRUE(fightUntil([&] { return sample::now() > link.pausedUntil; }));
    link.cut = true;
    ASSERT_TRUE(decided(2));
    EXPECT_EQ(lengthOf(Requests::PlaceInCoop), 56u);
    EXPECT_GT(server.count(Requests::Resume), 0);

    // Plays all rounds to the report. The first card there is free.
    for (size_t round = 3; !battle->serverEnded(); ++round) ASSERT_TRUE(decided(round));
    ASSERT_TRUE(until([&] {
        fight();
        return report->IsShow();
    }));
    frame(300);  // until the slower game has reached the end, too
    const Checksums servers = sample::coopChecksums(server.account());
    EXPECT_GE(servers.size(), 3u);
    expectSame(battle->field().checksums(), servers);
    expectSame(second.finish(), servers);
    beside = nullptr;
    ASSERT_EQ(battle->rewards().size(), 6u);
    const auto* card = control<D_Control>(report, "RewardCanvas.CanvasItem_3");
    ASSERT_TRUE(until([&] { return card->IsVisibleEx() && isShown(report, "ExitBtn"); }));
    // If no answer arrives, the player can turn the card again.
    server.answer(Requests::TurnCoopCard, [this](const SampleServer::Request& asked) {
        if (server.count(Requests::TurnCoopCard) > 1)
            sample::answerRequest(
                server.account(),
                Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()), asked.bytes.size()}));
    });
    tap(report, "RewardCanvas.CanvasItem_3");
    ASSERT_TRUE(until([&] { return server.count(Requests::TurnCoopCard) == 1; }));
    RequestLock::advance(16);
    engine::Time::step(6'000);
    tap(report, "RewardCanvas.CanvasItem_3");
    EXPECT_TRUE(until([&] {
        return server.count(Requests::TurnCoopCard) == 2 && isShown(report, "RewardCanvas.CanvasItem_3.Face");
    }));

    // Both return to their room, where neither is ready yet.
    EXPECT_TRUE(room->mayStart());
    server.answer(Requests::RepeatCoop, [this](const SampleServer::Request& asked) {
        for (int i = 0; i < 2; ++i)
            sample::answerRequest(
                server.account(),
                Message({reinterpret_cast<const uint8_t*>(asked.bytes.data()), asked.bytes.size()}));
    });
    tap(report, "ExitBtn");
    EXPECT_TRUE(until([&] { return room->IsShow(); }));
    EXPECT_FALSE(room->mayStart());
    EXPECT_EQ(lengthOf(Requests::RepeatCoop), 56u);
    EXPECT_EQ(game->GetState(), StateMainCity);
    EXPECT_EQ(mode->GetOtherPlayerInfo().userId, sample::Pim);
    Stage::Instance()->keyBackClicked();
    EXPECT_FALSE(room->IsShow());
}

TEST_F(CoopTest, a_player_can_leave_if_his_teammate_never_arrives) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    server.answer(Requests::JoinCoop, [](const auto&) {});
    mode->Show(MultiBattleFrame::FromElsewhere);
    tap(mode, "CanvsMain.CanvasPageReward.CanvasAutoMatch");
    ASSERT_TRUE(until([&] { return server.count(Requests::JoinCoop) == 1; }));
    MSG_RESP_MPVE_JOIN found{};
    found.user = player->GetUserId();
    found.room = 7;
    receive(found);
    InterludeFrame* interlude = InterludeFrame::Instance();
    const D_Control* door = interlude->get("CanvasMultiPveBack");
    seconds(1);
    EXPECT_TRUE(door->IsVisibleEx());
    receive(MsgHead{sizeof(MsgHead), RoundStarts});
    receive(MSG_RESP_MPVE_HERO{});  // the heroes of both players; then no more messages arrive
    seconds(1);
    EXPECT_FALSE(door->isVisible());
    interlude->Update(31);
    ASSERT_TRUE(door->IsVisibleEx());
    tap(interlude, "CanvasMultiPveBack");
    ASSERT_TRUE(until([&] { return server.count(Requests::LeaveCoop) == 1; }));
    receive(MsgHead{sizeof(MsgHead), RoomIsLeft});
    seconds(1);
    EXPECT_FALSE(interlude->IsShow());
    EXPECT_EQ(mode->room(), 0);
}

TEST_F(CoopTest, every_won_round_is_announced) {
    enterMainCity();
    auto* fight = MultiPveBattleFrame::Instance();
    fight->Show();
    auto* words = control<D_Label>(fight, "CanvasPass.Label");
    for (int round : {1, 2}) {
        fight->ShowMultiPvePassClew(round);
        frame(30);
        EXPECT_EQ(dynamic_cast<engine::ColorCarrier*>(words->children().back())->getOpacity(), 255) << round;
        frame(120);  // until the text has faded
    }
}

TEST_F(CoopTest, all_rewards_of_the_chests_are_valid) {
    for (bool golden : {false, true})
        for (const T_MultiPveReward& offer : teamTables().multiPveRewards(golden)) {
            EXPECT_EQ(offer.kind == RewardItem, offer.id > 0) << offer.kind;
            EXPECT_GT(offer.amount, 0);
        }
}

TEST_F(CoopTest, a_taken_golden_chest_is_counted_at_once) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    mode->Show(MultiBattleFrame::FromElsewhere);
    const int before = mode->chests();
    ASSERT_GE(before, 0);
    joinOne();
    MSG_RESP_MPVE_REWARD_LIST prizes{};
    prizes.count = 1;
    receive(prizes);
    tap(MultiPveBattleFrame::Instance(), "BtnEndBattle");
    ASSERT_TRUE(until([&] { return report->IsShow() && isShown(report, "ExitBtn"); }));
    tap(report, "ExitBtn");
    ASSERT_TRUE(until([&] { return mode->IsShow(); }));
    const int most = teamTables().multiPveGoldChest();
    EXPECT_EQ(textOf(mode, "CanvsMain.CanvasPageReward.BoxNumLabel"),
              "( " + std::to_string(most - before - 1) + "/" + std::to_string(most) + " )");
}

TEST_F(CoopTest, leaving_a_won_battle_needs_a_confirmation) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    mode->Show(MultiBattleFrame::FromElsewhere);
    joinOne();
    MSG_RESP_MPVE_BATTLE_END won{};
    won.rounds = 1;
    receive(won);
    tap(MultiPveBattleFrame::Instance(), "BtnEndBattle");
    EXPECT_EQ(server.count(Requests::LeaveCoop), 0);
    tap(AlertFrame::Instance(), "CanvasMain.SubMitCanvas");
    EXPECT_TRUE(until([&] { return server.count(Requests::LeaveCoop) == 1; }));
    ASSERT_TRUE(until([&] { return report->IsShow(); }));

    // Messages of the next round that arrive after the exit are ignored.
    tap(report, "ExitBtn");
    ASSERT_TRUE(until([&] { return game->GetState() == StateMainCity; }));
    receive(MsgHead{sizeof(MsgHead), InfoIsComplete});
    receive(MSG_RESP_MPVE_STEP_NEXT{.frame = 10});
    frame(5);
    EXPECT_EQ(game->GetState(), StateMainCity);

    // The next battle forgets the dead as early as the servers do.
    EXPECT_EQ(SceneBattleProcessor::Instance()->policy.recycleFrames, SceneBattlePolicy::UsualRecycleFrames);
}

TEST_F(CoopTest, a_lagging_game_plays_the_remaining_frames_before_the_battle_ends) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    mode->Show(MultiBattleFrame::FromElsewhere);
    joinOne();
    server.links[player->GetUserId()].pausedUntil = sample::now() + 1e9;
    const SceneBattleProcessor* kernel = SceneBattleProcessor::Instance();
    MSG_RESP_MPVE_PLACE_OBJECT coming{};
    coming.count = 1;
    coming.places[0].frame = uint16_t(kernel->GetCurrFPS() + 60);
    coming.places[0].user = player->GetUserId();
    coming.places[0].object = uint16_t(battle->ownHeroes().front()->GetID());
    coming.places[0].x = coming.places[0].y = 2'000;
    coming.places[0].kind = BattleOperationPlace::Hero;
    receive(coming);
    MSG_RESP_MPVE_STEP_NEXT released{};
    released.frame = uint16_t(kernel->GetCurrFPS() + 600);
    receive(released);
    MSG_RESP_MPVE_BATTLE_END end{};
    end.kind = end.Lost;
    receive(end);
    EXPECT_TRUE(until([&] { return kernel->policy.GetObjectNum(CampAttacker) > 0; }));
    server.links.clear();
}

TEST_F(CoopTest, heroes_keep_their_hp_from_the_previous_round) {
    struct : CoopUnits {
        Hero* make(const HeroSpec& spec) override { return hero = spec.make(); }
        Hero* hero = nullptr;
    } stage;
    struct : BattleView {
        void on(const battle::HealthChanges& e) override { hp = e.unit.hp; }
        int64_t hp = 0;
    } seen;
    AStarWalk walk;
    SceneBattleProcessor kernel{gameTables(), walk};
    SceneBattleInterface sides{kernel};
    CoopField round{kernel, sides, stage};
    round.begin({}, true);
    kernel.StartBattle(StateCoopRoom);
    kernel.views.add(&seen);
    CoopTeams teams;
    teams.heroes.push_back({.owner = 1, .id = 1, .kind = MartaRye, .level = 20});
    BattleOperationPlace place{};
    place.user = 1;
    place.hp = 5;
    place.object = 1;
    place.x = place.y = 2'000;
    place.kind = BattleOperationPlace::Hero;
    round.apply(place, teams);
    EXPECT_EQ(seen.hp, 5);
    kernel.EndBattle();
    GameObjectManager::Instance()->DestoryObject(stage.hero);
}

TEST_F(CoopTest, heroes_are_as_strong_in_team_battles_as_at_home) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    std::vector<const Hero*> team;
    for (int32_t id : UserLocalData::Instance()->heroes(LocalCoop))
        team.push_back(player->GetHeroById(uint32_t(id)));
    const auto awake = std::ranges::find_if(team, [](const Hero* hero) {
        return hero->GetHeroInfo()->Awake &&
               Player_SoulArms::Instance()->GetSoulArmsForHero(hero->GetHeroInfo());
    });
    ASSERT_NE(awake, team.end());
    const Hero& heir = **awake;
    RequestActivateSoulArms(Player_SoulArms::Instance()->GetSoulArmsForHero(heir.GetHeroInfo())->ID);
    RequestPetPossessionHero(player->GetPetList().begin()->first, uint8_t(heir.GetID()));
    RequestProtectorActivate(1);
    ASSERT_TRUE(until([&] { return heir.companion && heir.IsEquipSoulArms(); }));

    mode->Show(MultiBattleFrame::FromElsewhere);
    joinOne();
    EXPECT_EQ(strengthOf(battle->ownHeroes()), strengthOf(team));
}

TEST_F(CoopTest, the_chosen_spell_is_taken_into_battle) {
    enterMainCity();
    chooseHeroes(CoopTeam::Heroes);
    const std::string page = "CanvsMain.CanvasPageReward.";
    const auto spell = [this](uint16_t request, size_t at) {
        for (const auto& sent : server.requests)
            if (sent.id == request) return sent.bytes[at] | sent.bytes[at + 1] << 8;
        return -1;
    };
    mode->Show(MultiBattleFrame::FromElsewhere);
    tap(mode, page + "FromationBtn");
    tap(mode, "CanvasTab_Magic");
    auto* spells = control<D_ListBox>(mode, "CanvsMain.CanvasPageMagic.ListBoxMagicInfo");
    const auto offers = teamTables().GetMultiPveMagicIds();
    ASSERT_EQ(spells->Count(), int(offers.size()));
    const int last = 1, chosen = offers.at(last).MagicID;  // Firecracker
    ASSERT_NE(MultiBattleFrame::team().spell, chosen);
    tap(spells->Data(last)->Find("CanvasItem"));
    tap(mode, "BackImg");

    tap(mode, page + "CanvasTeamMode");
    ASSERT_TRUE(until([&] { return room->IsShow(); }));
    EXPECT_EQ(spell(Requests::OpenCoopRoom, 16), chosen);
    tap(room, "BackImg");
    ASSERT_TRUE(until([&] { return mode->IsShow(); }));
    tap(mode, page + "CanvasAutoMatch");
    EXPECT_TRUE(until([&] { return server.count(Requests::JoinCoop) == 1; }));
    EXPECT_EQ(spell(Requests::JoinCoop, 12), chosen);
    auto* fight = MultiPveBattleFrame::Instance();
    ASSERT_TRUE(until([&] { return battle->releasedFrame() > 0 && fight->IsShow(); }));

    // A spell that lands outside of the map isn't sent.
    tap(fight, "MagicIcon");
    battle::Point beside{-4000, -4000};
    fight->Deploy(beside);
    frame(5);
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"),
              GetTextInfo(34058));  // "Nobody can land here. …"
    EXPECT_EQ(server.count(Requests::PlaceInCoop), 0);
    // On the map it hits the guard.
    const CBaseSoldier& guard = *SceneBattleProcessor::Instance()->region.heroes.at(0);
    const int32_t before = guard.hp;
    battle::Point there{float(guard.x), float(guard.y)};
    fight->Deploy(there);
    EXPECT_TRUE(until([&] { return server.count(Requests::PlaceInCoop) == 1; }));
    frame(30);
    EXPECT_LT(guard.hp, before);
}
