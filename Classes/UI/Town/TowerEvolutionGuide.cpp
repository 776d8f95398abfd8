// The guide to towers that can become others.
#include <algorithm>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"

using namespace guide;

namespace {

enum : uint32_t { TextOldTower = 31501, TextCompareTowers = 31502 };

// A player who has one of these needs no guide.
constexpr uint16_t evolvedTowers[] = {Houses::BoltTower, Houses::SoupTower, Houses::ChimeTower};

// `StepManager::BuildCompleted` names the tower that the guide is about, and then offers the guide.
class GuideFrameTowerEvolution : public IGuideFrame {
public:
    GuideFrameTowerEvolution();
    static GuideFrameTowerEvolution* Instance() { return single<GuideFrameTowerEvolution>(); }
    void SetBuilding(Building* tower) override;

protected:
    GuideBegin begins() override;

private:
    Building* tower() const;
    int32_t m_tower = 0;  // its id, since the tower may have been removed when the guide begins
};

}  // namespace

GuideFrameTowerEvolution::GuideFrameTowerEvolution()
    : IGuideFrame(Guide::TowerEvolution,
                  {{.act = deselectBuilding(), .text = TextOldTower, .npc = GuideNpcSame},
                   {.target = [this] { return nodeOf(tower()); }},
                   {.act = [this] { selectBuilding(tower()); },
                    .target = control("GameFrame", "ButtomCanvas.EvolutionBtn")},
                   {.act =
                        [this] {
                            if (!tower()) return GuideTurn::end();
                            BuildEvolutionFrame::Instance()->Show(tower());
                            return GuideTurn::show();
                        },
                    .text = TextCompareTowers,
                    .target = control("BuildEvolutionFrame", "CanvasMain.ItemsListBox"),
                    .panel = GuidePanel::Left,
                    .npc = GuideNpcSame}}) {}

void GuideFrameTowerEvolution::SetBuilding(Building* tower) { m_tower = tower ? tower->GetID() : 0; }
Building* GuideFrameTowerEvolution::tower() const { return GetMainPlayer()->GetBuilding(m_tower); }

GuideBegin GuideFrameTowerEvolution::begins() {
    if (std::ranges::any_of(evolvedTowers, buildingOf)) return GuideBegin::Learned;
    return isQuietCity() && tower() ? GuideBegin::Now : GuideBegin::Later;
}

void InstallTowerEvolutionGuide() {
    Screens::add("GuideFrameTowerEvolution", [] { return GuideFrameTowerEvolution::Instance(); });
}
