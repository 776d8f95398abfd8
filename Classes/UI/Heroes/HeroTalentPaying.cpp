// Drawing another talent for a hero: what it costs, and the questions before it.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/UI/Heroes/RefreshOptionFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int GoodLevel = 4;  // the player is asked before he replaces a new talent of at least this level

uint16_t teaOf(E_RefreshHeroTalentOption option) { return option == TalentForTea ? TalentTea : StrongTea; }

}  // namespace

// --- The price on the button

// If Strong Tea is used up, chooses Talent Tea; if that is used up, too, sparks. The player is asked again
// before he pays with either.
void HeroTalentRefreshFrame::UpdateRefreshBtn() {
    if (!IsShow() || m_tab != TalentRefreshTab) return;
    if (m_option == TalentForStrongTea && !playerItemUse->CanUseItem(StrongTea)) {
        m_option = TalentForTea;
        m_askTea = true;
    }
    if (m_option == TalentForTea && !playerItemUse->CanUseItem(TalentTea)) {
        m_option = TalentForCredits;
        m_askCredits = {};
    }
    Update();
}

void HeroTalentRefreshFrame::Update() {
    if (!IsShow() || m_tab != TalentRefreshTab) return;
    auto* button = m_talents->Find<D_Canvas>("ReplaceCanvs.RefreshCanvs");
    const bool free = player().IsHeroRefreshTalentFree(), takesSparks = m_option == TalentForCredits;
    const int price = talentTables().talentPrice();
    button->Find("FreeLabel")->setVisible(free);
    button->Find("CreditImg")->setVisible(!free && takesSparks);
    button->Find("ItemImg")->setVisible(!free && !takesSparks);
    auto* number = button->Find<D_Label>("NumLabel");
    number->setVisible(!free);
    number->SetText(takesSparks ? std::to_string(price)
                                : formatText("1/%d", CItemMgr::Instance()->GetItemNumByID(teaOf(m_option))));
    number->SetColor(takesSparks && player().GetCredit() < price ? Red : White);
    if (const T_ItemInfo* tea = takesSparks ? nullptr : itemTables().GetItemDBInfo(teaOf(m_option)))
        button->Find<D_Image>("ItemImg")->SetImage(tea->IconPath);
    const auto left = int(player().GetHeroRefreshTalentFreeTime());
    m_talents->Find<D_Label>("ReplaceCanvs.FreeTimeLabel")
        ->SetText(free ? "" : formatText(GetTextInfo(Texts::FreeIn), timeLeftText(left)));
}

// --- Taps on the buttons

bool HeroTalentRefreshFrame::hasDrawnGood() const {
    const T_SkillInfo* drawn = skillOfTalent(m_pending);
    return drawn && drawn->Lvl >= GoodLevel;
}

void HeroTalentRefreshFrame::_optionEvt(D_Control*) {
    m_optionsFirst = false;
    RefreshOptionFrame::Instance()->Show(
        {{{.price = talentTables().talentPrice()}, {.item = TalentTea}, {.item = StrongTea}}}, m_option,
        [this](int option) { SetRefreshOption(E_RefreshHeroTalentOption(option)); });
}

void HeroTalentRefreshFrame::SetRefreshOption(E_RefreshHeroTalentOption option) {
    m_option = option;
    UpdateRefreshBtn();
}

void HeroTalentRefreshFrame::_refreshEvt(D_Control* button) {
    if (m_lock.isTaken() || !hero()) return;
    if (m_optionsFirst && !player().IsHeroRefreshTalentFree()) return _optionEvt(button);
    const REFRESH_COST cost = costOfOption();
    if (!hasDrawnGood()) return DoReqRefreshTalent(cost);
    const bool warnsFull = m_warnFull.asks && IsPlayerResFull(Resource::Receipts, 0);
    AlertFrame::Instance()->Show(warnsFull ? AlertDrawnTalentGoodFull : AlertDrawnTalentGood, {cost}, this);
}

HeroTalentRefreshFrame::REFRESH_COST HeroTalentRefreshFrame::costOfOption() const {
    switch (m_option) {
        case TalentForCredits: return m_askCredits.asks ? AskCredits : Credits;
        case TalentForTea: return m_askTea ? AskTea : Tea;
        case TalentForStrongTea: return AskStrongTea;
    }
    return AskStrongTea;
}

void HeroTalentRefreshFrame::DoReqRefreshTalent(REFRESH_COST cost) {
    if (player().IsHeroRefreshTalentFree()) {
        draw();
        return;
    }
    const int target = int(m_hero);
    switch (cost) {
        case AskTea:
            m_askTea = false;  // the next tea is used without a question
            return FunctionHelp::WantToDo(HelpUseItem, {target, TalentTea}, this);
        case Tea: return FunctionHelp::useAtOnce(TalentTea, nullptr, target);
        case AskStrongTea: return FunctionHelp::WantToDo(HelpUseItem, {target, StrongTea}, this);
        case AskCredits:
        case Credits: break;
    }
    const int price = talentTables().talentPrice();
    if (player().GetCredit() < price) return say(Texts::NeedSparks);
    // A draw gives receipts, too. If no more of them fit, another question is asked.
    const bool receiptsFull = IsPlayerResFull(Resource::Receipts, 0);
    const bool asks = receiptsFull ? m_warnFull.asks : cost == AskCredits;
    const E_PayAlertType question = receiptsFull ? PayTalentFull : PayTalent;
    if (asks) return PayAlertFrame::Instance()->DoPay(PayCredits, price, question, {target}, this);
    constexpr int talentsInStatistics = 1001;
    if (draw()) PayAlertFrame::StatisticPayCredit(talentsInStatistics, price);
}

void HeroTalentRefreshFrame::Confirmed(E_PayAlertType question, bool dontAskAgain) {
    (question == PayTalentFull ? m_warnFull : m_askCredits).answered(dontAskAgain);
    draw();
}

// Sends the draw: a free one if that is due, even if it has become due only while the player was asked.
bool HeroTalentRefreshFrame::draw() {
    return m_lock.ask([this] {
        return RequestRefreshHeroTalent(m_hero, player().IsHeroRefreshTalentFree() ? TalentFree : TalentPaid);
    });
}
