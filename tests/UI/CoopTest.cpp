// Battles of two teammates: the screens before, during and after one, and how strong the heroes are.
#include "tests/UI/CoopTest.h"

#include <set>

#include "Classes/Battle/CoopField.h"
#include "Classes/Battle/GameBattles.h"
#include "Classes/Battle/kernel/AStarWalk.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Coop/CoopLineup.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr int32_t SomeRoom = 7;

// The player searches for a teammate, and the server doesn't answer by itself.
struct CoopSearchTest : CoopTest {
    void search() {
        server.answer(Requests::JoinCoop, [](const auto&) {});
        openMode();
        tap(mode, SearchButton);
        ASSERT_TRUE(until([&] { return server.count(Requests::JoinCoop) == 1; }));
    }
    void findTeammate() { receive(MSG_RESP_MPVE_JOIN{.user = player->GetUserId(), .room = SomeRoom}); }
};

struct CoopSpellTest : CoopTest {
    // Chooses the spell on the screen of the mode, and returns to its first page.
    void chooseFirecracker() {
        tap(mode, "CanvsMain.CanvasPageReward.FromationBtn");
        tap(mode, "CanvasTab_Magic");
        auto* spells = control<D_ListBox>(mode, "CanvsMain.CanvasPageMagic.ListBoxMagicInfo");
        const auto offers = teamTables().GetMultiPveMagicIds();
        ASSERT_EQ(spells->Count(), int(offers.size()));
        constexpr int second = 1;
        ASSERT_EQ(offers.at(second).MagicID, Firecracker);
        tap(spells->Data(second)->Find("CanvasItem"));
        tap(mode, "BackImg");
    }
};

// Returns the values of heroes that matter in a battle, with the kinds of their pets.
template <class Heroes>
auto strengthOf(const Heroes& heroes) {
    std::multiset<std::tuple<int, int, int, int, int, int, int>> all;
    for (const Hero* hero : heroes)
        all.insert({hero->GetBaseID(), hero->GetMaxHP(), hero->GetAttack(), hero->GetSkillLvlAll(),
                    hero->GetSoulArmsId(), hero->hallow, hero->companion ? hero->companion->GetBaseID() : 0});
    return all;
}

}  // namespace

// --- Before a battle

TEST_F(CoopTest, an_invitation_is_marked_on_the_page_of_team_battles) {
    enterMainCity();
    mode->Show(MultiBattleFrame::FromElsewhere);
    const auto* sign = control<D_Control>(mode, "RoomCanvas");
    EXPECT_FALSE(sign->isVisible());
    receive(CoopInvitation{.id = SomeRoom});
    EXPECT_TRUE(sign->IsVisibleEx());
    // After accepting, the player sees who has invited him.
    constexpr int32_t pimsRoom = 8;
    CoopInvitation friendly{};
    friendly.id = pimsRoom, friendly.inviter = sample::Pim;
    receive(friendly);
    room->AccepteInvite(pimsRoom);
    EXPECT_EQ(mode->GetOtherPlayerInfo().userId, sample::Pim);
    mode->SetOtherPlayerInfo({});
    // The sign opens the list of invitations, where the player refuses each of them.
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
    tap(mode, RoomButton);
    EXPECT_TRUE(until([&] { return alert() == AlertNoCoopTeam; }));
    EXPECT_EQ(server.count(Requests::OpenCoopRoom), 0);
}

TEST_F(CoopTest, a_page_of_club_members_with_only_the_player_himself_can_be_left) {
    openMode();
    auto club = player->GetConsortiaMySelf();
    club.guildId = 1;
    player->SetConsortiaMySelf(club);
    tap(mode, RoomButton);
    ASSERT_TRUE(until([&] { return room->IsShow(); }));
    tap(room, "CanvasTab_ally");
    MSG_RESP_CONSORTIAMEMBER lastPage{
        .head = {}, .total = 11, .page = 1, .guildId = club.guildId, .count = 1};
    lastPage.members[0].userId = player->GetUserId();
    receive(lastPage);
    EXPECT_EQ(control<D_ListBox>(room, "CanvsAlly.ListBoxFriend")->Count(), 0);
    EXPECT_TRUE(isShown(room, "CanvsAlly.PageCanvs.PreBtn"));
}

TEST_F(CoopSearchTest, closing_the_window_cancels_the_search_for_a_teammate) {
    search();
    tap(mode, "CloseImg");
    findTeammate();
    receive(MsgHead{sizeof(MsgHead), BattleBegins});
    EXPECT_FALSE(InterludeFrame::Instance()->IsShow());
    EXPECT_TRUE(until([&] { return server.count(Requests::LeaveCoop) == 1; }));
}

