#include "Classes/UI/Shop/PayAlertFrame.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Changes.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr const char *Sparks = "ui/res/cash_cangray.png", *Coins = "ui/res/money.png.pvr.ccz";

// Places in the values of an action: PaidActions.h lists them beside each action and flag.
enum : size_t {
    BuiltKind = 0,      // `PayBuild`
    WorkTime = 1,       // `PayBuild`, `PayUpgrade` and `PayRemove`
    BannerPrice = 0,    // `PayFoundGuild`
    PayingItem = 0,     // whatever is paid with `PayItem`
    SecondsLeft = 0,    // `PaidKind::Expires`
    TriesLeft = 1,      // `PaidKind::Limited`
    SecondsToWait = 3,  // `PaidKind::OkIsDelayed`
};

enum : uint32_t {
    TextTitle = 1601,
    TextPrice = 1674,
    TextMoneyTitle = 1628,
    TextMoney = 1631,
    TextCrystalTitle = 1629,
    TextCrystal = 1632,
    TextQueueTitle = 1636,
    TextQueue = 1637,
    TextHurryTitle = 1638,
    TextFinish = 1639,
    TextQueueAndMoney = 1655,
    TextQueueAndCrystal = 1656,
    TextPriceInKind = 34230,
    TextDontAsk = 36518,
    TextCellarHolds = 990742,
    TextCisternHolds = 990743
};

// Returns the picture beside a price.
std::string priceIcon(E_PayInfoType currency, uint16_t payingItem) {
    switch (currency) {
        case PayItem:
            if (const T_ItemInfo* item = itemTables().GetItemDBInfo(payingItem)) return item->IconPath;
            break;
        case PayHeroChips: return "ui/res/hero_clip.png";
        case PayGuildWealth: return "ui/res/Consortia/consortia_wealth.png";
        case PayOwnGuildWealth: return "ui/res/Consortia/consortia_wealth_self.png";
        case PayMoney:
        case PayCrystal:
        case PayCredits:
        case PayNothing: break;
    }
    return Sparks;
}

}  // namespace

PayAlertFrame::PayAlertFrame() : FormBase("PayAlert.xml") {}
PayAlertFrame* PayAlertFrame::Instance() { return single<PayAlertFrame>(); }

// --- The price

// Whether the action needs a builder while all are busy.
bool PayAlertFrame::lacksBuilder() const {
    if (m_action != PayBuild && m_action != PayUpgrade && m_action != PayRemove) return false;
    const bool takesTime = m_arguments.size() > WorkTime && m_arguments[WorkTime] > 0;
    const T_BuildInfo* built = m_action == PayBuild && !m_arguments.empty()
                                   ? buildingTables().GetBuildInfo(uint16_t(m_arguments[BuiltKind]))
                                   : nullptr;
    const Player* player = GetMainPlayer();
    return (takesTime || (built && typeOf(*built) == HouseType::Tent)) &&
           player->GetBuildingQueueNum() >= player->GetBuildingQueueMax();
}

void PaidActions::ask(E_PayInfoType with, int amount, int action, const std::vector<int64_t>& values,
                      FormBase* caller) {
    PayAlertFrame::Instance()->DoPay(with, amount, action, values, caller);
}

bool PayAlertFrame::isOpenFor(std::initializer_list<int> actions) const {
    return IsShow() && std::ranges::count(actions, m_action);
}

void PayAlertFrame::DoPay(E_PayInfoType currency, int amount, int action,
                          const std::vector<int64_t>& arguments, BaseFrame* caller, bool mutex) {
    if (IsShow()) return;
    if (!PaidActions::action(action).run)
        return Screens::reportMissing("paid action " + std::to_string(action));
    if (!PaidActions::possible(action, {arguments})) return;
    const bool asksTheSame = m_action == action && m_amount == amount && m_arguments == arguments;
    if (!asksTheSame) m_request = 0;
    // Until the last payment is answered, the caller doesn't know the next price, which may be higher.
    if (isUnanswered(m_request)) return;
    m_currency = currency;
    m_amount = amount;
    m_action = action;
    m_arguments = arguments;
    m_caller = caller;
    m_bMutex = mutex;
    m_missing = m_credits = 0;
    m_lacksBuilder = false;
    if (!sparksCannotPay())
        addUpSparks();
    else if (!canPayInKind())
        return;
    if (!asksFirst()) return pay();
    Show();
    if (!asksTheSame) layout()->GetRoot()->markAsNew();  // the second tap of a double tap doesn't pay
}

