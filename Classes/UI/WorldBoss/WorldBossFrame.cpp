#include "Classes/UI/WorldBoss/WorldBossFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/WorldBoss/WorldBossMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextLocked = 110094, TextNobody = 110121, TextFirst = 993210 };

// The entrances of the activities around the boss.
struct Entrance {
    int activity;
    const char *canvas, *road, *screen;
    int shine;
};
constexpr Entrance entrances[] = {
    {WBTrick, "CanvasBossActivity1", "BkRoad1", "WorldBossActivityTrickFrame", 109},
    {WBLegion, "CanvasBossActivity2", "BkRoad2", "WorldBossActivityOneFrame", 110},
    {WBDonation, "CanvasBossActivity3", "BkRoad3", "WorldBossActivityDonateFrame", 108},
    {WBLeader, "CanvasBossActivity4", "BkRoad4", "WorldBossActivityLeaderFrame", 111},
};
static_assert(std::size(entrances) == WBActivities);
constexpr int LockedShine = 107;

WorldBossMgr& boss() { return *WorldBossMgr::Instance(); }

}  // namespace

void WorldBossFrame::_initUI() {
    BaseFrame::_initUI();
    for (const Entrance& entrance : entrances)
        onClick(std::string("BossCanvas.") + entrance.canvas,
                [activity = entrance.activity] { enter(activity); });
    onClick("HelpCanvas", [] { WorldBossHelpFrame::Instance()->ShowIntro(); });
    onClick("HomeCanvas", [this] { Close(); });
}

void WorldBossFrame::_setText() {
    BaseFrame::_setText();
    setText("TitleCanvas.Label", Texts::GreatGrumble);
    for (const Entrance& entrance : entrances)
        setText(std::string("BossCanvas.") + entrance.canvas + ".NameLabel",
                worldBossActivityName(entrance.activity));
}

void WorldBossFrame::_initData() {
    BaseFrame::_initData();
    if (boss().IsNeedRefreshInfo()) boss().MyRequestWorldBossInfo();
    Refresh();
}

void WorldBossFrame::Refresh() {
    if (!IsShow()) return;
    const auto look = !boss().isOpen() ? Dark : boss().info().leaderIsOpen ? AllOpen : LeaderLocked;
    const bool changes = std::exchange(m_look, look) != look;
    if (changes) m_shine.stop();
    for (const Entrance& entrance : entrances) {
        const std::string canvas = std::string("BossCanvas.") + entrance.canvas;
        const std::string best = text(boss().info().best[entrance.activity]);
        const bool isLeader = entrance.activity == WBLeader, locked = isLeader && !boss().info().leaderIsOpen;
        setText(canvas + ".Label",
                best.empty() ? GetTextInfo(TextNobody) : engine::formatText(GetTextInfo(TextFirst), best));
        show(std::string("RoadCanvas.") + entrance.road,
             boss().isOpen() && (isLeader ? !locked : boss().isCompleted(entrance.activity)));
        if (changes && boss().isOpen()) m_shine.add(locked ? LockedShine : entrance.shine, get(canvas));
    }
}

void WorldBossFrame::enter(int activity) {
    // The leader's window also opens when he is beaten, since his rewards are taken there.
    if (activity == WBLeader && !boss().info().leaderIsOpen)
        return say(boss().isOpen() ? TextLocked : Texts::FogTooThick);
    for (const Entrance& entrance : entrances)
        if (entrance.activity == activity) Screens::show(entrance.screen);
}

void WorldBossFrame::shake(float after, float calms) {
    if (!IsShow()) return;
    constexpr float step = 0.03f, strongest = 50;
    stopShaking();
    std::vector<engine::FiniteAction*> moves{engine::Delay::create(after)};
    for (float far = uiScaled(strongest); far > 1; far *= calms)
        for (engine::Point way : {engine::Point{0, far}, {far, 0}, {0, -far}, {-far, 0}})
            moves.push_back(engine::MoveBy::create(step, way));
    layout()->GetRoot()->run(engine::Sequence::create(moves));
}

void WorldBossFrame::stopShaking() {
    if (!IsShow()) return;
    layout()->GetRoot()->stopActions();
    Center();
}

void WorldBossFrame::Close(bool animated) {
    if (IsShow()) g_bDoCheckNotify = true;  // notices and guides that have waited can be shown now
    m_shine.stop();
    m_look = Dark;
    BaseFrame::Close(animated);
}
