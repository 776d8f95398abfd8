#include "Classes/UI/Common/AlertFrame.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/AlertKinds.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Base/WaitingRoom.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/base/Utf8.h"

using namespace engine;

namespace {

enum : uint32_t { TextWatch = 34244, TextFreeSparks = 34280 };

constexpr int longestText = 511;  // in bytes

void leadToCity() { GameLogic::Instance()->SetGameState(StateMainCity); }

bool isInBattle() { return gameState(GameLogic::Instance()->GetState()).battle != BattleKind::None; }
bool isEditingLayout() { return GameLogic::Instance()->GetState() == StateLayoutEdit; }

}  // namespace

AlertFrame::AlertFrame() : FormBase("alert.xml") {}
AlertFrame* AlertFrame::Instance() { return single<AlertFrame>(); }

void AlertFrame::_initUI() {
    FormBase::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherWindows);
    // In this layout, the title and the close button have other places than in other windows.
    if (auto* title = optional<D_Label>("CanvasMain.TitleLabel")) m_pTitleLabel = title;
    if (D_Control* close = optional("CanvasMain.CloseImg")) {
        m_pCloseImg = close;
        onClick(close, &AlertFrame::_closeClickEvt);
    }
    find(m_message, "CanvasMain.TipLabel");
    find(m_ok, "CanvasMain.SubMitCanvas");
    find(m_okImage, "CanvasMain.SubMitCanvas.ImgBkg");
    find(m_okLabel, "CanvasMain.SubMitCanvas.Label");
    find(m_time, "CanvasMain.TimeLabel");
    find(m_note, "CanvasMain.LimitLabel");
    find(m_name, "CanvasMain.NameTipLabel");
    const auto bindButton = [this](D_Control* control, AlertButton button) {
        onTap(
            control, this, [=, this] { _clickEvt(button); }, Silent);
    };
    bindButton(m_ok, AlertButton::Ok);
    const auto bindOffer = [&](Offer& offer, const std::string& canvas, AlertButton button) {
        find(offer.canvas, "CanvasMain." + canvas);
        find(offer.label, "CanvasMain." + canvas + ".Label");
        bindButton(offer.canvas, button);
    };
    bindOffer(m_freeGems, "FreeGemCanvas", AlertButton::FreeGems);
    bindOffer(m_offer, "TJOfferCanvas", AlertButton::OtherOffer);
    bindOffer(m_cashOffer, "TapcashCanvas", AlertButton::OtherOffer);
}

// --- Showing

bool AlertFrame::isOpenFor(std::initializer_list<int> kinds) const {
    return IsShow() && std::ranges::count(kinds, m_kind);
}

void AlertFrame::Show(int kind, const std::vector<int64_t>& values, FormBase* caller,
                      const std::string& text) {
    AlertArgs args{values, std::string(cutText(text, longestText)), caller};
    const bool isSame = m_kind == kind && args.values == m_args.values && args.text == m_args.text;
    m_args = std::move(args);
    // With other values or another text, the dialog is laid out again, so that the player sees to what he
    // agrees.
    if (IsShow() && isSame) return;
    const bool roomStays = WaitingRoom::isShown();
    if (!roomStays) ShadeFrame::Instance()->Close();
    City::foldMenus();
    if (!IsShow()) {
        m_bMutex = !roomStays;
        FormBase::Show();
    }
    if (!isSame) layout()->GetRoot()->markAsNew();  // ignores a tap for the previous question
    m_kind = kind;
    layOut();
}

void AlertFrame::layOut() {
    const AlertKind* row = findAlertKind(m_kind);
    const auto has = [row](AlertKind::Flags flag) { return row && row->has(flag); };

    _stopTimer();
    SetTitle(!row ? GetTextInfo(Texts::OneMoment) : row->title ? GetTextInfo(row->title) : "");
    if (m_pCloseImg) m_pCloseImg->setVisible(!has(AlertKind::NoClose));
    m_ok->setVisible(!has(AlertKind::NoOk));
    SetGrayBtn(false);
    SetBtnLabel(GetTextInfo(row ? row->okLabel : Texts::Ok));
    m_note->SetText("");
    m_name->SetText(has(AlertKind::Name) ? m_args.text : "");

    for (Offer* offer : {&m_freeGems, &m_offer, &m_cashOffer}) offer->canvas->setVisible(false);
    if (has(AlertKind::Offers)) {
        Offer& second = m_kind == AlertOffers ? m_offer : m_cashOffer;
        m_freeGems.canvas->setVisible(true);
        m_freeGems.label->SetTextId(TextFreeSparks);
        second.canvas->setVisible(true);
        second.label->SetTextId(TextWatch);
    }

    if (!row || row->textFrom == AlertKind::None)
        SetTip("");
    else if (row->textFrom != AlertKind::Caller && hasEnough(*row, m_args))
        SetTip(message(*row));
    Alerts::actions(m_kind).shown(m_args);
    if (has(AlertKind::Countdown) && m_args.size() == 1) _startTimer(float(m_args[0]));
}

