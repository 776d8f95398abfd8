#include "Classes/UI/BestOfThree/Best3BattleFrame.h"

#include <algorithm>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/BestOfThree/BestOfThree.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr float BetweenSides = 0.12f, RoundPause = 4.5f, LastPause = 2.5f, Patience = 5;
constexpr int CupSound = 801, FlightEffect = 13, CupEffects[] = {36, 37};
constexpr const char* FlyingCup = "ImageCupIconPlay";

std::string cupOf(bool own, int number) {
    return formatText("%s.CupImg%d", own ? "RightCanvas" : "LeftCanvas", number);
}

}  // namespace

Best3BattleFrame::Best3BattleFrame()
    : PlayerInfoFrame("Best3Battle.xml"),
      m_course({{.id = HeroesEnter, .timed = false},
                {.id = Prepares, .seconds = 1.5f, .then = [this] { enter(Fights); }},
                {.id = Fights,
                 .seconds = 120.5f,
                 .fights = true,
                 .begins = [this] { begin(); },
                 .then = [this] { endRound(); }},
                {.id = RoundEnded, .seconds = RoundPause, .timed = false, .then = [this] { nextRound(); }},
                // If no result arrives, the player can leave.
                {.id = MatchEnded,
                 .seconds = Patience,
                 .timed = false,
                 .then =
                     [this] {
                         enable("CanvasCenter.BtnEndBattle", !Best3BattleReportFrame::Instance()->IsShow());
                     }}},
               WholeSeconds) {}

void Best3BattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasCenter.BtnEndBattle", [this] {
        if (status() == MatchEnded)
            Best3BattleReportFrame::Instance()->leave();
        else
            giveUp();
    });
}

void Best3BattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText("CanvasCenter.BtnEndBattle.Label", Texts::EndFight);
}

void Best3BattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    m_round = 0;
    m_won = {};
    m_next.reset();
    m_isOver = false;
    m_result = {};
    m_cups.stop();
    m_flight.stop();
    for (bool own : {false, true})
        for (int number : {1, 2}) get<D_Image>(cupOf(own, number))->SetGray(true);
    show(FlyingCup, false);
    enable("CanvasCenter.BtnEndBattle");
    const BestOfThree* model = BestOfThree::Instance();
    const Best3Opponent* opponent = model->opponent(model->match.own.opponent);
    setText("LeftCanvas.NameLabel", opponent ? text(opponent->name) : "");
    setText("RightCanvas.NameLabel", GetMainPlayer()->GetName());
    m_course.reset();
    enter(HeroesEnter);
}

void Best3BattleFrame::Close(bool animated) {
    if (!IsShow()) return;
    get("CanvasCenter.CanvasTime")->stopActions();
    get(FlyingCup)->stopActions();
    m_cups.stop();
    m_flight.stop();
    m_course.reset();
    PlayerInfoFrame::Close(animated);
}

// --- A round

void Best3BattleFrame::enter(int status) {
    m_course.enter(status);
    m_guardian.setVisible(status == Fights);
    if (status != HeroesEnter) return;
    m_side = 0;
    callNext();
}

void Best3BattleFrame::callNext() {
    D_Control* clock = get("CanvasCenter.CanvasTime");
    clock->stopActions();
    if (status() != HeroesEnter) return;
    DungePlayer* heroes = DungePlayer::Instance();
    if (!heroes->GetWaitingEnterHeroCount(m_side)) return enter(Prepares);
    heroes->DoBest3HeroEnter(m_side++);
    clock->run(
        Sequence::create(Delay::create(BetweenSides), Call::create(bind(this, &Best3BattleFrame::callNext))));
}

void Best3BattleFrame::begin() {
    m_course.set(float(arenaTables().best3Limits().BattleTime) + 0.5f);
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);
    SceneBattleInterface::Instance()->Start(StateBestOfThree);
    m_guardian.show(DungePlayer::Instance()->ownFighters(), StateBestOfThree);
}

// Ends the round, since its time is up.
void Best3BattleFrame::endRound() {
    enter(RoundEnded);
    m_course.set(_checkBattleEnd() ? LastPause : RoundPause);
    GetMainPlayer()->FinishAttack();
    enable("CanvasCenter.BtnEndBattle", false);
    SceneBattleProcessor::Instance()->EndBattle();
}

