/*
 * Draws an option onto a canvas that has the named controls, and carries out its purchase. Both
 * halves split on whether the option costs money: money goes to the platform's store through
 * "Btn", sparks go through the payment window from "Btn_1". The purchase disables both buttons,
 * and drawing the option again sets them to suit its new state.
 */
#include "Classes/UI/Gifts/TriggerGiftOption.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Gifts/GiftBagFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "engine/actions/Actions.h"

namespace {
enum : uint32_t { TextBought = 47027 };
}  // namespace

void showTriggerGiftOption(D_Canvas* canvas, const TriggerGiftSubInfo& option, FormBase* screen,
                           std::function<void()> tapped) {
    std::vector<Goods> rewards;
    for (const TriggerGiftSubInfo::Reward& reward : Message::entries(option.rewards, option.rewardCount))
        rewards.push_back({reward.type, reward.id, reward.amount});
    showRewards(canvas->Find<D_Canvas>("Rewards"), rewards, screen);
    // An option that was bought for sparks also gets "Btn", since that is the button that can say
    // it is bought: it is then visible but disabled, and "Btn_1" is hidden.
    const bool showsSparks = !option.isForMoney() && !option.bought;
    canvas->Show("Btn", !showsSparks);
    canvas->Show("Btn_1", showsSparks);
    for (const char* button : {"Btn", "Btn_1"}) {
        // The same canvas may be filled again, as the pop-up window does at each refresh. Without
        // this, the handlers for former options would pile up.
        canvas->Find(button)->RemoveAllEvent();
        onTap(canvas->Find(button), screen, tapped);
    }
    // Drops the timer that a purchase may have left here. It would otherwise enable the button of
    // an option that has been bought since.
    canvas->Find("Btn")->stopActions();
    canvas->Enable("Btn", !option.bought);
    canvas->Enable("Btn_1");
    canvas->SetText("Btn.Label", option.bought ? GetTextInfo(TextBought)
                                               : GiftBagFrame::fullPrice(option.currency, option.price));
    if (showsSparks)
        showPrice(canvas->Find<D_Canvas>("Btn_1.Price"), {.type = RewardCredits, .amount = option.credits});
}

void buyTriggerGiftOption(uint16_t gift, const TriggerGiftSubInfo& option, E_PayAlertType action,
                          D_Canvas* canvas, FormBase* screen) {
    const int64_t user = ownId();
    // These cases end without a message: an option with index 0, one already bought, or no player
    // id.
    if (!option.index || option.bought || !user) return;
    if (!option.isForMoney() && ownCredit() < option.credits)
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, screen);
    // Each reward counts as a parcel, of which the player can have `MostParcels`.
    if (playerMail->parcelCount() > Mail::MostParcels - option.rewardCount) return say(Texts::ParcelsPileUp);
    // Comes after the checks, so that a refused purchase leaves the buttons usable, and before the
    // payment, so that a second tap can't start another.
    for (const char* button : {"Btn", "Btn_1"}) canvas->Enable(button, false);
    if (!option.isForMoney())
        return PayAlertFrame::Instance()->DoPay(PayCredits, option.credits, action, {gift, option.index},
                                                screen);
    PlatformImpl::getInstance()->BuyItem(int(option.product), user);
    // The store now covers the game, and doesn't report when the player cancels. So the button works again
    // after some seconds.
    constexpr float seconds = 3;
    // Only "Btn" needs the timer, as options for sparks have returned above.
    canvas->Find("Btn")->run(engine::Sequence::create(
        {engine::Delay::create(seconds),
         engine::Call::create(engine::bind(canvas, [canvas](engine::Node*) { canvas->Enable("Btn"); }))}));
}
