#include "Classes/UI/Shop/PayAlertFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int AlertNoCredits = 2;
constexpr int GoblinTent = 6;  // building type

enum : uint32_t {
    TextPlainTitle = 68,
    TextTitle = 1601,
    TextPrice = 1674,
    TextMoneyTitle = 1628,
    TextMoney = 1631,
    TextCrystalTitle = 1629,
    TextCrystal = 1632,
    TextQueueTitle = 1636,
    TextQueue = 1637,
    TextQueueAndMoneyTitle = 1638,
    TextFinish = 1639,
    TextBuilderTitle = 1653,
    TextBuilder = 1654,
    TextQueueAndMoney = 1655,
    TextQueueAndCrystal = 1656,
    TextPriceInKind = 34230,
    TextGuildTooPoor = 36123,
    TextNoGuild = 40601,
};

}  // namespace

// Work that takes time, while all builders are busy: one of them has to finish first.
bool PayAlertFrame::needsBuilder(const std::vector<int64_t>& arguments) const {
    if (m_action != PayBuild && m_action != PayUpgrade && m_action != PayRemove) return false;
    const bool takesTime = arguments.size() > 1 && arguments[1] > 0;
    const T_BuildInfo* built = m_action == PayBuild && !arguments.empty()
                                   ? StaticDB::Instance()->GetBuildInfo(uint16_t(arguments[0]))
                                   : nullptr;
    const Player* player = GetMainPlayer();
    return (takesTime || (built && built->Type == GoblinTent)) &&
           player->GetBuildingQueueNum() >= player->GetBuildingQueueMax();
}

void PayAlertFrame::DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int64_t>& arguments,
                          BaseFrame* caller, bool mutex) {
    if (IsShow()) return;
    const Player* player = GetMainPlayer();
    m_kind = kind;
    m_amount = amount;
    m_action = action;
    m_arguments = arguments;
    m_caller = caller;
    m_bMutex = mutex;
    if (inKind()) {
        m_missing = m_credits = 0;
        m_queueFull = false;
        auto toast = [](uint32_t text) { MsgInfoFrame::Instance()->ShowMsgWithTextID(text); };
        if (kind == PayGuildWealth && player->GetConsortiaMySelf().guildId <= 0) return toast(TextNoGuild);
        if (held() >= amount) return Show();
        if (kind == PayGuildWealth) toast(TextGuildTooPoor);
        return;
    }
    m_missing = kind == PayMoney     ? std::max(amount - player->GetMoney(), 0)
                : kind == PayCrystal ? std::max(amount - player->GetCrystal(), 0)
                                     : 0;
    m_credits = kind == PayCredits ? amount : m_missing ? Player::ProduceExchange(m_missing, kind) : 0;
    m_queueFull = needsBuilder(arguments);
    if (m_queueFull) m_credits += player->GetMinSpeedTimeExchange();
    if (m_credits >= 1) return Show();
    PaidActions::run(action, {arguments, false});
}

int PayAlertFrame::held() const {
    const Player* player = GetMainPlayer();
    switch (m_kind) {
        case PayHeroChips: return player->GetHeroClip();
        case PayGuildWealth: return player->GetConsortiaWealth();
        case PayGuildPoints: return player->GetGuildIntegral();
        case PayItem:
            // The item, and what it is for.
            return m_arguments.size() < 2 ? -1
                                          : CItemMgr::Instance()->GetItemNumByID(uint16_t(m_arguments[0]));
        default: return player->GetCredit();
    }
}

void PayAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", &PayAlertFrame::_okClick);
}

void PayAlertFrame::_initData() {
    const int price = inKind() ? m_amount : m_credits;
    uint32_t title = TextTitle, text = TextPrice;
    int value = m_credits;
    if (m_missing) {
        value = m_missing;
        const bool money = m_kind == PayMoney;
        title = m_queueFull ? TextQueueAndMoneyTitle : money ? TextMoneyTitle : TextCrystalTitle;
        text = m_queueFull ? money ? TextQueueAndMoney : TextQueueAndCrystal
               : money     ? TextMoney
                           : TextCrystal;
    } else if (m_queueFull) {
        title = TextQueueTitle, text = TextQueue;
    } else if (m_action == PayBuilder) {
        title = TextBuilderTitle, text = TextBuilder;
    } else if (m_action == PayFinishWork) {
        title = TextQueueAndMoneyTitle, text = TextFinish;
    }
    if (inKind()) title = TextPlainTitle, text = TextPriceInKind, value = m_amount;
    std::string question = PaidActions::question(m_action, {m_arguments, m_credits > 0}, price);
    if (question.empty())
        question = engine::formatText(GetTextInfo(text), value);
    else
        title = TextPlainTitle;
    SetTitle(GetTextInfo(title));
    layout()->GetRoot()->Find<D_Label>("CanvasMain.TipLabel")->SetText(question);
    auto* icon = layout()->GetRoot()->Find<D_Image>("CanvasMain.SubMitCanvas.ProduceImage");
    const T_ItemInfo* item = m_kind == PayItem ? CItemMgr::GetItemDBInfo(uint16_t(m_arguments[0])) : nullptr;
    icon->SetImage(item                       ? item->IconPath
                   : m_kind == PayHeroChips   ? "ui/res/hero_clip.png"
                   : m_kind == PayGuildWealth ? "ui/res/Consortia/consortia_wealth.png"
                   : m_kind == PayGuildPoints ? "ui/res/Consortia/consortia_wealth_self.png"
                                              : "ui/res/cash_cangray.png");
    auto* label = layout()->GetRoot()->Find<D_Label>("CanvasMain.SubMitCanvas.NumLabel");
    label->SetText(std::to_string(price));
    const bool affordable = held() >= price;
    label->SetColor(affordable ? engine::Color3{255, 255, 255} : engine::Color3{255, 0, 0});
}

void PayAlertFrame::_okClick(D_Control*) {
    Close();
    if (GetMainPlayer()->GetCredit() < m_credits)
        return AlertFrame::Instance()->Show(E_AlertType(AlertNoCredits));
    PaidActions::run(m_action, {m_arguments, m_credits > 0});
    report();
}

// Marketing hears of it once it is worth the while.
void PayAlertFrame::report() {
    constexpr int worthIt = 30;
    int& spent = m_spent[m_action];
    spent += m_credits;
    if (spent < worthIt) return;
    NC::Notify(4004, float(spent), engine::formatText("fb_content_type:%d", m_action));
    spent = 0;
}

void PayAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (BaseFrame* caller = m_caller.get()) caller->ShowFrame();
}
