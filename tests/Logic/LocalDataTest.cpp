// Choices of players that the device stores, such as line-ups: files of this version and of older ones.
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"

namespace {

// Reads a record from a text, and returns the text that is written for it.
template <class Record>
std::string rewritten(const std::string& text) {
    Record record;
    LocalText::read(text, record);
    return LocalText::write(record);
}

TEST(LocalText, layouts_are_kept_without_incomplete_buildings) {
    const std::string layout = "5,1001,20,30;6,2002,10,12,7|9;";
    EXPECT_EQ(rewritten<BuildingLayout>(layout), layout);
    for (const char* empty : {"", ";", "5,1001,20;"})
        EXPECT_EQ(rewritten<BuildingLayout>(empty), "") << empty;
}

TEST(LocalText, line_ups_are_kept_if_they_have_nine_places) {
    const std::string lineup = "1,0;2,23;3,0;4,0;5,0;6,0;7,0;8,0;9,0",
                      none = "0,0;0,0;0,0;0,0;0,0;0,0;0,0;0,0;0,0";
    EXPECT_EQ(rewritten<LocalData_Lineup>(lineup), lineup);
    // The first place of the line-up is missing.
    EXPECT_EQ(rewritten<LocalData_Lineup>(lineup.substr(4)), none);
    // Numbers are cut to the width of their fields, and a place with three numbers ends the list.
    EXPECT_EQ(rewritten<LocalData_Lineup>("257,65537;2,1,3" + lineup.substr(8)), "1,1" + none.substr(3));
}

TEST(LocalText, lists_of_heroes_are_kept_without_missing_ones) {
    EXPECT_EQ(rewritten<HeroIds>("1,,2"), "1,2");
    EXPECT_EQ(rewritten<std::vector<HeroIds>>("1,2;3"), "1,2;3;");  // always three groups
    for (const char* racing : {";;", "1,2;3;4#1,5#2"}) EXPECT_EQ(rewritten<LocalData_Racing>(racing), racing);
    EXPECT_EQ(rewritten<LocalData_Racing>("1,,2;3;4#,5#2"), "1,2;3;5#2");
}

TEST(LocalText, championship_teams_are_kept_without_incomplete_fighters) {
    for (const char* team : {"7", "7;1,2,3,4;5,6,7,8"})
        EXPECT_EQ(rewritten<LocalData_HeroChampionship>(team), team);
    EXPECT_EQ(rewritten<LocalData_HeroChampionship>("7;1,2,3;5,6,7,8"), "7;5,6,7,8");
    // In the text a hero comes before his cell, in the messages after it.
    const LocalData_HeroChampionship team{
        .version = 7, .fighters = {{.cell = 4, .kind = 211, .talent = 13, .inscription = 2}}};
    EXPECT_EQ(LocalText::write(team), "7;211,4,13,2");
}

TEST(LocalText, locked_soul_arms_and_friends_are_kept_if_they_are_valid) {
    EXPECT_EQ(LocalText::write(LocalData_SoulArmsLock{{1, {2, 3}}, {4, {}}}), "1,2,3;");
    // Arm 5 has no locks, and arm 3 too many, so both are left out.
    EXPECT_EQ(rewritten<LocalData_SoulArmsLock>("1,2;5;3,1,2,3,4,5,6,7;1,4"), "1,2,4");
    EXPECT_EQ(rewritten<LocalData_Users>("1,0,-5,7;9000000000"), "1,7;9000000000");
    EXPECT_EQ(rewritten<LocalData_Users>("1,2"), ";");  // the second list is missing
}

struct LocalDataTest : GameTest {
    UserLocalData& data = *UserLocalData::Instance();

