// Line-ups on the server, on the device and in the editor.
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/HeroTeams/HeroTeamFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

constexpr int32_t Marta = 1, Fenn = 2, Burl = 3, Straw = 7;  // their ids
constexpr HeroLineup MartaAndFenn{Marta, 0, Fenn};
constexpr uint8_t Refused = 1;  // a result that isn't `Saved`

struct HeroTeamsTest : GameTest {
    HeroTeamsTest() {
        enterMainCity();
        teams->Clear();
        teams->UpdateTeam(TeamSandTable, {MartaAndFenn, HeroLineup{}, HeroLineup{0, Burl}},
                          CHeroTeamMgr::SaveOnDevice);
        server.requests.clear();
    }
    ~HeroTeamsTest() override {
        FormationAlertFrame::Instance()->Close();
        editor->Close();
        HeroFrame::Instance()->Close();
    }

    void edit(BaseFrame* caller = nullptr) {
        constexpr uint32_t noHero = 0;
        editor->Show(noHero, caller);
    }
    void editMartasLineup(BaseFrame* caller = nullptr) {
        edit(caller);
        while (editor->GetHeroTeamInfo() != MartaAndFenn) tap(editor, "TopCanvas.NextImg");
    }
    void tapCell(int i) {
        tap(editor, "HeroTeamListCanvas.HeroTeamListSubCanvas.HeroTeamCanvas_1.CellCanvas.Cell" +
                        std::to_string(i) + ".TouchArea");
    }
    void moveHero(int from, int to) {
        tapCell(from);
        tapCell(to);
    }
    static bool asks() { return FormationAlertFrame::Instance()->IsShow(); }
    static void leaveWithoutSaving() { tap(FormationAlertFrame::Instance(), "CanvasInfo.CloseImg"); }
    // Returns an answer about the line-up for the sand table.
    static MSG_RESP_SETHEROLINEUP answer(uint8_t result, std::initializer_list<LineupPlace> places) {
        MSG_RESP_SETHEROLINEUP m{.result = result, .team = HomeTeam, .count = uint8_t(places.size())};
        std::copy(places.begin(), places.end(), m.places);
        return m;
    }

    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    HeroTeamFrame* editor = HeroTeamFrame::Instance();
};

TEST_F(HeroTeamsTest, after_quick_changes_the_server_has_the_newest_lineup) {
    for (int32_t hero : {Marta, Fenn, Burl})
        teams->RequestUpdateHeroTeam(1, CHeroTeamMgr::homeRequest({0, hero}), LineupSavedSilently);
    ASSERT_TRUE(until([&] { return server.count(Requests::SetHeroLineup) == 2; }));
    EXPECT_EQ(server.last<MSG_REQUEST_SETHEROLINEUP>().places[0].hero, Burl);
    ASSERT_TRUE(until([&] { return (*teams->GetHeroTeamInfo(HomeTeam))[1] == Burl; }));
    EXPECT_EQ(server.count(Requests::SetHeroLineup), 2);  // the second line-up wasn't sent
    EXPECT_EQ(player->GetHeroById(Burl)->GetHeroTeamId(), HomeTeam);
    EXPECT_EQ(player->GetHeroById(Marta)->GetHeroTeamId(), 0);
}

TEST_F(HeroTeamsTest, a_refused_lineup_leaves_the_present_one) {
    receive(answer(MSG_RESP_SETHEROLINEUP::Saved, {{.hero = Marta, .position = 4}}));
    teams->RequestUpdateHeroTeam(3, CHeroTeamMgr::homeRequest({Fenn}), LineupSavedSilently);
    receive(answer(Refused, {}));
    EXPECT_EQ(teams->GetEnableTeamId(TeamSandTable), 3);
    EXPECT_EQ((*teams->GetSandTableHomeTeam(3))[4], Marta);
}

TEST_F(HeroTeamsTest, saved_lineups_lose_heroes_that_no_longer_exist) {
    std::vector<LocalData_Lineup> saved(3);
    constexpr int32_t unknown = 99;
    saved[1].heroes = {Marta, unknown, Straw, 0, Fenn};  // Straw never fights
    for (auto kind : {LocalSandTable, LocalTeamDungeon, LocalUncharted})
        UserLocalData::Instance()->UpdateLocalLineup(kind, saved);
    teams->Clear();
    const HeroLineup left{Marta, 0, 0, 0, Fenn};
    for (EType_Team kind : {TeamSandTable, TeamInDungeon, TeamUncharted})
        EXPECT_EQ(*teams->GetTeam(kind, 2), left);
    EXPECT_EQ(teams->GetEnableTeamId(TeamInDungeon), 2);  // the only line-up with heroes
    EXPECT_TRUE(teams->IsHeroInTeam(TeamInDungeon, *player->GetHeroById(Marta)));
    // This is false for any hero.
    EXPECT_FALSE(teams->IsHeroInTeam(TeamUncharted, *player->GetHeroById(Marta)));
    player->RemoveHeroByID(Marta);
    EXPECT_EQ((*teams->GetSandTableHomeTeam(2))[0], 0);
}

