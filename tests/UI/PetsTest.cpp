// The Egg Loft: from an egg to a pet that follows a hero.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Net/NetCenter/PetsMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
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

constexpr uint16_t Snail = 40001, Samovar = 40002, Owl = 40011;

struct PetsTest : GameTest {
    PetsTest() { enterMainCity(); }
    ~PetsTest() override {
        for (BaseFrame* frame : std::initializer_list<BaseFrame*>{loft, nests, opened, pets}) frame->Close();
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

    Player_Pet* eggs = Player_Pet::Instance();
    Pet_GashaponFrame* loft = Pet_GashaponFrame::Instance();
    PetHatcheryFrame* nests = PetHatcheryFrame::Instance();
    PetGetFrame* opened = PetGetFrame::Instance();
    PetFrame* pets = PetFrame::Instance();
};

TEST_F(PetsTest, quick_taps_draw_only_one_egg) {
    Screens::show("Pet_GashaponFrame");
    const auto* hatch = control<D_Control>(loft, "CanvasHouse.GashaponCanvas");
    ASSERT_TRUE(until([=] { return hatch->IsTouchEnable(); }));
    frame(30);
    const auto draws = [this] { return int(eggs->GetPetGashaponInfo().draws); };
    for (int left = draws() - 1, eggsSeen = 0; eggsSeen < 2; ++eggsSeen, --left) {
        tapQuickly(hatch, 4, 12);
        frame(30);
        EXPECT_EQ(draws(), left);
    }
}

TEST_F(PetsTest, eggs_can_be_drawn_and_hatched_and_pets_given_to_heroes) {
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
    ASSERT_TRUE(until([&] { return opened->IsShow() && isShown(opened, "BottomCanvas.ExitBtn"); }));
    tap(opened, "BottomCanvas.ExitBtn");
    ASSERT_TRUE(until([&] { return nests->IsShow(); }));
    EXPECT_EQ(eggs->GetHatchSlotStatus(0), HatchEmpty);
    nests->Close();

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

TEST_F(PetsTest, eggs_hatch_one_after_the_other) {
    Screens::show("PetHatcheryFrame");
    receive(MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .slots = {1, 2, 0}, .seconds = 60});
    EXPECT_EQ(textOf(nests, "HeroMainCanvs.ItemCanvas1.TimeCanvas.NumLabel"), "00:01:00");
    EXPECT_EQ(textOf(nests, "HeroMainCanvs.ItemCanvas1.SpeedBtn.NumLabel"), "1");
    EXPECT_TRUE(isShown(nests, "HeroMainCanvs.ItemCanvas2.WaitLabel"));
    EXPECT_TRUE(isHidden(nests, "HeroMainCanvs.ItemCanvas3.EggCanvas"));

    // If the server doesn't open an egg, the player can try again.
    receive(MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .slots = {1, 2, 0}, .hatching = 1});
    for (int tries = 1; tries <= 2; ++tries) {
        tap(nests, "HeroMainCanvs.ItemCanvas1.EggCanvas");
        EXPECT_TRUE(until([&] { return server.count(Requests::OpenEgg) == tries; }));
        frame(10);
    }

    // After a refusal the game waits before it requests the nests again.
    const int asked = server.count(Requests::AskForNests);
    for (int i = 0; i < 3; ++i) receive(MSG_RESP_PET_EGG_HATCH_INFO{.head = {}, .result = 1});
    frame(30);
    EXPECT_EQ(server.count(Requests::AskForNests), asked);
    EXPECT_TRUE(until([&] { return eggs->isHatchInfoValid(); }));
    EXPECT_EQ(server.count(Requests::AskForNests), asked + 1);
}