    LocalDataTest() { signIn(1); }
    void signIn(int64_t user) {
        player->SetUserId(user);
        data.ClearData();
    }
    static std::string file(const std::string& name) {
        return engine::readFile(engine::writablePath() + name).value_or("");
    }
    static void write(const std::string& name, const std::string& text) {
        engine::writeFile(engine::writablePath() + name, text);
    }
};

TEST_F(LocalDataTest, the_choices_of_several_players_are_saved_separately) {
    EXPECT_FALSE(data.LoadUserLocalData(LocalHomeLayout));
    constexpr int mill = 5;  // the building's id at home
    const BuildingPosInfo place{.heroes = {}, .key = mill, .building = 1001, .x = 20, .y = 30};
    constexpr int last = 2, beyond = 3;
    EXPECT_TRUE(data.UpdateLayout(LocalHomeLayout, last, {{mill, place}}));  // added as the first layout
    data.SetIndex(LocalHomeLayout, last);
    data.SetIndex(LocalHomeLayout, beyond);
    data.FlushData(LocalHomeLayout);
    const std::string first = file("homelayout.tmp");
    EXPECT_NE(
        first.find(
            "<User UserId=\"1\" HomeLayoutIndex=\"2\">\n        <Building BuildingPos=\"5,1001,20,30;\"/>"),
        std::string::npos)
        << first;

    constexpr int32_t spell = 3;
    data.SetNumber(LocalCoop, spell);
    data.FlushData(LocalCoop);

    signIn(2);
    EXPECT_NE(data.GetNumber(LocalCoop), spell);
    data.heroes(LocalLeague) = {9};
    data.UpdateLayout(LocalHomeLayout, 0, {});
    data.FlushData(LocalHomeLayout);
    const std::string both = file("homelayout.tmp");
    const size_t entry = first.rfind("</List>");  // the end of the first player's entry
    EXPECT_EQ(both.substr(0, entry), first.substr(0, entry));

    signIn(1);
    data.FlushData(LocalHomeLayout);  // nothing has changed
    EXPECT_EQ(data.GetNumber(LocalCoop), spell);
    EXPECT_EQ(data.GetIndex(LocalHomeLayout), last);
    ASSERT_EQ(data.GetLayoutNum(LocalHomeLayout), 1u);
    EXPECT_EQ(data.GetLayout(LocalHomeLayout, 0)->at(mill).building, place.building);
    EXPECT_FALSE(data.GetLayout(LocalHomeLayout, 1));
    EXPECT_EQ(file("homelayout.tmp"), both);
}

TEST_F(LocalDataTest, a_change_keeps_the_rest_of_the_saved_data) {
    write("TeamDungeon.tmp",
          R"(<List><User UserId="1" HomeLayoutIndex="7">)"
          R"(<Building BuildingPos="1,5;2,0;3,0;4,0;5,0;6,0;7,0;8,0;9,0"/></User></List>)");
    data.SetIndex(LocalTeamDungeon, 1);
    data.FlushData(LocalTeamDungeon);
    EXPECT_NE(file("TeamDungeon.tmp").find("\"1,5;"), std::string::npos);
    EXPECT_EQ(data.GetLineupNum(LocalTeamDungeon), 1u);
    const std::vector<LocalData_Lineup> tooFew(2), all(3);
    EXPECT_FALSE(data.UpdateLocalLineup(LocalTeamDungeon, tooFew));
    EXPECT_TRUE(data.UpdateLocalLineup(LocalTeamDungeon, all));
    EXPECT_EQ(data.GetLineupNum(LocalSandTable), 3u);  // without a file there are three empty line-ups
}

TEST_F(LocalDataTest, saved_data_that_were_never_read_are_not_lost) {
    const std::string league = R"(UserId="1" Heros="3,4")";
    write("LeagueHero.tmp", "<List><User " + league + "/></List>");
    data.SetChanged(LocalLeague);  // by a screen that hasn't read the data
    data.FlushData(LocalLeague);
    EXPECT_NE(file("LeagueHero.tmp").find(league), std::string::npos);
}

TEST_F(LocalDataTest, files_of_older_versions_are_still_read) {
    write("TeamDefend.tmp",
          R"(<List><User UserId="1" DefaultIndex="4"><B BuildingPos="1,2,3,4;"/><B/></User><User/>
        <User UserId="1" HomeLayoutIndex="1"><B BuildingPos="5,6,7,8;"/></User></List>)");
    EXPECT_EQ(data.GetLayoutNum(LocalTeamDefend), 3u);
    EXPECT_EQ(data.GetIndex(LocalTeamDefend), 1);
    data.SetChanged(LocalTeamDefend);
    data.FlushData(LocalTeamDefend);
    EXPECT_NE(file("TeamDefend.tmp").find("HomeLayoutIndex=\"1\" DefaultIndex=\"4\""), std::string::npos);
}

TEST_F(LocalDataTest, numbers_are_read_from_the_first_entry_and_replace_a_broken_file) {
    write("af.tmp", R"(<List><User UserId="1" ver="5"/><User UserId="1" ver="6"/></List>)");
    EXPECT_EQ(data.GetNumber(LocalMarketingEvents), 5);
    write("fes.tmp", "<List>");
    EXPECT_EQ(data.GetNumber(LocalFestival), 0);
    data.SetFestivalVersion(3);
    data.FlushData(LocalFestival);
    signIn(1);
    EXPECT_EQ(data.GetNumber(LocalFestival), 3);
}

}  // namespace