// Whether there are enough values for a kind: exactly `row.values`, or at least -`row.values` if that is
// negative. If it is 0, any number is enough.
bool AlertFrame::hasEnough(const AlertKind& row, const AlertArgs& args) {
    const int given = int(args.size());
    return row.values > 0 ? given == row.values : given >= -row.values;
}

std::string AlertFrame::message(const AlertKind& row) const {
    if (const auto& text = Alerts::actions(m_kind).text) return text(m_args);
    return formatText(GetTextInfo(row.text), m_args[row.firstValue], m_args[row.firstValue + 1]);
}

// These four functions can also be called before the dialog has ever been open. Then they do nothing.
void AlertFrame::SetTip(const std::string& text) {
    if (m_message) m_message->SetText(text);
}

void AlertFrame::SetBtnLabel(const std::string& text) {
    if (m_okLabel) m_okLabel->SetText(text);
}

void AlertFrame::SetGrayBtn(bool gray) {
    if (!m_ok) return;
    m_okImage->SetGray(gray);
    m_ok->SetTouchEnable(!gray);
}

void AlertFrame::SetNote(const std::string& text) {
    if (m_note) m_note->SetText(text);
}

// --- Countdown

void AlertFrame::_startTimer(float seconds) {
    _stopTimer();
    m_secondsLeft = seconds;
    Scheduler::schedule(bind(this, &AlertFrame::_updateTimer), 1);
    _updateTimer(0);
}

void AlertFrame::_stopTimer() {
    m_secondsLeft = 0;
    if (m_time) m_time->SetText("");
    Scheduler::unschedule(bind(this, &AlertFrame::_updateTimer));
}

void AlertFrame::_updateTimer(float passed) {
    m_secondsLeft -= passed;
    // Ticks aren't exact, so the last thousandth of a second doesn't count.
    int left = int(std::ceil(m_secondsLeft - 0.001f));
    if (left >= 1) {
        m_time->SetText(FormateDateTime(left));
        return;
    }
    _stopTimer();
    // The pay has been counted by now, so this dialog closes. The other one with a countdown,
    // `AlertTasksPause`, stays open.
    if (m_kind == AlertPayStillCounted) Close(true);
}

// --- Closing

void AlertFrame::Close(bool) {
    if (FrameManager::Instance()->IsClosingAll()) m_args.caller = nullptr;
    FormBase::Close(false);
}

void AlertFrame::_clickEvt(AlertButton button) {
    if (!IsShow()) return;
    // After OK, the kind or the action decides whether the calling screen opens again.
    AlertArgs args = m_args;
    args.button = button;
    m_args.caller = nullptr;
    const int kind = m_kind;
    Close(true);

    const AlertKind* row = findAlertKind(kind);
    if (!row || !hasEnough(*row, args)) return;
    bool callerReturns = row->has(AlertKind::Returns);
    if (const AlertAction& ok = Alerts::actions(kind).ok)
        callerReturns |= ok(args);
    else if (row->needsOk())
        Screens::reportMissing("alert " + std::to_string(kind));
    if (callerReturns && args.caller) args.caller->ShowFrame();
}

void AlertFrame::_closeClickEvt(D_Control* control) {
    _stopTimer();
    const AlertKind* row = findAlertKind(m_kind);
    if (row && row->has(AlertKind::Quits)) {
        GameLogic::Instance()->Exit();
        return;
    }
    Alerts::actions(m_kind).closeButton(m_args);
    FormBase::_closeClickEvt(control);
}

void AlertFrame::_doClose() {
    FormBase::_doClose();
    _stopTimer();
    const AlertKind* row = findAlertKind(m_kind);
    if (const AlertAction& closed = Alerts::actions(m_kind).closed)
        closed(m_args);
    else if (row && row->has(AlertKind::Closed) && isInBattle())
        leadToCity();  // no feature has added the action, so that the player would stay in the battle
    if (row && row->has(AlertKind::ToCity) && !isInBattle() && !isEditingLayout()) leadToCity();
    if (FormBase* caller = std::exchange(m_args.caller, nullptr)) caller->ShowFrame();
}

// --- The functions by which other modules open the dialog

void Alerts::ask(int kind, const std::vector<int64_t>& values, FormBase* caller, const std::string& text) {
    AlertFrame::Instance()->Show(kind, values, caller, text);
}
void Alerts::setTip(const std::string& text) { AlertFrame::Instance()->SetTip(text); }
int Alerts::shownKind() { return AlertFrame::Instance()->IsShow() ? AlertFrame::Instance()->kind() : 0; }
void Alerts::close() { AlertFrame::Instance()->Close(); }
