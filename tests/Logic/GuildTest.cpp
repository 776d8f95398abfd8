// The player as a member of a guild: what he may do, what the guild's messages change, and what he loses when
// he leaves.
#include "Classes/Logic/Guild/Guild.h"

#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "server/Guild.h"
#include "server/Purse.h"
#include "tests/support/GameTest.h"

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

struct GuildTest : GameTest {
    GuildTest() {
        enterMainCity();
        until([] { return Guild::record().guildId == NoGuild; });
        me = player->GetUserId();
    }

    static constexpr int64_t Another = 7;  // id of another member
    static constexpr int32_t Ours = 5;     // id of the guild that tests make up for the player

    static MSG_RESP_CONSORTIAMYSELF guild(int32_t id, uint8_t job) {
        MSG_RESP_CONSORTIAMYSELF m{};
        m.guildId = id;
        m.leaderId = job == JobLeader ? GetMainPlayer()->GetUserId() : Another;
        m.job = job;
        m.members = 12;
        return m;
    }
    static News news(News::Kind kind, int64_t user = Another) {
        News m{};
        m.kind = kind;
        m.userId = user;
        return m;
    }
    // The player's guild on the server; null without one.
    sample::Club* club() { return sample::clubOf(server.account()); }
    void join(int32_t id) {
        RequestJoinConsortia(id);
        ASSERT_TRUE(until([=] { return Guild::record().guildId == id; }));
    }
    void donate(int keepsakes) {
        RequestConsortiaPresent(PresentKeepsakes, keepsakes);
        ASSERT_TRUE(until([=] { return playerGuild->donatedToday() == keepsakes; }));
    }

    int64_t me = 0;
};

TEST_F(GuildTest, only_its_leader_decides_for_a_guild) {
    EXPECT_FALSE(Guild::HaveConsortiaAuthority(ConsortiaOpt::MoveBuildings));
    for (uint8_t job : {JobLeader, JobVice, JobNone}) {
        SCOPED_TRACE(int(job));
        receive(guild(Ours, job));
        for (int option = 0; option < int(ConsortiaOpt::Count); ++option)
            EXPECT_EQ(Guild::HaveConsortiaAuthority(ConsortiaOpt(option)), job == JobLeader) << option;
        EXPECT_FALSE(Guild::HaveConsortiaAuthority(ConsortiaOpt::Count));
        EXPECT_EQ(Guild::isManager(), job != JobNone);
    }
    // Without a guild, the field `leaderId` holds the seconds until the player may join one. If this number
    // equals his id, he still isn't a leader.
    auto none = guild(NoGuild, JobNone);
    none.leaderId = me;
    receive(none);
    EXPECT_FALSE(Guild::isLeader());
    EXPECT_EQ(playerGuild->joinWait(), me);
}

TEST_F(GuildTest, news_of_members_and_defences_update_the_guilds_record) {
    receive(guild(Ours, JobNone));
    News m = news(News::Joined);
    m.level = 2;
    m.wealth = 900;
    receive(m);
    EXPECT_EQ(Guild::record().members, 13);
    EXPECT_EQ(Guild::record().wealth, 900);
    EXPECT_EQ(Guild::record().maxMembers, 30);
    receive(news(News::Left));
    EXPECT_EQ(Guild::record().members, 12);

    m = news(News::DefendValues);
    m.defendLevel = 1, m.defendReward = 2, m.defendFights = 3, m.defendRecordLevel = 4;
    m.defendRecordTime = 5, m.defendRecordVideo = 6;
    receive(m);
    const auto& g = Guild::record();
    EXPECT_EQ((std::vector<int>{g.defendLevel, g.defendReward, g.defendFights, g.defendRecordLevel,
                                g.defendRecordTime, g.defendRecordVideo}),
              (std::vector<int>{1, 2, 3, 4, 5, 6}));
}

TEST_F(GuildTest, only_his_own_donations_count_for_a_members_title) {
    receive(guild(Ours, JobNone));
    News m = news(News::Donated, me);
    m.amount = 8;
    receive(m);
    m.userId = Another;
    receive(m);
    EXPECT_EQ(Guild::record().contribution, 8);
    EXPECT_EQ(playerGuild->donatedToday(), 8);
}

TEST_F(GuildTest, a_player_can_become_the_leader_and_lose_the_office_again) {
    receive(guild(Ours, JobNone));
    News m = news(News::NewLeader);
    m.secondId = me;
    receive(m);
    EXPECT_TRUE(Guild::isLeader());
    m.userId = me;
    m.secondId = Another;
    receive(m);
    EXPECT_EQ(Guild::record().job, JobNone);
    EXPECT_FALSE(Guild::isManager());
}

