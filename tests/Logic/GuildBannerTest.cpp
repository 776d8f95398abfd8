#include "Classes/Logic/Town/GuildBanner.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/files/Files.h"
#include "tests/support/Assets.h"
#include "tests/support/EngineTest.h"

namespace {

struct GuildBannerTest : EngineTest {
    engine::Node* house = engine::autoreleased(new engine::Node);
    GuildBanner flag;
    MSG_RESP_CONSORTIAMYSELF guild{};

    GuildBannerTest() {
        engine::hostFolders(shippedAssets(), "");
        StaticDB::Instance()->Init();
        scene->addChild(house);
        house->setPosition(300, 300);
        house->setScale(2);  // as maps show houses
        guild.guildId = GuildNotKnownYet;
    }
    D_Canvas* canvas() { return dynamic_cast<D_Canvas*>(house->findChild(10005)); }
    std::string picture() { return canvas()->Find<D_Image>("CanvasItem.CorpsBanner")->GetImage().name; }
};

TEST_F(GuildBannerTest, the_flag_over_the_club_house) {
    EXPECT_FALSE(flag.update(*house, guild, true));
    ASSERT_TRUE(canvas());
    EXPECT_EQ(picture(), "ui/res/Consortia/consortia_loading.png");

    guild.guildId = 7;
    guild.banner = 2;
    setText(guild.name, "Evening Soup Club");
    EXPECT_FALSE(flag.update(*house, guild, true));
    EXPECT_EQ(canvas()->Find<D_Label>("CanvasItem.LabelName")->GetText(), "Evening Soup Club");
    EXPECT_EQ(picture(), StaticDB::Instance()->GetCorpsBannerInfo(2)->ImageIcon);

    guild.bossOpen = 1;
    EXPECT_FALSE(flag.update(*house, guild, false));  // a visitor's business it isn't
    EXPECT_FALSE(canvas()->GetControl("ImgBoss"));
    EXPECT_TRUE(flag.update(*house, guild, true));
    EXPECT_TRUE(canvas()->GetControl("ImgBoss")->isVisible());
    EXPECT_FALSE(canvas()->GetControl("CanvasItem.CorpsBanner")->isVisible());

    guild.guildId = NoGuild;
    EXPECT_FALSE(flag.update(*house, guild, true));
    EXPECT_FALSE(canvas()->isVisible());
}

}  // namespace
