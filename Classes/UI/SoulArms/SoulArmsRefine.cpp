// Part of `SoulArmsInfoFrame`: draws new refined values for a finished soul arm, for thanks or sparks. Locked
// values stay, which costs extra sparks.
#include <algorithm>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/SoulArms/SoulArmsCards.h"
#include "Classes/UI/SoulArms/SoulArmsInfoFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int FineQuality = 3;  // values of this quality are good
constexpr int FineEffects[] = {17, 18}, RefinedEffect = 142;
constexpr int LastPlace = 6;         // the highest place that a stored lock may have; the game uses 0 to 5
constexpr float ProtectSeconds = 3;  // for this time, no hasty tap can replace a good value that was drawn
constexpr float EffectSeconds = 0.4f;
enum : uint32_t { TextLocked = 117757, TextUnlocked = 117758, TextNoThanks = 42077 };

struct RefinedValue {
    uint32_t name;  // a text; 0: none
    int amount;
};

// Returns the one value that a row raises.
RefinedValue valueOf(const SoulArmsRefineAttrbute& row) {
    // The first amount other than zero wins, in this order, so a row with Attack 12 and HP 300
    // would count as damage 12. A row without any amount gives name 0, for which the list shows an
    // empty title.
    for (RefinedValue value : {RefinedValue{Texts::Damage, row.Attack},
                               {Texts::LuckyBlows, row.Crit},
                               {Texts::Dodge, row.Dodge},
                               {Texts::Force, row.Hit_DMG},
                               {Texts::HitPoints, row.HP},
                               {Texts::Parry, row.Roquet},
                               {Texts::Tenacity, row.Tenacity}})
        if (value.amount) return value;
    return {.name = 0, .amount = 0};
}

// An id without a table row counts as not fine, so empty places neither sparkle nor lead to a
// question.
bool isFine(uint16_t value) {
    const SoulArmsRefineAttrbute* row = soulArmsTables().GetSoulArmsRefrineAttributeByID(value);
    return row && row->Quality >= FineQuality;
}

// A price that the player can just pay stays white: with 20 held, a price of 20 is white and 21 is
// red.
void showPrice(D_Canvas* button, const char* label, int price, int64_t held) {
    auto* number = button->Find<D_Label>(label);
    number->SetText(std::to_string(price));
    number->SetColor(held < price ? Red : White);
}

}  // namespace

void SoulArmsInfoFrame::initRefining() {
    find(m_values, "RefiningCanvs.InfoCanvs.RefiningListBox");
    onClick("RefiningCanvs.InfoCanvs.RefreshBtnCanvs", [this] { refineClick(RefineForMerit); });
    onClick("RefiningCanvs.InfoCanvs.AdvancedRefBtnCanvs", [this] { refineClick(RefineForCredits); });
}

// Besides the effects, this stops the delayed redraw that an answer may have started. The request
// is released as well, so that the buttons don't wait for an answer that no longer matters here.
void SoulArmsInfoFrame::clearRefining() {
    m_refineRequest.release();
    m_protect = 0;
    m_before = {};
    m_stars.stop();
    m_refined.stop();
    get("RefiningCanvs")->stopActions();
}

// Copies every slot of the soul arm, not just the first `refineCount`.
// `RespSoulArmsRefreshAttribute` compares the new values with this copy to find those that
// changed. Without a soul arm the copy is all zeros.
void SoulArmsInfoFrame::rememberValues() {
    m_before = {};
    if (arms()) std::copy(std::begin(arms()->refines), std::end(arms()->refines), m_before.begin());
}

// --- Locks

std::vector<int>& SoulArmsInfoFrame::locks() { return m_locks[m_id]; }

// Takes over a stored list only as a whole: one place outside 0 to `LastPlace`, too many places or
// a soul arm that the player doesn't own drops the entry. `m_before` serves just as a measure of
// how many places there can be.
void SoulArmsInfoFrame::loadLocks() {
    m_locks.clear();
    for (const auto& [id, places] : UserLocalData::Instance()->GetSoulArmsLock())
        if (ownSoulArms(uint16_t(id)) && !places.empty() && places.size() <= m_before.size() &&
            std::ranges::all_of(places, [](int place) { return place >= 0 && place <= LastPlace; }))
            m_locks[id] = places;
}

void SoulArmsInfoFrame::saveLocks() {
    // `locks()` creates an empty list for each soul arm it is asked about. The empty ones are
    // taken out of a copy, so that they aren't stored while `m_locks` stays as it is.
    LocalData_SoulArmsLock locks = m_locks;
    std::erase_if(locks, [](const auto& entry) { return entry.second.empty(); });
    UserLocalData::Instance()->UpdateSoulArmsLock(locks);
    UserLocalData::Instance()->FlushData(LocalSoulArmsLock);
}

