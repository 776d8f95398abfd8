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
    std::string write(const std::string& items) {
        const std::string file = engine::writablePath() + "friends.json";
        engine::writeFile(file, R"({"response":{"items":[)" + items + "]}}");
        return file;
    }
};

TEST_F(OutsideFriendsTest, friends_from_other_networks_are_listed_ten_to_a_page) {
    enterMainCity();
    std::string items;
    for (int i = 1; i <= 25; ++i)
        items += (i > 1 ? "," : "") + std::string(R"({"id":)") + std::to_string(i) + R"(,"first_name":"F)" +
                 std::to_string(i) + "\"}";
    auto* panel = VkInvitesFrame::Instance();
    javaEvents().vkFriends(write(items));
    panel->DoExpand(true);
    frame(20);
    EXPECT_TRUE(Screens::isPanelOpen());
    const std::string page = "Panel.CanvasMain.CanvasPage.";
    const auto list = [&] { return control<D_ListBox>(panel, page + "FriendlList"); };
    const auto shown = [&] { return textOf(panel, page + "PageCanvs.PageLabel"); };
    EXPECT_EQ(shown(), "1/3");
    EXPECT_EQ(list()->Count(), 10);
    for (int i = 0; i < 3; ++i) tap(panel, page + "PageCanvs.NextCanvs");
    EXPECT_EQ(shown(), "3/3");
    ASSERT_EQ(list()->Count(), 5);
    EXPECT_EQ(list()->Data(4)->Find<D_Label>("ItemCanvs.FirstName")->GetText(), "F25");

    // A new list replaces the old one, even while its pictures are loading.
    javaEvents().vkFriends(write(""));
    frame(2);
    EXPECT_EQ(shown(), "1/1");
    EXPECT_EQ(list()->Count(), 0);
    panel->Close();
}

TEST_F(OutsideFriendsTest, the_file_name_of_a_picture_cannot_leave_its_folder) {
    constexpr struct {
        const char *address, *file;
    } cases[] = {{"https://faces.example.org/a/b.jpg?size=1", "b.jpg"},
                 {"https://faces.example.org/a/..", ""},
                 {"https://faces.example.org/a/.", ""},
                 {"https://faces.example.org/a/b", ""}};
    for (auto [address, file] : cases) {
        const auto friends = readVkFriends(write(std::string(R"({"id":7,"photo_100":")") + address + "\"}"));
        ASSERT_EQ(friends.size(), 1u);
        EXPECT_EQ(friends[0].photoFile, file) << address;
    }
    EXPECT_TRUE(readVkFriends(write(R"({"first_name":"Nobody"},7)")).empty());
    EXPECT_TRUE(readVkFriends("/nowhere").empty());

    EXPECT_EQ(FacePictures::typeOf("\xFF\xD8 and so on"), "jpg");
    EXPECT_EQ(FacePictures::typeOf("\x89PNG\r\n and so on"), "png");
    EXPECT_EQ(FacePictures::typeOf("GIF89a and so on"), "gif");
    EXPECT_EQ(FacePictures::typeOf("\xFF\xD8"), "bmp");
}

TEST_F(OutsideFriendsTest, friends_from_the_partners_network_offer_races) {
    enterMainCity();
    MSG_RESP_BROADCASTRACINGTIME offer{};
    MSG_RESP_VELMORAFRIENDINFO person{};
    setText(person.picture, (server.httpAddress() + "/face").c_str());
    constexpr int64_t firstFriend = 5'000'000'000;
    constexpr int friends = 7, known = 6, accepted = 5;
    for (int i = 0; i < friends; ++i) {
        offer.friendId = person.userId = firstFriend + i;
        offer.count = 1;
        receive(offer);
        receive(offer);
        if (i < known) receive(person);
    }
    EXPECT_EQ(racingFriends->offers.size(), size_t(friends));
    for (int i = 0; i < accepted; ++i) racingFriends->DoRequestAcceptRacingNum(firstFriend + i, 3);
    EXPECT_EQ(racingFriends->accepted, accepted);
    EXPECT_TRUE(until([this] { return server.count(Requests::AcceptRace) == accepted; }));
    EXPECT_TRUE(until([this] { return std::ranges::count(server.urls, "/face/46") == known; }));
    EXPECT_EQ(server.count(Requests::AskForFriendInfo), 0);
    EXPECT_FALSE(racingFriends->GetVelmoraFriendInfo(firstFriend + known));
    EXPECT_TRUE(until([this] { return server.count(Requests::AskForFriendInfo) == 1; }));

    // This edition shows none of it.
    EmailFrame::Instance()->Show();
    EXPECT_TRUE(isHidden(EmailFrame::Instance(), "CanvasTab_2"));
    EXPECT_FALSE(SocialFrame::Instance()->IsShow());
    *racingFriends = {};
}

}  // namespace
