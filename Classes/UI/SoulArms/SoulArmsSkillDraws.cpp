// Part of `SoulArmsSkillFrame`: draws a skill for sparks or polish, and shows it until the player takes it or draws
// another one.

#include "Classes/Data/GearTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Bag/ItemsHeld.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsSkillFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int DrawnEffect = 10;
// Before a drawn skill of this level or a higher one is replaced, the player is asked.
constexpr int GoodLevel = 4;
constexpr float ReadSeconds = 2;  // the wait after a good skill was drawn, so that the player reads the skill

bool canUse(uint16_t item) { return playerItemUse->CanUseItem(item) > 0; }
// Any option but `SkillForPolish` gives the old polish, sparks too, so callers must rule out
// `SkillForCredits` first.
uint16_t itemOf(int option) { return option == SkillForPolish ? FinePolish : OldPolish; }
int price() { return soulArmsTables().soulArmsRules().Cash; }  // in sparks
// Whether the player can't store more receipts. A draw for sparks gives receipts.
bool areReceiptsFull() { return IsPlayerResFull(Resource::Receipts, 0); }

}  // namespace

// --- The drawn skill

const SoulArmsSkillInfo* SoulArmsSkillFrame::candidate() const {
    // The drawn skill belongs to the player, not to a soul arm. It therefore stays when another
    // soul arm is selected, and can be given to that one. Null means that nothing is waiting.
    return soulArmsSkill(player().soulArms.candidate);
}

