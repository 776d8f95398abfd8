// The signs in the corners of the town, which open fights, friends and the fair: their marks, their pictures,
// and what taps on them do.
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/NodeTips.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"

using engine::Point;

namespace {

constexpr uint32_t TextGo = 60024, TextExplore = 60025;

// Marks of signs are lower than those of buildings.
constexpr float SignHeight = 80;

// Returns the handler for a sign's mark, which does the same as a tap on the sign.
EventHandler tapOn(SelfScene* scene, INode* sign, HillArea ground) {
    return engine::bind(sign, [=](D_Control*) { scene->MapTouched(ground, 0, 0, nullptr); });
}

// Shows or hides the mark of a sign. Returns the mark; null if it isn't shown.
engine::Node* markSign(SelfScene* scene, HillSign sign, HillArea ground, Tip tip, uint32_t word, bool shown) {
    INode* node = scene->map() ? scene->map()->GetMapNode(sign) : nullptr;
    if (node && !shown) NodeTips::hide(node, tip);
    if (!node || !shown) return nullptr;
    engine::Node* mark = NodeTips::showMark(node, tip, word, tapOn(scene, node, ground));
    mark->setPosition(mark->getPositionX(), SignHeight);
    return mark;
}

}  // namespace

// --- Marks

void SelfScene::UpdateAllTip() {
    UpdateDefensiveBattleTip();
    UpdateTeamDungeonTip();
    UpdateSandTableTip();
    HomeNews::refreshSigns();
}

void City::refreshMarks() {
    auto* home = SceneManager::GetInstance()->FindScene<SelfScene>(SceneKind::Home);
    if (home && home->GetMapId()) home->UpdateAllTip();
}

void SelfScene::UpdateDefensiveBattleTip() {
    markSign(this, AlarmPost, AlarmGround, Tip::Mark, TextGo,
             HomeNews::waits(News::DefensiveBattle) || HomeNews::waits(News::HeroBattle));
}

void SelfScene::UpdateTeamDungeonTip() {
    markSign(this, MeetingStone, MeetingGround, Tip::Mark, TextGo,
             HomeNews::waits(News::TeamDungeon) || HomeNews::waits(News::TeamDefend));
}

void SelfScene::UpdateSandTableTip() {
    constexpr uint32_t enoughPower = 10'000;
    const float display = NodeManager::GetInstance()->scaleBase();
    engine::Node* mark = markSign(this, TrailSign, TrailGround, Tip::Adventures, TextExplore,
                                  GetMainPlayer()->GetBattlePower() > enoughPower);
    if (!mark) return;
    constexpr float aside = 20, above = 70;
    mark->setPosition(aside * display, above * display);
    // On long phones the sign is first below the lower edge of the screen. The mark is hidden there, since it
    // would be under the buttons.
    mark->unscheduleAll();
    mark->schedule(engine::bind(mark, [this, mark](float) {
        constexpr float edge = 150;
        const Point sign = map()->GetMapNode(TrailSign)->getPosition();
        static_cast<D_Canvas*>(mark)->Show("CanvasItem",
                                           map()->MapPointToScenePoint(sign).y > uiScaled(edge));
    }));
}

// --- Their pictures

void SelfScene::SetBulletinBoardStatus(BoardLook look) {
    constexpr uint32_t textWait = 40095;
    INode* board = map() ? map()->GetMapNode(NoticeBoard) : nullptr;
    if (!board || board->GetStatus() == look) return;
    board->Play(look);
    constexpr int noTag = 0;  // the handler doesn't read the bubble's tag
    if (look == BoardHasReward)
        NodeTips::showBubble(board, Tip::Gather, {.picture = "ui/res/bag/box.png"}, noTag,
                             tapOn(this, board, NoticeGround));
    else
        NodeTips::remove(board, Tip::Gather);
    if (look != BoardPauses) return NodeTips::remove(board, Tip::Mark);
    const float display = NodeManager::GetInstance()->scaleBase();
    engine::Node* mark = NodeTips::showMark(board, Tip::Mark, textWait, tapOn(this, board, NoticeGround));
    constexpr float aside = 125, above = 50;
    mark->setPosition(mark->getPosition() + Point{aside / display, above / display});
}

void SelfScene::SetDialNodeStatus(int status) {
    INode* dial = map() ? map()->GetMapNode(FriendshipDial) : nullptr;
    if (dial && dial->GetStatus() != status) dial->Play(status);
}

void SelfScene::SetFestivalNodeStatus(bool show) {
    if (INode* tent = map() ? map()->GetMapNode(FairTent) : nullptr) setShown(tent, show);
}

// --- Taps

void SelfScene::MapTouched(int area, int x, int y, INode* node) {
    constexpr uint16_t fairSound = 1044;
    const auto tap = m_signposts.tapped(*map(), {float(x), float(y)});
    if (tap == Signposts::Tap::Over) return;
    if (tap == Signposts::Tap::Opened) return BuildingTouched(nullptr);
    switch (area) {
        case AlarmGround:
            if (!GetMainPlayer()->CheckName()) return;  // a player without a name first has to choose one
            [[fallthrough]];
        case MeetingGround:
        case TrailGround:
            m_signposts.show(*map(), area);
            GetMainPlayer()->PickUpGameObject(nullptr);
            AudioManager::Instance()->PlayEffect(SignpostSound);
            return;
        case NoticeGround: return Screens::show("RewardTaskFrame", {});  // this may refuse, or ask for sparks
        case DialGround:
            Screens::show("FrdLoveDialFrame");
            AudioManager::Instance()->PlayEffect(fairSound);
            return;
        case FairGround:
            if (INode* tent = map()->GetMapNode(FairTent); !tent || tent->hidden) return;
            Screens::show("FestivalFrame");
            AudioManager::Instance()->PlayEffect(fairSound);
            return;
        default: BuildingTouched(node);  // a tap in the town, or outside of all areas
    }
}
