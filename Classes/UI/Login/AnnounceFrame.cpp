#include "Classes/UI/Login/AnnounceFrame.h"

#include <algorithm>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Update/AssetsManagerEx.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t {
    TextUpdate = 9,
    TextReconnect = 19,
    TextLater = 20,
    TextForum = 34074,
    TextLampMaintenance = 34103,
    TextNotice = 36009
};

constexpr int AboveOtherScreens = 10;

// The texts of the title and of the buttons: a single one, or two. A button without a text is hidden.
struct Caption {
    uint32_t title = 0, only = 0, left = 0, right = 0;
};
constexpr Caption captionOf(E_AnnounceType type) {
    switch (type) {
        case AnnounceNone: return {};
        case AnnounceMaintenance:
            return {.title = TextLampMaintenance, .left = TextForum, .right = TextReconnect};
        case AnnounceUpdate: return {.title = Texts::OneMoment, .left = TextUpdate, .right = TextLater};
        case AnnounceMustUpdate: return {.title = Texts::OneMoment, .only = TextUpdate};
        case AnnounceBulletin: return {.title = TextNotice, .only = Texts::GotIt};
        case AnnounceUntitled: return {.only = Texts::GotIt};
    }
    return {};
}

void labelButton(D_Control* button, D_Label* label, uint32_t text) {
    button->setVisible(text != 0);
    if (text) label->SetTextId(text);
}

}  // namespace

void AnnounceFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(AboveOtherScreens);
    find(m_pBkgCanvas, "CanvasBkg");
    find(m_pFuncBtn, "FrameCanvs.FuncBtn");
    find(m_pFuncLabel, "FrameCanvs.FuncBtn.TxtLabel");
    find(m_pFuncBtn2, "FrameCanvs.FuncBtn_2");
    find(m_pFuncLabel2, "FrameCanvs.FuncBtn_2.TxtLabel");
    find(m_pFuncBtn3, "FrameCanvs.FuncBtn_3");
    find(m_pFuncLabel3, "FrameCanvs.FuncBtn_3.TxtLabel");
    find(m_pFuncBkg3, "FrameCanvs.FuncBtn_3.ImgBkg");
    find(m_pTitleLabel, "FrameCanvs.TitleLabel");
    for (D_Control* control : {static_cast<D_Control*>(m_pBkgCanvas), m_pFuncBtn, m_pFuncBtn2, m_pFuncBtn3})
        onClick(control, &AnnounceFrame::_clickEvt, Silent);

    // The text's canvas takes touches, so that the buttons of other screens don't get them.
    D_Canvas* main = nullptr;
    find(main, "FrameCanvs.CanvasMain");
    main->SetTouchEnable(true);
    main->SetZoomEnable(false);
    for (const char* shade : {"blackBg", "blackBg1", "blackBg2", "blackBg3"})
        if (D_Control* control = optional(std::string("FrameBkgCanvs.") + shade))
            control->SetClipToAncestors(false);

    find(m_list, "FrameCanvs.CanvasMain.TextListBox");
    D_Canvas* item = m_list->Append();
    m_pAnnounceLabel = item ? item->Find<D_Label>("TxtLabel") : nullptr;
}

void AnnounceFrame::SetAnnounce(const std::string& text) {
    m_text = text;
    if (IsShow()) fitText();
}

void AnnounceFrame::Show(E_AnnounceType type) {
    m_eType = type;
    BaseFrame::Show();
}

void AnnounceFrame::_initData() {
    m_pFuncBkg3->SetGray(m_eType == AnnounceUpdate);  // the button that postpones the update
    // During maintenance the main button tries again, and the quiet one opens the forum.
    get("FrameCanvs.FuncBtn_2.ImgBkg")
        ->SetBackground(ImgFile,
                        m_eType == AnnounceMaintenance ? "ui/base/button_quiet.png" : "ui/base/button.png");
    const Caption caption = captionOf(m_eType);
    m_pTitleLabel->SetText(caption.title ? GetTextInfo(caption.title) : "");
    labelButton(m_pFuncBtn, m_pFuncLabel, caption.only);
    labelButton(m_pFuncBtn2, m_pFuncLabel2, caption.left);
    labelButton(m_pFuncBtn3, m_pFuncLabel3, caption.right);
    fitText();
}

// Makes the list's only row as high as its text, so that a long text can be scrolled, but not a short one.
void AnnounceFrame::fitText() {
    if (!m_pAnnounceLabel) return;
    constexpr bool atOnce = true;  // the label's height is needed below
    const engine::Size view = m_list->getContentSize();
    m_pAnnounceLabel->SetText(m_text, atOnce);
    const float height = std::max(m_pAnnounceLabel->getFontContentSize().height, view.height);
    m_list->SetViewSize({view.width, height});
    m_list->Build(1);  // replaces the row, and its label
    m_pAnnounceLabel = m_list->Data(0)->Find<D_Label>("TxtLabel");
    m_pAnnounceLabel->setContentSize({view.width, height});
    m_pAnnounceLabel->SetText(m_text, atOnce);
}

void AnnounceFrame::_clickEvt(D_Control* control) {
    if (control == m_pBkgCanvas) return;
    Close();
    if (act(control)) playerNotices->CheckNotify();
}

bool AnnounceFrame::act(const D_Control* button) {
    GameLogic* game = GameLogic::Instance();
    const ClientConfig& config = clientConfig();
    const bool isLeft = button == m_pFuncBtn2;  // the left one of two buttons
    constexpr bool skipVersionCheck = true;
    switch (m_eType) {
        case AnnounceMaintenance:
            if (isLeft) {
                PlatformImpl::getInstance()->BrowserToJump(config.forumVk.empty() ? config.forum
                                                                                  : config.forumVk);
                game->Exit();
            } else {
                game->SetConSrvStep(ConnectNone, GameLogic::ForgetServers);
                game->ConnectLoginSrv();
            }
            break;
        case AnnounceUpdate:
            if (isLeft) {
                openUpdate();
                break;
            }
            // The player postpones the new version of the game, but gets new resources.
            if (g_nResVersion > Version_StrToInt(AssetsManagerEx::getVersion())) {
                game->SetGameState(StateUpdate);
                return false;
            }
            game->SetConSrvStep(ConnectNone);
            game->ConnectLoginSrv(skipVersionCheck);
            break;
        case AnnounceMustUpdate: openUpdate(); break;
        case AnnounceBulletin: StepManager::Instance()->checkStep(); break;
        case AnnounceUntitled:
        case AnnounceNone: break;
    }
    return true;
}

void AnnounceFrame::openUpdate() {
    const std::string& address = GameLogic::Instance()->serverConfig().updateUrl;
    PlatformImpl* platform = PlatformImpl::getInstance();
    if (isSimplifiedChinese())
        platform->BrowserToJump(address);
    else
        platform->BrowerToMarket(address);
    GameLogic::Instance()->Exit();
}