// For prices that sparks can't pay: whether the player has enough. If the guild should pay and can't, shows
// why.
bool PayAlertFrame::canPayInKind() const {
    if (m_currency == PayGuildWealth && GetMainPlayer()->GetConsortiaMySelf().guildId <= 0) {
        say(Texts::NeedsClub);
        return false;
    }
    if (held() >= m_amount) return true;
    if (m_currency == PayGuildWealth) say(Texts::ClubTooPoor);
    return false;
}

// Calculates how many sparks the action costs: its price, and what replaces missing coins, dew and builders.
void PayAlertFrame::addUpSparks() {
    const Player* player = GetMainPlayer();
    if (m_currency == PayMoney) m_missing = std::max(m_amount - player->GetMoney(), 0);
    if (m_currency == PayCrystal) m_missing = std::max(m_amount - player->GetCrystal(), 0);
    if (m_currency == PayCredits) m_credits = m_amount;
    if (m_missing) m_credits = Player::ProduceExchange(m_missing, m_currency);
    m_lacksBuilder = lacksBuilder();
    // Adds the price for finishing a builder's work.
    if (m_lacksBuilder) m_credits += player->GetMinSpeedTimeExchange();
    if (m_action == PayFoundGuild && m_missing)
        m_credits += int(m_arguments[BannerPrice]);  // the guild's banner costs sparks in any case
}

// Whether the window opens before the action runs.
bool PayAlertFrame::asksFirst() const {
    const PaidAction& action = PaidActions::action(m_action);
    if (!sparksCannotPay()) return m_credits >= 1 || is(PaidKind::CoinsOnly) || action.price;
    // The player may have chosen not to be asked again when the guild pays.
    return m_currency != PayGuildWealth || !action.ticked || action.ticked(args()) != true;
}

int PayAlertFrame::held() const {
    const Player* player = GetMainPlayer();
    switch (m_currency) {
        case PayHeroChips: return player->GetHeroClip();
        case PayGuildWealth: return player->GetConsortiaMySelf().wealth;
        case PayOwnGuildWealth: return player->GetConsortiaWealth();
        case PayItem:
            // `PayItem` needs two values: the item, and what it pays for. Without them, nothing can be paid.
            if (m_arguments.size() < 2) return -1;
            return CItemMgr::Instance()->GetItemNumByID(uint16_t(m_arguments[PayingItem]));
        case PayMoney:
        case PayCrystal:
        case PayCredits:
        case PayNothing: break;
    }
    return player->GetCredit();
}

PaidArgs PayAlertFrame::args() const {
    return {.values = m_arguments,
            .credits = m_credits > 0,
            .price = sparksCannotPay() ? m_amount : m_credits,
            .ticked = IsShow() && m_check && m_check->isVisible() && m_tick->isVisible()};
}

bool PayAlertFrame::is(PaidKind::Flags flag) const {
    const PaidKind* kind = PaidActions::kind(m_action);
    return kind && kind->flags & flag;
}

// --- The question

void PayAlertFrame::_initUI() {
    FormBase::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherWindows);
    find(m_question, "CanvasMain.TipLabel");
    find(m_time, "CanvasMain.TimeLabel");
    find(m_ok, "CanvasMain.SubMitCanvas");
    find(m_okImage, "CanvasMain.SubMitCanvas.ImgBkg");
    find(m_icon, "CanvasMain.SubMitCanvas.ProduceImage");
    find(m_price, "CanvasMain.SubMitCanvas.NumLabel");
    m_besidePicture = m_price;
    find(m_check, "CanvasMain.CheckCanvs");
    find(m_tick, "CanvasMain.CheckCanvs.ImgChk");
    onClick(m_ok, &PayAlertFrame::_okClick);
    onClick(m_check, &PayAlertFrame::_checkClick);
}

