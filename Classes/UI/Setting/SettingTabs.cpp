// Part of `SettingFrame`: the pages that replace its main one.
#include <cstring>
#include <string>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Utf8.h"

namespace {

enum : uint32_t {
    TextFeedbackSent = 31350,
    TextLink = 34096,
    TextChange = 34098,
    TextGuest = 34110,
    TextGoogle = 36521,
    TextTellUs = 37326,
    TextOnYourMind = 37327,
    TextSend = 37328,
    TextSayWhatHappened = 37329,
    TextWeReadEverything = 37330,
    TextCantAnswerAll = 37331
};

uint32_t titleOf(E_SettingFrameTab tab) {
    switch (tab) {
        case SettingMain: return Texts::Settings;
        case SettingBind: return TextLink;
        case SettingChange: return TextChange;
        case SettingFeedback: return TextTellUs;
        case SettingHelp: return Texts::Help;
    }
    return Texts::Settings;
}

enum AccountKind { Guest = 0, Google = 1 };  // tags of the buttons

// The rows of accounts: two to which the player can change, and one to which he can link his town.
const std::string ChangeToGuest = "AccountBindCanvas.ItemCanvas1",
                  ChangeToGoogle = "AccountBindCanvas.ItemCanvas2",
                  LinkToGoogle = "AccountBindCanvas.ItemCanvas3";

}  // namespace

void SettingFrame::initTabs() {
    act("BackImg", [this] { SetFrameTab(SettingMain); });
    act("FeedBackCanvs.SendCanvs", [this] { sendFeedback(); });
    find(m_feedback, "FeedBackCanvs.ContentEdit");
    const auto initAccount = [this](const std::string& row, AccountKind kind) {
        D_Control* button = get(row + ".ImgBtn");
        button->setTag(kind);
        onClick(button, &SettingFrame::_accountClick);
    };
    initAccount(ChangeToGuest, Guest);
    initAccount(ChangeToGoogle, Google);
    initAccount(LinkToGoogle, Google);
}

void SettingFrame::labelTabs() {
    setText("FeedBackCanvs.SendCanvs.Label", TextSend);
    setText("FeedBackCanvs.TipLabel", TextSayWhatHappened);
    setText("FeedBackCanvs.TxtLabel", TextOnYourMind);
    setText("FeedBackCanvs.TipLabel_2", TextWeReadEverything);
    setText("FeedBackCanvs.TipLabel_3", TextCantAnswerAll);
    setText(ChangeToGuest + ".LabelName", TextGuest);
    for (const std::string& row : {ChangeToGoogle, LinkToGoogle}) setText(row + ".LabelName", TextGoogle);

    auto* help = get<D_ListBox>("HelpCanvs.LangListBox");
    help->RemoveAll();
    for (const T_HelpInfo& entry : homeTables().GetHelpInfos()) {
        D_Canvas* row = help->Append();
        row->SetText("TitleLabel", uint32_t(entry.NameID));
        row->SetText("ContentLabel", uint32_t(entry.TextID));
    }
}

void SettingFrame::ShowFor(const ScreenTarget& target) {
    Show();
    SetFrameTab(E_SettingFrameTab(target.tab));
}

void SettingFrame::SetFrameTab(E_SettingFrameTab tab) {
    if (!m_main) return;
    m_tab = tab;
    SetTitle(GetTextInfo(titleOf(tab)));
    m_main->setVisible(tab == SettingMain);
    show("BackImg", tab != SettingMain);
    show("AccountBindCanvas", tab == SettingBind || tab == SettingChange);
    show("FeedBackCanvs", tab == SettingFeedback);
    show("HelpCanvs", tab == SettingHelp);
    showAccounts();
}

void SettingFrame::showAccounts() {
    const std::string& mail = AuthManager::Instance()->googleMail;
    show(ChangeToGuest, m_tab == SettingChange);
    show(ChangeToGoogle, m_tab == SettingChange);
    show(LinkToGoogle, m_tab == SettingBind);
    show("AccountBindCanvas.GMailCanvs", m_tab == SettingChange && !mail.empty());
    setText("AccountBindCanvas.GMailCanvs.Label", mail);
}

void SettingFrame::_accountClick(D_Control* button) {
    if (button->getTag() == Google)
        PlatformImpl::getInstance()->GMailAccount();
    else
        AlertFrame::Instance()->Show(AlertPlayAsGuest, {}, this);
}

void SettingFrame::DoAccountBind(const std::string& account, const std::string& token) {
    if (!IsShow() || account.empty() || token.empty()) return;
    if (m_tab == SettingBind) AuthManager::Instance()->BindGMailAccount(account, token);
    if (m_tab == SettingChange) AuthManager::Instance()->ChangeAccountByGMail(account, token);
}

void SettingFrame::sendFeedback() {
    const std::string text = m_feedback->GetText();
    if (text.empty()) return;
    auto m = request<MSG_REQUEST_FEEDBACK>();
    m.userId = ownId();
    // The text may fill the whole field; then it has no closing zero.
    const std::string_view kept = engine::cutText(text, sizeof m.text);
    std::memcpy(m.text, kept.data(), kept.size());
    send(m);
    m_feedback->SetText("");
    say(TextFeedbackSent);
}
