#include "Classes/Logic/Town/MissingHouse.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextGreen = 31391,
    TextClubHouse = 40090,
    TextKitchen = 40100,
    TextLoft = 113050,
    TextNeedsAwakened = 117710,
    TextStillBuilding = 991514,  // with the building's name
    TextLampFirst = 991515,      // with the building's name and the lamp's level
    TextMootNeedsPower = 991516
};

// Returns the id of a text that asks the player to buy this building in the shop.
uint32_t textToBuy(uint16_t house) {
    switch (house) {
        case Houses::CallingBell: return Texts::NeedsBell;
        case Houses::ContestGreen: return TextGreen;
        case Houses::SpellKitchen: return TextKitchen;
        case Houses::ClubHouse: return TextClubHouse;
        case Houses::EggLoft: return TextLoft;
        case Houses::Smithy: return Texts::NeedsSmithy;
        case Houses::FolkMoot: return Texts::NeedsMoot;
        default: return 0;
    }
}

std::string nameOf(uint16_t house) {
    const T_BuildInfo* row = buildingTables().GetBuildInfo(house);
    return row ? GetTextInfo(uint32_t(row->NameId)) : "";
}

// Returns a text that says why the player can't buy this building now; empty if he can.
std::string whyNotYet(uint16_t house) {
    const Player& player = *GetMainPlayer();
    if (player.GetBuildingByBaseId(house)) return formatText(GetTextInfo(TextStillBuilding), nameOf(house));
    const Building* lamp = player.GetCityCenter();
    if (const int level = player.GetLimitLvl(house); lamp && level > lamp->GetLvl())
        return neededLampText(house, level);
    if (house == Houses::FolkMoot && !player.IsHeroCampOpen())
        return formatText(GetTextInfo(TextMootNeedsPower), heroCampTables().campPower());
    if (house == Houses::Smithy && !Player_SoulArms::Instance()->IsSoulArmsOpen())
        return GetTextInfo(TextNeedsAwakened);
    return {};
}

}  // namespace

std::string neededLampText(uint16_t house, int level) {
    return formatText(GetTextInfo(TextLampFirst), nameOf(house), level);
}

std::string whyNoHouse(uint16_t house) {
    const std::string reason = whyNotYet(house);
    return reason.empty() ? GetTextInfo(textToBuy(house)) : reason;
}

bool mayBuild(uint16_t house) { return whyNotYet(house).empty(); }