void SoulArmsInfoFrame::_lockClickEvt(int place) {
    // `std::erase` returns how many entries it removed, so one call both unlocks the place and
    // tells whether it was locked. If nothing was removed, the tap locks the place.
    const bool unlocks = std::erase(locks(), place) > 0;
    if (!unlocks) locks().push_back(place);
    say(unlocks ? TextUnlocked : TextLocked);
    saveLocks();
    _updateRefineCanvas();
}

// The number of locks is capped at the number of values: with 3 values and 4 stored locks, the
// price for 3 is looked up. Without a soul arm it is the price for 0 locks.
int SoulArmsInfoFrame::lockPrice() {
    const size_t count = arms() ? std::min<size_t>(arms()->refineCount, locks().size()) : 0;
    return soulArmsTables().GetSoulArmsLockCash(uint8_t(count));
}

// --- The values

void SoulArmsInfoFrame::_updateRefineCanvas() {
    const bool finished = arms() && arms()->advanced;
    show("RefiningCanvs.NullCanvs", !finished);
    show("RefiningCanvs.InfoCanvs", finished);
    // Stopped before the early return, so that the stars of a finished soul arm don't remain when
    // an unfinished one is shown.
    m_stars.stop();
    if (!finished) return;
    const auto values = Message::entries(arms()->refines, arms()->refineCount);
    // Row `i` shows value `i`, and this index is also the place that the lock lists store. Rows
    // must therefore not be sorted or left out.
    buildInPlace(m_values, int(values.size()));
    for (int i = 0; i < m_values->Count(); ++i) {
        auto* item = m_values->Data(i)->Find<D_Canvas>("ItemCanvas");
        const SoulArmsRefineAttrbute* row =
            soulArmsTables().GetSoulArmsRefrineAttributeByID(values[size_t(i)]);
        // A value without a table row hides its row but keeps its position, so the places of the
        // rows after it don't shift.
        item->setVisible(row);
        if (!row) continue;
        const bool locked = std::ranges::count(locks(), i);
        const auto [name, amount] = valueOf(*row);
        item->SetPicture("BkImg", row->Image);
        item->SetPicture("ImgLock", locked ? "ui/res/SoulArms/Lock.png" : "ui/res/SoulArms/Open.png");
        // Quality counts from 0 but stars from 1: a value of quality 3, the lowest fine one, shows
        // 4.
        item->SetText("starLabel", std::to_string(row->Quality + 1));
        item->SetText("TitleLabel", name ? GetTextInfo(name) : "");
        item->SetText("addLabel", formatText("+%d", amount));
        D_Control* lock = item->Find("ImgLock");
        // If a row is used again, its old handler must go first. With two handlers, one tap would
        // lock the place and unlock it at once.
        lock->RemoveAllEvent();
        onTap(lock, this, [this, i] { _lockClickEvt(i); });
        if (isFine(values[size_t(i)]))
            for (int effect : FineEffects) m_stars.add(effect, item->Find("StarImg"));
    }
    // The locks decide the price and whether anything is left to draw, so the buttons follow each
    // redraw of the list.
    _updateRefineBtn();
}

// Separate from the list, because the buttons also change when an answer arrives and when the
// protection time runs out.
void SoulArmsInfoFrame::_updateRefineBtn() {
    const SoulArmsRules& rules = soulArmsTables().soulArmsRules();
    const int extra = lockPrice();
    auto* page = get<D_Canvas>("RefiningCanvs.InfoCanvs");
    auto* forThanks = page->Find<D_Canvas>("RefreshBtnCanvs");
    showPrice(forThanks, "NumLabel", rules.FeatsRefresh, player().GetMeritWealth());
    showPrice(forThanks, "CashNumLabel", extra, player().GetCredit());
    // Without an extra price, the thanks button shows no sparks at all instead of a 0.
    for (const char* label : {"CashNumLabel", "CashImage"}) forThanks->Show(label, extra);
    // Here both amounts are paid in sparks and shown as one sum: 50 for the draw and 20 for the
    // locks give 70, and the number turns red below 70 held.
    showPrice(page->Find<D_Canvas>("AdvancedRefBtnCanvs"), "NumLabel", rules.CashRefresh + extra,
              player().GetCredit());
    // With every value locked, a draw could change nothing, so 3 locks on 3 values turn both
    // buttons off. Too little money doesn't turn them off; it colours the price.
    const bool isAnyUnlocked = arms() && locks().size() < arms()->refineCount;
    const bool canRefine = isAnyUnlocked && !m_refineRequest.isTaken() && m_protect <= 0;
    for (const char* button : {"RefreshBtnCanvs", "AdvancedRefBtnCanvs"}) page->Enable(button, canRefine);
}