TEST_F(GuildTest, a_player_who_leaves_a_guild_loses_its_data) {
    const auto member = std::make_shared<bool>(true);  // shared, since the listener outlives this test
    GuildNews::onMembership([member](bool is) { *member = is; });
    receive(guild(Ours, JobNone));
    player->SetConsortiaWealth(300);
    const int told = server.count(Requests::JoinClub);
    receive(news(News::Left, me));
    EXPECT_EQ(Guild::record().guildId, NoGuild);
    EXPECT_EQ(player->GetConsortiaWealth(), 0);
    EXPECT_FALSE(*member);
    EXPECT_TRUE(until([&] { return server.count(Requests::JoinClub) > told; }));
    EXPECT_EQ(server.last<MSG_REQUEST_JOINCONSORTIA>().guildId, NoGuild);
}

TEST_F(GuildTest, a_player_who_leaves_a_guild_keeps_his_own_buffs_and_rewards) {
    receive(guild(Ours, JobNone));
    constexpr int32_t buff = 1;
    receive(MSG_RESP_DOMAIN_BUFFERINFO{.buffs = {{.id = buff, .seconds = 600}}, .count = 1});
    MSG_RESP_GUILD_DEFEND_GET_REWARD reward{};
    reward.kind = DefendFirstPass;
    reward.level = 3;
    receive(reward);
    playerDomain->_addDomainBuilding({.seconds = 90, .id = 4});
    ASSERT_TRUE(playerDomain->isBuilding());

    receive(news(News::Left, me));
    EXPECT_FALSE(playerDomain->isBuilding());
    EXPECT_TRUE(playerDomain->GetDomainBuildingData().empty());
    EXPECT_TRUE(playerDomain->GetDomainBuffSurplusTime(buff));
    EXPECT_EQ(playerDomain->defendRewardLevel(), 3);
}

TEST_F(GuildTest, a_player_can_join_a_guild_that_has_room_and_for_which_he_is_strong_enough) {
    EXPECT_FALSE(Guild::join({.id = sample::UmbrellaSociety, .members = 20, .maxMembers = 20}));
    EXPECT_FALSE(Guild::join({.id = sample::DraughtExcluders, .neededPower = 1'000'000}));
    ASSERT_TRUE(Guild::join({.id = sample::SoupClub, .members = 24, .maxMembers = 25, .neededPower = 5'000}));
    ASSERT_TRUE(until([] { return Guild::record().guildId == sample::SoupClub; }));
    EXPECT_EQ(Guild::record().members, 25);
}

TEST_F(GuildTest, the_server_refuses_what_only_a_leader_may_do) {
    join(sample::SoupClub);
    constexpr uint8_t otherBanner = 38;
    constexpr int32_t anyPower = 0, price = 200;
    constexpr bool unchecked = true;
    RequestConsortiaDelMember(sample::FirstSimulated + 1);
    RequestConsortiaSetJob(me, JobVice);
    RequestConsortiaGiven(me);
    RequestEditConsortia(anyPower, otherBanner, "All mine!");
    RequestConsortiaRecruiMentPublish(price, anyPower, unchecked);
    donate(5);  // once this is answered, so are the requests before it
    EXPECT_EQ(club()->members.size(), 25u);
    EXPECT_EQ(club()->find(me)->job, JobNone);
    EXPECT_NE(club()->notice, "All mine!");
}

TEST_F(GuildTest, a_player_who_leaves_a_guild_loses_his_pledges_and_has_to_wait_for_the_next) {
    join(sample::SoupClub);
    donate(5);
    const int32_t& pledges = server.account().get<sample::Purse>()[sample::GuildWealth];
    EXPECT_GT(pledges, 0);
    RequestConsortiaDelMember(me);
    ASSERT_TRUE(until([] { return Guild::record().guildId == NoGuild && playerGuild->joinWait() > 0; }));
    EXPECT_EQ(pledges, 0);
}

TEST_F(GuildTest, a_founder_leads_his_guild_until_he_hands_it_over) {
    constexpr uint8_t banner = 37;
    constexpr int32_t neededPower = 500;
    RequestCreateConsortia("Ladle Lovers", "Ladles up!", banner, neededPower);
    ASSERT_TRUE(until([] { return Guild::isLeader(); }));
    EXPECT_EQ(text(Guild::record().name), "Ladle Lovers");
    ASSERT_TRUE(until([this] { return !club()->applicants.empty(); }));
    const int64_t newcomer = club()->applicants.front();
    constexpr bool accept = true;
    RequestDealConsortiaAuthUser(newcomer, accept);
    ASSERT_TRUE(until([] { return Guild::record().members == 2; }));
    RequestConsortiaSetJob(newcomer, JobVice);
    ASSERT_TRUE(until([&] { return club()->find(newcomer)->job == JobVice; }));
    RequestConsortiaGiven(newcomer);
    ASSERT_TRUE(until([] { return !Guild::isLeader(); }));
    EXPECT_EQ(Guild::record().leaderId, newcomer);
}

}  // namespace
