#include "Classes/UI/Battle/BattleFinale.h"

#include <algorithm>

#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Activity/CashRewardFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/BattleCourse.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t { TextWellFought = 993206 };
constexpr int FirstSplinters = 29;  // effect of the first star; those of the others follow

uint32_t defaultText(const BattleFinale::Ending& ending) {
    return ending.hurt ? uint32_t(TextWellFought) : ending.won ? Texts::Victory : Texts::NotThisTime;
}

int lightOf(const BattleFinale::Ending& ending) {
    constexpr int lostRaid = 12, lostAmongFriends = 49, lost = 57;
    if (ending.won) return ending.light;
    return ending.light == BattleFinale::RaidLight     ? lostRaid
           : ending.light == BattleFinale::FriendLight ? lostAmongFriends
                                                       : lost;
}

// Plays an effect after `after` seconds, if the control is still visible then.
void playOn(Effects& effects, int effect, D_Control* on, float after) {
    if (after <= 0) return void(effects.add(effect, on));
    on->run(Sequence::create(Delay::create(after), Call::create(bind(on, [&effects, effect, on] {
                                 if (on->IsVisibleEx()) effects.add(effect, on);
                             }))));
}

// Shows a star with a sound. The stars appear one after the other, by their `number`.
void strike(Effects& effects, D_Control* star, int number, float after) {
    constexpr int sound = 2;
    constexpr float each = 0.3f;
    star->setScale(0.01f);
    star->run(Sequence::create({Delay::create(after + each * float(number)),
                                Call::create(bind(star, [] { AudioManager::Instance()->PlayEffect(sound); })),
                                ScaleTo::create(0.2f, 1.3f), ScaleTo::create(0.1f, 1)}));
    playOn(effects, FirstSplinters + number - 1, star, after);
}

bool hasText(const D_Control* row) {
    const auto* label = dynamic_cast<const D_Label*>(row);
    return row->isVisible() && row->GetName() != "Ground" && (!label || !label->GetText().empty());
}

}  // namespace

void BattleFinale::shine(Effects& effects, D_Canvas* head, const Ending& ending) {
    constexpr int mostStars = 3;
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
    for (int i = 1; i <= mostStars; ++i) {
        auto* star = glad->Find(formatText("ImageStar_%d", i));
        star->stopActions();
        star->setVisible(i <= stars);
        if (i <= stars) strike(effects, star, i, ending.after);
        if (ending.hurt) playOn(effects, FirstSplinters + i - 1, glad->Find("Pan"), ending.after);
    }
}

void BattleFinale::show(Effects& effects, D_Canvas* head, const Ending& ending, bool repeatsMusic) {
    if (D_Canvas* window = head->GetMainCanvas()) window->markAsNew();
    shine(effects, head, ending);
    BattleGround::celebrate(ending.won, repeatsMusic);
}

void BattleFinale::gather(D_Canvas* head, D_Canvas* pane, std::initializer_list<D_Control*> exits) {
    BattleCourse::hideForReport(head);
    const Node* room = head->getParent();
    if (!room) return;  // the layout lacks the head
    const float edge = uiScaled(22), between = uiScaled(12), underHead = uiScaled(8),
                overExits = uiScaled(22);
    std::vector<D_Control*> rows;
    for (const auto& row : pane->controls())
        if (hasText(row)) rows.push_back(row);
    float height = rows.empty() ? 0 : 2 * edge - between;
    for (const D_Control* row : rows) height += row->getContentSize().height + between;
    float exit = 0;
    for (const D_Control* way : exits) exit = std::max(exit, way->getContentSize().height);

    const float crown = head->isVisible() ? head->getContentSize().height + underHead : 0;
    const float whole = crown + height + overExits + exit;
    float y = (room->getContentSize().height - whole) / 2;
    for (D_Control* way : exits) way->setPositionY(y + (exit - way->getContentSize().height) / 2);
    pane->setVisible(!rows.empty());
    pane->setContentSize({pane->getContentSize().width, height});
    pane->setPositionY(y += exit + overExits);
    head->setPositionY(y + height + underHead);
    y = height - edge;
    for (D_Control* row : rows) {
        row->setPositionY(y -= row->getContentSize().height);
        y -= between;
    }
}

void BattleFinale::openAdvice() { Screens::show("CashRewardFrame", {.tab = GrowthGuideTab, .id = ReadyNow}); }
