// Building, upgrading and moving the houses of a guild's domain.
#include <algorithm>
#include <vector>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "server/Guild.h"
#include "tests/UI/GuildDomainTest.h"

namespace {

// Returns the number of a kind of building in messages about the hill.
constexpr uint8_t kindOnHill(uint16_t baseId) { return uint8_t(domainKind(baseId)); }

TEST_F(GuildDomainTest, when_building_work_ends_its_result_is_requested_once) {
    constexpr int work = 30;  // seconds
    go();
    MSG_RESP_DOMAIN_OPERATEBUILD m{};
    m.operation = DomainUpgraded;
    m.count = 1;
    m.buildings[0] = {
        .seconds = work, .x = 40, .y = 47, .id = Shop, .kind = kindOnHill(ClubHouses::ClubShop)};
    receive(m);
    EXPECT_TRUE(playerDomain->isBuilding());
    const int asked = server.count(Requests::CheckClubHouse);
    for (int second = 0; second < work + 10; ++second) hill->update(1);
    frame(3);
    EXPECT_EQ(server.count(Requests::CheckClubHouse), asked + 1);
}

TEST_F(GuildDomainTest, a_moved_building_keeps_its_work_and_its_hero) {
    go();
    constexpr int guildHero = 1, work = 30;  // the hero's id, and how many seconds the work takes
    constexpr uint16_t x = 34, y = 48, newY = 60;
    constexpr bool isLast = true;  // the list of buildings ends here
    playerDomain->_respOperateDomainBuild(DomainUpgraded,
                                          {.seconds = work,
                                           .x = x,
                                           .y = y,
                                           .id = Porch,
                                           .kind = kindOnHill(ClubHouses::ClubPorch),
                                           .value = guildHero},
                                          isLast);
    hill->MoveEndGameObject(house(Porch), x, newY);
    const int moved = server.count(Requests::MoveClubHouse);
    ASSERT_TRUE(until([&] { return server.count(Requests::MoveClubHouse) > moved; }));
    frame(10);
    EXPECT_EQ(house(Porch)->GetY(), newY);
    EXPECT_EQ(house(Porch)->GetStored(), guildHero);
    EXPECT_GT(house(Porch)->GetWorkTime(), 0);

    // If work ends while the player is away, one second is left, so that he requests the result when he
    // returns.
    playerDomain->_updateDomain(work + 1);
    for (const auto& record : playerDomain->GetDomainBuildingData())
        EXPECT_EQ(record.seconds, record.id == Porch ? 1 : 0);
}

TEST_F(GuildDomainTest, buildings_moved_together_are_sent_in_as_few_messages_as_possible) {
    // How many buildings fit into a message.
    constexpr size_t most = std::size(MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE{}.buildings);
    go();
    const int one = server.count(Requests::MoveClubHouse), many = server.count(Requests::MoveClubHouses);
    // The shop is moved to where it is already.
    hill->MoveEndGameObject(house(Shop), house(Shop)->GetX(), house(Shop)->GetY());
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouse), one);
    hill->MoveEndGameObject(house(Shop), 40, 50);
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouse), one + 1);
    RequestDomainBuildBatchUpdate(DomainMoved, std::vector<DomainPlace>(most + 1));
    frame(3);
    EXPECT_EQ(server.count(Requests::MoveClubHouses), many + 2);
}

TEST_F(GuildDomainTest, the_guild_pays_for_its_buildings) {
    sample::Club& club = server.world.sharedData().get<sample::Clubs>().all.back();
    club.wealth = 100'000;
    go();
    // An upgrade takes time, which can be skipped for a price.
    RequestDomainCreateBuild(kindOnHill(ClubHouses::ClubHall), Hall, 40, 40);
    ASSERT_TRUE(until([this] { return !house(Hall)->IsIdle(); }));
    RequestDomainSpeedBuilding(Hall);
    EXPECT_TRUE(until([this] { return house(Hall)->IsIdle() && house(Hall)->GetLvl() == 2; }));
    EXPECT_EQ(Guild::record().wealth, club.wealth);
    // The guild's level and its limit of members rise with the hall.
    EXPECT_EQ(Guild::record().level, 1);
    EXPECT_EQ(Guild::record().maxMembers, 25);
    // Hedges are upgraded together and at once, up to the level of the hall.
    constexpr int32_t hedgePrice = 300;
    const int32_t wealth = club.wealth;
    RequestDomainBuildBatchUpdate(DomainUpgraded, {{.building = Hedge}, {.building = Hedge + 1}});
    EXPECT_TRUE(until([=, this] { return house(Hedge)->GetLvl() == 2 && house(Hedge + 1)->GetLvl() == 2; }));
    EXPECT_EQ(Guild::record().wealth, wealth - 2 * hedgePrice);
}

TEST_F(GuildDomainTest, a_guild_in_debt_lacks_the_whole_price) {
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.wealth = INT32_MIN; });
    constexpr int level = 2;
    const PayInfo price = player->GetPayInfoBuilding(ClubHouses::ClubHall, level);
    EXPECT_GT(price.amount, 0);
    EXPECT_EQ(price.remainder, -price.amount);
}

}  // namespace
