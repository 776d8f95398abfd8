#include "Classes/UI/Flame/FlameBattleFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextGotAway = 992704 };
const std::string Clock = "CanvasCenter.CanvasTime";
const std::string Report = "CanvasWinFlag.", Pane = Report + "Pane.";

}  // namespace

FlameBattleFrame::FlameBattleFrame()
    : BaseFrame("FlameBattle.xml"),
      m_course({{.id = HeroesEnter,
                 .seconds = 3,
                 .largeLastSeconds = false,
                 .then = [this] { m_course.enter(Fights); }},
                {.id = Fights,
                 .seconds = 180,
                 .begins = [this] { fight(); },
                 // Without a winner, the thief escapes.
                 .then = [this] { finish(false); }},
                {.id = Over, .showsClock = false}}) {}

void FlameBattleFrame::SetFlameDefendInfo(const MSG_RESP_FLAME_DEFEND& record) {
    m_record = record;
    openOrUpdate();
}

void FlameBattleFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    NC::AddListener(NC::OwnPledges, [this] { showGain(); });
    onClick("CanvasExit", [this] {
        finish(false);
        leave();
    });
    onClick(Report + "CanvasReportExit", [this] { leave(); });
}

void FlameBattleFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasExit.Label", Texts::Leave);
    setText(Report + "CanvasReportExit.Label", Texts::Leave);
}

void FlameBattleFrame::_initData() {
    BaseFrame::_initData();
    SceneBattleProcessor::Instance()->EndBattle();
    SceneBattleInterface::Instance()->InitRegionInfo(gameState(StateFlame).map);
    m_shine.stop();
    show("CanvasExit");
    show("CanvasWinFlag", false);
    show("CanvasProtector", false);
    m_course.reset();
    m_course.enter(HeroesEnter);
    m_next = Nobody;
    _sendHero();
}

void FlameBattleFrame::Close(bool animated) {
    if (IsShow()) {
        get(Clock)->stopActions();  // ends the pause of `_sendHero`
        m_shine.stop();
        m_course.reset();
        SceneBattleProcessor::Instance()->EndBattle();
    }
    BaseFrame::Close(animated);
}

// Lets the heroes enter: first the thief, then the player's hero. The clock runs the pauses between them.
void FlameBattleFrame::_sendHero() {
    constexpr float pause = 0.6f;
    if (!IsShow()) return;
    if (m_next == Thief) SceneBattleBridge::Instance()->PushFlameGrabHero(m_record);
    if (m_next == OwnHero) SceneBattleBridge::Instance()->PushFlameSelfHero(m_record);
    if (++m_next >= AllHere) return;
    get(Clock)->run(
        Sequence::create(Delay::create(pause), Call::create(bind(this, &FlameBattleFrame::_sendHero))));
}

void FlameBattleFrame::fight() {
    if (ExitFrame::Instance()->IsShow()) ExitFrame::Instance()->Close();
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);  // nothing can be plundered
    SceneBattleInterface::Instance()->Start(StateFlame);
    const Hero* own = GetMainPlayer()->GetHeroById(uint32_t(m_record.ownHero));
    show("CanvasProtector");
    m_guardian.show(own ? std::vector{own} : std::vector<const Hero*>(), StateFlame);
}

void FlameBattleFrame::Update(float seconds) {
    if (IsShow()) m_course.update(seconds);
}

bool FlameBattleFrame::finish(bool won) {
    if (!IsShow() || m_course.phase() == Over) return false;
    SceneBattleProcessor::Instance()->EndBattle();
    m_pledgesBefore = GetMainPlayer()->GetConsortiaWealth();
    RequestFlameDefendResult(won);
    m_course.enter(Over);
    show("CanvasExit", false);
    show("CanvasProtector", false);
    show("CanvasWinFlag");
    show(Report + "Head", false);
    for (const char* part : {"CanvasResult", "CanvasGain"}) show(Pane + part, false);
    setText(Pane + "LabelLost", won ? "" : GetTextInfo(TextGotAway));
    gather();
    return true;
}

void FlameBattleFrame::gather() {
    BattleFinale::gather(get<D_Canvas>(Report + "Head"), get<D_Canvas>(Report + "Pane"),
                         {get(Report + "CanvasReportExit")});
}

void FlameBattleFrame::BattleEnd(bool won) {
    if (!finish(won)) return;
    show(Report + "Head");
    show(Pane + "CanvasResult");
    show(Pane + "CanvasResult.LabelResult", won);
    setText(Pane + "CanvasResult.LabelResult", "+ 1");  // what the flame gets
    get<D_Image>(Pane + "CanvasResult.ImageResult")->SetGray(!won);
    gather();
    BattleFinale::show(m_shine, get<D_Canvas>(Report + "Head"), {.won = won});
}

void FlameBattleFrame::showGain() {
    if (!IsShow() || m_course.phase() != Over) return;
    const int pledges = GetMainPlayer()->GetConsortiaWealth() - m_pledgesBefore;
    const MSG_RESP_FLAME_INFO& flame = playerFlame->info();
    show(Pane + "CanvasGain", pledges > 0);
    setText(Pane + "CanvasGain.Pledges.Label", formatText("+ %d", pledges));
    setText(Pane + "CanvasGain.Flame.Label", formatText("%d/%d", flame.value, flame.most));
    gather();
}

void FlameBattleFrame::leave() {
    Close();
    Battles::home();
}
