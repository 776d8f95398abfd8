// The Egg Loft: from an egg to a pet that follows a hero.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Heroes/HeroBars.h"
#include "Classes/UI/Pets/ConsortiaPetListFrame.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/UI/Pets/PetGetFrame.h"
#include "Classes/UI/Pets/PetHatcheryFrame.h"
#include "Classes/UI/Pets/Pet_GashaponFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "server/World.h"
#include "tests/support/GameTest.h"

namespace {

constexpr uint16_t Snail = 40001, Samovar = 40002, Owl = 40011;  // the snail evolves into the samovar
constexpr int HighestLevel = 30;

struct PetsTest : GameTest {
    PetsTest() { enterMainCity(); }
    ~PetsTest() override {
        for (BaseFrame* frame : std::initializer_list<BaseFrame*>{loft, nests, opened, pets, help})
            frame->Close();
    }
    // Returns a hero who is posted on a porch and has no pet; null if there is none.
    Hero* host() {
        for (auto [id, hero] : player->GetHeroList())
            if (hero->site && hero->GetNode() && !hero->companion) return hero;
        return nullptr;
    }
    static void update(uint16_t pet, int level, uint32_t hero = 0) {
        receive(MSG_RESP_UPDATE_PETINFO{.pet = {.id = pet, .level = uint16_t(level), .hero = uint8_t(hero)}});
    }
    // Waits until the pets from an egg are shown, and closes their screen.
    void closeOpenedEgg() {
        ASSERT_TRUE(until([&] { return opened->IsShow() && isShown(opened, "BottomCanvas.ExitBtn"); }));
        tap(opened, "BottomCanvas.ExitBtn");
    }
    void tapPractice() { tap(pets, "InfoCanvs.BaseCanvs.UpgradeCanvs"); }
    // Opens the lessons of a snail that can still learn a lot.
    void openLessons() {
        update(Snail, 20);
        pets->ShowPetUpdate(Snail, PetTabInfo);
        tapPractice();
    }
    void teach() { tap(pets, "UpGradeCanvs.InfoCanvs.UpgradeCanvs"); }

    Player_Pet* eggs = Player_Pet::Instance();
    Pet_GashaponFrame* loft = Pet_GashaponFrame::Instance();
    PetHatcheryFrame* nests = PetHatcheryFrame::Instance();
    PetGetFrame* opened = PetGetFrame::Instance();
    PetFrame* pets = PetFrame::Instance();
    ConsortiaPetListFrame* help = ConsortiaPetListFrame::Instance();
};

// --- Eggs

TEST_F(PetsTest, quick_taps_draw_only_one_egg) {
    Screens::show("Pet_GashaponFrame");
    const auto* draw = control<D_Control>(loft, "CanvasHouse.GashaponCanvas");
    ASSERT_TRUE(until([=] { return draw->IsTouchEnable(); }));
    frame(30);
    const auto draws = [this] { return int(eggs->GetPetGashaponInfo().draws); };
    for (int left = draws() - 1, eggsSeen = 0; eggsSeen < 2; ++eggsSeen, --left) {
        tapQuickly(draw, 4, 12);
        frame(30);
        EXPECT_EQ(draws(), left);
    }
}

TEST_F(PetsTest, eggs_can_be_drawn_and_hatched) {
    Screens::show("Pet_GashaponFrame");
    const int had = eggs->GetPetEggNum(), draws = eggs->GetPetGashaponInfo().draws;
    tap(loft, "CanvasHouse.GashaponCanvas");
    ASSERT_TRUE(until([&] { return eggs->GetPetEggNum() == had + 1; }));
    EXPECT_EQ(eggs->GetPetGashaponInfo().draws, draws - 1);

    tap(loft, "CanvasHouse.HatcheryCanvas");
    ASSERT_TRUE(until([&] { return nests->IsShow(); }));
    tap(nests, "HeroMainCanvs.BottomCanvs.Type_1");
    tap(nests, "CanvasPop.HatchCanvas");
    ASSERT_TRUE(until([&] { return eggs->GetHatchSlotStatus(0) == HatchBreeding; }));
    nests->Close();
    ASSERT_TRUE(until([&] { return eggs->GetHatchSlotStatus(0) == HatchReady; }));

    Screens::show("PetHatcheryFrame");
    tap(nests, "HeroMainCanvs.ItemCanvas1.EggCanvas");
    const std::string pet = "AllItem.Item_1";
    ASSERT_TRUE(until([&] { return opened->IsShow() && isShown(opened, pet + ".LvlNum"); }));
    auto* card = control<D_Control>(opened, pet);
    const float size = card->getScale();
    tap(card);
    EXPECT_EQ(card->getScale(), size);
    TipPopFrame::Instance()->Close();
    receive(MSG_RESP_PET_OPEN_EGG{.count = 1, .pets = {{Snail, 1}}});  // the next egg
    closeOpenedEgg();
    EXPECT_TRUE(opened->IsShow());
    closeOpenedEgg();
    ASSERT_TRUE(until([&] { return nests->IsShow(); }));
    EXPECT_EQ(eggs->GetHatchSlotStatus(0), HatchEmpty);
}

TEST_F(PetsTest, eggs_hatch_one_after_the_other) {
    Screens::show("PetHatcheryFrame");
    receive(MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .slots = {1, 2, 0}, .hatching = 0, .seconds = 60});
    EXPECT_EQ(textOf(nests, "HeroMainCanvs.ItemCanvas1.TimeCanvas.NumLabel"), "00:01:00");
    EXPECT_EQ(textOf(nests, "HeroMainCanvs.ItemCanvas1.SpeedBtn.NumLabel"), "1");
    EXPECT_TRUE(isShown(nests, "HeroMainCanvs.ItemCanvas2.WaitLabel"));
    EXPECT_TRUE(isHidden(nests, "HeroMainCanvs.ItemCanvas3.EggCanvas"));
}

