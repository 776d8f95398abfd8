// Installs pets: the player draws eggs and hatches them in the Egg Loft, and a pet can follow a hero.
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Pets/Player_Pet.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/GrowthPage.h"
#include "Classes/UI/Heroes/HeroBindFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Pets/ConsortiaPetListFrame.h"
#include "Classes/UI/Pets/PetAddHelpFrame.h"
#include "Classes/UI/Pets/PetCards.h"
#include "Classes/UI/Pets/PetFrame.h"
#include "Classes/UI/Pets/PetGetFrame.h"
#include "Classes/UI/Pets/PetHatcheryFrame.h"
#include "Classes/UI/Pets/Pet_GashaponFrame.h"

namespace {

enum : uint32_t { TextFriendsKnow = 113051, TextFriendsKnowAlready = 113052, TextNoEggHatches = 113054 };

Player_Pet& pets() { return *Player_Pet::Instance(); }

void refreshPets() {
    PetFrame::Instance()->Refresh();
    HeroFrame::Instance()->ReflashPetList();
}

void refreshEggs() {
    Pet_GashaponFrame::Instance()->Refresh();
    PetHatcheryFrame::Instance()->RespUpdatePetEggInfo();
}

void RespPetSkillUpGrade(const MSG_RESP_PET_SKILL_UPGRADE& m) {
    if (m.result) return;
    for (uint32_t hero : Message::entries(m.heroes, m.count)) GetMainPlayer()->RemoveHeroByID(hero);
    GetMainPlayer()->updatePet(m.pet);
    refreshPets();
}

void RespPetUpGrade(const MSG_RESP_PET_UPGRADE& m) {
    if (m.result) return;
    GetMainPlayer()->updatePet(m.pet);
    refreshPets();
}

void RespPetEggPublishSpeedHelp(const MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP& m) {
    if (m.asking != GetMainPlayer()->GetUserId()) {
        pets().isWantedForHelp = true;
        City::refresh();
        return ConsortiaPetListFrame::Instance()->RespRespPetEggPublishSpeedHelp(m);
    }
    using Answer = MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP;
    if (m.userId == m.asking) {
        switch (Answer::Result(m.result)) {
            case Answer::GuildAsked: say(TextFriendsKnow); break;
            case Answer::NoEggHatches: say(TextNoEggHatches); break;
            case Answer::AskedAlready: say(TextFriendsKnowAlready); break;
        }
    }
    if (m.result != m.NoEggHatches) pets().markHelpAsked();
    ConsortiaPetListFrame::Instance()->RefreshHatchInfo();
}

// A pet with enough cards for its next level; null if there is none.
const Hero* petToRaise() {
    for (auto [id, pet] : GetMainPlayer()->GetPetList())
        if (petCards(*pet).areEnough()) return pet;
    return nullptr;
}

bool canDrawEggs() { return pets().GetPetGashaponInfo().draws > 0; }

// Whether an egg can be opened. Requests the nests if the server hasn't sent them yet.
bool isEggReady() {
    if (!pets().isHatchInfoLoaded()) pets().askForHatchInfo();
    return pets().GetHatchSlotStatus(0) == HatchReady;
}

// The icon for members of a guild who can help with another member's egg.
CityIcon helpIcon() {
    return {.shown = pets().isWantedForHelp && GetMainPlayer()->GetConsortiaMySelf().guildId > 0};
}

// Opens the pet that can be raised, or else the list of pets.
bool openPetToRaise(const ScreenTarget&) {
    if (const Hero* pet = petToRaise())
        PetFrame::Instance()->ShowPetUpdate(pet->GetBaseID(), PetTabInfo);
    else
        PetFrame::Instance()->Show();
    return true;
}

// Sets when the growth page and the icons over the town point at pets.
void installNews() {
    const auto hasLoft = [] { return GetMainPlayer()->IsBuilt(Houses::EggLoft); };
    GrowthPage::readyWhen(Texts::DrawEggs, [=] { return hasLoft() && canDrawEggs(); });
    GrowthPage::readyWhen(Texts::RaisePets, [=] { return hasLoft() && petToRaise(); });
    Shortcuts::on("PetFrame::ShowPetUpdate", openPetToRaise);
    City::addIcon({.name = "PetHelpCanvas",
                   .picture = "ui/res/Pet/b_egg1.png",
                   .open = [] { Screens::show("ConsortiaPetListFrame"); },
                   .state = helpIcon});
    HomeNews::on(News::PetEggs, {.waits = [] { return canDrawEggs() && pets().GetPetEggMinRemainNum() > 0; },
                                 .open = [](Building*) { Screens::show("Pet_GashaponFrame"); }});
    HomeNews::on(News::PetHatched,
                 {.waits = isEggReady, .open = [](Building*) { Screens::show("PetHatcheryFrame"); }});
}

void InstallPetModel() {
    PlayerHub::on(PlayerHub::Clear::Pets, [] { pets().Clear(); });
    PlayerHub::on(PlayerHub::Tick::Pets, [](float seconds) {
        pets().Update(seconds);
        PetHatcheryFrame::Instance()->Update(seconds);
        ConsortiaPetListFrame::Instance()->Update(seconds);
    });
    PlayerHub::on(PlayerHub::Daily::Pets, [] {
        pets().RefreshDailyData();
        refreshEggs();
    });
    Messages::on<MSG_RESP_PET_GASHAPON_AND_EGG_INFO>([](auto& m) {
        pets().Server_RespPetGashaponInfo(m);
        refreshEggs();
    });
    Messages::on<MSG_RESP_UPDATE_PETEGGINFO>([](auto& m) {
        pets().Server_RespUpdatePetEggInfo(m);
        PetHatcheryFrame::Instance()->RespUpdatePetEggInfo();
    });
    Messages::on<MSG_RESP_PET_EGG_HATCH_INFO>([](auto& m) {
        pets().Server_RespPetEggHatchInfo(m);
        PetHatcheryFrame::Instance()->Refresh();
        ConsortiaPetListFrame::Instance()->RefreshHatchInfo();
    });
    Messages::on<MSG_RESP_PETINFO>(
        [](auto& m) { Owners::of(PlayerBase::petOwner(m))->Server_RespPetInfo(m); });
    Messages::on<MSG_RESP_UPDATE_PETINFO>([](auto& m) {
        GetMainPlayer()->Server_RespUpdatePetInfo(m);
        refreshPets();
        StepManager* guides = StepManager::Instance();
        if (!guides->IsGuideFinish(Guide::Pet)) guides->PushGuideDelayCheck(Guide::Pet);
    });
    Messages::on<MSG_RESP_PET_SKILL_UPGRADE>(RespPetSkillUpGrade);
    Messages::on<MSG_RESP_PET_UPGRADE>(RespPetUpGrade);
    Messages::on<MSG_RESP_PET_POSSESSION_HERO>([](auto& m) {
        GetMainPlayer()->Server_RespPetPossessionHero(m);
        refreshPets();
        HeroBindFrame::Instance()->ReflashPetList();
    });
    Messages::on<MSG_RESP_UPGRADE_PETSKILLEXP>([](auto& m) {
        GetMainPlayer()->Server_RespUpgradePetSkillExp(m);
        PetFrame::Instance()->Refresh();
    });
}

}  // namespace

