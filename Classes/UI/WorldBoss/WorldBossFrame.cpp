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
    WB_ActivityType activity;
    const char *canvas, *road, *screen;
    int shine;  // effect
    std::string path() const { return std::string("BossCanvas.") + canvas; }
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
        onClick(entrance.path(), [activity = entrance.activity] { enter(activity); });
    onClick("HelpCanvas", [] { WorldBossHelpFrame::Instance()->ShowIntro(); });
    onClick("HomeCanvas", [this] { Close(); });
}

void WorldBossFrame::_setText() {
    BaseFrame::_setText();
    setText("TitleCanvas.Label", Texts::GreatGrumble);
    for (const Entrance& entrance : entrances)
        setText(entrance.path() + ".NameLabel", worldBossActivityName(entrance.activity));
}

void WorldBossFrame::_initData() {
    BaseFrame::_initData();
    if (boss().IsNeedRefreshInfo()) boss().MyRequestWorldBossInfo();
    Refresh();
}

void WorldBossFrame::Refresh() {
    if (!IsShow()) return;
    const bool isOpen = boss().isOpen(), leaderIsOpen = boss().info().leaderIsOpen;
    const auto openLook = leaderIsOpen ? AllOpen : LeaderLocked;
    const auto look = isOpen ? openLook : Dark;
    const bool changes = look != m_look;  // otherwise the effects go on
    m_look = look;
    if (changes) m_shine.stop();
    for (const Entrance& entrance : entrances) {
        const std::string best = text(boss().info().best[entrance.activity]);
        setText(entrance.path() + ".Label",
                best.empty() ? GetTextInfo(TextNobody) : engine::formatText(GetTextInfo(TextFirst), best));
        const bool isLeader = entrance.activity == WBLeader;
        const bool hasRoad = isLeader ? leaderIsOpen : boss().isCompleted(entrance.activity);
        show(std::string("RoadCanvas.") + entrance.road, isOpen && hasRoad);
        const bool isLocked = isLeader && !leaderIsOpen;
        if (changes && isOpen) m_shine.add(isLocked ? LockedShine : entrance.shine, get(entrance.path()));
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
    constexpr float seconds = 0.03f;  // for each of the four movements of a round
    constexpr float strongest = 50;
    stopShaking();
    std::vector<engine::FiniteAction*> moves{engine::Delay::create(after)};
    for (float far = uiScaled(strongest); far > 1; far *= calms)
        for (engine::Point way : {engine::Point{0, far}, {far, 0}, {0, -far}, {-far, 0}})
            moves.push_back(engine::MoveBy::create(seconds, way));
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