void PayAlertFrame::_setText() {
    FormBase::_setText();
    layout()->GetRoot()->Find<D_Label>("CanvasMain.CheckCanvs.CheckTipLabel")->SetTextId(TextDontAsk);
}

// Returns the question for actions that have no text of their own.
PayAlertFrame::Question PayAlertFrame::generalQuestion() const {
    if (sparksCannotPay()) return {Texts::OneMoment, TextPriceInKind, m_amount};
    // Finishing work at once needs no builder. But if coins or dew are missing, the window shows the same
    // texts as when no builder is free.
    const bool hurries = m_action >= PayFinishWork && m_action <= PayFinishSpellUpgrade;
    if (m_missing && (m_lacksBuilder || hurries))
        return {TextHurryTitle, m_currency == PayMoney ? TextQueueAndMoney : TextQueueAndCrystal, m_missing};
    if (m_lacksBuilder) return {TextQueueTitle, TextQueue, 0};
    if (hurries) return {TextHurryTitle, TextFinish, 0};
    if (m_currency == PayMoney) return {TextMoneyTitle, TextMoney, m_missing};
    if (m_currency == PayCrystal) return {TextCrystalTitle, TextCrystal, m_missing};
    return {TextTitle, TextPrice, m_credits};
}

PaidQuestion PayAlertFrame::ownQuestion() const {
    const PaidArgs args = this->args();
    PaidQuestion own;
    if (!PaidActions::kind(m_action)) return own;
    const PaidKind& kind = *PaidActions::kind(m_action);
    if (const auto& question = PaidActions::action(m_action).question) own = question(args);
    if (args.size() < kind.asksWith) return own;
    if (own.title.empty() && kind.words.title) own.title = GetTextInfo(kind.words.title);
    if (!own.text.empty() || !kind.words.text) return own;
    const std::string& text = GetTextInfo(kind.words.text);
    switch (kind.fill) {
        case PaidKind::Price: own.text = formatText(text, args.price, args[0], args[1]); break;
        case PaidKind::Values: own.text = formatText(text, args[kind.from], args[kind.from + 1]); break;
        case PaidKind::Rounds: own.text = args[1] ? nameAndCount(text, args[0], args[1]) : text; break;
        case PaidKind::Nothing: own.text = text; break;
    }
    return own;
}

void PayAlertFrame::_initData() {
    const bool isOtherPlayer = m_nShowUserId != GetMainPlayer()->GetUserId();
    if (isOtherPlayer) m_spent.clear();
    const PaidAction& action = PaidActions::action(m_action);
    const PaidArgs args = this->args();
    const Question general = generalQuestion();
    const PaidQuestion own = ownQuestion();
    SetTitle(own.title.empty() ? GetTextInfo(general.title) : own.title);
    SetTip(own.text.empty() ? formatText(GetTextInfo(general.text), amountText(general.amount)) : own.text);

    showStorageNote();

    const std::optional<bool> ticked = action.ticked ? action.ticked(args) : std::nullopt;
    m_check->setVisible(ticked.has_value());
    m_tick->setVisible(ticked.value_or(false));

    enableOk(!is(PaidKind::Limited) || args.size() <= TriesLeft || args[TriesLeft] >= 1);
    if (action.price)
        showPrice(action.price(args));
    else if (is(PaidKind::CoinsOnly))
        showPrice(std::to_string(m_amount), Coins, m_missing == 0);
    else
        showPrice(std::to_string(args.price), priceIcon(m_currency, uint16_t(args[PayingItem])),
                  held() >= args.price);
    _stopTimer();
    if (is(PaidKind::OkIsDelayed)) _startTimer(float(args[SecondsToWait]));
    if (is(PaidKind::Expires)) _startTimer(float(args[SecondsLeft]));
    if (action.opened) action.opened(args);
}

// If the price is more than the player can store, shows how much he can store.
void PayAlertFrame::showStorageNote() {
    const bool coins = m_currency == PayMoney, dew = m_currency == PayCrystal;
    const int most = coins ? GetMainPlayer()->GetMaxMoney() : GetMainPlayer()->GetMaxCrystal();
    std::string note;
    if ((coins || dew) && m_amount > most)
        note = formatText(GetTextInfo(coins ? TextCellarHolds : TextCisternHolds), amountText(most));
    setText("CanvasMain.RoomLabel", note);
}