// Called when the page is filled and after each successful answer. Without a drawn skill the
// fields are emptied and hidden, and the tip takes their place.
void SoulArmsSkillFrame::_initSoulArmsChangeInfo() {
    auto* info = get<D_Canvas>("CanvasMain.SkillInfoCanvs.InfoCanvs");
    const SoulArmsSkillInfo* skill = candidate();
    for (const char* part : {"IconChangeImg", "LvlChangeLabel", "NameChangeLabel"}) info->Show(part, skill);
    info->Show("TipLabel", !skill);
    info->SetPicture("IconChangeImg", skill ? skill->Image : "");
    info->SetText("LvlChangeLabel", skill ? formatText("%d/%d", int(skill->Lvl), int(skill->MaxLvl)) : "");
    info->SetText("NameChangeLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_newText.SetText(skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    enable("CanvasMain.SkillInfoCanvs.ChangeConfirm", skill && m_id && !m_lock.isTaken());
    const bool good = skill && skill->Lvl >= GoodLevel;
    // Ends the wait for the skill drawn before. Its timer would otherwise turn the button on too
    // early for the new one.
    info->stopActions();
    SetRefreshEnable(!good);
    if (good)
        info->run(Sequence::create(
            {Delay::create(ReadSeconds), Call::create(bind(this, [this] { SetRefreshEnable(true); }))}));
    // The draw may have used up the last polish, so the payment is chosen anew.
    UpdateRefreshBtn();
}

// `on` is only one of three conditions. They are tested at the time of the call, so the end of the
// wait doesn't turn the button on while a request is running.
void SoulArmsSkillFrame::SetRefreshEnable(bool on) {
    enable("CanvasMain.SkillInfoCanvs.RefeshConfirm", on && m_id && !m_lock.isTaken());
}

// --- The price

void SoulArmsSkillFrame::chooseOption() { m_option = canUse(FinePolish) ? SkillForPolish : SkillForCredits; }

// A choice that the player can't pay with is replaced at once by `UpdateRefreshBtn`.
void SoulArmsSkillFrame::SetRefreshOption(int option) {
    m_option = option;
    UpdateRefreshBtn();
}

// Falls back from old polish to fine polish to sparks. The second test reads what the first has
// set, so with neither polish left, one call goes from old polish right to sparks. In the opposite
// order it would stop at a polish that is used up.
void SoulArmsSkillFrame::UpdateRefreshBtn() {
    if (!IsShow() || m_catalogue) return;
    // When polish is used up, the payment changes by itself. So the player is asked again.
    if (m_option == SkillForOldPolish && !canUse(OldPolish)) {
        m_option = SkillForPolish;
        m_askPolish = true;
    }
    if (m_option == SkillForPolish && !canUse(FinePolish)) {
        m_option = SkillForCredits;
        m_askCredits = {};
    }
    auto* button = get<D_Canvas>("CanvasMain.SkillInfoCanvs.RefeshConfirm");
    const bool sparks = m_option == SkillForCredits;
    button->Show("ProduceImage", sparks);
    button->Show("ItemImg", !sparks);
    auto* number = button->Find<D_Label>("NumLabel");
    // Polish is shown as needed and held: with 7 in the bag, "1/7". An item option that gets this
    // far has passed `canUse`, so just the price in sparks can turn red.
    number->SetText(sparks ? std::to_string(price()) : formatText("1/%d", itemsHeld(itemOf(m_option))));
    number->SetColor(sparks && player().GetCredit() < price() ? Red : White);
    if (const T_ItemInfo* item = sparks ? nullptr : itemTables().GetItemDBInfo(itemOf(m_option)))
        button->SetPicture("ItemImg", item->IconPath);
}

void SoulArmsSkillFrame::optionClick() {
    m_optionsFirst = false;
    // The number that comes back is stored in `m_option` unchanged, so the entries here must agree
    // with the option numbers that `itemOf` and `costOfOption` use.
    RefreshOptionFrame::Instance()->Show({{{.price = price()}, {.item = FinePolish}, {.item = OldPolish}}},
                                         m_option, [this](int option) { SetRefreshOption(option); });
}

// Joins the payment and whether to ask into one number, which can travel through the alert window
// and come back to `DoReqRefreshSkill`. Old polish has no form without a question.
SoulArmsSkillFrame::REFRESH_COST SoulArmsSkillFrame::costOfOption() const {
    switch (E_RefreshSoulArmsSkillOption(m_option)) {
        case SkillForCredits: return m_askCredits.asks ? AskCredits : Credits;
        case SkillForPolish: return m_askPolish ? AskPolish : Polish;
        case SkillForOldPolish: return AskOldPolish;
    }
    return AskOldPolish;
}

// --- Drawing

void SoulArmsSkillFrame::refreshClick() {
    // The first tap after `InitFirstData` draws nothing but opens the choice of payment.
    // `optionClick` clears the flag, so the next tap draws.
    if (m_optionsFirst) return optionClick();
    // Fixed before the question, so the player's answer applies to the payment that was set when
    // he tapped.
    const REFRESH_COST cost = costOfOption();
    // With nothing drawn, or a skill of level 3, the draw goes on directly; from level 4 on the
    // player is asked.
    if (!candidate() || candidate()->Lvl < GoodLevel) return DoReqRefreshSkill(cost);
    AlertFrame::Instance()->Show(areReceiptsFull() ? AlertDrawnSkillGoodFull : AlertDrawnSkillGood, {cost},
                                 this);
}

void SoulArmsSkillFrame::DoReqRefreshSkill(int cost) {
    // Tested again here, because a question may lie between the tap and this call.
    if (!m_id || m_lock.isTaken()) return;
    switch (REFRESH_COST(cost)) {
        // Cleared when the question is put, not when it is answered. Even if the player declines,
        // the next draw uses the polish without asking.
        case AskPolish: m_askPolish = false; return askForPolish(FinePolish);
        case AskOldPolish: return askForPolish(OldPolish);
        case Polish:
            if (canUse(FinePolish)) FunctionHelp::useAtOnce(FinePolish, nullptr, m_id);
            return;
        case AskCredits: return drawForSparks(true);
        case Credits: return drawForSparks(false);
    }
}

void SoulArmsSkillFrame::askForPolish(uint16_t polish) {
    if (canUse(polish)) FunctionHelp::WantToDo(HelpUseItem, {m_id, polish}, this);
}

void SoulArmsSkillFrame::drawForSparks(bool asksFirst) {
    if (player().GetCredit() < price()) return say(Texts::NeedSparks);
    // If the receipts don't fit, a warning takes the place of the usual question.
    const bool full = areReceiptsFull();
    // When the receipts are full, `asksFirst` has no say: if the player has switched the warning
    // off, the draw is sent at once, even for `AskCredits`.
    if (full ? m_warnFull.asks : asksFirst)
        return PayAlertFrame::Instance()->DoPay(PayCredits, price(),
                                                full ? PaySoulArmSkillFull : PaySoulArmSkill, {m_id}, this);
    RequestResetSkill(m_id, DrawSoulArmsSkill);
    // This draw didn't go through the pay window, so its sparks are reported here.
    PayAlertFrame::StatisticPayCredit(PaySoulArmSkill, price());
}

// The answer to either question of `drawForSparks`; `full` tells which one, so that "don't ask
// again" silences that one alone. `id` is the soul arm for which the question was put, even if
// another is selected by now.
void SoulArmsSkillFrame::Confirmed(int id, bool full, bool dontAskAgain) {
    (full ? m_warnFull : m_askCredits).answered(dontAskAgain);
    RequestResetSkill(id, DrawSoulArmsSkill);
}

// Drawing and taking share one lock, so neither can start while the other waits for its answer.
// Taking needs a drawn skill, which is checked again because the player was asked in between.
void SoulArmsSkillFrame::RequestResetSkill(int id, E_SoulArmsSkillStep step) {
    if (step == TakeSoulArmsSkill && !candidate()) return;
    const bool sent = m_lock.ask([=] { return RequestSoulArmsResetSkill(id, step); });
    if (sent && step == DrawSoulArmsSkill) m_drawn.stop();
}

void SoulArmsSkillFrame::RespSoulArmsResetSkill(bool done, E_SoulArmsSkillStep step) {
    // Comes first, so that a failed or late answer frees the lock too, and the buttons updated
    // below find it free.
    m_lock.release();
    if (!done || !IsShow() || m_catalogue) return;
    if (step == DrawSoulArmsSkill)
        m_drawn.play(DrawnEffect, get("CanvasMain.SkillInfoCanvs.InfoCanvs.IconChangeImg"));
    else
        _ShowSelSkillInfo();
    // Needed after both steps: a draw brings a new skill, and taking one changes what is still
    // waiting.
    _initSoulArmsChangeInfo();
}
