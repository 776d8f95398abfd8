// The guide that explains goblins, whom the game's texts call pedlars. It leads the player to the first one
// who would like to stay.
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"

using namespace guide;

namespace {

enum : uint32_t { TextShyPedlar = 125008 };
const char* const PitchTent = "CanvasBuild.CreateBuildBtn";  // a button of the goblins' window

INode* goblin() { return GameAIManager::Instance()->goblin(); }
// Whether there is room for a tent. If there isn't, a message says why.
bool mayStay() { return Player_Npc::Instance()->CheckCreateBuilding(true) == Player_Npc::RoomFree; }

// The bubble over the goblin. Stops him, so that the hand points at the right position.
engine::Node* bubble() {
    INode* node = goblin();
    if (!nodeInView(node)) return nullptr;
    GameAIManager::Instance()->StopNpcGoblinMove();
    return NodeTips::find(node, Tip::Visitor);
}

GuideTurn showOffers() {
    if (!mayStay()) return GuideTurn::end();
    NpcAlertFrame::Instance()->Show(NpcAlertFrame::Choose);
    return GuideTurn::show();
}

class GuideFrameGoblin : public IGuideFrame {
public:
    GuideFrameGoblin();
    static GuideFrameGoblin* Instance() { return single<GuideFrameGoblin>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
};

}  // namespace

GuideFrameGoblin::GuideFrameGoblin()
    : IGuideFrame(Guide::Goblin, {{.act = deselectBuilding(), .text = TextShyPedlar, .npc = GuideNpcSame},
                                  {.target = bubble},
                                  {.act = showOffers, .target = control("NpcAlertFrame", PitchTent)},
                                  {.act = [this] {
                                      lockHomeMap(false);  // the camera moves to a free place for his tent
                                      if (mayStay()) press("NpcAlertFrame", PitchTent)();
                                      Close(true);
                                  }}}) {}

GuideBegin GuideFrameGoblin::begins() {
    if (!isMainCity()) return GuideBegin::Later;
    if (Player_Npc::Instance()->IsGoblinGuideFinish()) return GuideBegin::Learned;
    return isQuietCity() && goblin() ? GuideBegin::Now : GuideBegin::Later;
}

void GuideFrameGoblin::CheckStep() {
    if (IsShow() && !isMainCity()) Close(true);
}

void GuideFrameGoblin::tidyUp() { GameAIManager::Instance()->ContinueNpcGoblinMove(); }

void InstallGoblinGuide() {
    Screens::add("GuideFrameGoblin", [] { return GuideFrameGoblin::Instance(); });
}
