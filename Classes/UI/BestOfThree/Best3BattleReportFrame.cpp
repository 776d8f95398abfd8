#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/BestOfThree/Best3BattleFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextNextLevel = 34478, TextHighest = 34479 };
const std::string Tip = "Pane.RewardCanvas.LabelTip", LevelCard = "LevelUp.CanvasPop";
constexpr int LevelEffect = 13;

// `round` counts from 0.
std::string roundImage(size_t round) { return formatText("Pane.ResultRound.ImgRes%d", int(round) + 1); }

// Lets an amount grow for a moment.
FiniteAction* pulse(Node* node) {
    return Call::create(bind(node, [node] {
        node->stopActions();
        node->setScale(1);
        node->run(Sequence::create(ScaleTo::create(0.1f, 1.06f), ScaleTo::create(0.1f, 1)));
    }));
}

}  // namespace

void Best3BattleReportFrame::_initUI() {
    FormBase::_initUI();
    for (size_t i = 0; i < m_places.size(); ++i) m_places[i] = get(roundImage(i));
    onClick("ExitBtn", [this] { leave(); });
}

void Best3BattleReportFrame::_setText() {
    FormBase::_setText();
    setText("ExitBtn.Label", Texts::Leave);
}

void Best3BattleReportFrame::_initData() {
    FormBase::_initData();
    show("LevelUp", false);
}

void Best3BattleReportFrame::Show(uint32_t receipts, uint32_t score,
                                  const MSG_RESP_BEST3_BATTLE_RESULT& result) {
    Show();
    struct Row {
        uint32_t before, gained;
    };
    const Row rows[] = {{.before = receipts, .gained = result.receipts},
                        {.before = score, .gained = result.score}};
    std::vector<FiniteAction*> pulses;  // one row after the other
    for (int i = 0; i < int(std::size(rows)); ++i) {
        const std::string row = formatText("Pane.RewardCanvas.CanvasReward_%d.", i);
        setText(row + "LabelNum", std::to_string(rows[i].before));
        setText(row + "LabelPlus", "+");
        setText(row + "LabelDelta", std::to_string(rows[i].gained));
        placeBehind(get(row + "LabelNum"), get(row + "LabelPlus"), 10);
        placeBehind(get(row + "LabelPlus"), get(row + "LabelDelta"), 4);
        pulses.push_back(Delay::create(0.5f));
        pulses.push_back(pulse(get(row + "LabelDelta")));
    }
    get(Tip)->stopActions();
    get(Tip)->run(Sequence::create(pulses));
    showLevel(score, score + result.score);
    showRounds(result);

    auto* head = get<D_Canvas>("WinEffectCanvas");
    BattleFinale::gather(head, get<D_Canvas>("Pane"), {get("ExitBtn")});
    BattleFinale::show(m_result, head, {.won = result.isVictory(), .light = BattleFinale::PointsLight});
}

// Shows the rounds. If the first two have the same winner, hides the third and centres them.
void Best3BattleReportFrame::showRounds(const MSG_RESP_BEST3_BATTLE_RESULT& result) {
    constexpr size_t first = 0, second = 1, third = 2;
    const bool hasThird = result.won[first] != result.won[second];
    for (size_t i = 0; i < result.won.size(); ++i) {
        setPicture(roundImage(i), result.won[i] == 1 ? "ui/res/best3/win.png" : "ui/res/best3/lost.png");
        get(roundImage(i))->setPositionX(m_places[i].x());
    }
    show(roundImage(third), hasThird);
    if (hasThird) return;
    for (size_t i : {first, second})
        get(roundImage(i))->setPositionX((m_places[i].x() + m_places[i + 1].x()) / 2);
}

void Best3BattleReportFrame::showLevel(uint32_t before, uint32_t after) {
    const int old = arenaTables().GetBest3Level(before), now = arenaTables().GetBest3Level(after);
    const T_Best3_Level *oldLevel = arenaTables().GetBest3LvlInfo(uint8_t(old)),
                        *newLevel = arenaTables().GetBest3LvlInfo(uint8_t(now));
    setText(Tip, newLevel && newLevel->MaxScore ? formatText(GetTextInfo(TextNextLevel), newLevel->MaxScore)
                                                : GetTextInfo(TextHighest));
    if (now != old + 1 || !oldLevel || !newLevel) return;
    show("LevelUp");
    setPicture(LevelCard + ".ImgLvl1", oldLevel->Icon);
    setPicture(LevelCard + ".ImgLvl2", newLevel->Icon);
    for (const char* image : {".ImgLvl1", ".ImgLvl2"}) m_levels.add(LevelEffect, get(LevelCard + image));
    const auto hide = [this] {
        m_levels.stop();
        show("LevelUp", false);
    };
    D_Control* card = get(LevelCard);
    card->stopActions();
    card->setScale(0.6f);
    card->run(Sequence::create({ScaleTo::create(0.1f, 1.06f), ScaleTo::create(0.1f, 1), Delay::create(3),
                                ScaleTo::create(0.1f, 0.6f), Call::create(bind(this, hide))}));
}

void Best3BattleReportFrame::_doClose() {
    m_result.stop();
    m_levels.stop();
    if (layout()) {
        show("LevelUp", false);
        get(LevelCard)->stopActions();
        get(Tip)->stopActions();
    }
    FormBase::_doClose();
}

void Best3BattleReportFrame::leave() {
    Close();
    Best3BattleFrame::Instance()->Close();
    Battles::home();  // opens the screen of the season again
    DungePlayer::Instance()->ResetAll();
}
