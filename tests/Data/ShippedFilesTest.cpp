// Checks that the game can read each form of file that the build's tools write.
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "tests/support/Assets.h"
#include "tests/support/DataTest.h"

using ShippedFiles = DataTest;

TEST_F(ShippedFiles, the_game_can_read_the_files_that_the_build_makes) {
    engine::hostFolders(shippedAssets(), engine::writablePath());
    Tinyxml_loader::Forget();

    // A scrambled table that joins the texts of all features.
    StaticDB db;
    db.Init();
    EXPECT_EQ(db.GetTextInfo(1), "OK");
    EXPECT_EQ(engine::readFile("qz_data/text_en.xml")->find("<Text"), std::string::npos);

    // Descriptions in an archive: the list of nodes, to which many files add, and a packed figure.
    auto nodes = Tinyxml_loader::LoadTiXmlCodumentFromData("xml/node/NodeList.xml");
    ASSERT_TRUE(nodes);
    EXPECT_EQ(Row(nodes).f32("NodeScaleBase"), 2);
    EXPECT_TRUE(Row(nodes).child("Node"));
    const std::string figure = "5001", itsId = char(figure.size()) + figure;
    EXPECT_TRUE(Tinyxml_loader::LoadDataFromSBData("xml/node/5001.data")->starts_with(itsId));

    // A packed picture, its colours multiplied by alpha.
    auto* house = engine::Image::create(*engine::readFile("animation/1/1_0.png.pvr.ccz"));
    ASSERT_TRUE(house);
    EXPECT_EQ(house->getWidth(), 480);
    EXPECT_TRUE(house->isPremultiplied());
}
