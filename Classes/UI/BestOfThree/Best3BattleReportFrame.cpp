#include "Classes/UI/BestOfThree/Best3BattleReportFrame.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/BestOfThree/Best3BattleFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextNextLevel = 34478, TextHighest = 34479 };
constexpr int LevelEffect = 13;

std::string roundImage(int round) { return formatText("Pane.ResultRound.ImgRes%d", round + 1); }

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
    for (int i = 0; i < Best3Rounds; ++i) m_places[size_t(i)] = get(roundImage(i));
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
    D_Control* tip = get("Pane.RewardCanvas.LabelTip");
    std::vector<FiniteAction*> counts;
    const std::pair<uint32_t, uint32_t> rows[] = {{receipts, result.receipts}, {score, result.score}};
    for (int i = 0; i < 2; ++i) {
        const std::string row = formatText("Pane.RewardCanvas.CanvasReward_%d.", i);
        setText(row + "LabelNum", std::to_string(rows[i].first));
        setText(row + "LabelPlus", "+");
        setText(row + "LabelDelta", std::to_string(rows[i].second));
        placeBehind(get<D_Label>(row + "LabelNum"), get(row + "LabelPlus"), 10);
        placeBehind(get<D_Label>(row + "LabelPlus"), get(row + "LabelDelta"), 4);
        counts.push_back(Delay::create(0.5f));
        counts.push_back(pulse(get(row + "LabelDelta")));
    }
    tip->stopActions();
    tip->run(Sequence::create(counts));
    showLevel(score, score + result.score);
    showRounds(result);

    const bool won = result.won[0] + result.won[1] + result.won[2] >= 2;
    auto* head = get<D_Canvas>("WinEffectCanvas");
    BattleFinale::gather(head, get<D_Canvas>("Pane"), {get("ExitBtn")});
    BattleFinale::show(m_result, head, {.won = won, .light = BattleFinale::PointsLight}, true);
}

// Shows the rounds. If the first two have the same winner, hides the third and centres them.
void Best3BattleReportFrame::showRounds(const MSG_RESP_BEST3_BATTLE_RESULT& result) {
    constexpr int third = 2;
    const bool hasThird = result.won[0] != result.won[1];
    for (int i = 0; i < Best3Rounds; ++i) {
        setPicture(roundImage(i), result.won[i] == 1 ? "ui/res/best3/win.png" : "ui/res/best3/lost.png");
        const auto at = size_t(i);
        get(roundImage(i))
            ->setPositionX(hasThird || i == third ? m_places[at].x()
                                                  : (m_places[at].x() + m_places[at + 1].x()) / 2);
    }
    show(roundImage(third), hasThird);
}

void Best3BattleReportFrame::showLevel(uint32_t before, uint32_t after) {
    const int old = arenaTables().GetBest3Level(before), now = arenaTables().GetBest3Level(after);
    const T_Best3_Level *from = arenaTables().GetBest3LvlInfo(uint8_t(old)),
                        *to = arenaTables().GetBest3LvlInfo(uint8_t(now));
    setText("Pane.RewardCanvas.LabelTip", to && to->MaxScore
                                              ? formatText(GetTextInfo(TextNextLevel), to->MaxScore)
                                              : GetTextInfo(TextHighest));
    if (now != old + 1 || !from || !to) return;
    show("LevelUp");
    const std::string pop = "LevelUp.CanvasPop";
    setPicture(pop + ".ImgLvl1", from->Icon);
    setPicture(pop + ".ImgLvl2", to->Icon);
    for (const char* image : {".ImgLvl1", ".ImgLvl2"}) m_levels.add(LevelEffect, get(pop + image));
    D_Control* card = get(pop);
    card->stopActions();
    card->setScale(0.6f);
    card->run(Sequence::create({ScaleTo::create(0.1f, 1.06f), ScaleTo::create(0.1f, 1), Delay::create(3),
                                ScaleTo::create(0.1f, 0.6f), Call::create(bind(this, [this] {
                                    m_levels.stop();
                                    show("LevelUp", false);
                                }))}));
}

void Best3BattleReportFrame::_doClose() {
    m_result.stop();
    m_levels.stop();
    if (layout()) {
        show("LevelUp", false);
        get("LevelUp.CanvasPop")->stopActions();
        get("Pane.RewardCanvas.LabelTip")->stopActions();
    }
    FormBase::_doClose();
}

void Best3BattleReportFrame::leave() {
    Close();
    Best3BattleFrame::Instance()->Close();
    Battles::home();  // opens the screen of the season again
    DungePlayer::Instance()->ResetAll();
}