TEST_F(PetsTest, if_the_server_doesnt_open_an_egg_the_player_can_try_again) {
    Screens::show("PetHatcheryFrame");
    receive(
        // The first egg is ready.
        MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .slots = {1, 2, 0}, .hatching = 1});
    for (int tries = 1; tries <= 2; ++tries) {
        tap(nests, "HeroMainCanvs.ItemCanvas1.EggCanvas");
        EXPECT_TRUE(until([&] { return server.count(Requests::OpenEgg) == tries; }));
        frame(10);
    }
}

TEST_F(PetsTest, after_a_refusal_the_game_waits_before_it_requests_the_nests_again) {
    Screens::show("PetHatcheryFrame");
    ASSERT_TRUE(until([&] { return eggs->isHatchInfoValid(); }));
    const int asked = server.count(Requests::AskForNests);
    for (int i = 0; i < 3; ++i) receive(MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .result = 1});
    frame(30);
    EXPECT_EQ(server.count(Requests::AskForNests), asked);
    EXPECT_TRUE(until([&] { return eggs->isHatchInfoValid(); }));
    EXPECT_EQ(server.count(Requests::AskForNests), asked + 1);
}

TEST_F(PetsTest, the_hatchery_shows_when_no_pet_needs_more_cards) {
    const auto shownWith = [this](int cards) {
        receive(
            MSG_RESP_UPDATE_PETINFO{.pet = {.id = Owl, .cards = uint16_t(cards), .level = HighestLevel - 1}});
        Screens::show("PetHatcheryFrame");
        tap(nests, "HeroMainCanvs.BottomCanvs.Type_1");
        const std::string words = textOf(nests, "CanvasPop.CanvasMain.GrownLabel");
        nests->Close();
        return words;
    };
    update(Snail, HighestLevel);
    EXPECT_EQ(shownWith(28), "");
    EXPECT_NE(shownWith(29), "");  // the last level needs 29 cards
}

// --- Pets

