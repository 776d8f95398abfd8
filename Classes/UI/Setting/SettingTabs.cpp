// Part of `SettingFrame`: the pages that replace its main one.
#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"
#include "Classes/Widgets/D_EditBox.h"
#include "Classes/Widgets/D_Label.h"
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

}  // namespace

void SettingFrame::initTabs() {
    act("BackImg", [this] { SetFrameTab(SettingMain); });
    act("FeedBackCanvs.SendCanvs", [this] { sendFeedback(); });
    find(m_feedback, "FeedBackCanvs.ContentEdit");
    struct Item {
        const char* name;
        AccountKind kind;
    };
    for (Item item : {Item{"1", Guest}, {"2", Google}, {"3", Google}}) {
        D_Control* button = nullptr;
        find(button, std::string("AccountBindCanvas.ItemCanvas") + item.name + ".ImgBtn");
        button->setTag(item.kind);
        onClick(button, &SettingFrame::_accountClick);
    }
}

void SettingFrame::labelTabs() {
    struct Caption {
        const char* path;
        uint32_t text;
    };
    for (Caption caption : {Caption{"FeedBackCanvs.SendCanvs.Label", TextSend},
                            {"FeedBackCanvs.TipLabel", TextSayWhatHappened},
                            {"FeedBackCanvs.TxtLabel", TextOnYourMind},
                            {"FeedBackCanvs.TipLabel_2", TextWeReadEverything},
                            {"FeedBackCanvs.TipLabel_3", TextCantAnswerAll},
                            {"AccountBindCanvas.ItemCanvas1.LabelName", TextGuest},
                            {"AccountBindCanvas.ItemCanvas2.LabelName", TextGoogle},
                            {"AccountBindCanvas.ItemCanvas3.LabelName", TextGoogle}})
        label(caption.path, caption.text);

    D_ListBox* help = nullptr;
    find(help, "HelpCanvs.LangListBox");
    help->RemoveAll();
    for (const T_HelpInfo& entry : homeTables().GetHelpInfos()) {
        D_Canvas* row = help->Append();
        if (!row) return;
        row->Find<D_Label>("TitleLabel")->SetTextId(uint32_t(entry.NameID));
        row->Find<D_Label>("ContentLabel")->SetTextId(uint32_t(entry.TextID));
    }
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
    const std::string accounts = "AccountBindCanvas.", &mail = AuthManager::Instance()->googleMail;
    show(accounts + "ItemCanvas1", m_tab == SettingChange);
    show(accounts + "ItemCanvas2", m_tab == SettingChange);
    show(accounts + "ItemCanvas3", m_tab == SettingBind);
    show(accounts + "GMailCanvs", m_tab == SettingChange && !mail.empty());
    D_Label* name = nullptr;
    find(name, accounts + "GMailCanvs.Label");
    name->SetText(mail);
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
