#include "Classes/UI/Flame/FlameBattleFrame.h"

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/FlameMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BattleFinale.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int Ground = 8, OwnPledgesEvent = 2008;

}  // namespace

FlameBattleFrame::FlameBattleFrame()
    : BaseFrame("FlameBattle.xml"),
      m_course({{.id = HeroesEnter,
                 .seconds = 3,
                 .lastSeconds = false,
                 .then = [this] { m_course.enter(Fights); }},
                {.id = Fights,
                 .seconds = 180,
                 .begins = [this] { fight(); },
                 // Nobody has won: he gets away.
                 .then = [this] { finish(false); }},
                {.id = Over, .timed = false}}) {}

void FlameBattleFrame::SetFlameDefendInfo(const MSG_RESP_FLAME_DEFEND& record) {
    m_record = record;
    IsShow() ? _initData() : Show();
}

void FlameBattleFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    NC::AddListener(OwnPledgesEvent, [this] { showGain(); });
    onClick("CanvasExit", [this] {
        finish(false);
        leave();
    });
    onClick("CanvasWinFlag.CanvasReportExit", [this] { leave(); });
}

void FlameBattleFrame::_setText() {
    BaseFrame::_setText();
    for (const char* exit : {"CanvasExit.Label", "CanvasWinFlag.CanvasReportExit.Label"})
        setText(exit, Texts::Leave);
    setText("CanvasWinFlag.CanvasPlay.Word", Texts::Victory);
    setText("CanvasWinFlag.ImageWinBkg.Word", Texts::NotThisTime);
}

void FlameBattleFrame::_initData() {
    BaseFrame::_initData();
    SceneBattleProcessor::Instance()->EndBattle();
    SceneBattleInterface::Instance()->InitRegionInfo(Ground);
    m_shine.stop();
    show("CanvasExit");
    show("CanvasWinFlag", false);
    show("CanvasProtector", false);
    m_course.reset();
    m_course.enter(HeroesEnter);
    m_step = 0;
    _sendHero();
}

void FlameBattleFrame::Close(bool animated) {
    if (IsShow()) {
        get("CanvasCenter.CanvasTime")->stopActions();
        m_shine.stop();
        m_course.reset();
        SceneBattleProcessor::Instance()->EndBattle();
    }
    BaseFrame::Close(animated);
}

// First the thief, then whoever stops him.
void FlameBattleFrame::_sendHero() {
    constexpr float pause = 0.6f;
    if (!IsShow()) return;
    if (m_step == 1) SceneBattleBridge::Instance()->PushFlameGrabHero(m_record);
    if (m_step == 2) SceneBattleBridge::Instance()->PushFlameSelfHero(m_record);
    if (++m_step > 2) return;
    get("CanvasCenter.CanvasTime")
        ->run(Sequence::create(Delay::create(pause), Call::create(bind(this, &FlameBattleFrame::_sendHero))));
}

void FlameBattleFrame::fight() {
    if (ExitFrame::Instance()->IsShow()) ExitFrame::Instance()->Close();
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);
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
    m_pledges = GetMainPlayer()->GetConsortiaWealth();
    RequestFlameDefendResult(won);
    m_course.enter(Over);
    show("CanvasExit", false);
    show("CanvasProtector", false);
    show("CanvasWinFlag");
    for (const char* part : {"ImageWinBkg", "CanvasPlay", "CanvasResult", "CanvasGain"})
        show(std::string("CanvasWinFlag.") + part, false);
    return true;
}

void FlameBattleFrame::BattleEnd(bool won) {
    if (!finish(won)) return;
    const std::string place = "CanvasWinFlag.";
    show(place + (won ? "CanvasPlay" : "ImageWinBkg"));
    show(place + "CanvasResult");
    show(place + "CanvasResult.LabelResult", won);
    setText(place + "CanvasResult.LabelResult", "+ 1");
    get<D_Image>(place + "CanvasResult.ImageResult")->SetGray(!won);
    BattleFinale::raiseFlag(m_shine, get(place + (won ? "CanvasPlay" : "ImageWinBkg")), won);
}

void FlameBattleFrame::showGain() {
    if (!IsShow() || m_course.phase() != Over) return;
    const int pledges = GetMainPlayer()->GetConsortiaWealth() - m_pledges;
    const MSG_RESP_FLAME_INFO& flame = playerFlame->info();
    const std::string place = "CanvasWinFlag.CanvasGain";
    show(place, pledges > 0);
    setText(place + ".Pledges.Label", formatText("+ %d", pledges));
    setText(place + ".Flame.Label", formatText("%d/%d", flame.value, flame.most));
}

void FlameBattleFrame::leave() {
    Close();
    Battles::home();
}
