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

// Seconds. `Patience`: until the player can leave a match whose result doesn't arrive.
constexpr float BetweenSides = 0.12f, RoundPause = 4.5f, LastPause = 2.5f, Patience = 5;
constexpr float Rounding = 0.5f;  // is added to a round's time, so that the clock begins with the full number
constexpr int CupSound = 801, FlightEffect = 13, CupEffects[] = {36, 37};
constexpr const char *FlyingCup = "ImageCupIconPlay", *EndButton = "CanvasCenter.BtnEndBattle",
                     *Clock = "CanvasCenter.CanvasTime";

// The cup of a side for its first or second victory. `number`: 1 or 2.
std::string cupOf(bool own, int number) {
    return formatText("%s.CupImg%d", own ? "RightCanvas" : "LeftCanvas", number);
}

}  // namespace

Best3BattleFrame::Best3BattleFrame()
    : PlayerInfoFrame("Best3Battle.xml"),
      m_course(
          {{.id = HeroesEnter, .showsClock = false},
           {.id = Prepares, .seconds = 1.5f, .then = [this] { enter(Fights); }},
           {.id = Fights,
            .seconds = 120 + Rounding,  // `startFight` sets the time of the tables
            .showsSpeedButton = true,
            .begins = [this] { startFight(); },
            .then = [this] { timeIsUp(); }},
           {.id = RoundEnded, .seconds = RoundPause, .showsClock = false, .then = [this] { leaveRound(); }},
           {.id = MatchEnded,
            .seconds = Patience,
            .showsClock = false,
            .then = [this] { enable(EndButton, !Best3BattleReportFrame::Instance()->IsShow()); }}},
          WholeSeconds) {}

void Best3BattleFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick(EndButton, [this] {
        if (status() == MatchEnded)
            Best3BattleReportFrame::Instance()->leave();
        else
            giveUp();
    });
}

void Best3BattleFrame::_setText() {
    PlayerInfoFrame::_setText();
    setText(std::string(EndButton) + ".Label", Texts::EndFight);
}

void Best3BattleFrame::_initData() {
    PlayerInfoFrame::_initData();
    m_round = 0;
    m_won = {};
    m_next.reset();
    m_result.reset();
    m_cups.stop();
    m_flight.stop();
    for (bool own : {false, true})
        for (int number : {1, 2}) get<D_Image>(cupOf(own, number))->SetGray(true);
    show(FlyingCup, false);
    enable(EndButton);
    const BestOfThree* model = BestOfThree::Instance();
    const Best3Opponent* opponent = model->opponent(model->match.own.opponent);
    setText("LeftCanvas.NameLabel", opponent ? text(opponent->name) : "");
    setText("RightCanvas.NameLabel", GetMainPlayer()->GetName());
    m_course.reset();
    enter(HeroesEnter);
}

void Best3BattleFrame::Close(bool animated) {
    if (!IsShow()) return;
    get(Clock)->stopActions();
    get(FlyingCup)->stopActions();
    m_cups.stop();
    m_flight.stop();
    m_course.reset();
    PlayerInfoFrame::Close(animated);
}

// --- A round

void Best3BattleFrame::enter(E_Best3BattleStatus status) {
    m_course.enter(status);
    m_guardian.setVisible(status == Fights);
    if (status != HeroesEnter) return;
    m_side = 0;
    enterNextSide();
}

void Best3BattleFrame::enterNextSide() {
    D_Control* clock = get(Clock);
    clock->stopActions();
    if (status() != HeroesEnter) return;
    DungePlayer* heroes = DungePlayer::Instance();
    if (!heroes->GetWaitingEnterHeroCount(m_side)) return enter(Prepares);
    heroes->DoBest3HeroEnter(m_side++);
    clock->run(Sequence::create(Delay::create(BetweenSides),
                                Call::create(bind(this, &Best3BattleFrame::enterNextSide))));
}

void Best3BattleFrame::startFight() {
    m_course.setSecondsLeft(float(arenaTables().best3Limits().BattleTime) + Rounding);
    SceneBattleInterface::Instance()->SetDefenderBattlePower(0, 0);  // there is no town to plunder
    SceneBattleInterface::Instance()->Start(StateBestOfThree);
    m_guardian.show(DungePlayer::Instance()->ownFighters(), StateBestOfThree);
}

void Best3BattleFrame::timeIsUp() {
    endRound();
    GetMainPlayer()->FinishAttack();
    enable(EndButton, false);
    SceneBattleProcessor::Instance()->EndBattle();
}

void Best3BattleFrame::endRound() {
    enter(RoundEnded);
    m_course.setSecondsLeft(_checkBattleEnd() ? LastPause : RoundPause);
}

void Best3BattleFrame::Update(float seconds) {
    if (IsShow()) m_course.update(seconds);
}

// --- Results from the server

bool Best3BattleFrame::_checkBattleEnd() const {
    enum { First, Second };
    const bool isLast = m_round == Best3Rounds - 1;
    return m_result || isLast || (m_round == Second && m_won[First] == m_won[Second]);
}

void Best3BattleFrame::ShowBattleRoundReport(const MSG_RESP_BEST3_BATTLE_ROUND& m) {
    if (!IsShow() || status() == MatchEnded) return;
    const int ended = m.next - 1;  // from 1, while `m_round` begins with 0
    m_round = std::clamp(ended, 1, Best3Rounds) - 1;
    m_won[size_t(m_round)] = m.won;
    m_next = m.next;
    endRound();
    flyCup();
}

void Best3BattleFrame::ShowBattleReport(const MSG_RESP_BEST3_BATTLE_RESULT& m) {
    if (!IsShow()) return;
    m_won = m.won;
    m_result = m;
    m_score = BestOfThree::Instance()->info.score;
    m_receipts = GetMainPlayer()->GetConsumptiveScore();
    if (status() == MatchEnded) return showResult();
    endRound();
    flyCup();
}

void Best3BattleFrame::leaveRound() {
    // The server hasn't sent the result of this round yet.
    if (!m_next && !m_result) return enable(EndButton);
    if (_checkBattleEnd()) {
        enter(MatchEnded);
        if (m_result) showResult();
        return;
    }
    // `m_next` is set here: without a next round there is a result, and the match has ended.
    const int next = *std::exchange(m_next, std::nullopt);
    if (next > Best3Rounds) return giveUp();  // there is no such round
    ++m_round;
    BestOfThree::Instance()->showRound(next);
    enable(EndButton);
    enter(HeroesEnter);
}

void Best3BattleFrame::giveUp() {
    get(Clock)->stopActions();
    enable(EndButton, false);
    enter(MatchEnded);
    if (m_result) return showResult();
    GetMainPlayer()->GiveUpAttack();
    SceneBattleProcessor::Instance()->EndBattle();
}

void Best3BattleFrame::showResult() {
    Best3BattleReportFrame::Instance()->Show(m_receipts, m_score, *m_result);
}

// --- The cup

void Best3BattleFrame::flyCup() {
    const bool own = m_won[size_t(m_round)] == 1;
    const auto wins = std::count_if(m_won.begin(), m_won.begin() + m_round + 1,
                                    [own](uint8_t won) { return (won == 1) == own; });
    auto* target = get<D_Image>(cupOf(own, wins > 1 ? 2 : 1));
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
