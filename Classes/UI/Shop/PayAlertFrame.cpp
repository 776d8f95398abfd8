#include "Classes/UI/Shop/PayAlertFrame.h"

#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/AudioManager.h"
#include "Classes/Platform/base/NotBuilt.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int ClickSound = 158;
constexpr int AlertNoCredits = 2;
constexpr int GoblinTent = 6;  // building type

enum : uint32_t {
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
};

}  // namespace

// Work that takes time, while all builders are busy: one of them has to finish first.
bool PayAlertFrame::needsBuilder(const std::vector<int>& arguments) const {
    if (m_action != PayBuild && m_action != PayUpgrade && m_action != PayRemove) return false;
    const bool takesTime = arguments.size() > 1 && arguments[1] > 0;
    const T_BuildInfo* built = m_action == PayBuild && !arguments.empty()
                                   ? StaticDB::Instance()->GetBuildInfo(uint16_t(arguments[0]))
                                   : nullptr;
    const Player* player = GetMainPlayer();
    return (takesTime || (built && built->Type == GoblinTent)) &&
           player->GetBuildingQueueNum() >= player->GetBuildingQueueMax();
}

void PayAlertFrame::DoPay(E_PayInfoType kind, int amount, int action, const std::vector<int>& arguments,
                          BaseFrame* caller, bool mutex) {
    if (IsShow()) return;
    if (kind == PayHeroChips || kind == PayGuildWealth || kind == PayGuildPoints || kind == PayItem)
        return NOT_BUILT("PayAlertFrame::DoPay with chips, guild wealth or items");
    const Player* player = GetMainPlayer();
    m_kind = kind;
    m_action = action;
    m_arguments = arguments;
    m_caller = caller;
    m_bMutex = mutex;
    m_missing = kind == PayMoney     ? std::max(amount - player->GetMoney(), 0)
                : kind == PayCrystal ? std::max(amount - player->GetCrystal(), 0)
                                     : 0;
    m_credits = kind == PayCredits ? amount : m_missing ? Player::ProduceExchange(m_missing, kind) : 0;
    m_queueFull = needsBuilder(arguments);
    if (m_queueFull) m_credits += player->GetMinSpeedTimeExchange();
    if (m_credits >= 1) return Show();
    PaidActions::run(action, {arguments, false});
}

void PayAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("CanvasMain.SubMitCanvas", &PayAlertFrame::_okClick);
}

void PayAlertFrame::_initData() {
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
    SetTitle(GetTextInfo(title));
    layout()
        ->GetRoot()
        ->Find<D_Label>("CanvasMain.TipLabel")
        ->SetText(engine::formatText(GetTextInfo(text), value));
    auto* price = layout()->GetRoot()->Find<D_Label>("CanvasMain.SubMitCanvas.NumLabel");
    price->SetText(std::to_string(m_credits));
    const bool affordable = GetMainPlayer()->GetCredit() >= m_credits;
    price->SetColor(affordable ? engine::Color3{255, 255, 255} : engine::Color3{255, 0, 0});
}

void PayAlertFrame::_okClick(D_Control*) {
    AudioManager::Instance()->PlayEffect(ClickSound);
    Close();
    if (GetMainPlayer()->GetCredit() < m_credits)
        return AlertFrame::Instance()->Show(E_AlertType(AlertNoCredits));
    PaidActions::run(m_action, {m_arguments, true});
}

void PayAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (BaseFrame* caller = m_caller.get()) caller->ShowFrame();
}