TEST_F(PetsTest, the_hatchery_shows_when_no_pet_needs_more_cards) {
    const auto says = [this](int cards) {
        receive(MSG_RESP_UPDATE_PETINFO{.pet = {.id = Owl, .cards = uint16_t(cards), .level = 29}});
        Screens::show("PetHatcheryFrame");
        tap(nests, "HeroMainCanvs.BottomCanvs.Type_1");
        const std::string words = textOf(nests, "CanvasPop.CanvasMain.GrownLabel");
        nests->Close();
        return words;
    };
    update(Snail, 30);
    EXPECT_EQ(says(28), "");
    EXPECT_NE(says(29), "");  // the last level needs 29 cards
}

TEST_F(PetsTest, a_pet_that_changes_its_form_stays_with_its_hero) {
    Hero* hero = host();
    ASSERT_TRUE(hero);
    const auto id = uint32_t(hero->GetID());
    update(Snail, 9, id);
    ASSERT_TRUE(hero->companion);
    const INode* before = hero->companion->GetNode();
    EXPECT_TRUE(before);
    update(Samovar, 10);
    EXPECT_FALSE(player->GetPetDateById(Snail));
    EXPECT_EQ(hero->companion, player->GetPetDateById(Samovar));
    EXPECT_EQ(player->GetPossessionHeroByPetId(Samovar), hero);
    EXPECT_TRUE(hero->companion->GetNode());
    EXPECT_EQ(hero->companion->GetBaseID(), Samovar);

    // A pet without a table row is ignored.
    update(49999, 3);
    EXPECT_FALSE(player->GetPetDateById(49999));
}

TEST_F(PetsTest, pets_reduce_building_prices_once_all_are_owned) {
    const int whole = player->GetPayInfoBuilding(Houses::CallingBell, 3).amount;
    EXPECT_FALSE(eggs->GetCurPetAddLvl(PetsBuildPrice));
    update(Owl, 30);
    const T_PetAddLvl* row = eggs->GetCurPetAddLvl(PetsBuildPrice);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->Lv, 1);  // the lowest level counts, the snail's
    EXPECT_NEAR(player->GetPayInfoBuilding(Houses::CallingBell, 3).amount, whole * (100 - row->Number2) / 100,
                1);
    EXPECT_LT(player->GetPayInfoBuilding(Houses::CallingBell, 3).amount, whole);
}

TEST_F(PetsTest, cards_raise_a_pets_level_and_heroes_raise_its_skill) {
    Screens::show("PetHatcheryFrame");
    const int64_t sparks = player->GetCredit();
    tap(nests, "HeroMainCanvs.BottomCanvs.Type_1");
    const int price = std::stoi(textOf(nests, "CanvasPop.OpenCanvas.NumLabel"));
    tap(nests, "CanvasPop.OpenCanvas");
    if (frame(10); PayAlertFrame::Instance()->IsShow()) payNow();
    ASSERT_TRUE(until([&] { return opened->IsShow() && isShown(opened, "BottomCanvas.ExitBtn"); }));
    EXPECT_EQ(player->GetCredit(), sparks - price);
    tap(opened, "BottomCanvas.ExitBtn");
    nests->Close();

    const Hero* snail = player->GetPetDateById(Snail);
    pets->ShowPetUpdate(Snail, PetTabInfo);
    tap(pets, "InfoCanvs.LeftCanvs.UpgradeBtn");
    tap(pets, "CanvasPop.CanvasMain.ComfirmBtn");
    ASSERT_TRUE(until([&] { return snail->GetLvl() == 2; }));
    EXPECT_TRUE(isHidden(pets, "InfoCanvs.LeftCanvs.UpgradeBtn"));

    tap(pets, "InfoCanvs.BaseCanvs.UpgradeCanvs");
    EXPECT_EQ(textOf(Screens::get("MsgInfoFrame"), "MsgInfoCanvas2.Label"), "It has to reach level 6 first.");
    update(Snail, 20);
    tap(pets, "InfoCanvs.BaseCanvs.UpgradeCanvs");
    auto* books = control<D_ListBox>(pets, "UpGradeCanvs.ChoiceCanvs.BookListBox");
    tap(pets, "UpGradeCanvs.InfoCanvs.PropsAdd");
    ASSERT_GT(books->Count(), 0);
    tap(books->Data(books->Count() - 1)->Find("ItemCanvs"));  // a keepsake
    const std::string promised = textOf(pets, "UpGradeCanvs.InfoCanvs.ExpAddNumLabel");
    tap(pets, "UpGradeCanvs.InfoCanvs.UpgradeCanvs");
    EXPECT_TRUE(until([&] { return snail->GetSkillExp() > 0; }));
    EXPECT_EQ("+" + std::to_string(snail->GetSkillExp()), promised);
    const HeroBar learned = PetSkillBar(Snail, snail->GetSkillLvl(), snail->GetSkillExp());
    EXPECT_TRUE(until([&] { return textOf(pets, "UpGradeCanvs.InfoCanvs.ExpNumLabel") == learned.text(); }));
    const auto exp = snail->GetSkillExp();
    const size_t heroes = player->GetHeroList().size();
    tap(pets, "UpGradeCanvs.InfoCanvs.HeroAdd");
    tap(pets, "UpGradeCanvs.InfoCanvs.QuickAddCanvs");
    tap(pets, "UpGradeCanvs.InfoCanvs.UpgradeCanvs");
    if (alert()) pressOk();  // a question, if valuable heroes are among them
    EXPECT_TRUE(until([&] { return snail->GetSkillExp() > exp; }));
    EXPECT_LT(player->GetHeroList().size(), heroes);
}