TEST_F(PetsTest, a_pet_follows_a_hero_until_the_player_calls_it_off) {
    Hero* hero = host();
    ASSERT_TRUE(hero);
    pets->ShowPet(Snail);
    pets->_doPossessionHero(uint32_t(hero->GetID()));
    ASSERT_TRUE(until([&] { return hero->companion; }));
    Hero* snail = player->GetPetDateById(Snail);
    EXPECT_EQ(hero->companion, snail);
    EXPECT_TRUE(snail->GetNode());
    tap(pets, "InfoCanvs.LeftCanvs.HeroCanvas");
    ASSERT_TRUE(until([&] { return !hero->companion; }));
    EXPECT_FALSE(snail->GetNode());
}

TEST_F(PetsTest, a_pet_that_changes_its_form_stays_with_its_hero) {
    Hero* hero = host();
    ASSERT_TRUE(hero);
    update(Snail, 9, uint32_t(hero->GetID()));
    ASSERT_TRUE(hero->companion);
    EXPECT_TRUE(hero->companion->GetNode());
    update(Samovar, 10);
    EXPECT_FALSE(player->GetPetDateById(Snail));
    EXPECT_EQ(hero->companion, player->GetPetDateById(Samovar));
    EXPECT_EQ(player->GetPossessionHeroByPetId(Samovar), hero);
    EXPECT_TRUE(hero->companion->GetNode());
    EXPECT_EQ(hero->companion->GetBaseID(), Samovar);
}

TEST_F(PetsTest, a_pet_without_a_table_row_is_ignored) {
    constexpr uint16_t unknown = 49999;
    update(unknown, 3);
    EXPECT_FALSE(player->GetPetDateById(unknown));
}

TEST_F(PetsTest, pets_reduce_building_prices_once_all_are_owned) {
    const auto price = [this] { return player->GetPayInfoBuilding(Houses::CallingBell, 3).amount; };
    const int before = price();
    EXPECT_FALSE(eggs->GetCurPetAddLvl(PetsBuildPrice));
    update(Owl, HighestLevel);
    const T_PetAddLvl* row = eggs->GetCurPetAddLvl(PetsBuildPrice);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->Lv, 1);  // the lowest level counts, the snail's
    EXPECT_NEAR(price(), before * (100 - row->Number2) / 100, 1);
    EXPECT_LT(price(), before);
}

TEST_F(PetsTest, cards_from_an_egg_that_is_opened_for_sparks_raise_a_pets_level) {
    Screens::show("PetHatcheryFrame");
    const int64_t sparks = player->GetCredit();
    const int draws = eggs->GetPetGashaponInfo().draws;
    tap(nests, "HeroMainCanvs.BottomCanvs.Type_1");
    const int price = std::stoi(textOf(nests, "CanvasPop.OpenCanvas.NumLabel"));
    tap(nests, "CanvasPop.OpenCanvas");
    if (frame(10); PayAlertFrame::Instance()->IsShow()) payNow();
    closeOpenedEgg();
    EXPECT_EQ(player->GetCredit(), sparks - price);
    EXPECT_EQ(eggs->GetPetGashaponInfo().draws, draws + 1) << "spent sparks give another draw";
    nests->Close();

    const Hero* snail = player->GetPetDateById(Snail);
    pets->ShowPetUpdate(Snail, PetTabInfo);
    tap(pets, "InfoCanvs.LeftCanvs.UpgradeBtn");
    tap(pets, "CanvasPop.CanvasMain.ComfirmBtn");
    ASSERT_TRUE(until([&] { return snail->GetLvl() == 2; }));
    EXPECT_TRUE(isHidden(pets, "InfoCanvs.LeftCanvs.UpgradeBtn"));
    // At this level the pet's skill can't improve.
    tapPractice();
    EXPECT_EQ(textOf(Screens::get("MsgInfoFrame"), "MsgInfoCanvas2.Label"), "It has to reach level 6 first.");
}

