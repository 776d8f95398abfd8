// Lists in which the player chooses heroes: their order, and which heroes they offer.
#include "Classes/Data/Heroes.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroSiteFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

TEST(HeroLists, heroes_are_sorted_by_awakening_quality_and_id) {
    auto hero = [](int id, int awake, int quality, int unfight) {
        T_HeroInfo h;
        h.Id = uint16_t(id);
        h.Awake = int8_t(awake);
        h.Quality = uint8_t(quality);
        h.UnFight = uint8_t(unfight);
        return h;
    };
    const T_HeroInfo heroes[] = {hero(9, 2, 0, 0), hero(8, 1, 2, 0), hero(7, 1, 1, 1), hero(1, 1, 1, 0),
                                 hero(2, 1, 1, 0)};
    std::vector<const T_HeroInfo*> list;
    for (const T_HeroInfo& h : heroes) list.insert(list.begin(), &h);
    std::sort(list.begin(), list.end(), SortHeroInfo);
    for (size_t i = 0; i < list.size(); ++i) EXPECT_EQ(list[i], &heroes[i]) << i;
}

TEST_F(GameTest, lists_of_heroes_offer_only_free_ones) {
    player->Init();
    player->SetUserId(5);
    auto add = [&](uint8_t id, uint16_t kind, uint32_t exp) {
        player->SetHeroListData({.exp = exp, .kind = kind, .id = id});
        return player->GetHeroById(id);
    };
    Hero *straw = add(1, StrawFellow, 0), *marta = add(2, MartaRye, 0), *old = add(3, MartaRye, 900'000),
         *fenn = add(4, FennRushlight, 0);
    UserLocalData::Instance()->heroes(LocalHeroPreference) = {2, 1, 4, 99};

    using Heroes = std::vector<Hero*>;
    EXPECT_EQ(HeroFilterByPreference(false), (Heroes{fenn, old, marta, straw}));
    fenn->tower = 5;
    marta->totem = 6;
    EXPECT_EQ(HeroFilterByType(false, PorchPost, player->GetHeroList()), Heroes{old});
    EXPECT_EQ(HeroFilterByType(false, CarvedPost, player->GetHeroList()), (Heroes{old, marta}));
    EXPECT_EQ(HeroFilterByPreference(true), (Heroes{marta, fenn}));

    auto* light = makeControl<D_Image>(10.f, 10.f);
    SetHeroBkg(light, marta->GetHeroInfo());
    EXPECT_EQ(light->GetImage().name, "ui/res/head_bk.png");
    player->SetProtectorLvl(1, 1);  // the Lampfolk's guardian reaches level 1
    SetHeroBkg(light, marta->GetHeroInfo());
    EXPECT_EQ(light->GetImage().name, "ui/res/head_bk_1.png");
    SetHeroCampByHero(light, marta);
    EXPECT_FALSE(light->isVisible());  // the hero doesn't have the guardian's new level yet
    player->_reflashHeroProtectorLvl(marta);
    SetHeroCampByHero(light, marta);
    EXPECT_TRUE(light->IsVisibleEx());
    player->Init();
}

// The filter for preferred heroes also lists those who can't be posted here.
TEST_F(GameTest, a_porch_also_lists_preferred_heroes_with_other_posts) {
    player->Init();
    player->SetUserId(5);
    auto* porch = static_cast<Building*>(
        GameObjectManager::Instance()->CreateObject(ObjectBuilding, Houses::HeroPorch));
    porch->SetID(1);
    porch->SetLvl(1);
    ASSERT_TRUE(player->_addBuilding(porch, false));
    player->SetHeroListData({.kind = MartaRye, .id = 2});
    player->SetHeroListData({.kind = FennRushlight, .id = 4});
    player->GetHeroById(4)->tower = 7;
    UserLocalData::Instance()->heroes(LocalHeroPreference) = {4};

    auto* screen = HeroSiteFrame::Instance();
    const auto listed = [&] {
        std::vector<int> heroes;
        for (D_Canvas* row : screen->get<D_ListBox>("ListBoxCanvs.HeroListBox")->GetItems())
            if (row->Find("HeroCanvs")->isVisible()) heroes.push_back(row->Find("HeroCanvs")->getTag());
        return heroes;
    };
    screen->Show(porch);
    const auto* light = control<D_Image>(screen, "FilterCanvs.FilterBtn.Img");
    EXPECT_EQ(listed(), std::vector<int>{2});
    EXPECT_TRUE(light->IsGray());
    tap(screen, "FilterCanvs.FilterBtn");
    EXPECT_EQ(listed(), std::vector<int>{4});
    EXPECT_FALSE(light->IsGray());
    tap(screen, "FilterCanvs.FilterBtn");
    EXPECT_EQ(listed(), std::vector<int>{2});
    EXPECT_TRUE(light->IsGray());
    screen->Close();
    player->Init();
}

TEST_F(GameTest, a_porch_shows_runes_only_once_they_are_unlocked) {
    constexpr uint16_t KettleRune = 4011;
    enterMainCity();
    Building* porch = player->GetBuildingByBaseId(Houses::HeroPorch);
    ASSERT_TRUE(porch);
    const auto& heroes = player->GetHeroList();
    const auto sits =
        std::ranges::find_if(heroes, [=](const auto& hero) { return hero.second->site == porch->GetID(); });
    ASSERT_NE(sits, heroes.end());
    sits->second->InlayPosyId(0, KettleRune);
    auto* screen = HeroSiteFrame::Instance();
    for (const bool knows : {false, true}) {
        player->SetBattlePower(knows ? 10'000 : 9'999);
        screen->Show(porch);
        for (const char* part : {"PosyImg", "RunesBkg"})
            EXPECT_EQ(isShown(screen, std::string("HeroCanvas.") + part), knows) << part;
        screen->Close();
    }
}

}  // namespace
