#include "Classes/UI/Championship/HeroChampionshipBattleFrame.h"

#include "Classes/Battle/BattleWatchPlayer.h"
#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t { TextEnough = 101020, TextNoSegment = 117047, TextNoReport = 117048 };
// Seconds. `Rounding` is added to a phase, so that its clock begins with the full number.
constexpr float BetweenSides = 0.12f, Rounding = 0.5f;
const std::string Report = "CanvasReport.", Pane = Report + "Pane.";

// --- The effects of the stars

enum : int { StarRises = 134, StarShines = 135, StarFalls = 136, StarLies = 137 };

// A number in these effects: the node with the pictures of its digits, and the parts that show them.
struct StarNumber {
    int node, firstPart, secondPart;
};
constexpr StarNumber OldNumber{.node = 2308, .firstPart = 11, .secondPart = 17},
    NewNumber{.node = 2309, .firstPart = 12, .secondPart = 18},
    LostNumber{.node = 2315, .firstPart = 10, .secondPart = 14},
    LeftNumber{.node = 2316, .firstPart = 11, .secondPart = 15},
    SameNumber{.node = 2317, .firstPart = 10, .secondPart = 14};

// The statuses of such a node. Numbers below 10 have no second digit.
constexpr int NoDigit = 1000;
int statusOf(int digit) { return 10 + digit; }

}  // namespace

HeroChampionshipBattleFrame::HeroChampionshipBattleFrame()
    : BaseFrame("HeroChampionshipBattle.xml"),
      m_course({{.id = HeroesEnter, .showsClock = false},
                {.id = Prepare, .seconds = 3 + Rounding, .then = [this] { enter(Fight); }},
                {.id = Fight,
                 .seconds = 180 + Rounding,
                 .showsSpeedButton = true,
                 .begins = [this] { startFight(); },
                 .then =
                     [this] {
                         SceneBattleProcessor::Instance()->EndBattle();
                         enter(WaitForResult);
                     }},
                {.id = WaitForResult, .seconds = 1.5f, .showsClock = false, .then = [this] { enter(Ended); }},
                {.id = Ended, .showsClock = false, .begins = [this] { showResult(); }}},
               WholeSeconds) {}

void HeroChampionshipBattleFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    onClick("BtnOutWatch", [this] { leaveEarly(); });
    onClick(Report + "BtnExit", [this] {
        Close();
        GameLogic::Instance()->SetGameState(StateMainCity);
        HeroChampionshipFrame::Instance()->Show();
    });
}

void HeroChampionshipBattleFrame::_setText() {
    BaseFrame::_setText();
    setText("BtnOutWatch.Label", TextEnough);
    setText(Report + "BtnExit.Label", Texts::Leave);
    setText(Pane + "LabelErrorTip", TextNoReport);
}

void HeroChampionshipBattleFrame::_initData() {
    m_course.reset();
    m_report.reset();
    show("CanvasReport", false);
    // The defenders are at the left, although the layout names that side after the attackers.
    const BattleWatchPlayer& match = *GetBattleWatchPlayer();
    showSide("AttUserCanvs", match.championshipUser(CampDefender));
    showSide("DefUserCanvs", match.championshipUser(CampAttacker));
    m_side = 0;
    if (auto* ground = SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory))
        ground->showBothSides();
    enter(HeroesEnter);
    enterNextSide();
}

void HeroChampionshipBattleFrame::showSide(const char* canvas, const HeroChampionshipUserInfo& user) {
    constexpr int64_t noPlayer = -1;  // then the name is the number of a text
    const std::string name = text(user.name);
    auto* side = get<D_Canvas>(canvas);
    side->SetText("NameLabel",
                  user.userId == noPlayer ? GetTextInfo(uint32_t(std::atoi(name.c_str()))) : name);
    const ChampionshipSegment* segment = arenaTables().GetChampionshipSegmentItem(user.segment);
    side->SetText("LvlLabel", segment ? uint32_t(segment->SegmentText) : TextNoSegment);
}

// --- The course of a match

void HeroChampionshipBattleFrame::enter(E_HeroChampionshipBattleStatus status) {
    m_course.enter(status);
    enable("BtnOutWatch", status == Fight);
    m_guardian.setVisible(status == Fight);
}

void HeroChampionshipBattleFrame::enterNextSide() {
    D_Control* clock = get("CanvasTime");
    clock->stopActions();
    if (status() != HeroesEnter) return;
    BattleWatchPlayer* match = GetBattleWatchPlayer();
    if (!match->GetWaitingEnterHeroCount(m_side)) return enter(Prepare);
    match->DoChampionshipHeroEnter(E_Game_Camp_State(m_side++));
    clock->run(Sequence::create(Delay::create(BetweenSides),
                                Call::create(bind(this, &HeroChampionshipBattleFrame::enterNextSide))));
}

void HeroChampionshipBattleFrame::startFight() {
    SceneBattleInterface* battles = SceneBattleInterface::Instance();
    battles->SetDefenderBattlePower(0, 0);  // there is no town to plunder
    battles->Start(StateChampionship);
    m_guardian.show(GetBattleWatchPlayer()->heroes(CampAttacker), StateChampionship);
}