void InstallPets() {
    InstallPetModel();
    Screens::add("PetFrame", [] { return PetFrame::Instance(); });
    Screens::add("PetAddHelpFrame", [] { return PetAddHelpFrame::Instance(); });
    Screens::add("Pet_GashaponFrame", [] { return Pet_GashaponFrame::Instance(); });
    Screens::add("PetHatcheryFrame", [] { return PetHatcheryFrame::Instance(); });
    Screens::add("PetGetFrame", [] { return PetGetFrame::Instance(); });
    Screens::add("ConsortiaPetListFrame", [] { return ConsortiaPetListFrame::Instance(); });

    Messages::on<MSG_RESP_PET_GASHAPON>([](auto& m) {
        constexpr bool mayLookAtQueue = true;
        Pet_GashaponFrame::Instance()->RespPetGashapon(m);
        if (!m.result) StepManager::Instance()->checkStep(mayLookAtQueue);
    });
    Messages::on<MSG_RESP_PET_OPEN_EGG>([](auto& m) {
        PetHatcheryFrame::Instance()->RespOpenEgg();
        if (!m.result)
            playerNotices->tell([egg = m] { PetGetFrame::Instance()->GoShowOpenEgg(egg); },
                                {"PetHatcheryFrame", "PetGetFrame"});
    });
    Messages::on<MSG_RESP_PET_EGG_PUBLISH_SPEEDHELP>(RespPetEggPublishSpeedHelp);
    Messages::on(*ConsortiaPetListFrame::Instance(), &ConsortiaPetListFrame::RespPetEggSpeedHelp);
    Messages::on(*ConsortiaPetListFrame::Instance(), &ConsortiaPetListFrame::RespPetEggOtherSpeedHelp);
    Messages::on(*ConsortiaPetListFrame::Instance(), &ConsortiaPetListFrame::RespHelpInfoList);

    Alerts::ok(AlertTakePet, [](uint16_t pet, uint8_t hero) {
        RequestPetPossessionHero(pet, hero);
        return true;  // the calling screen is shown again
    });
    for (int question : {AlertPetLearnsTooMuch, AlertPetsPrecious, AlertPetBooksPrecious})
        Alerts::ok(question, [](const AlertArgs&) {
            PetFrame::Instance()->DoPetSkillUpGrade();
            return true;
        });
    PaidActions::on(PayUpgradePet, [](uint16_t pet) {
        constexpr bool paid = true;
        constexpr int orderedSound = 159;
        RequestPetUpGrade(pet, paid);
        AudioManager::Instance()->PlayEffect(orderedSound);
    });
    PaidActions::on(PayPetEgg,
                    [](int nest, int type, bool paid) { pets().MyRequestPetOpenEgg(nest, type, paid); });

    installNews();
}
