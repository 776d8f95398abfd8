// The heroes of a guild, who defend its domain: they are trained, and posted at porches.
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/UI/GuildDomainTest.h"

namespace {

struct GuildDomainHeroesTest : GuildDomainTest {
    // Returns the guild's first hero in the window of the porch.
    D_Control* firstHero() {
        return control<D_ListBox>(porchWindow, "ListBoxCanvs.HeroListBox")->Data(0)->Find("HeroCanvs");
    }

    CD_HeroSiteFrame* porchWindow = CD_HeroSiteFrame::Instance();
};

TEST_F(GuildDomainHeroesTest, guild_heroes_can_be_trained_and_posted) {
    go();
    ASSERT_EQ(hill->GetHeroList().size(), 1u);
    const uint32_t guildHero = uint32_t(hill->GetHeroList().begin()->first);
    auto* screen = CD_HeroFrame::Instance();
    screen->ShowHeroDonate(guildHero, DonateExp);
    frame(WindowOpens);
    const uint32_t before = hill->GetHeroById(guildHero)->GetExp();
    tap(screen, "HeroDonateCanvs.ChoiceCanvs.Item1.DonateCanvs");
    EXPECT_TRUE(until([&] { return uint32_t(hill->GetHeroById(guildHero)->GetExp()) > before; }));
    screen->Close();
    hill->MyRequestSetGuildHeroBase(Porch, hill->GetHeroById(guildHero));
    EXPECT_TRUE(until([&] { return int(house(Porch)->GetStored()) == int(guildHero); }));
    porchWindow->Show(house(Porch));
    frame(WindowOpens);
    porchWindow->Close();
    CD_HeroRecruitFrame::Instance()->Show();
    frame(WindowOpens);
    CD_HeroRecruitFrame::Instance()->Close();
    comeHome();
}

TEST_F(GuildDomainHeroesTest, posting_guild_heroes_needs_a_rank) {
    go();
    porchWindow->Show(house(Porch));
    frame(WindowOpens);
    const auto tapHero = [&] {
        tap(firstHero());
        frame(WindowOpens);
    };
    const uint8_t job = Guild::record().job;
    Guild::edit([](MSG_RESP_CONSORTIAMYSELF& guild) { guild.job = JobNone; });
    const int asked = server.count(Requests::SeatGuide);
    tapHero();
    EXPECT_EQ(server.count(Requests::SeatGuide), asked);
    Guild::edit([=](MSG_RESP_CONSORTIAMYSELF& guild) { guild.job = job; });
    tapHero();
    EXPECT_EQ(server.count(Requests::SeatGuide), asked + 1);
    porchWindow->Close();
}

TEST_F(GuildDomainHeroesTest, a_double_tap_posts_a_guild_hero_once) {
    go();
    const int guildHero = hill->GetHeroList().begin()->first;
    const auto sits = [&] { return int(house(Porch)->GetStored()) == guildHero; };
    ASSERT_FALSE(sits());
    porchWindow->Show(house(Porch));
    doubleTap(firstHero());
    frame(30);
    EXPECT_TRUE(sits());
    tap(firstHero());  // a second tap takes the hero away again
    EXPECT_TRUE(until([&] { return !sits(); }));
    porchWindow->Close();
}

}  // namespace