TEST_F(CoopSearchTest, a_player_can_leave_if_his_teammate_never_arrives) {
    search();
    findTeammate();
    InterludeFrame* interlude = InterludeFrame::Instance();
    const D_Control* door = interlude->get("CanvasMultiPveBack");
    seconds(1);
    EXPECT_TRUE(door->IsVisibleEx());
    receive(MsgHead{sizeof(MsgHead), BattleBegins});
    receive(MSG_RESP_MPVE_HERO{});  // the heroes of both players; then no more messages arrive
    seconds(1);
    EXPECT_FALSE(door->isVisible());
    constexpr float longWait = 31;  // seconds, after which the loading screen shows the button again
    interlude->Update(longWait);
    ASSERT_TRUE(door->IsVisibleEx());
    tap(interlude, "CanvasMultiPveBack");
    ASSERT_TRUE(until([&] { return server.count(Requests::LeaveCoop) == 1; }));
    receive(MsgHead{sizeof(MsgHead), RoomIsLeft});
    seconds(1);
    EXPECT_FALSE(interlude->IsShow());
    EXPECT_EQ(coopRoom->id, 0);
}

// --- A battle

TEST_F(CoopTest, every_won_round_is_announced) {
    enterMainCity();
    fightScreen->Show();
    auto* words = control<D_Label>(fightScreen, "CanvasPass.Label");
    for (int round : {1, 2}) {
        fightScreen->ShowMultiPvePassClew(round);
        frame(30);
        EXPECT_EQ(dynamic_cast<engine::ColorCarrier*>(words->children().back())->getOpacity(), 255) << round;
        frame(120);  // until the text has faded
    }
}

TEST_F(CoopTest, leaving_a_won_battle_needs_a_confirmation) {
    openMode();
    beginBattle();
    receive(MSG_RESP_MPVE_BATTLE_END{.kind = MSG_RESP_MPVE_BATTLE_END::RoundWon, .rounds = 1});
    tap(fightScreen, "BtnEndBattle");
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
    openMode();
    beginBattle();
    constexpr double forGood = 1e9;  // ms
    server.links[player->GetUserId()].pausedUntil = sample::now() + forGood;
    // The test takes the server's place. It sends that a hero enters after 60 frames, that the game may play
    // 600 frames, and that the battle is over then.
    const SceneBattleProcessor* kernel = SceneBattleProcessor::Instance();
    receive(MSG_RESP_MPVE_PLACE_OBJECT{.count = 1,
                                       .places = {{.frame = uint16_t(kernel->GetCurrFPS() + 60),
                                                   .user = player->GetUserId(),
                                                   .object = uint16_t(battle->ownHeroes().front()->GetID()),
                                                   .x = 2'000,
                                                   .y = 2'000,
                                                   .kind = BattleOperationPlace::Hero}}});
    receive(MSG_RESP_MPVE_STEP_NEXT{.frame = uint16_t(kernel->GetCurrFPS() + 600)});
    receive(MSG_RESP_MPVE_BATTLE_END{.kind = MSG_RESP_MPVE_BATTLE_END::Lost});
    EXPECT_TRUE(until([&] { return kernel->policy.GetObjectNum(CampAttacker) > 0; }));
    server.links.clear();
}

TEST_F(CoopTest, heroes_keep_their_hp_from_the_previous_round) {
    struct : CoopUnits {
        Hero* make(const HeroSpec& spec) override { return hero = spec.make(); }
        Hero* hero = nullptr;
    } units;
    struct : BattleView {
        void on(const battle::HealthChanges& e) override { hp = e.unit.hp; }
        int64_t hp = 0;
    } seen;
    AStarWalk walk;
    SceneBattleProcessor kernel{gameTables(), walk};
    SceneBattleInterface sides{kernel};
    CoopField round{kernel, sides, units};
    constexpr bool isFirstRound = true;
    round.begin({}, isFirstRound);
    kernel.StartBattle(StateCoopRoom);
    kernel.views.add(&seen);
    CoopTeams teams;
    constexpr int64_t owner = 1;
    constexpr uint16_t marta = 1;
    constexpr int32_t hpLeft = 5;
    teams.heroes.push_back({.owner = owner, .id = marta, .kind = MartaRye, .level = 20});
    round.apply({.user = owner,
                 .hp = hpLeft,
                 .object = marta,
                 .x = 2'000,
                 .y = 2'000,
                 .kind = BattleOperationPlace::Hero},
                teams);
    EXPECT_EQ(seen.hp, hpLeft);
    kernel.EndBattle();
    GameObjectManager::Instance()->DestoryObject(units.hero);
}