TEST_F(PetsTest, a_keepsake_teaches_a_pet_as_much_as_the_preview_shows) {
    openLessons();
    const Hero* snail = player->GetPetDateById(Snail);
    auto* books = control<D_ListBox>(pets, "UpGradeCanvs.ChoiceCanvs.BookListBox");
    tap(pets, "UpGradeCanvs.InfoCanvs.PropsAdd");
    ASSERT_GT(books->Count(), 0);
    tap(books->Data(books->Count() - 1)->Find("ItemCanvs"));  // keepsakes are at the end of the list
    const std::string promised = textOf(pets, "UpGradeCanvs.InfoCanvs.ExpAddNumLabel");
    teach();
    EXPECT_TRUE(until([&] { return snail->GetSkillExp() > 0; }));
    EXPECT_EQ("+" + std::to_string(snail->GetSkillExp()), promised);
    const HeroBar learned = PetSkillBar(Snail, snail->GetSkillLvl(), snail->GetSkillExp());
    EXPECT_TRUE(until([&] { return textOf(pets, "UpGradeCanvs.InfoCanvs.ExpNumLabel") == learned.text(); }));
}

TEST_F(PetsTest, heroes_who_teach_a_pet_are_used_up) {
    openLessons();
    const Hero* snail = player->GetPetDateById(Snail);
    const size_t heroes = player->GetHeroList().size();
    tap(pets, "UpGradeCanvs.InfoCanvs.HeroAdd");
    tap(pets, "UpGradeCanvs.InfoCanvs.QuickAddCanvs");
    teach();
    if (alert()) pressOk();  // a question, if valuable heroes are among them
    EXPECT_TRUE(until([&] { return snail->GetSkillExp() > 0; }));
    EXPECT_LT(player->GetHeroList().size(), heroes);
}

// --- Help among guild members

struct EggHelpTest : PetsTest {
    // Joins a guild, puts an egg into a nest, and opens the list of eggs as soon as a member needs help.
    EggHelpTest() {
        constexpr int32_t club = 1;
        RequestJoinConsortia(club);
        EXPECT_TRUE(until([] { return Guild::record().guildId == club; }));
        EXPECT_TRUE(until([] { return Alerts::shownKind() == AlertTerritoryWar; }));
        Alerts::close();  // an alert that these tests don't need
        eggs->MyRequestPetEggHatch(PetEggFirst);
        EXPECT_TRUE(until([&] { return eggs->GetHatchingType() != 0; }));
        MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP call{};
        call.userId = player->GetUserId();
        call.asking = sample::FirstSimulated + 3;
        call.type = PetEggFirst;
        receive(call);
        EXPECT_TRUE(isShown(GameFrame::Instance(), "PetHelpCanvas"));
        tap(GameFrame::Instance(), "PetHelpCanvas");
        EXPECT_TRUE(help->IsShow());
        list = control<D_ListBox>(help, "CanvasRankMain.MainListBox");
        EXPECT_TRUE(until([&] { return list->Count() > 1; }));
    }
    D_Control* helpButton(int row) { return list->Data(row)->Find("ItemCanvs.HelpCanvs"); }
    // How many of the listed eggs the player can still help.
    int coldEggs() {
        int cold = 0;
        for (int i = 0; i < list->Count(); ++i) cold += helpButton(i)->IsTouchEnable();
        return cold;
    }

    const std::string own = "CanvasRankMain.ConsortiaInfoCanvs.";
    D_ListBox* list = nullptr;
};

TEST_F(EggHelpTest, the_player_helps_with_one_egg_and_then_with_all) {
    const int cold = coldEggs();
    ASSERT_GT(cold, 1);
    int first = 0;
    while (!helpButton(first)->IsTouchEnable()) ++first;
    tap(helpButton(first));
    EXPECT_TRUE(until([&] { return coldEggs() == cold - 1; }));
    tap(help, own + "HelpAllCanvs");
    EXPECT_TRUE(until([&] { return coldEggs() == 0; }));
    EXPECT_FALSE(control<D_Control>(help, own + "HelpAllCanvs")->IsTouchEnable());
    help->Close();
    EXPECT_TRUE(isHidden(GameFrame::Instance(), "PetHelpCanvas"));
}

TEST_F(EggHelpTest, a_member_helps_with_the_players_egg) {
    tap(help, own + "HelpCanvs");
    EXPECT_TRUE(until([&] { return textOf(help, own + "PowerLabel").starts_with("1/"); }));
}

}  // namespace
