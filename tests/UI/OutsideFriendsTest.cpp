// Friends from other networks: the list that the platform writes, its pages, and screens that are hidden in
// this edition.
#include "Classes/Logic/Friends/FacePictures.h"
#include "Classes/Logic/Friends/VkFriends.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/UI/Friends/VkInvitesFrame.h"
#include "Classes/UI/Mail/EmailFrame.h"
#include "Classes/UI/Partner/SocialFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/files/Files.h"
#include "tests/support/GameTest.h"

namespace {

struct OutsideFriendsTest : GameTest {
    ~OutsideFriendsTest() override {
        VkInvitesFrame::Instance()->Close();
        *racingFriends = {};
    }
    // Writes a list of friends as the platform does. `people`: the friends as JSON objects. Returns the
    // file's path.
    static std::string writeFriends(const std::string& people) {
        const std::string file = engine::writablePath() + "friends.json";
        engine::writeFile(file, R"({"response":{"items":[)" + people + "]}}");
        return file;
    }
    static std::string personNamed(const std::string& name, int id) {
        return R"({"id":)" + std::to_string(id) + R"(,"first_name":")" + name + "\"}";
    }
};

TEST_F(OutsideFriendsTest, friends_from_other_networks_are_listed_ten_to_a_page) {
    enterMainCity();
    std::string people = personNamed("F1", 1);
    for (int i = 2; i <= 25; ++i) people += "," + personNamed("F" + std::to_string(i), i);
    auto* panel = VkInvitesFrame::Instance();
    javaEvents().vkFriends(writeFriends(people));
    panel->DoExpand(true);
    frame(20);
    EXPECT_TRUE(Screens::isPanelOpen());
    const std::string page = "Panel.CanvasMain.CanvasPage.";
    const auto list = [&] { return control<D_ListBox>(panel, page + "FriendlList"); };
    const auto shown = [&] { return textOf(panel, page + "PageCanvs.PageLabel"); };
    EXPECT_EQ(shown(), "1/3");
    EXPECT_EQ(list()->Count(), 10);
    for (int taps = 0; taps < 3; ++taps) tap(panel, page + "PageCanvs.NextCanvs");
    EXPECT_EQ(shown(), "3/3") << "the third tap changes nothing";
    ASSERT_EQ(list()->Count(), 5);
    EXPECT_EQ(list()->Data(4)->Find<D_Label>("ItemCanvs.FirstName")->GetText(), "F25");

    // A new list replaces the old one, even while its pictures are loading.
    javaEvents().vkFriends(writeFriends(""));
    frame(2);
    EXPECT_EQ(shown(), "1/1");
    EXPECT_EQ(list()->Count(), 0);
}

TEST_F(OutsideFriendsTest, the_file_name_of_a_picture_cannot_leave_its_folder) {
    constexpr struct {
        const char *address, *file;
    } cases[] = {{"https://faces.example.org/a/b.jpg?size=1", "b.jpg"},
                 {"https://faces.example.org/a/..", ""},
                 {"https://faces.example.org/a/.", ""},
                 {"https://faces.example.org/a/b", ""}};
    for (auto [address, file] : cases) {
        const std::string person = std::string(R"({"id":7,"photo_100":")") + address + "\"}";
        const auto friends = readVkFriends(writeFriends(person));
        ASSERT_EQ(friends.size(), 1u);
        EXPECT_EQ(friends[0].photoFile, file) << address;
    }
}

TEST_F(OutsideFriendsTest, people_without_an_id_and_missing_files_are_ignored) {
    EXPECT_TRUE(readVkFriends(writeFriends(R"({"first_name":"Nobody"},7)")).empty());
    EXPECT_TRUE(readVkFriends("/nowhere").empty());
}

TEST_F(OutsideFriendsTest, the_type_of_a_picture_is_known_by_its_first_bytes) {
    EXPECT_EQ(FacePictures::typeOf("\xFF\xD8 and so on"), "jpg");
    EXPECT_EQ(FacePictures::typeOf("\x89PNG\r\n and so on"), "png");
    EXPECT_EQ(FacePictures::typeOf("GIF89a and so on"), "gif");
    EXPECT_EQ(FacePictures::typeOf("\xFF\xD8"), "bmp") << "too short to tell";
}

TEST_F(OutsideFriendsTest, friends_from_the_partners_network_offer_races) {
    enterMainCity();
    constexpr int64_t firstFriend = 5'000'000'000;
    // `known`: friends whose names and pictures the server sends. `accepted`: those whose offer is accepted.
    constexpr int friends = 7, known = 6, accepted = 5;
    constexpr uint16_t anyValue = 3;  // only the server knows its meaning
    MSG_RESP_BROADCASTRACINGTIME offer{};
    offer.count = 1;
    MSG_RESP_VELMORAFRIENDINFO person{};
    setText(person.picture, server.httpAddress() + "/face");
    for (int i = 0; i < friends; ++i) {
        offer.friendId = person.userId = firstFriend + i;
        receive(offer);
        receive(offer);  // replaces the first
        if (i < known) receive(person);
    }
    EXPECT_EQ(racingFriends->offers.size(), size_t(friends));
    for (int i = 0; i < accepted; ++i) racingFriends->DoRequestAcceptRacingNum(firstFriend + i, anyValue);
    EXPECT_EQ(racingFriends->accepted, accepted);
    EXPECT_TRUE(until([this] { return server.count(Requests::AcceptRace) == accepted; }));
    constexpr const char* face = "/face/46";  // address of a picture that is 46 pixels wide
    EXPECT_TRUE(until([=, this] { return std::ranges::count(server.urls, face) == known; }));
    EXPECT_EQ(server.count(Requests::AskForFriendInfo), 0);
    EXPECT_FALSE(racingFriends->GetVelmoraFriendInfo(firstFriend + known)) << "requests him";
    EXPECT_TRUE(until([this] { return server.count(Requests::AskForFriendInfo) == 1; }));

    // This edition shows none of it.
    EmailFrame::Instance()->Show();
    EXPECT_TRUE(isHidden(EmailFrame::Instance(), "CanvasTab_2"));
    EXPECT_FALSE(SocialFrame::Instance()->IsShow());
}

}  // namespace
