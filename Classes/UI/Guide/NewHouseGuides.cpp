// Guides for buildings that can be built from a certain moment on. Each leads through the shop and places the
// building.
#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Guide/GuideTiming.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t {
    TextNeedsClubHouse = 45270,
    TextNeedsCarvedPost = 45329,
    TextSomethingSnores = 113062,
    TextShopHasLoft = 113063,
    TextNeedsFolkMoot = 117574
};

int lampLevel() { return player().GetCityCenter() ? player().GetCityCenter()->GetLvl() : 0; }

// Whether the player can pay the first level, in coins or in dew.
bool hasMoney(uint16_t house) {
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(house, 1);
    return first && player().GetMoney() >= int32_t(first->Upgrade_Gold);
}
bool hasDew(uint16_t house) {
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(house, 1);
    return first && player().GetCrystal() >= int32_t(first->Upgrade_Crystal);
}

using namespace Houses;

bool always() { return true; }
struct NewHouse {
    Guide guide;
    uint16_t kind;
    int text;
    int textAtShop = 0;           // 0: the hand points at the shop without a text
    bool (*isTime)() = always;    // whether the guide may begin
    bool (*canPlace)() = always;  // if false, the guide ends before the building is placed
};

const NewHouse newHouses[] = {
    {.guide = Guide::BuildingPet,
     .kind = EggLoft,
     .text = TextSomethingSnores,
     .textAtShop = TextShopHasLoft,
     .isTime =
         [] {
             return StepManager::Instance()->IsGuideFinish(Guide::Name) && lampLevel() > 2 &&
                    hasMoney(EggLoft);
         }},
    {.guide = Guide::BuildingConsortia,
     .kind = ClubHouse,
     .text = TextNeedsClubHouse,
     .isTime = [] { return lampLevel() >= GuideTiming::ClubHouseFromLevel && hasDew(ClubHouse); }},
    {.guide = Guide::BuildingTotem,
     .kind = CarvedPost,
     .text = TextNeedsCarvedPost,
     .canPlace = [] { return hasDew(CarvedPost); }},
    {.guide = Guide::BuildingCamp, .kind = FolkMoot, .text = TextNeedsFolkMoot},
};

class NewHouseGuide : public IGuideFrame {
public:
    explicit NewHouseGuide(const NewHouse& house) : IGuideFrame(house.guide, steps(house)), m_house(house) {}

    void CheckStep() override {
        if (IsShow() && !isMainCity()) Close(true);
    }

protected:
    GuideBegin begins() override {
        if (!isMainCity()) return GuideBegin::Later;
        if (buildingOf(m_house.kind)) return GuideBegin::Learned;
        return nowIf(isQuietCity() && m_house.isTime());
    }

private:
    std::vector<GuideStep> steps(const NewHouse& house) {
        const uint16_t kind = house.kind;
        return {
            {.act = deselectBuilding(), .text = house.text},
            {.text = house.textAtShop, .target = control("GameFrame", "CanvasShop.ShopCanvs"), .hand = true},
            {.act = openShop(), .target = shelfWith(kind)},
            {.act = openShelfWith(kind), .target = cardOf(kind)},
            {.act = [&house] { return house.canPlace() ? place(house.kind)() : GuideTurn::end(); },
             .target = placingButton()},
            {.act = [this] {
                // The guide ends here, and the player pays for this building as for any other.
                Close(true);
                SceneManager::GetInstance()->GetSelfScene()->DoBuildingCreate();
            }}};
    }

    const NewHouse& m_house;
};

}  // namespace

void InstallNewHouseGuides() {
    for (const NewHouse& house : newHouses)
        Screens::add(Guides::screenName(house.guide),
                     [&house, frame = engine::Ptr<NewHouseGuide>()]() mutable {
                         if (!frame) frame = engine::Ptr<NewHouseGuide>::adopt(new NewHouseGuide(house));
                         return frame.get();
                     });
}