void Best3BattleFrame::Update(float seconds) {
    if (IsShow()) m_course.update(seconds);
}

// --- Results from the server

bool Best3BattleFrame::_checkBattleEnd() const {
    enum { First, Second };
    const bool isLast = m_round == Best3Rounds - 1;
    return m_isOver || isLast || (m_round == Second && m_won[First] == m_won[Second]);
}

void Best3BattleFrame::ShowBattleRoundReport(const MSG_RESP_BEST3_BATTLE_ROUND& m) {
    if (!IsShow() || status() == MatchEnded) return;
    const int ended = m.next - 1;  // from 1, while `m_round` begins with 0
    m_round = std::clamp(ended, 1, Best3Rounds) - 1;
    m_won[size_t(m_round)] = m.won;
    m_next = m;
    enter(RoundEnded);
    m_course.set(_checkBattleEnd() ? LastPause : RoundPause);
    flyCup();
}

void Best3BattleFrame::ShowBattleReport(const MSG_RESP_BEST3_BATTLE_RESULT& m) {
    if (!IsShow()) return;
    m_won = std::to_array(m.won);
    m_result = m;
    m_score = BestOfThree::Instance()->info.score;
    m_receipts = GetMainPlayer()->GetConsumptiveScore();
    if (status() == MatchEnded) return showResult();
    m_isOver = true;
    enter(RoundEnded);
    m_course.set(LastPause);
    flyCup();
}

void Best3BattleFrame::nextRound() {
    // The server hasn't sent the result of this round yet.
    if (!m_next && !m_isOver) return enable("CanvasCenter.BtnEndBattle");
    if (_checkBattleEnd()) {
        enter(MatchEnded);
        if (m_isOver) showResult();
        return;
    }
    const int next = std::exchange(m_next, std::nullopt)->next;
    if (next > Best3Rounds) return giveUp();
    ++m_round;
    BestOfThree::Instance()->showRound(next);
    enable("CanvasCenter.BtnEndBattle");
    enter(HeroesEnter);
}

void Best3BattleFrame::giveUp() {
    get("CanvasCenter.CanvasTime")->stopActions();
    enable("CanvasCenter.BtnEndBattle", false);
    const bool isOver = status() == RoundEnded && m_isOver;
    enter(MatchEnded);
    if (isOver) return showResult();
    GetMainPlayer()->GiveUpAttack();
    SceneBattleProcessor::Instance()->EndBattle();
}

void Best3BattleFrame::showResult() {
    Best3BattleReportFrame::Instance()->Show(m_receipts, m_score, m_result);
}

// --- The cup

void Best3BattleFrame::flyCup() {
    const bool own = m_won[size_t(m_round)] == 1;
    const auto won = std::count_if(m_won.begin(), m_won.begin() + m_round + 1,
                                   [own](uint8_t winner) { return (winner == 1) == own; });
    auto* target = get<D_Image>(cupOf(own, won > 1 ? 2 : 1));
    auto* cup = get<D_Image>(FlyingCup);
    AudioManager::Instance()->PlayEffect(CupSound);
    cup->stopActions();
    cup->setVisible(true);
    cup->setScale(1.5f);
    cup->setOpacity(0);
    cup->setPosition(float(layout()->Width()) / 2, float(layout()->Height()) * 2 / 3);
    m_flight.play(FlightEffect, cup);
    const Point end = positionAt(cup, middleOf(target));
    const auto land = [this, cup, target] {
        cup->setVisible(false);
        m_flight.stop();
        target->SetGray(false);
        target->setScale(1);
        target->run(Sequence::create({ScaleBy::create(0.2f, 1.3f), ScaleTo::create(0.2f, 1)}));
        for (int effect : CupEffects) m_cups.add(effect, target);
    };
    cup->run(Sequence::create(
        {FadeIn::create(0.5f), Delay::create(0.5f),
         Together::create({SineIn::create(MoveTo::create(0.6f, end)), ScaleTo::create(0.5f, 0.2f)}),
         Call::create(bind(this, land))}));
}