TEST_F(CoopTest, heroes_are_as_strong_in_team_battles_as_at_home) {
    enterMainCity();
    chooseHeroes();
    std::vector<const Hero*> team;
    for (int32_t id : UserLocalData::Instance()->heroes(LocalCoop))
        team.push_back(player->GetHeroById(uint32_t(id)));
    const auto awake = std::ranges::find_if(team, [](const Hero* hero) {
        return hero->GetHeroInfo()->Awake &&
               Player_SoulArms::Instance()->GetSoulArmsForHero(hero->GetHeroInfo());
    });
    ASSERT_NE(awake, team.end());
    // This hero gets an heirloom and a pet, and the team gets a guardian.
    const Hero& heir = **awake;
    RequestActivateSoulArms(Player_SoulArms::Instance()->GetSoulArmsForHero(heir.GetHeroInfo())->ID);
    RequestPetPossessionHero(player->GetPetList().begin()->first, uint8_t(heir.GetID()));
    constexpr uint8_t anyRace = 1;
    RequestProtectorActivate(anyRace);
    ASSERT_TRUE(until([&] { return heir.companion && heir.IsEquipSoulArms(); }));

    mode->Show(MultiBattleFrame::FromElsewhere);
    beginBattle();
    EXPECT_EQ(strengthOf(battle->ownHeroes()), strengthOf(team));
}

// --- Spells

TEST_F(CoopSpellTest, the_chosen_spell_is_taken_into_battle) {
    static_assert(offsetof(MSG_REQUEST_MPVE_CREATE_ROOM, team) == 16 &&
                  offsetof(MSG_REQUEST_MPVE_JOIN, team) == 12);
    openMode();
    ASSERT_NE(CoopLineup::team().spell, Firecracker);
    chooseFirecracker();
    tap(mode, RoomButton);
    ASSERT_TRUE(until([&] { return room->IsShow(); }));
    EXPECT_EQ(server.last<MSG_REQUEST_MPVE_CREATE_ROOM>().team.spell, Firecracker);
    tap(room, "BackImg");
    ASSERT_TRUE(until([&] { return mode->IsShow(); }));
    tap(mode, SearchButton);
    EXPECT_TRUE(until([&] { return server.count(Requests::JoinCoop) == 1; }));
    EXPECT_EQ(server.last<MSG_REQUEST_MPVE_JOIN>().team.spell, Firecracker);
}

TEST_F(CoopSpellTest, a_spell_can_only_be_cast_on_the_map) {
    openMode();
    chooseFirecracker();
    beginBattle();
    ASSERT_TRUE(until([&] { return battle->releasedFrame() > 0 && fightScreen->IsShow(); }));
    tap(fightScreen, "MagicIcon");
    battle::Point outside{-4000, -4000};
    fightScreen->Deploy(outside);
    frame(5);
    constexpr uint32_t textNotHere = 34058;
    EXPECT_EQ(textOf(MsgInfoFrame::Instance(), "MsgInfoCanvas2.Label"), GetTextInfo(textNotHere));
    EXPECT_EQ(server.count(Requests::PlaceInCoop), 0);
    // On the map it hits the guard.
    const CBaseSoldier& guard = *SceneBattleProcessor::Instance()->region.heroes.at(0);
    const int32_t before = guard.hp;
    battle::Point there{float(guard.x), float(guard.y)};
    fightScreen->Deploy(there);
    EXPECT_TRUE(until([&] { return server.count(Requests::PlaceInCoop) == 1; }));
    frame(30);
    EXPECT_LT(guard.hp, before);
}

// --- Prizes

TEST_F(CoopTest, all_rewards_of_the_chests_are_valid) {
    enterMainCity();
    for (bool golden : {false, true}) {
        const auto& offers = teamTables().multiPveRewards(golden);
        EXPECT_FALSE(offers.empty());
        for (const T_MultiPveReward& offer : offers) {
            EXPECT_EQ(offer.kind == RewardItem, offer.id > 0) << offer.kind;
            EXPECT_GT(offer.amount, 0);
        }
    }
}

TEST_F(CoopTest, a_taken_golden_chest_is_counted_at_once) {
    openMode();
    const int before = mode->chests();
    ASSERT_GE(before, 0);
    beginBattle();
    receive(MSG_RESP_MPVE_REWARD_LIST{.count = 1});
    tap(fightScreen, "BtnEndBattle");
    ASSERT_TRUE(until([&] { return report->IsShow() && isShown(report, "ExitBtn"); }));
    tap(report, "ExitBtn");
    ASSERT_TRUE(until([&] { return mode->IsShow(); }));
    const int most = teamTables().multiPveGoldChest();
    EXPECT_EQ(textOf(mode, "CanvsMain.CanvasPageReward.BoxNumLabel"),
              "( " + std::to_string(most - before - 1) + "/" + std::to_string(most) + " )");
}
