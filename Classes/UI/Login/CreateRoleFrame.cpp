#include "Classes/UI/Login/CreateRoleFrame.h"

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

// `LongestName`: the most letters that the hint allows. `MostLetters`: how many letters can be typed.
constexpr int LongestName = 12, MostLetters = IsVelmoraVersion() ? 7 : 16;
constexpr float FromTheTop = 20;  // distance from the top, since the keyboard covers the lower part

enum : uint32_t { TextTitle = 70, TextNoName = 71, TextRename = 34750 };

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
    const int64_t guide = StepManager::Instance()->GetCurGuideSub();
    if (guide && guide != guideBit(Guide::Name)) return;
    FormBase::Show();
}

void CreateRoleFrame::_initData() {
    FormBase::_initData();
    m_renames = false;
    SetTitle(GetTextInfo(TextTitle));
    m_hint->SetText(nameHint(std::min(LongestName, MostLetters)));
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
    if (!m_renames) return void(sendOnce(named<MSG_REQUEST_CREATEROLE>(name)));
    AlertFrame::Instance()->Show(AlertRenamePlayer, {}, this, name);
    Close();
}

void CreateRoleFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (m_renames) Screens::showAgain("BagFrame");
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
}
