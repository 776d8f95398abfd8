#include "Classes/UI/Common/ExitFrame.h"

#include <map>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"
#include "engine/base/Log.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextQuitGame = 7,
    TextRefuseGifts = 31691,
    TextStartClubFight = 34183,
    TextLeaveClub = 36052,
    TextHandOverClub = 36053,
    TextImproveForClub = 36142,
    TextSendMemberAway = 36167,
    TextWakeClubBoss = 36168,
    TextCloseClub = 36171,
    TextLogInAgain = 37073,
    TextOpenFriendsList = 37076
};

uint32_t textOf(E_ExitFrameType question) {
    switch (question) {
        case AskOther: return 0;
        case AskQuitGame: return TextQuitGame;
        case AskLeaveGuild: return TextLeaveClub;
        case AskDismissGuild: return TextCloseClub;
        case AskSendAwayMember: return TextSendMemberAway;
        case AskHandOverGuild: return TextHandOverClub;
        case AskRaiseBuff: return TextImproveForClub;
        case AskWakeGuildBoss: return TextWakeClubBoss;
        case AskStartFight: return TextStartClubFight;
        case AskLogInAgain: return TextLogInAgain;
        case AskOpenFriends: return TextOpenFriendsList;
        case AskRefuseGifts: return TextRefuseGifts;
    }
    return 0;
}

// Whether OK opens the panel with the friends in the partner's network.
bool opensFriends(E_ExitFrameType question) {
    return question == AskOpenFriends || question == AskRefuseGifts;
}

// Whether OK leads to another screen, so that the caller isn't shown again.
bool leadsElsewhere(E_ExitFrameType question) { return question == AskLogInAgain || opensFriends(question); }

struct Actions {
    ExitFrame::Action ok, cancel;
};
std::map<E_ExitFrameType, Actions>& actions() {
    static std::map<E_ExitFrameType, Actions> all = {
        {AskQuitGame, {.ok = [](auto&) { GameLogic::Instance()->Exit(); }, .cancel = {}}}};
    return all;
}

}  // namespace

ExitFrame::Action ExitFrame::onOk(E_ExitFrameType kind, Action action) {
    return std::exchange(actions()[kind].ok, std::move(action));
}
void ExitFrame::onCancel(E_ExitFrameType kind, Action action) { actions()[kind].cancel = std::move(action); }

bool ExitFrame::prefersOk() const { return m_kind == AskOther || m_kind == AskRaiseBuff; }

void ExitFrame::_initUI() {
    FormBase::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherWindows);
    find(m_message, "TxtLabel");
    onClick("OKCanvs", &ExitFrame::_okClick, Silent);
    onClick("CancelCanvs", &ExitFrame::_cancelClick, Silent);
}

void ExitFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::OneMoment));
    if (auto* label = optional<D_Label>("OKCanvs.Txt")) label->SetTextId(Texts::Ok);
    if (auto* label = optional<D_Label>("CancelCanvs.Txt")) label->SetTextId(Texts::Cancel);
}

void ExitFrame::Show(E_ExitFrameType kind, const Values& values, FormBase* caller, const std::string& who) {
    m_overReport = Screens::isShown("BattleReportFrame");
    if (caller != this) m_caller = caller;  // else this question replaces another one, and keeps its caller
    m_values = values;
    // During a guide the calling window stays open, since the guide continues there.
    m_bMutex = !isGuided() || !caller;
    FormBase::Show();
    m_kind = kind;
    const char *highlighted = "ui/base/button.png", *quiet = "ui/base/button_quiet.png";
    get("OKCanvs")->SetBackground(ImgFile, prefersOk() ? highlighted : quiet);
    get("CancelCanvs")->SetBackground(ImgFile, prefersOk() ? quiet : highlighted);
    if (const uint32_t text = textOf(kind)) m_message->SetText(formatText(GetTextInfo(text), who));
    if (kind == AskLogInAgain) {
        m_bMutex = false;  // so that the question stays open when other windows open
        if (GameLogic::Instance()->GetState() <= StateLoading) {
            g_ReConnectNum = 0;
            PartnerLogout();
            // The logout has closed all windows.
            FormBase::Show();
        }
    }
}

void ExitFrame::ask(const std::string& question, const std::function<void()>& then) {
    onOk(AskOther, [then](auto&) { then(); });
    Show(AskOther, {}, dynamic_cast<FormBase*>(FrameManager::Instance()->GetFrontFrame()));
    m_message->SetText(question);
}

void ExitFrame::Close(bool) { FormBase::Close(false); }

void ExitFrame::showCaller() {
    if (BaseFrame* caller = std::exchange(m_caller, nullptr)) caller->ShowFrame();
}

void ExitFrame::restoreReport() {
    if (std::exchange(m_overReport, false)) Screens::showAgain("BattleReportFrame");
}

void ExitFrame::_okClick(D_Control*) {
    if (!IsShow()) return;
    const Action ok = actions()[m_kind].ok;
    const Values values = m_values;
    if (m_kind == AskQuitGame) {
        ok(values);
        return;
    }
    const bool closesFirst = opensFriends(m_kind);  // their panel would open behind the question
    if (closesFirst) Close();
    if (m_kind == AskLogInAgain)
        PartnerLogout();
    else if (ok)
        ok(values);
    else
        engine::log("question %u: its feature hasn't said what OK does", unsigned(m_kind));
    if (!closesFirst) Close();
    if (!leadsElsewhere(m_kind)) showCaller();
}

void ExitFrame::_cancelClick(D_Control*) {
    Close();
    if (const Action cancel = actions()[m_kind].cancel) cancel(m_values);
    showCaller();
    restoreReport();
}

// Unlike after Cancel, the other windows are shown again before the action. It has to stay so, as all
// devices do the same.
void ExitFrame::_closeClickEvt(D_Control*) {
    Close();
    showCaller();
    restoreReport();
    if (const Action cancel = actions()[m_kind].cancel) cancel(m_values);
}
