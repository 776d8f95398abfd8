// Buildings with the values of the sample tables, their skins, and the features that battle power unlocks.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/scene/map/EllipseBase.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "tests/support/EmptyTown.h"

namespace {

using namespace Houses;

struct BuildingsTest : EmptyTown {};

TEST_F(BuildingsTest, a_tower_shows_its_range) {
    constexpr float cell = 96;  // width of a cell on the map
    const auto rings = [&](uint16_t kind, int id) {
        std::vector<float> cells;
        if (engine::Node* ellipse = EllipseBase::GetEllipseBase(*build(kind, id, 1), *player))
            for (engine::Node* ring : ellipse->children())
                cells.push_back(ring->boundingBox().size.width / cell);
        return cells;
    };
    const auto around = [](float range) {
        constexpr float tower = 4;  // cells
        return range + tower + range;
    };
    EXPECT_EQ(rings(GreatLamp, 1), (std::vector<float>{}));
    EXPECT_EQ(rings(SlingerTower, 2), std::vector{around(9)});
    EXPECT_EQ(rings(SoupTower, 3), (std::vector{around(12), around(3)}));
}

TEST_F(BuildingsTest, a_store_raises_the_limit_of_its_resource) {
    constexpr int cellar = 1;  // the cellar's id
    constexpr uint8_t level = 2;
    const int32_t room = buildingTables().GetBuildLvlInfo(CoinCellar, level)->Resources_Stored;
    build(CoinCellar, cellar, level);
    EXPECT_EQ(player->GetMaxMoney(), room);
    constexpr bool removes = false;
    player->ApplyBuildingAttri(cellar, removes);
    EXPECT_EQ(player->GetMaxMoney(), 0);
}

TEST_F(BuildingsTest, a_raid_can_take_a_part_of_what_a_store_holds) {
    constexpr int cellar = 1, tower = 2, unknown = 3;  // ids
    build(CoinCellar, cellar, 1, 1000.7f);
    build(SlingerTower, tower, 1, 50);
    player->SetPlunderSacle(0.3f);
    EXPECT_EQ(player->GetBuildingStorage(cellar), 300);
    EXPECT_EQ(player->GetBuildingStorage(tower), 0);
    EXPECT_EQ(player->GetBuildingStorage(unknown), 0);
}

TEST_F(BuildingsTest, evolved_towers_count_as_their_original_kind) {
    build(SlingerTower, 7, 4);
    build(SlingerTower, 3, 4);
    build(BoltTower, 1, 2);
    EXPECT_EQ(player->GetBuildingByBaseIdMaxLvl(SlingerTower)->GetID(), 3);
    EXPECT_EQ(player->GetBuildingNumByID(SlingerTower), 3);
    EXPECT_EQ(player->GetBuildingNumByIdLvl(SlingerTower, 3), 2);
    EXPECT_EQ(player->GetBuildingNumByID(BoltTower), 0);
}

TEST_F(BuildingsTest, the_great_lamp_limits_the_number_of_other_buildings) {
    EXPECT_EQ(player->GetBuildingMaxNumByID(PennyMill), 0);  // none without a Great Lamp
    build(GreatLamp, 9, 1);
    const auto& levels = buildingTables().GetBuildInfo(GreatLamp)->Levels;
    const int atFirst = levels.front().BuildingNum.at(PennyMill);
    EXPECT_EQ(player->GetBuildingMaxNumByID(PennyMill), atFirst);
    EXPECT_EQ(player->GetBuildingLimitNumByID(PennyMill), levels.back().BuildingNum.at(PennyMill));
    EXPECT_GT(player->GetBuildingNextLevelByID(PennyMill, atFirst), 1);
    constexpr int tooMany = 250;
    EXPECT_EQ(player->GetBuildingNextLevelByID(PennyMill, tooMany), 0);
}

TEST_F(BuildingsTest, all_builders_but_the_first_two_were_bought) {
    player->SetBuildingQueueMax(5);
    EXPECT_EQ(player->GetBuildingCreditQueueNum(), 3);
}

TEST_F(BuildingsTest, levels_of_skins_with_the_same_mark_add_up_to_open_a_talent) {
    constexpr uint8_t mark = 2;
    std::vector<const T_BuildSkinInfo*> skins;
    for (const auto& [id, skin] : homeTables().buildSkins())
        if (skin->building && skin->type->TypeMark == mark) skins.push_back(skin);
    ASSERT_GE(skins.size(), 2u);
    const T_BuildSkinLvlInfo &a = skins[0]->levels.begin()->second, &b = skins[1]->levels.begin()->second;
    // The counts are larger than the lists, which must do no harm.
    MSG_RESP_BUILD_SKIN_INFO m{.boundCount = UINT8_MAX,
                               .ownedCount = UINT16_MAX,
                               .userId = player->GetUserId(),
                               .owned = {uint16_t(a.LvId), uint16_t(b.LvId)},
                               .selectedMark = mark};
    m.bound[0] = {skins[0]->building->Id, uint16_t(a.LvId)};
    // Of a message that isn't `full`, only the owned skins count.
    receive(m);
    BuildingSkins& mine = player->buildingSkins;
    EXPECT_EQ(mine.GetBuildSkinInfoBySkinID(skins[0]->SkinId), &a);
    EXPECT_FALSE(mine.GetBuildSkinBindInfo(skins[0]->building->Id));
    EXPECT_FALSE(mine.GetBuildSkinTalentInfo());
    m.full = 1;
    receive(m);
    EXPECT_EQ(mine.GetBuildSkinBindInfo(skins[0]->building->Id), &a);
    EXPECT_EQ(mine.GetBuildSkinSumLvl(mark), a.Lv + b.Lv);
    Building* dressed = build(skins[0]->building->Id, 4, 1);
    EXPECT_EQ(mine.GetPlayerBuildSkinAdd(dressed->GetBaseID(), SkinAddsHp), a.Hp);
    const bool opens = homeTables().GetBuildSkinTalenInfo(mark, a.Lv + b.Lv);
    EXPECT_EQ(mine.GetBuildSkinTalentInfo() != nullptr, opens);
}

TEST_F(BuildingsTest, enough_battle_power_unlocks_features) {
    Player_Power* features = Player_Power::Instance();
    constexpr uint32_t enough = 2'500;
    player->SetBattlePower(enough - 1);
    EXPECT_FALSE(features->CheckFeatureOpen(FeatureTeamDungeon));
    player->SetBattlePower(enough);
    EXPECT_TRUE(features->CheckFeatureOpen(FeatureTeamDungeon));
    const auto unknown = GameFeatureType(99);
    EXPECT_TRUE(features->IsFeatureOpen(unknown));
    EXPECT_EQ(features->GetFeatureOpenBattlePower(FeatureCampDungeon), heroCampTables().campPower());
}

TEST_F(BuildingsTest, the_gift_of_a_rank_is_bought_once_the_server_says_so) {
    Player_Power* ranks = Player_Power::Instance();
    constexpr int first = 0, second = 1;
    MSG_RESP_BUYNOBILITYGIFT m{.result = 1, .bought = 0b10};  // 1: refused
    receive(m);
    EXPECT_FALSE(ranks->IsNobilityGiftPurchased(first));
    m.result = 0;
    receive(m);
    EXPECT_TRUE(ranks->IsNobilityGiftPurchased(first));
    EXPECT_FALSE(ranks->IsNobilityGiftPurchased(second));
}

}  // namespace
