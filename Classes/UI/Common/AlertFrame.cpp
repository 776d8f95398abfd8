#include "Classes/UI/Common/AlertFrame.h"

#include <cmath>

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

constexpr int maxText = 511;
}  // namespace

AlertFrame::AlertFrame() : FormBase("alert.xml") {}
AlertFrame* AlertFrame::Instance() { return single<AlertFrame>(); }

void AlertFrame::_initUI() {
    FormBase::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherWindows);
    m_pTitleLabel = optional<D_Label>("CanvasMain.TitleLabel") ?: m_pTitleLabel;
    if (D_Control* close = optional("CanvasMain.CloseImg"))
        onClick(m_pCloseImg = close, &AlertFrame::_closeClickEvt);
    find(m_message, "CanvasMain.TipLabel");
    find(m_ok, "CanvasMain.SubMitCanvas");
    find(m_okImage, "CanvasMain.SubMitCanvas.ImgBkg");
    find(m_okLabel, "CanvasMain.SubMitCanvas.Label");
    find(m_time, "CanvasMain.TimeLabel");
    find(m_note, "CanvasMain.LimitLabel");
    find(m_name, "CanvasMain.NameTipLabel");
    const auto answer = [this](D_Control* control, AlertButton button) {
        onTap(
            control, this, [=, this] { _clickEvt(button); }, Silent);
    };
    answer(m_ok, AlertButton::Ok);
    const auto offer = [&](Offer& offer, const std::string& canvas, AlertButton button) {
        find(offer.canvas, "CanvasMain." + canvas);
        find(offer.label, "CanvasMain." + canvas + ".Label");
        answer(offer.canvas, button);
    };
    offer(m_freeGems, "FreeGemCanvas", AlertButton::FreeGems);
    offer(m_offer, "TJOfferCanvas", AlertButton::OtherOffer);
    offer(m_cashOffer, "TapcashCanvas", AlertButton::OtherOffer);
}

// --- Showing

void AlertFrame::Show(int kind, const std::vector<int64_t>& values, FormBase* caller,
                      const std::string& text) {
    m_args = {values, std::string(cutText(text, maxText)), caller};
    const bool same = m_kind == kind && m_args.values == m_seen.values && m_args.text == m_seen.text;
    if (IsShow() && same) return;
    const bool roomStays = WaitingRoom::isShown();
    if (!roomStays) ShadeFrame::Instance()->Close();
    City::foldMenus();
    if (!IsShow()) {
        m_bMutex = !roomStays;
        if (m_bMutex) ShadeFrame::Instance()->keepInSight();
        FormBase::Show();
    }
    if (!same) layout()->GetRoot()->markAsNew();  // ignores a tap for the previous question
    m_kind = kind;
    m_seen = m_args;
    layOut();
}

void AlertFrame::layOut() {
    const AlertKind* kind = findAlertKind(m_kind);
    int flags = kind ? kind->flags : AlertKind::NoAction;
    auto shows = [flags](int flag) { return (flags & flag) != 0; };

    _stopTimer();
    SetTitle(!kind ? GetTextInfo(Texts::OneMoment) : kind->title ? GetTextInfo(kind->title) : "");
    if (m_pCloseImg) m_pCloseImg->setVisible(!shows(AlertKind::NoClose));
    m_ok->setVisible(!shows(AlertKind::NoOk));
    SetGrayBtn(false);
    SetBtnLabel(GetTextInfo(kind ? kind->okLabel : Texts::Ok));
    m_note->SetText("");
    m_name->SetText(shows(AlertKind::Name) ? m_args.text : "");

    for (Offer* offer : {&m_freeGems, &m_offer, &m_cashOffer}) offer->canvas->setVisible(false);
    if (shows(AlertKind::Offers)) {
        Offer& second = m_kind == AlertOffers ? m_offer : m_cashOffer;
        m_freeGems.canvas->setVisible(true);
        m_freeGems.label->SetTextId(TextFreeSparks);
        second.canvas->setVisible(true);
        second.label->SetTextId(TextWatch);
    }

    if (!kind || kind->textFrom == AlertKind::None)
        SetTip("");
    else if (kind->textFrom != AlertKind::Caller && enough(*kind, m_args))
        SetTip(message(*kind));
    Alerts::actions(m_kind).shown(m_args);
    if (shows(AlertKind::Countdown) && m_args.size() == 1) _startTimer(float(m_args[0]));
}

bool AlertFrame::enough(const AlertKind& kind, const AlertArgs& args) {
    int given = int(args.size());
    return kind.values >= 0 ? kind.values == 0 || given == kind.values : given >= -kind.values;
}

std::string AlertFrame::message(const AlertKind& kind) const {
    if (const auto& text = Alerts::actions(m_kind).text) return text(m_args);
    return formatText(GetTextInfo(kind.text), m_args[kind.firstValue], m_args[kind.firstValue + 1]);
}

void Alerts::ask(int kind, const std::vector<int64_t>& values, FormBase* caller, const std::string& text) {
    AlertFrame::Instance()->Show(kind, values, caller, text);
}
void Alerts::setTip(const std::string& text) { AlertFrame::Instance()->SetTip(text); }
int Alerts::shownKind() { return AlertFrame::Instance()->IsShow() ? AlertFrame::Instance()->kind() : 0; }
void Alerts::close() { AlertFrame::Instance()->Close(); }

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
    if (!row || !enough(*row, args)) return;
    const AlertAction& ok = Alerts::actions(kind).ok;
    bool callerReturns = row->flags & AlertKind::Returns;
    if (ok)
        callerReturns |= ok(args);
    else if (row->needsOk())
        Screens::reportMissing("alert " + std::to_string(kind));
    if (callerReturns && args.caller) args.caller->ShowFrame();
}

void AlertFrame::_closeClickEvt(D_Control* control) {
    _stopTimer();
    const AlertKind* kind = findAlertKind(m_kind);
    if (kind && kind->flags & AlertKind::Quits) {
        GameLogic::Instance()->Exit();
        return;
    }
    Alerts::actions(m_kind).closeButton(m_args);
    FormBase::_closeClickEvt(control);
}

namespace {

void leadToCity() { GameLogic::Instance()->SetGameState(StateMainCity); }

// Whether the player is in a battle or in the layout editor.
bool isBusy() {
    const int state = GameLogic::Instance()->GetState();
    return gameState(state).battle != BattleKind::None || state == StateLayoutEdit;
}

}  // namespace

void AlertFrame::_doClose() {
    FormBase::_doClose();
    _stopTimer();
    const AlertKind* kind = findAlertKind(m_kind);
    if (const AlertAction& closed = Alerts::actions(m_kind).closed)
        closed(m_args);
    else if (kind && kind->flags & AlertKind::Closed &&
             gameState(GameLogic::Instance()->GetState()).battle != BattleKind::None)
        leadToCity();  // else the player would stay in the battle
    if (kind && kind->flags & AlertKind::ToCity && !isBusy()) leadToCity();
    if (FormBase* caller = std::exchange(m_args.caller, nullptr)) caller->ShowFrame();
}