// Used twice: before a draw, to ask whether a good value may be lost, and after it, to start the
// protection time. Locked good values don't count, since a draw keeps them.
bool SoulArmsInfoFrame::_isHighQualityNotLock() {
    if (!arms()) return false;
    const auto values = Message::entries(arms()->refines, arms()->refineCount);
    for (int place = 0; place < std::ssize(values); ++place)
        if (isFine(values[size_t(place)]) && !std::ranges::count(locks(), place)) return true;
    return false;
}

// --- Drawing new values

void SoulArmsInfoFrame::refineClick(E_RefineSoulArms payment) {
    // Checked before the question about good values, so that a player who can't pay isn't asked
    // for nothing.
    if (payment == RefineForMerit &&
        player().GetMeritWealth() < soulArmsTables().soulArmsRules().FeatsRefresh)
        return say(TextNoThanks);
    if (_isHighQualityNotLock()) return AlertFrame::Instance()->Show(AlertRefineFine, {m_id, payment}, this);
    RequestRefreshAttributeByAlert(payment);
}

// The step after the question about good values, or directly after the tap if there was none. A
// draw for thanks without locks costs no sparks and is sent at once; the other three cases go
// through the pay window.
void SoulArmsInfoFrame::RequestRefreshAttributeByAlert(E_RefineSoulArms payment) {
    const int thanks = soulArmsTables().soulArmsRules().FeatsRefresh;
    const int sparks = soulArmsTables().soulArmsRules().CashRefresh, extra = lockPrice();
    const auto pay = [this](int price, E_PayAlertType action, const std::vector<int64_t>& values) {
        PayAlertFrame::Instance()->DoPay(PayCredits, price, action, values, this);
    };
    switch (payment) {
        case RefineForMerit:
            // `refineClick` has checked this, too, but the player may have been asked a question since.
            if (player().GetMeritWealth() < thanks) return say(TextNoThanks);
            if (locks().empty()) return RequestRefreshAttribute(payment);
            // The price is the sparks alone. The thanks are passed among the values, next to the
            // extra.
            return pay(extra, PaySoulArmAttribute, {m_id, thanks, extra});
        case RefineForCredits:
            if (locks().empty()) return pay(sparks, PaySoulArmAttributeFull, {m_id});
            // The price is the sum, while the two parts are passed separately: 50 and 20 give a
            // price of 70 with the values 50 and 20.
            return pay(sparks + extra, PaySoulArmAttributeMore, {m_id, sparks, extra});
    }
}

// The old values are copied only if `ask` reports success. A call that it turns down thus leaves
// the copy for the running request untouched.
void SoulArmsInfoFrame::RequestRefreshAttribute(E_RefineSoulArms payment) {
    if (arms() &&
        m_refineRequest.ask([&] { return RequestSoulArmsRefreshAttribute(m_id, payment, locks()); }))
        rememberValues();
}

void SoulArmsInfoFrame::RespSoulArmsRefreshAttribute() {
    // Released before any return. Otherwise an answer that arrives while the window is closed
    // would leave the buttons off at the next opening.
    m_refineRequest.release();
    if (!IsShow()) return;
    if (m_tab != SoulArmsTabRefine || !arms()) {  // the answer has come late
        clearRefining();
        return _initSoulArmsInfo();
    }
    // Set before the buttons are updated below, so that they are already off when the good value
    // appears.
    if (_isHighQualityNotLock()) m_protect = ProtectSeconds;
    m_refined.stop();
    const auto values = Message::entries(arms()->refines, arms()->refineCount);
    // The list still has the rows from before the draw, which may be fewer than the values now;
    // hence the test against `Count()`. A place that drew its old value again gets no effect.
    for (size_t i = 0; i < values.size(); ++i)
        if (values[i] != m_before[i] && int(i) < m_values->Count())
            m_refined.add(RefinedEffect, m_values->Data(int(i))->Find("ItemCanvas.BkImg"));
    // The new values appear while the effects play.
    D_Control* page = get("RefiningCanvs");
    // Cancels a redraw still waiting from an earlier answer, which would otherwise show the new
    // values too soon.
    page->stopActions();
    if (m_refined.isPlaying())
        page->run(Sequence::create(
            {Delay::create(EffectSeconds), Call::create(bind(this, [this] { _updateRefineCanvas(); }))}));
    else
        _updateRefineCanvas();
    // The delayed redraw would update the buttons only after 0.4 seconds. Until then they would
    // ignore the released request and the protection time.
    _updateRefineBtn();
}

// The time runs on while another tab is open, but not while the window is hidden. It is cut off at
// 0: with 0.01 left, a step of 0.03 gives 0, and that same call turns the buttons on again.
void SoulArmsInfoFrame::Update(float seconds) {
    if (!IsShow() || m_protect <= 0) return;
    m_protect = std::max(m_protect - seconds, 0.f);
    if (m_tab == SoulArmsTabRefine) _updateRefineBtn();
}
