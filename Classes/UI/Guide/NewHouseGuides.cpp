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

using namespace Houses;
// From this level of the Great Lamp on, a guide offers the Egg Loft. GuideTiming.h has the levels for other
// buildings.
constexpr int EggLoftFromLevel = 3;

// Whether the player has the coins and the dew that the building's first level costs.
bool canPayFor(uint16_t house) {
    const T_BuildLvlInfo* first = buildingTables().GetBuildLvlInfo(house, 1);
    return first && player().GetMoney() >= int32_t(first->Upgrade_Gold) &&
           player().GetCrystal() >= int32_t(first->Upgrade_Crystal);
}

bool always() { return true; }

struct NewHouse {
    Guide guide;
    uint16_t kind;                // kind of the building
    int text;                     // id of a text: why the player needs the building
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
             return StepManager::Instance()->IsGuideFinish(Guide::Name) && lampLevel() >= EggLoftFromLevel &&
                    canPayFor(EggLoft);
         }},
    {.guide = Guide::BuildingConsortia,
     .kind = ClubHouse,
     .text = TextNeedsClubHouse,
     .isTime = [] { return lampLevel() >= GuideTiming::ClubHouseFromLevel && canPayFor(ClubHouse); }},
    {.guide = Guide::BuildingTotem,
     .kind = CarvedPost,
     .text = TextNeedsCarvedPost,
     .canPlace = [] { return canPayFor(CarvedPost); }},
    {.guide = Guide::BuildingCamp, .kind = FolkMoot, .text = TextNeedsFolkMoot},
};

class NewHouseGuide : public IGuideFrame {
public:
    explicit NewHouseGuide(const NewHouse& house);

    // Ends the guide if the player leaves the town.
    void CheckStep() override {
        if (IsShow() && !isMainCity()) Close();
    }

protected:
    GuideBegin begins() override {
        if (!isMainCity()) return GuideBegin::Later;
        if (buildingOf(m_house.kind)) return GuideBegin::Learned;
        return nowIf(isQuietCity() && m_house.isTime());
    }

private:
    const NewHouse& m_house;
};

NewHouseGuide::NewHouseGuide(const NewHouse& house)
    : IGuideFrame(house.guide,
                  {{.act = deselectBuilding(), .text = house.text},
                   {.text = house.textAtShop, .target = shopButton(), .hand = true},
                   {.act = openShop(), .target = shelfWith(house.kind)},
                   {.act = openShelfWith(house.kind), .target = cardOf(house.kind)},
                   {.act = [&house] { return house.canPlace() ? place(house.kind)() : GuideTurn::end(); },
                    .target = placingButton()},
                   {.act =
                        [this] {
                            // The guide ends here, and the player pays for this building as for any other.
                            Close();
                            SceneManager::GetInstance()->GetSelfScene()->DoBuildingCreate();
                        }}}),
      m_house(house) {}

}  // namespace

void InstallNewHouseGuides() {
    for (const NewHouse& house : newHouses)
        Screens::add(Guides::screenName(house.guide),
                     [&house, frame = engine::Ptr<NewHouseGuide>()]() mutable {
                         if (!frame) frame = engine::Ptr<NewHouseGuide>::adopt(new NewHouseGuide(house));
                         return frame.get();
                     });
}
