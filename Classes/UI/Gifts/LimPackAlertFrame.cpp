#include "Classes/UI/Gifts/LimPackAlertFrame.h"

#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Gifts/TriggerGiftOption.h"
#include "Classes/Widgets/D_Canvas.h"
#include "engine/base/FormatText.h"

namespace {

enum : uint32_t { TextTimeLeft = 34941 };
const std::string PackCanvas = "CanvasMain.CanvasContent.FirstCanvas";

// Returns the option for money, if the pack has one, or else the first. Null: the pack is over, or has no
// options.
const TriggerGiftSubInfo* bestOption(const LimitedPacks::Pack* pack) {
    if (!pack || !pack->optionCount) return nullptr;
    for (const TriggerGiftSubInfo& option : Message::entries(pack->options, pack->optionCount))
        if (option.isForMoney()) return &option;
    return &pack->options[0];
}

}  // namespace

void LimPackAlertFrame::Show() {
    if (limitedPacks->announced()) FormBase::Show();
}

bool LimPackAlertFrame::CheckToShow() {
    // While the defence's window waits for the answer about a battle or a sweep, the pack doesn't pop up.
    if (DefensiveBattleFrame::Instance()->isWaiting() || !limitedPacks->takePopUp()) return false;
    Show();
    return true;
}

void LimPackAlertFrame::_setText() {
    FormBase::_setText();
    setText(PackCanvas + ".Comment.TimeTitleLabel", TextTimeLeft);
}

void LimPackAlertFrame::Refresh() {
    if (IsShow() && limitedPacks->announced()) _initData();
}

void LimPackAlertFrame::_initData() {
    FormBase::_initData();
    const LimitedPacks::Pack* pack = limitedPacks->announced();
    const TriggerGiftSubInfo* option = bestOption(pack);
    for (const char* button : {".Btn", ".Btn_1"}) show(PackCanvas + button, false);
    if (!option) return;
    SetTitle(text(pack->title));
    setPicture("CanvasMain.CanvsTheme.ThemeImg",
               engine::formatText("ui/res/limpack/%d_s.png", limitedPacks->banner()));
    auto* canvas = get<D_Canvas>(PackCanvas);
    showTriggerGiftOption(canvas, *option, this, [this] { _btnClick(); });
    centerRewards(canvas->Find<D_Canvas>("Rewards"));
    Update();
}

void LimPackAlertFrame::Update() {
    if (!IsShow()) return;
    const LimitedPacks::Pack* pack = limitedPacks->announced();
    show(PackCanvas + ".Comment.Time", pack && GiftBagFrame::showsClock(pack->left));
    if (pack) setText(PackCanvas + ".Comment.Time", LimitedPacks::timeText(pack->left));
}

void LimPackAlertFrame::_btnClick() {
    const LimitedPacks::Pack* pack = limitedPacks->announced();
    const TriggerGiftSubInfo* option = bestOption(pack);
    // If the pack's time is over, the message is the same as for a full mailbox.
    if (!option) return say(Texts::ParcelsPileUp);
    buyTriggerGiftOption(pack->id, *option, PayTriggerGiftPopup, get<D_Canvas>(PackCanvas), this);
}