void PayAlertFrame::SetTip(const std::string& text) {
    if (m_question) m_question->SetText(text);
}

void PayAlertFrame::showPrice(const std::string& price, const std::string& picture, bool affordable) {
    m_icon->setVisible(!picture.empty());
    if (!picture.empty()) m_icon->SetImage(picture);
    m_price->setPositionX(picture.empty()
                              ? (m_ok->getContentSize().width - m_price->getContentSize().width) / 2
                              : m_besidePicture.x());
    m_price->SetText(price);
    m_price->SetColor(enoughColor(affordable));
}

void PayAlertFrame::enableOk(bool enabled) {
    m_okImage->SetGray(!enabled);
    m_ok->SetTouchEnable(enabled);
}

// --- Countdown

void PayAlertFrame::_startTimer(float seconds) {
    m_secondsLeft = seconds;
    engine::Scheduler::schedule(bind(this, &PayAlertFrame::_updateTimer), 1);
    _updateTimer(0);
}

void PayAlertFrame::_stopTimer() {
    m_secondsLeft = 0;
    if (m_time) m_time->SetText("");
    engine::Scheduler::unschedule(bind(this, &PayAlertFrame::_updateTimer));
}

void PayAlertFrame::_updateTimer(float passed) {
    m_secondsLeft -= passed;
    const int left = int(std::ceil(m_secondsLeft - 0.001f));
    const bool waits = is(PaidKind::OkIsDelayed);
    if (left > 0) {
        if (!waits) return m_time->SetText(FormateDateTime(left));
        enableOk(false);
        return showPrice(secondsText(left));
    }
    _stopTimer();
    if (waits) {
        enableOk(true);
        return showPrice(std::to_string(m_credits), Sparks, held() >= m_credits);
    }
    // The only question that expires is whether the player pays to wake the guild's boss. Now the boss is
    // awake.
    Close();
    AlertFrame::Instance()->Show(AlertGrumbleAwake);
}

// --- Answers

void PayAlertFrame::_checkClick(D_Control*) { m_tick->setVisible(!m_tick->isVisible()); }

void PayAlertFrame::_okClick(D_Control*) {
    if (!IsShow()) return;
    const int credits = GetMainPlayer()->GetCredit();
    if (is(PaidKind::CoinsOnly) && m_credits >= 1) {
        say(Texts::NotWithSparks);
        return Close();
    }
    if (credits < m_credits) {
        Close();
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, dynamic_cast<FormBase*>(m_caller.get()));
    }
    pay();
}

// Shows the calling screen first, so that screens opened by the action are drawn over it.
void PayAlertFrame::pay() {
    const PaidArgs args = this->args();
    const int action = m_action, credits = m_credits;
    Close();
    if (is(PaidKind::Returns)) showCaller();
    const int before = g_changes;
    const bool isDone = PaidActions::run(action, args);
    m_request = g_changes > before ? g_changes : 0;
    if (isDone && credits) reportSpent(action, credits);
}

void PayAlertFrame::showCaller() {
    if (const auto& back = PaidActions::action(m_action).back) return back(args());
    if (BaseFrame* caller = m_caller.get()) caller->ShowFrame();
}

void PayAlertFrame::StatisticPayCredit(int content, int credits) {
    NC::Notify(NC::SparksSpent, float(credits), formatText("fb_content_type:%d", content));
}

// Reports spent sparks to marketing as soon as they add up to `worthIt`.
void PayAlertFrame::reportSpent(int action, int credits) {
    constexpr int worthIt = 30;
    int& spent = m_spent[action];
    spent += credits;
    if (spent < worthIt) return;
    StatisticPayCredit(action, spent);
    spent = 0;
}

void PayAlertFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    showCaller();
}

void PayAlertFrame::_doClose() {
    FormBase::_doClose();
    _stopTimer();
    if (const auto& closed = PaidActions::action(m_action).closed) closed(args());
    // Since the caller opens again, no notice or guide may begin now.
    if (m_caller.get()) g_bDoCheckNotify = false;
}
