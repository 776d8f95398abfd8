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
    const auto rings = [&](uint16_t kind, int id) {
        std::vector<float> cells;
        if (engine::Node* ellipse = EllipseBase::GetEllipseBase(*build(kind, id, 1), *player))
            for (engine::Node* ring : ellipse->children())
                cells.push_back(ring->boundingBox().size.width / 96);
        return cells;
    };
    EXPECT_EQ(rings(GreatLamp, 1), (std::vector<float>{}));
    EXPECT_EQ(rings(SlingerTower, 2), (std::vector<float>{4 + 2 * 9}));
    EXPECT_EQ(rings(SoupTower, 3), (std::vector<float>{4 + 2 * 12, 4 + 2 * 3}));
}

TEST_F(BuildingsTest, a_store_raises_the_limit_of_its_resource) {
    const int32_t room = buildingTables().GetBuildLvlInfo(CoinCellar, 2)->Resources_Stored;
    build(CoinCellar, 1, 2, 1000.7f);
    EXPECT_EQ(player->GetMaxMoney(), room);
    player->ApplyBuildingAttri(1, false);
    EXPECT_EQ(player->GetMaxMoney(), 0);
    player->SetPlunderSacle(0.3f);
    EXPECT_EQ(player->GetBuildingStorage(1), 300);
    build(SlingerTower, 2, 1, 50);
    EXPECT_EQ(player->GetBuildingStorage(2), 0);
    EXPECT_EQ(player->GetBuildingStorage(3), 0);
}

TEST_F(BuildingsTest, evolved_towers_count_as_their_original_kind) {
    EXPECT_EQ(player->GetBuildingMaxNumByID(PennyMill), 0);  // none without a Great Lamp
    build(SlingerTower, 7, 4);
    build(SlingerTower, 3, 4);
    build(BoltTower, 1, 2);
    EXPECT_EQ(player->GetBuildingByBaseIdMaxLvl(SlingerTower)->GetID(), 3);
    EXPECT_EQ(player->GetBuildingNumByID(SlingerTower), 3);
    EXPECT_EQ(player->GetBuildingNumByIdLvl(SlingerTower, 3), 2);
    EXPECT_EQ(player->GetBuildingNumByID(BoltTower), 0);

    build(GreatLamp, 9, 1);
    const auto& levels = buildingTables().GetBuildInfo(GreatLamp)->Levels;
    EXPECT_EQ(player->GetBuildingMaxNumByID(PennyMill), levels.front().BuildingNum.at(PennyMill));
    EXPECT_EQ(player->GetBuildingLimitNumByID(PennyMill), levels.back().BuildingNum.at(PennyMill));
    const int next = player->GetBuildingNextLevelByID(PennyMill, levels.front().BuildingNum.at(PennyMill));
    EXPECT_GT(next, 1);
    EXPECT_EQ(player->GetBuildingNextLevelByID(PennyMill, 250), 0);
    player->SetBuildingQueueMax(5);
    EXPECT_EQ(player->GetBuildingCreditQueueNum(), 3);
}

TEST_F(BuildingsTest, levels_of_skins_with_the_same_mark_add_up_to_open_a_talent) {
    // Finds two skins of the same mark, each with a kind of building that can wear it.
    std::vector<const T_BuildSkinInfo*> skins;
    for (int id = 1; id < 2000 && skins.size() < 2; ++id) {
        const T_BuildSkinInfo* skin = homeTables().GetBuildSkinInfo(id);
        if (skin && skin->building && skin->type && skin->type->TypeMark == 2) skins.push_back(skin);
    }
    ASSERT_EQ(skins.size(), 2u);
    const T_BuildSkinLvlInfo &a = skins[0]->levels.begin()->second, &b = skins[1]->levels.begin()->second;
    MSG_RESP_BUILD_SKIN_INFO m{.boundCount = 255,
                               .ownedCount = 60000,
                               .userId = 5,
                               .owned = {uint16_t(a.LvId), uint16_t(b.LvId)},
                               .selectedMark = 2};
    m.bound[0] = {skins[0]->building->Id, uint16_t(a.LvId)};
    receive(m);
    BuildingSkins& mine = player->buildingSkins;
    EXPECT_EQ(mine.GetBuildSkinInfoBySkinID(skins[0]->SkinId), &a);
    EXPECT_FALSE(mine.GetBuildSkinBindInfo(skins[0]->building->Id));
    EXPECT_FALSE(mine.GetBuildSkinTalentInfo());
    m.full = 1;
    receive(m);
    EXPECT_EQ(mine.GetBuildSkinBindInfo(skins[0]->building->Id), &a);
    EXPECT_EQ(mine.GetBuildSkinSumLvl(2), a.Lv + b.Lv);
    Building* dressed = build(skins[0]->building->Id, 4, 1);
    EXPECT_EQ(mine.GetPlayerBuildSkinAdd(dressed->GetBaseID(), SkinAddsHp), a.Hp);
    const bool opens = homeTables().GetBuildSkinTalenInfo(2, a.Lv + b.Lv);
    EXPECT_EQ(mine.GetBuildSkinTalentInfo() != nullptr, opens);
}

TEST_F(BuildingsTest, enough_battle_power_unlocks_features) {
    Player_Power* power = Player_Power::Instance();
    player->SetBattlePower(2499);
    EXPECT_FALSE(power->CheckFeatureOpen(FeatureTeamDungeon));
    player->SetBattlePower(2500);
    EXPECT_TRUE(power->CheckFeatureOpen(FeatureTeamDungeon));
    EXPECT_TRUE(power->IsFeatureOpen(GameFeatureType(99)));
    EXPECT_EQ(power->GetFeatureOpenBattlePower(FeatureCampDungeon), heroCampTables().campPower());

    MSG_RESP_BUYNOBILITYGIFT m{.result = 1, .bought = 2};
    receive(m);
    EXPECT_FALSE(power->IsNobilityGiftPurchased(0));
    m.result = 0;
    receive(m);
    EXPECT_TRUE(power->IsNobilityGiftPurchased(0));
    EXPECT_FALSE(power->IsNobilityGiftPurchased(1));
}

}  // namespace
