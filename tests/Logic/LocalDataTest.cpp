// Choices of players that the device stores, such as line-ups: files of this version and of older ones.
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"

namespace {

template <class Record>
std::string again(const std::string& text) {
    Record record;
    LocalText::read(text, record);
    return LocalText::write(record);
}

TEST(LocalText, valid_text_is_unchanged_after_reading_and_writing) {
    const std::string layout = "5,1001,20,30;6,2002,10,12,7|9;";
    EXPECT_EQ(again<BuildingLayout>(layout), layout);
    for (const char* empty : {"", ";", "5,1001,20;"}) EXPECT_EQ(again<BuildingLayout>(empty), "") << empty;

    const std::string lineup = "1,0;2,23;3,0;4,0;5,0;6,0;7,0;8,0;9,0",
                      none = "0,0;0,0;0,0;0,0;0,0;0,0;0,0;0,0;0,0";
    EXPECT_EQ(again<LocalData_Lineup>(lineup), lineup);
    EXPECT_EQ(again<LocalData_Lineup>(lineup.substr(4)), none);  // only eight of nine pieces
    // Numbers are cut to the width of their fields, and a piece with three numbers ends the list.
    EXPECT_EQ(again<LocalData_Lineup>("257,65537;2,1,3" + lineup.substr(8)), "1,1" + none.substr(3));

    for (const char* racing : {";;", "1,2;3;4#1,5#2"}) EXPECT_EQ(again<LocalData_Racing>(racing), racing);
    EXPECT_EQ(again<LocalData_Racing>("1,,2;3;4#,5#2"), "1,2;3;5#2");
    EXPECT_EQ(again<HeroIds>("1,,2"), "1,2");
    EXPECT_EQ(again<std::vector<HeroIds>>("1,2;3"), "1,2;3;");

    for (const char* team : {"7", "7;1,2,3,4;5,6,7,8"})
        EXPECT_EQ(again<LocalData_HeroChampionship>(team), team);
    EXPECT_EQ(again<LocalData_HeroChampionship>("7;1,2,3;5,6,7,8"), "7;5,6,7,8");
    // In the text a hero comes before his cell, in the messages after it.
    EXPECT_EQ(LocalText::write(
                  LocalData_HeroChampionship{7, {{.cell = 4, .kind = 211, .talent = 13, .inscription = 2}}}),
              "7;211,4,13,2");

    EXPECT_EQ(LocalText::write(LocalData_SoulArmsLock{{1, {2, 3}}, {4, {}}}), "1,2,3;");
    EXPECT_EQ(again<LocalData_SoulArmsLock>("1,2;5;3,1,2,3,4,5,6,7;1,4"), "1,2,4");
    EXPECT_EQ(again<LocalData_Users>("1,0,-5,7;9000000000"), "1,7;9000000000");
    EXPECT_EQ(again<LocalData_Users>("1,2"), ";");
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
    // This is the first layout that is saved, whatever its index.
    constexpr int mill = 5;  // the building's id at home
    const BuildingPosInfo place{.heroes = {}, .key = mill, .building = 1001, .x = 20, .y = 30};
    EXPECT_TRUE(data.UpdateLayout(LocalHomeLayout, 2, {{mill, place}}));
    data.SetIndex(LocalHomeLayout, 2);
    data.SetIndex(LocalHomeLayout, 3);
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
    EXPECT_EQ(both.substr(0, first.rfind("</List>")), first.substr(0, first.rfind("</List>")));

    signIn(1);
    data.FlushData(LocalHomeLayout);  // nothing has changed
    EXPECT_EQ(data.GetNumber(LocalCoop), spell);
    EXPECT_EQ(data.GetIndex(LocalHomeLayout), 2);
    ASSERT_EQ(data.GetLayoutNum(LocalHomeLayout), 1u);
    EXPECT_EQ(data.GetLayout(LocalHomeLayout, 0)->at(mill).building, place.building);
    EXPECT_FALSE(data.GetLayout(LocalHomeLayout, 1));
    EXPECT_EQ(file("homelayout.tmp"), both);
}

TEST_F(LocalDataTest, a_change_keeps_the_rest_of_the_saved_data) {
    write(
        "TeamDungeon.tmp",
        R"(<List><User UserId="1" HomeLayoutIndex="7"><Building BuildingPos="1,5;2,0;3,0;4,0;5,0;6,0;7,0;8,0;9,0"/></User></List>)");
    data.SetIndex(LocalTeamDungeon, 1);
    data.FlushData(LocalTeamDungeon);
    EXPECT_NE(file("TeamDungeon.tmp").find("\"1,5;"), std::string::npos);
    EXPECT_EQ(data.GetLineupNum(LocalTeamDungeon), 1u);
    EXPECT_FALSE(data.UpdateLocalLineup(LocalTeamDungeon, std::vector<LocalData_Lineup>(2)));
    EXPECT_TRUE(data.UpdateLocalLineup(LocalTeamDungeon, std::vector<LocalData_Lineup>(3)));
    EXPECT_EQ(data.GetLineupNum(LocalSandTable), 3u);  // without a file there are three empty line-ups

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