void HeroChampionshipBattleFrame::Update(float seconds) {
    if (IsShow()) m_course.update(seconds);
}

void HeroChampionshipBattleFrame::FinishAttack() {
    if (!IsShow()) return;
    if (GameLogic::Instance()->GetState() != StateChampionship) return Close();
    if (status() < WaitForResult) enter(WaitForResult);
}

void HeroChampionshipBattleFrame::leaveEarly() {
    get("CanvasTime")->stopActions();
    enter(Ended);
    SceneBattleProcessor::Instance()->EndBattle();
}

// --- The result

void HeroChampionshipBattleFrame::RespReport(const MSG_RESP_HERO_CHAMPIONSHIP_BATTLE_REPORT& message) {
    if (!IsShow() || GameLogic::Instance()->GetState() != StateChampionship) return;
    m_report = message;
    if (status() == Ended) showResult();  // the result is open, but still lacks the report
}

// Shows the result. Until the server's report has arrived, only a text that says so.
void HeroChampionshipBattleFrame::showResult() {
    const bool hasReport = m_report.has_value(), won = hasReport && m_report->result > 0;
    const ChampionshipSegment *now = nullptr, *before = nullptr;
    if (hasReport) {
        now = arenaTables().GetChampionshipSegmentItem(m_report->segment);
        before = arenaTables().GetChampionshipSegmentItem(m_report->oldSegment);
    }
    const bool isKnown = now && before;  // false also if the tables lack a segment
    show("CanvasReport");
    for (const char* part : {"Counting", "LabelErrorTip"}) show(Pane + part, !hasReport);
    for (const char* part : {"CanvasPlay", "LabelLvl", "Points"}) show(Pane + part, isKnown);
    show(Report + "Head", hasReport);
    if (isKnown) {
        setText(Pane + "LabelLvl", uint32_t(now->SegmentText));
        setText(Pane + "Points.LabelNum", std::to_string(m_report->keepsakes));
        setText(Pane + "CanvasPlay.LabelStars", std::to_string(now->StarNum));
    }
    BattleFinale::gather(get<D_Canvas>(Report + "Head"), get<D_Canvas>(Report + "Pane"),
                         {get(Report + "BtnExit")});
    m_stars.stop();
    if (hasReport) BattleFinale::shine(m_light, get<D_Canvas>(Report + "Head"), {.won = won});
    if (isKnown) showStars(before->StarNum, now->StarNum, won);
}

// Plays an effect in which the stars appear, stay or fall. For small numbers of stars, the effect has
// variants of its own (`status`); for larger ones, its digits are replaced.
void HeroChampionshipBattleFrame::showStars(int before, int now, bool won) {
    constexpr int Most = 99;
    // Each number of stars below `Counted` has its own variant; `Counted` is the one for larger numbers.
    // After a defeat that costs no star, the variants are `Same` + the number of stars, and `SameCounted` for
    // larger numbers.
    constexpr int Counted = 10, Same = 100, SameCounted = 104;
    const auto digits = [](std::initializer_list<std::pair<StarNumber, int>> numbers) {
        Digits all;
        for (const auto& [number, stars] : numbers) {
            const bool hasTwo = stars >= 10;
            all.push_back({.part = number.firstPart,
                           .node = number.node,
                           .status = statusOf(hasTwo ? stars / 10 : stars)});
            all.push_back({.part = number.secondPart,
                           .node = number.node,
                           .status = hasTwo ? statusOf(stars % 10) : NoDigit});
        }
        return all;
    };
    if (won) {
        if (now < 1 || now > Most) return;
        if (now < Counted) return playStars(StarRises, StarShines, now);
        return playStars(StarRises, StarShines, Counted, digits({{OldNumber, now - 1}, {NewNumber, now}}));
    }
    if (now == before) {
        if (now > Most) return;
        if (Same + now < SameCounted) return playStars(StarFalls, StarLies, Same + now);
        return playStars(StarFalls, StarLies, SameCounted, digits({{SameNumber, now}}));
    }
    const int had = now + 1;  // a defeat costs one star
    if (had > Most) return;
    if (had < Counted) return playStars(StarFalls, StarLies, had);
    playStars(StarFalls, StarLies, Counted, digits({{LostNumber, had}, {LeftNumber, now}}));
}

void HeroChampionshipBattleFrame::playStars(int first, int then, int status, const Digits& digits) {
    UIEffectPlayer* player = UIEffectPlayer::GetInstance();
    const auto play = [=, this](int effect, const UIEffectPlayer::Ended& ended) {
        const int handle = m_stars.add(effect, get(Pane + "CanvasPlay"), ended, {.status = status});
        for (auto [part, node, digit] : digits) player->ChangeTexture(handle, part, node, digit);
        return handle;
    };
    const auto stay = [=](int) { play(then, {}); };
    if (play(first, stay) < 0) stay(0);  // the tables lack the first effect
}

void HeroChampionshipBattleFrame::Close(bool animated) {
    m_stars.stop();
    m_light.stop();
    m_course.reset();
    if (layout()) {
        get("CanvasTime")->stopActions();
        show("CanvasReport", false);
    }
    BaseFrame::Close(animated);
}
