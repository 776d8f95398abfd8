#include "Classes/UI/Login/CreateRoleFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/NameBox.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"

namespace {

constexpr int MostLetters = IsVelmoraVersion() ? 7 : 16;  // how many letters of a name the player can type
constexpr int AdvisedLetters = 12;                        // the hint names at most this number
constexpr float FromTheTop = 20;  // distance from the top, since the keyboard covers the lower part

enum : uint32_t { TextTitle = 70, TextNoName = 71, TextRename = 34750 };

// Returns a request that gives the player this name.
template <class Record>
Record named(const std::string& name) {
    auto m = request<Record>();
    m.userId = ownId();
    setText(m.name, name);
    return m;
}

}  // namespace

void CreateRoleFrame::_initUI() {
    FormBase::_initUI();
    find(m_name, "CanvasMain.NameEditBox");
    find(m_hint, "CanvasMain.TxtLabel");
    find(m_okLabel, "CanvasMain.CanvsOK.Label");
    onClick("CanvasMain.CanvsOK", &CreateRoleFrame::_okClick, Silent);
    limitName(m_name, MostLetters);

    if (!m_pFrame) return;
    const engine::Size screen = D_UI::Instance()->GetScreenSize();
    m_pFrame->SetPosition({(screen.width - float(m_pFrame->Width())) / 2,
                           screen.height - float(m_pFrame->Height()) - uiScaled(FromTheTop)});
}

void CreateRoleFrame::Show() {
    // Does nothing while another guide runs.
    const int64_t guide = StepManager::Instance()->GetCurGuideSub();
    if (guide && guide != guideBit(Guide::Name)) return;
    FormBase::Show();
}

void CreateRoleFrame::_initData() {
    FormBase::_initData();
    m_renames = false;
    SetTitle(GetTextInfo(TextTitle));
    m_hint->SetText(nameHint(std::min(AdvisedLetters, MostLetters)));
    m_okLabel->SetTextId(Texts::Ok);
    m_name->SetText(IsVelmoraVersion() ? ownName() : "");
}

void CreateRoleFrame::UpadatePlayerName() {
    SetTitle(GetTextInfo(TextRename));
    m_renames = true;
}

void CreateRoleFrame::SetName(const std::string& name) {
    UpadatePlayerName();
    if (m_name) m_name->SetText(name);
}

void CreateRoleFrame::ReqChangeName(const std::string& name) { sendOnce(named<MSG_REQUEST_RENAME>(name)); }

void CreateRoleFrame::_okClick(D_Control*) {
    const std::string name = m_name->GetText();
    if (!isName(name)) return say(TextNoName);
    if (m_renames) {
        // If the player agrees, `ReqChangeName` is called.
        AlertFrame::Instance()->Show(AlertRenamePlayer, {}, this, name);
        Close();
    } else {
        sendOnce(named<MSG_REQUEST_CREATEROLE>(name));
    }
}

void CreateRoleFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (m_renames) Screens::showAgain("BagFrame");  // the bag has the item that renames the player
    // The celebration of an achievement may have waited for this window.
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
}
