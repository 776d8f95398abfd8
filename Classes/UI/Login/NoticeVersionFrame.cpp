#include "Classes/UI/Login/NoticeVersionFrame.h"

#include <string>

#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/Widgets/D_Label.h"

namespace {
enum : uint32_t { TextAccept = 218, TextChanged = 558, TextNew = 559, TextTitle = 563, TextLink = 34080 };
}  // namespace

void NoticeVersionFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_title, "CanvasInfo.TitleLabel");
    find(m_notice, "CanvasInfo.CanvasMain.LabelContent");
    find(m_linkLabel, "CanvasInfo.CanvasMain.GoCanvas.Label");
    find(m_underline, "CanvasInfo.CanvasMain.GoCanvas.Img");
    find(m_acceptLabel, "CanvasInfo.CanvasMain.SubMitCanvas.Label");
    onClick("CanvasInfo.CanvasMain.GoCanvas", &NoticeVersionFrame::_linkClick);
    onClick("CanvasInfo.CanvasMain.SubMitCanvas", &NoticeVersionFrame::_acceptClick);
}

void NoticeVersionFrame::_setText() {
    BaseFrame::_setText();
    m_title->SetTextId(TextTitle);
    m_acceptLabel->SetTextId(TextAccept);
    constexpr bool atOnce = true;  // the label's width is needed below
    m_linkLabel->SetTextId(TextLink, atOnce);
    // Makes the line under the link as long as the link's text.
    const float line = m_underline->getContentSize().width;
    if (line > 0) m_underline->setScaleX(m_linkLabel->getFontContentSize().width / line);
}

void NoticeVersionFrame::_initData() {
    constexpr uint8_t agreementChanged = 1;
    const bool isChanged = GetMainPlayer()->noticeVersion == agreementChanged;
    m_notice->SetTextId(isChanged ? TextChanged : TextNew);
}

void NoticeVersionFrame::_acceptClick(D_Control*) {
    Close();
    RequestNoticeVersion();  // tells the server that the player has accepted
    GetMainPlayer()->noticeVersion = 0;
    playerNotices->CheckNotify();
}

void NoticeVersionFrame::_linkClick(D_Control*) {
    std::string page = buildText("makerSite") + "/about/agreement.php";
    if (g_Lang == Language::Chinese) page += "?lang=tw";
    if (g_Lang == Language::Japanese) page += "?lang=jp";
    PlatformImpl::getInstance()->OpenGrowserSkip(page);
}