TEST_F(PetsTest, guild_members_help_each_others_eggs_to_hatch) {
    constexpr int32_t club = 1;
    RequestJoinConsortia(club);
    ASSERT_TRUE(until([] { return Guild::record().guildId == club; }));
    ASSERT_TRUE(until([] { return Alerts::shownKind() == AlertTerritoryWar; }));
    Alerts::close();  // an alert that this test doesn't need
    eggs->MyRequestPetEggHatch(PetEggFirst);
    ASSERT_TRUE(until([&] { return eggs->GetHatchingType() != 0; }));
    MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP call{};
    call.userId = player->GetUserId();
    call.asking = sample::FirstSimulated + 3;
    call.type = PetEggFirst;
    receive(call);
    EXPECT_TRUE(isShown(GameFrame::Instance(), "PetHelpCanvas"));
    tap(GameFrame::Instance(), "PetHelpCanvas");
    ConsortiaPetListFrame* help = ConsortiaPetListFrame::Instance();
    ASSERT_TRUE(help->IsShow());
    auto* list = control<D_ListBox>(help, "CanvasRankMain.MainListBox");
    ASSERT_TRUE(until([&] { return list->Count() > 1; }));

    // The player helps with one egg, then with all others. Then he requests help, and a member helps with the
    // player's egg.
    const auto helped = [&] {
        int warm = 0;
        for (int i = 0; i < list->Count(); ++i)
            warm += !list->Data(i)->Find("ItemCanvs.HelpCanvs")->IsTouchEnable();
        return warm;
    };
    const int cold = list->Count() - helped();
    ASSERT_GT(cold, 1);
    for (int i = 0; i < list->Count(); ++i)
        if (D_Control* button = list->Data(i)->Find("ItemCanvs.HelpCanvs"); button->IsTouchEnable()) {
            tap(button);
            break;
        }
    EXPECT_TRUE(until([&] { return list->Count() - helped() == cold - 1; }));
    const std::string all = "CanvasRankMain.ConsortiaInfoCanvs.HelpAllCanvs";
    tap(help, all);
    EXPECT_TRUE(until([&] { return helped() == list->Count(); }));
    EXPECT_FALSE(control<D_Control>(help, all)->IsTouchEnable());
    tap(help, "CanvasRankMain.ConsortiaInfoCanvs.HelpCanvs");
    EXPECT_TRUE(until(
        [&] { return textOf(help, "CanvasRankMain.ConsortiaInfoCanvs.PowerLabel").starts_with("1/"); }));
    help->Close();
    EXPECT_TRUE(isHidden(GameFrame::Instance(), "PetHelpCanvas"));
}

}  // namespace