TEST_F(HeroTeamsTest, a_team_for_the_moor_has_no_two_heroes_of_a_family) {
    const uint16_t kind = player->GetHeroById(Marta)->GetBaseID();
    constexpr uint8_t twin = 90;
    player->SetHeroListData({.kind = kind, .id = twin});
    teams->UpdateTeam(TeamUncharted, {HeroLineup{Marta}, HeroLineup{Marta, twin}, HeroLineup{Fenn}},
                      CHeroTeamMgr::DontSave);
    teams->SetUNCHomeTeamActive(1);
    teams->RequestActiveUNCTeam(2);
    EXPECT_EQ(teams->GetEnableTeamId(TeamUncharted), 1);
    teams->RequestActiveUNCTeam(3);
    EXPECT_EQ(teams->GetEnableTeamId(TeamUncharted), 3);
    ASSERT_TRUE(until([&] { return server.count(Requests::SetMoorLineup); }));
    EXPECT_EQ(server.count(Requests::SetMoorLineup), 1);
}

TEST_F(HeroTeamsTest, cancelling_the_exit_keeps_the_edited_lineup) {
    editMartasLineup(HeroFrame::Instance());
    moveHero(0, 2);
    const HeroLineup edited = editor->GetHeroTeamInfo();
    const auto cancel = [] { tap(ExitFrame::Instance(), "CancelCanvs"); };
    const auto backKey = [] { Stage::Instance()->keyBackClicked(); };
    for (const auto& stay : {std::function<void()>(cancel), std::function<void()>(backKey)}) {
        backKey();
        ASSERT_TRUE(ExitFrame::Instance()->IsShow());
        stay();
        EXPECT_FALSE(ExitFrame::Instance()->IsShow());
        EXPECT_TRUE(editor->IsShow());
        EXPECT_EQ(editor->GetHeroTeamInfo(), edited);
    }
}

TEST_F(HeroTeamsTest, an_empty_lineup_shows_a_hint_for_the_next_tap) {
    edit();
    const D_Control* hint = control<D_Control>(editor, "Hint");
    EXPECT_FALSE(hint->isVisible());
    tap(editor, "TopCanvas.NextImg");
    ASSERT_TRUE(hint->IsVisibleEx());
    const std::string first = textOf(editor, "Hint.Label");
    tap(editor, "ListBoxHero.0.ItemCanvas");
    EXPECT_NE(textOf(editor, "Hint.Label"), first);
    tapCell(4);
    EXPECT_FALSE(hint->isVisible());
}

TEST_F(HeroTeamsTest, taps_on_cells_move_heroes) {
    editMartasLineup();
    moveHero(0, 2);  // Marta moves to Fenn's cell, and Fenn to hers
    EXPECT_EQ(editor->GetHeroTeamInfo(), (HeroLineup{Fenn, 0, Marta}));
    moveHero(2, 5);
    EXPECT_EQ(editor->GetHeroTeamInfo(), (HeroLineup{Fenn, 0, 0, 0, 0, Marta}));
}

TEST_F(HeroTeamsTest, turning_to_another_lineup_asks_about_unsaved_changes) {
    editMartasLineup();
    moveHero(0, 2);
    tap(editor, "TopCanvas.NextImg");
    ASSERT_TRUE(asks());
    leaveWithoutSaving();
    EXPECT_FALSE(asks());
    tap(editor, "TopCanvas.PreImg");
    EXPECT_EQ(editor->GetHeroTeamInfo(), MartaAndFenn);
}

TEST_F(HeroTeamsTest, changes_can_be_saved_when_the_editor_closes) {
    editMartasLineup();
    moveHero(0, 1);
    tap(editor, "BtnClose");
    ASSERT_TRUE(asks());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CanvasMain.SubMitCanvas");  // saves
    EXPECT_FALSE(editor->IsShow());
    teams->Clear();  // as at the next login
    EXPECT_TRUE(teams->IsHeroInTeam(TeamSandTable, *player->GetHeroById(Marta)));
}

TEST_F(HeroTeamsTest, leaving_without_saving_shows_no_message_about_an_empty_lineup) {
    editMartasLineup();
    tap(editor, "BtnCanvas.BtnReset");
    tap(editor, "BtnClose");
    ASSERT_TRUE(asks());
    MsgInfoFrame::Instance()->Close();
    leaveWithoutSaving();
    EXPECT_FALSE(editor->IsShow());
    EXPECT_FALSE(MsgInfoFrame::Instance()->IsShow());
}

TEST_F(HeroTeamsTest, a_lineup_has_at_most_five_heroes) {
    edit();
    tap(editor, "BtnCanvas.BtnReset");
    auto* list = control<D_ListBox>(editor, "ListBoxHero");
    const auto hero = [&](int i) { return list->Data(i)->Find<D_Canvas>("ItemCanvas"); };
    constexpr int most = 5;
    ASSERT_GT(list->Count(), most);
    for (int i = 0; i < most; ++i) {
        tap(hero(i));
        tapCell(i);
        EXPECT_FALSE(hero(i)->IsTouchEnable());
    }
    tap(hero(most));
    tapCell(8);  // moves the hero who was placed last
    const HeroLineup& team = editor->GetHeroTeamInfo();
    EXPECT_EQ(std::count(team.begin(), team.end(), 0), int(team.size()) - most);
}

}  // namespace
