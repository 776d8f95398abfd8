// The flag over the guild's building, as the owner of the town and his guests see it.
#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Object/INode.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Logic/scene/GuildBanner.h"
#include "Classes/Net/GuildRecord.h"
#include "Classes/Net/NetCenter/FriendsMessages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "server/Guild.h"
#include "server/Town.h"
#include "tests/support/Frame.h"
#include "tests/support/GameTest.h"

namespace {

struct GuildBannerTest : GameTest {
    GuildBannerTest() { enterMainCity(); }
    // Returns the flag over the guild's building in a town; null without one.
    D_Canvas* flagOf(const PlayerBase* owner) {
        const Building* house = owner->GetConsortiaBuilding();
        return house && house->GetNode()
                   ? dynamic_cast<D_Canvas*>(house->GetNode()->findChild(GuildBanner::Tag))
                   : nullptr;
    }
    D_Canvas* flag() { return flagOf(player); }
    std::string picture() { return flag()->Find<D_Image>("CanvasItem.CorpsBanner")->GetImage().name; }

    // Fills in `guild`, so that the player or his neighbour can be a member.
    void nameGuild() {
        guild.guildId = 7;
        guild.banner = Banner;
        setText(guild.name, "Evening Soup Club");
    }

    static constexpr uint8_t Banner = 2;  // id
    MSG_RESP_CONSORTIAMYSELF guild{.head = {}};
};

TEST_F(GuildBannerTest, the_flag_shows_the_guilds_name_banner_and_boss) {
    guild.guildId = GuildNotKnownYet;
    receive(guild);
    ASSERT_TRUE(flag());
    EXPECT_EQ(picture(), "ui/res/Consortia/consortia_loading.png");

    nameGuild();
    receive(guild);
    EXPECT_EQ(flag()->Find<D_Label>("CanvasItem.LabelName")->GetText(), "Evening Soup Club");
    EXPECT_EQ(picture(), guildTables().GetCorpsBannerInfo(Banner)->ImageIcon);
    EXPECT_FALSE(flag()->GetControl("ImgBoss"));

    guild.bossOpen = 1;
    receive(guild);
    ASSERT_TRUE(flag()->GetControl("ImgBoss"));
    EXPECT_TRUE(flag()->GetControl("ImgBoss")->isVisible());
    EXPECT_FALSE(flag()->GetControl("CanvasItem.CorpsBanner")->isVisible());

    guild.guildId = NoGuild;
    receive(guild);
    EXPECT_FALSE(flag()->isVisible());
}

// Writes the message byte by byte, since game and sample server share its record, and would share a mistake
// in it.
TEST_F(GuildBannerTest, a_raided_town_has_the_flag_of_its_own_guild) {
    server.answer(Requests::RaidTown, [](const auto&) {});
    player->AttackPlayer(sample::FirstSimulated);
    constexpr uint16_t townToRaid = 1018;
    constexpr int length = 68, atReport = 28, atGuildName = 32, atBanner = 64, report = 77;
    Frame(townToRaid, length)
        .put(atReport, report)
        .put(atGuildName, "Nettle Choir")
        .put(atBanner, Banner)
        .arrive();
    EXPECT_EQ(BattleHub::get().reportId, report);
    const auto& club = ChoosePlayer::Instance()->GetConsortiaMySelf();
    EXPECT_STREQ(club.name, "Nettle Choir");
    EXPECT_EQ(club.banner, Banner);
    Battles::giveUp();
}

TEST_F(GuildBannerTest, the_flag_is_shown_after_the_next_login_too) {
    RequestJoinConsortia(sample::SoupClub);
    ASSERT_TRUE(until([this] { return flag(); }));
    LoginAgain();
    ASSERT_TRUE(until([this] { return game->GetState() == StateMainCity; }));
    ASSERT_TRUE(flag());
    EXPECT_EQ(flag()->Find<D_Label>("CanvasItem.LabelName")->GetText(), "Evening Soup Club");
}

// The guild is known from the list of friends, whichever screen the visit starts from.
TEST_F(GuildBannerTest, a_friends_town_has_the_flag_of_his_guild) {
    MSG_RESP_FRIENDLIST list{.head = {}};
    list.count = 1;
    list.friends[0].userId = sample::FirstSimulated;
    setText(list.friends[0].guildName, "Nettle Choir");
    list.banners[0] = Banner;
    receive(list);
    player->VisitPlayer(sample::FirstSimulated, EntranceMail);
    ASSERT_TRUE(until([this] { return game->GetState() == StateVisit; }));
    EXPECT_STREQ(ChoosePlayer::Instance()->GetConsortiaMySelf().name, "Nettle Choir");
    EXPECT_EQ(ChoosePlayer::Instance()->GetConsortiaMySelf().banner, Banner);
}

TEST_F(GuildBannerTest, guests_do_not_see_the_guild_boss) {
    // Turns a drill yard of the simulated player into a guild's building.
    for (sample::Building& building :
         server.world.find(sample::FirstSimulated)->get<sample::Town>().buildings)
        if (building.baseId == Houses::DrillYard) {
            building.baseId = Houses::ClubHouse;
            building.level = 0;
            break;
        }
    player->VisitPlayer(sample::FirstSimulated, EntranceNone);
    ChoosePlayer* neighbour = ChoosePlayer::Instance();
    ASSERT_TRUE(until([&] { return game->GetState() == StateVisit && neighbour->GetConsortiaBuilding(); }));
    nameGuild();
    guild.bossOpen = 1;
    neighbour->SetConsortiaMySelf(guild);
    ASSERT_TRUE(flagOf(neighbour));
    EXPECT_FALSE(flagOf(neighbour)->GetControl("ImgBoss"));
}

}  // namespace
