// Lists in which the player chooses heroes: their order, which heroes they offer, and their colours.
#include "Classes/Data/Heroes.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroBindFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroSiteFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

namespace {

TEST(HeroLists, heroes_are_sorted_by_awakening_quality_and_id) {
    const T_HeroInfo heroes[] = {{.Id = 9, .Awake = 2},
                                 {.Id = 8, .Awake = 1, .Quality = QualityPurple},
                                 {.Id = 7, .Awake = 1, .Quality = QualityBlue, .UnFight = 1},
                                 {.Id = 1, .Awake = 1, .Quality = QualityBlue},
                                 {.Id = 2, .Awake = 1, .Quality = QualityBlue}};
    std::vector<const T_HeroInfo*> list;
    for (const T_HeroInfo& hero : heroes) list.insert(list.begin(), &hero);
    std::sort(list.begin(), list.end(), SortHeroInfo);
    for (size_t i = 0; i < list.size(); ++i) EXPECT_EQ(list[i], &heroes[i]) << i;
}

// The player isn't logged in, and has only the heroes and buildings that a test gives him.
struct HeroListsTest : GameTest {
    HeroListsTest() {
        player->Init();
        player->SetUserId(5);
    }
    ~HeroListsTest() override {
        HeroSiteFrame::Instance()->Close();
        player->Init();
    }
    Hero* add(uint8_t id, uint16_t kind, uint32_t exp = 0) {
        return player->SetHeroListData({.exp = exp, .kind = kind, .id = id});
    }
    static void prefer(const HeroIds& heroes) {
        UserLocalData::Instance()->heroes(LocalHeroPreference) = heroes;
    }
};

TEST_F(HeroListsTest, lists_of_heroes_offer_only_free_ones) {
    Hero *straw = add(1, StrawFellow), *marta = add(2, MartaRye), *trained = add(3, MartaRye, 900'000),
         *fenn = add(4, FennRushlight);
    constexpr int removed = 99;  // the id of a hero whom the player doesn't have any more
    prefer({2, 1, 4, removed});

    using Heroes = std::vector<Hero*>;
    EXPECT_EQ(HeroFilterByPreference(false), (Heroes{fenn, trained, marta, straw}));
    fenn->tower = 5;
    marta->totem = 6;
    EXPECT_EQ(HeroFilterByType(false, PorchPost, player->GetHeroList()), Heroes{trained});
    EXPECT_EQ(HeroFilterByType(false, CarvedPost, player->GetHeroList()), (Heroes{trained, marta}));
    EXPECT_EQ(HeroFilterByPreference(true), (Heroes{marta, fenn}));
}

TEST_F(HeroListsTest, a_hero_has_the_colours_of_his_race_once_its_guardian_is_awake) {
    constexpr int lampfolk = 1;
    Hero* marta = add(2, MartaRye);
    auto* picture = makeControl<D_Image>(10.f, 10.f);
    SetHeroBkg(picture, marta->GetHeroInfo());
    EXPECT_EQ(picture->GetImage().name, "ui/res/head_bk.png");
    player->SetProtectorLvl(lampfolk, 1);
    SetHeroBkg(picture, marta->GetHeroInfo());
    EXPECT_EQ(picture->GetImage().name, "ui/res/head_bk_1.png");
    SetHeroCampByHero(picture, marta);
    EXPECT_FALSE(picture->isVisible());  // the hero doesn't have the guardian's new level yet
    player->_reflashHeroProtectorLvl(marta);
    SetHeroCampByHero(picture, marta);
    EXPECT_TRUE(picture->IsVisibleEx());
}

// The filter for preferred heroes also lists those who can't be posted here.
TEST_F(HeroListsTest, a_porch_also_lists_preferred_heroes_with_other_posts) {
    auto* porch = static_cast<Building*>(
        GameObjectManager::Instance()->CreateObject(ObjectBuilding, Houses::HeroPorch));
    porch->SetID(1);
    porch->SetLvl(1);
    ASSERT_TRUE(player->_addBuilding(porch, false));
    constexpr int martasId = 2, fennsId = 4;
    add(martasId, MartaRye);
    add(fennsId, FennRushlight)->tower = 7;
    prefer({fennsId});

    auto* screen = HeroSiteFrame::Instance();
    const auto listed = [&] {
        std::vector<int> heroes;
        for (D_Canvas* row : screen->get<D_ListBox>("ListBoxCanvs.HeroListBox")->GetItems())
            if (row->Find("HeroCanvs")->isVisible()) heroes.push_back(row->Find("HeroCanvs")->getTag());
        return heroes;
    };
    screen->Show(porch);
    // The button is grey while the filter is off.
    const auto* filter = control<D_Image>(screen, "FilterCanvs.FilterBtn.Img");
    EXPECT_EQ(listed(), std::vector<int>{martasId});
    EXPECT_TRUE(filter->IsGray());
    tap(screen, "FilterCanvs.FilterBtn");
    EXPECT_EQ(listed(), std::vector<int>{fennsId});
    EXPECT_FALSE(filter->IsGray());
    tap(screen, "FilterCanvs.FilterBtn");
    EXPECT_EQ(listed(), std::vector<int>{martasId});
    EXPECT_TRUE(filter->IsGray());
}

TEST_F(GameTest, a_porch_shows_runes_only_once_they_are_unlocked) {
    constexpr uint16_t kettleRune = 4011;
    enterMainCity();
    Building* porch = player->GetBuildingByBaseId(Houses::HeroPorch);
    ASSERT_TRUE(porch);
    Hero* posted = player->heroOn(*porch);
    ASSERT_TRUE(posted);
    posted->InlayPosyId(0, kettleRune);
    auto* screen = HeroSiteFrame::Instance();
    for (const bool unlocked : {false, true}) {
        player->SetBattlePower(unlocked ? VersesNeedPower : VersesNeedPower - 1);
        screen->Show(porch);
        for (const char* part : {"PosyImg", "RunesBkg"})
            EXPECT_EQ(isShown(screen, std::string("HeroCanvas.") + part), unlocked) << part;
        screen->Close();
    }
}

TEST_F(GameTest, the_vanguard_keeps_its_order_and_heroes_can_get_pets) {
    constexpr uint32_t burlsId = 3;
    enterMainCity();
    HeroBindFrame* screen = HeroBindFrame::Instance();
    screen->ShowHero(burlsId);
    auto* list = control<D_ListBox>(screen, "CanvsHero.CanvsBottom.HeroListBox");
    const auto cell = [=](int i) { return list->Data(i)->Find("HeroCanvs"); };
    for (int i : {2, 0}) tap(cell(i));
    tap(screen, "CloseImg");
    ASSERT_TRUE(FormationAlertFrame::Instance()->IsShow());
    tap(FormationAlertFrame::Instance(), "CanvasInfo.CanvasMain.SubMitCanvas");
    EXPECT_EQ(UserLocalData::Instance()->heroes(LocalHeroBinding),
              (HeroIds{cell(2)->getTag(), cell(0)->getTag()}));
    seconds(1);
    EXPECT_FALSE(screen->IsShow());

    // The second tab lists the pets. A tap on one gives it to the hero.
    screen->ShowHero(burlsId);
    tap(screen, "CanvasTab_2");
    EXPECT_TRUE(isShown(screen, "CanvsPet"));
    tap(control<D_ListBox>(screen, "CanvsPet.PetCanvs.PetListBox")->Data(0)->Find("Canvs_1"));
    EXPECT_TRUE(until([&] { return player->GetHeroById(burlsId)->companion; }));
    screen->Close();
}

}  // namespace
