// Stand-ins until the toolkit below them is built.
#include "Classes/Platform/base/NotBuilt.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"

BaseFrame::~BaseFrame() = default;
void BaseFrame::Show() { m_bShow = true; }
void BaseFrame::Close(bool) { m_bShow = false; }
bool BaseFrame::IsShow() const { return m_bShow; }
void BaseFrame::ShowFrame() { m_bShow = true; }
void BaseFrame::ScreenOffsetChanged(int, int) {}
bool BaseFrame::IsPopFrame() { return false; }
void BaseFrame::SetPopFrame(BaseFrame*) { NOT_BUILT("BaseFrame::SetPopFrame"); }
void BaseFrame::_initUI() {}
void BaseFrame::_setText() {}

FormBase::FormBase(std::string layoutFile, bool center, bool mutex) : BaseFrame(std::move(layoutFile)) {
    m_bCenter = center;
    m_bMutex = mutex;
    m_bShade = true;
}
void FormBase::Show() { BaseFrame::Show(); }
void FormBase::ShowFrame() { BaseFrame::ShowFrame(); }
void FormBase::Close(bool animated) { BaseFrame::Close(animated); }
void FormBase::SetTitle(const std::string&) {}
void FormBase::_closeClickEvt(D_Control*) { Close(true); }
void FormBase::_doClose() {}

FrameManager* FrameManager::Instance() {
    static FrameManager manager;
    return &manager;
}
void FrameManager::Init() { NOT_BUILT("FrameManager::Init"); }
D_Frame* FrameManager::CreateFrame(const std::string&) { return nullptr; }
void FrameManager::AppendShowFrame(BaseFrame*) {}
void FrameManager::CloseFrame(FormBase*, bool) {}
void FrameManager::CloseAllFrame() { NOT_BUILT("FrameManager::CloseAllFrame"); }
bool FrameManager::IsShowPop() { return false; }
BaseFrame* FrameManager::GetCurPopFrame() { return nullptr; }
void FrameManager::LoadFrameData() {}
void FrameManager::ScreenOffsetChanged(int, int) {}
bool FrameManager::LoadGameUI(int&) {
    NOT_BUILT("FrameManager::LoadGameUI");
    return true;
}
void FrameManager::SetGameState(int) { NOT_BUILT("FrameManager::SetGameState"); }
void FrameManager::LangChange() { NOT_BUILT("FrameManager::LangChange"); }

AlertFrame* AlertFrame::Instance() {
    static AlertFrame frame;
    return &frame;
}
void AlertFrame::Show(E_AlertType kind, const std::vector<int>&, FormBase*, const std::string&) {
    show(kind, true);
}
void AlertFrame::show(E_AlertType kind, bool) {
    NOT_BUILT("AlertFrame::Show");
    m_kind = kind;
    m_bShow = true;
}
void AlertFrame::SetTip(const std::string&) {}
void AlertFrame::SetBtnLabel(const std::string&) {}
void AlertFrame::SetGrayBtn(bool) {}

ExitFrame* ExitFrame::Instance() {
    static ExitFrame frame;
    return &frame;
}
void ExitFrame::Show(E_ExitFrameType kind, const std::vector<long long>&, FormBase*) {
    NOT_BUILT("ExitFrame::Show");
    m_kind = kind;
}

MsgInfoFrame* MsgInfoFrame::Instance() {
    static MsgInfoFrame frame;
    return &frame;
}
void MsgInfoFrame::ShowMsg(const std::string&) { NOT_BUILT("MsgInfoFrame::ShowMsg"); }
void MsgInfoFrame::ShowMsgWithTextID(uint32_t) { NOT_BUILT("MsgInfoFrame::ShowMsgWithTextID"); }
void MsgInfoFrame::ShowBulletin(const std::string&, int, int) { NOT_BUILT("MsgInfoFrame::ShowBulletin"); }
void MsgInfoFrame::ReFlashBulletin() { NOT_BUILT("MsgInfoFrame::ReFlashBulletin"); }
