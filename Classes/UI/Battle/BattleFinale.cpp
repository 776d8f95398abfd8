#include "Classes/UI/Battle/BattleFinale.h"

#include <algorithm>

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextWellFought = 993206 };
// The effects of the three stars have consecutive numbers.
constexpr int StarsInAll = 3;
int splintersOf(int star) {
    constexpr int first = 29;
    return first + star - 1;
}

uint32_t defaultText(const BattleFinale::Ending& ending) {
    if (ending.hurt) return TextWellFought;
    return ending.won ? Texts::Victory : Texts::NotThisTime;
}

// Returns the effect behind the ribbon. Defeats have other effects than victories.
int lightOf(const BattleFinale::Ending& ending) {
    constexpr int lostRaid = 12, lostAmongFriends = 49, lost = 57;
    if (ending.won) return ending.light;
    if (ending.light == BattleFinale::RaidLight) return lostRaid;
    return ending.light == BattleFinale::FriendLight ? lostAmongFriends : lost;
}

// Plays an effect after `after` seconds, if the control is still visible then.
void playOn(Effects& effects, int effect, D_Control* on, float after) {
    if (after <= 0) return void(effects.add(effect, on));
    const auto play = [&effects, effect, on] {
        if (on->IsVisibleEx()) effects.add(effect, on);
    };
    on->run(Sequence::create(Delay::create(after), Call::create(bind(on, play))));
}

// Shows a star with a sound. The stars appear one after the other, by their `number`, which counts from 1.
void strike(Effects& effects, D_Control* star, int number, float after) {
    constexpr int sound = 2;
    constexpr float interval = 0.3f, growSeconds = 0.2f, tooLarge = 1.3f, shrinkSeconds = 0.1f;
    star->setScale(0.01f);
    star->run(Sequence::create({Delay::create(after + interval * float(number)),
                                Call::create(bind(star, [] { AudioManager::Instance()->PlayEffect(sound); })),
                                ScaleTo::create(growSeconds, tooLarge), ScaleTo::create(shrinkSeconds, 1)}));
    playOn(effects, splintersOf(number), star, after);
}

bool hasText(const D_Control* row) {
    const auto* label = dynamic_cast<const D_Label*>(row);
    return row->isVisible() && row->GetName() != "Ground" && (!label || !label->GetText().empty());
}

}  // namespace

void BattleFinale::shine(Effects& effects, D_Canvas* head, const Ending& ending) {
    const bool cheerful = ending.won || ending.hurt;
    const int stars = ending.won && !ending.hurt ? ending.stars : 0;
    auto *glad = head->Find<D_Canvas>("CanvasPlay"), *sad = head->Find<D_Canvas>("ImageWinBkg");
    glad->setVisible(cheerful);
    sad->setVisible(!cheerful);
    (cheerful ? glad : sad)->SetText("Word", ending.word.value_or(GetTextInfo(defaultText(ending))));
    glad->Show("Unwon", stars > 0);
    glad->Show("Pan", ending.hurt);
    BattleCourse::hideForReport(head);
    MsgInfoFrame::Instance()->setBattleEnding(head);
    effects.stop();
    for (D_Canvas* part : {glad, sad}) part->stopActions();
    playOn(effects, lightOf(ending), cheerful ? glad : sad, ending.after);
    for (int i = 1; i <= StarsInAll; ++i) {
        auto* star = glad->Find(formatText("ImageStar_%d", i));
        star->stopActions();
        star->setVisible(i <= stars);
        if (i <= stars) strike(effects, star, i, ending.after);
        // If the damage counts as a success, a pan is shown in place of the stars, with the splinters of all
        // stars.
        if (ending.hurt) playOn(effects, splintersOf(i), glad->Find("Pan"), ending.after);
    }
}

void BattleFinale::show(Effects& effects, D_Canvas* head, const Ending& ending) {
    if (D_Canvas* window = head->GetMainCanvas()) window->markAsNew();
    shine(effects, head, ending);
    BattleGround::celebrate(ending.won, ending.wasAttacked);
}

void BattleFinale::gather(D_Canvas* head, D_Canvas* pane, std::initializer_list<D_Control*> exits) {
    BattleCourse::hideForReport(head);
    const Node* screen = head->getParent();
    if (!screen) return;  // the layout lacks the head
    const float edge = uiScaled(22), betweenRows = uiScaled(12), belowHead = uiScaled(8),
                aboveExits = uiScaled(22);
    const auto heightOf = [](const D_Control* control) { return control->getContentSize().height; };

    std::vector<D_Control*> rows;
    for (const auto& row : pane->controls())
        if (hasText(row)) rows.push_back(row);
    float paneHeight = rows.empty() ? 0 : 2 * edge - betweenRows;
    for (const D_Control* row : rows) paneHeight += heightOf(row) + betweenRows;
    float exitHeight = 0;
    for (const D_Control* exit : exits) exitHeight = std::max(exitHeight, heightOf(exit));
    const float headHeight = head->isVisible() ? heightOf(head) + belowHead : 0;
    const float wholeHeight = headHeight + paneHeight + aboveExits + exitHeight;

    const float bottom = (screen->getContentSize().height - wholeHeight) / 2,
                paneBottom = bottom + (exitHeight + aboveExits);
    for (D_Control* exit : exits) exit->setPositionY(bottom + (exitHeight - heightOf(exit)) / 2);
    pane->setVisible(!rows.empty());
    pane->setContentSize({pane->getContentSize().width, paneHeight});
    pane->setPositionY(paneBottom);
    head->setPositionY(paneBottom + paneHeight + belowHead);

    float y = paneHeight - edge;  // the upper edge of the next row, in the pane
    for (D_Control* row : rows) {
        y -= heightOf(row);
        row->setPositionY(y);
        y -= betweenRows;
    }
}

float BattleFinale::joySeconds() {
    constexpr float usually = 1.4f;
    return StepManager::Instance()->IsRunning() ? 0 : usually;
}

void BattleFinale::slideIn(D_Canvas* report, float after) {
    constexpr float seconds = 0.35f;
    const float x = report->getPositionX();
    auto* night = report->Find<D_Image>("Night");
    for (Node* part : {static_cast<Node*>(report), static_cast<Node*>(night)}) part->stopActions();
    const bool waits = after > 0;
    report->setPositionY(waits ? -report->getContentSize().height : 0);
    night->setOpacity(waits ? 0 : 255);
    if (!waits) return;
    report->run(
        Sequence::create({Delay::create(after), Call::create(bind(report, [report] { report->markAsNew(); })),
                          SineOut::create(MoveTo::create(seconds, Point{x, 0}))}));
    night->run(Sequence::create({Delay::create(after), FadeIn::create(seconds)}));
}

void BattleFinale::openAdvice() { Screens::show("CashRewardFrame", {.tab = GrowthGuideTab, .id = ReadyNow}); }
