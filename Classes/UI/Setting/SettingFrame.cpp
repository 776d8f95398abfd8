#include "Classes/UI/Setting/SettingFrame.h"

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Activity/CashRewards.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/Start.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/BuildSettings.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Helpers.h"
#include "Classes/Platform/base/Languages.h"
#include "Classes/Platform/base/LocalFile.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Login/StartParts.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"

namespace {

enum : uint32_t {
    TextCopyright = 11,
    TextMail = 12,
    TextEmail = 1705,
    TextGames = 1830,
    TextLowOff = 31638,
    TextLowOn = 31659,
    TextMyAccount = 34063,
    TextPurchases = 34064,
    TextGame = 34065,
    TextOther = 34066,
    TextPlayerID = 34073,
    TextForum = 34074,
    TextOn = 34076,
    TextTerms = 34080,
    TextBugReport = 34081,
    TextPrivacy = 34082,
    TextOff = 34088,
    TextPush = 34093,
    TextBind = 34096,
    TextChange = 34098,
    TextBound = 34100,
    TextFriends = 34106,
    TextLogOut = 37061,
    TextAccountHelp = 37278,
    TextTermsOfPartner = 37279,
    TextBugReportOfPartner = 37280,
    TextFans = 990401,
    TextPhotos = 990402
};

// The labels of the window, with their texts in the normal edition and in the partner's.
struct Caption {
    const char* path;
    uint32_t text, partner = text;
};
constexpr Caption captions[] = {
    {"MainCanvas.CanvasEmailMenu.Canvas_1.Label", TextMyAccount},
    {"MainCanvas.CanvasEmailMenu.Canvas_2.Label", TextPurchases},
    {"MainCanvas.CanvasEmailMenu.Canvas_3.Label", TextGame},
    {"MainCanvas.CanvasEmailMenu.Canvas_4.Label", TextOther},
    {"MainCanvas.MidCanvs.ForumCanvs.Label", TextForum},
    {"MainCanvas.LiveSupportCanvs.Label", Texts::Support},
    {"MainCanvas.TermsServiceCanvs.Label", TextTerms, TextTermsOfPartner},
    {"MainCanvas.PrivacyPalicyCanvs.Label", TextPrivacy, TextForum},
    {"MainCanvas.SubMitBugCanvs.Label", TextBugReport, TextBugReportOfPartner},
    {"MainCanvas.VelmoraInfoLabel", TextAccountHelp},
    {"MainCanvas.VekCanvs.LogoutCanvs.Label", TextLogOut},
    {"MainCanvas.VekCanvs.ChangeCanvs.Label", TextChange},
    {"MainCanvas.VekCanvs.VekLabel", TextPlayerID},
    {"MainCanvas.EmailCanvs.Label", TextEmail},
    {"MainCanvas.FBFansCanvs.Label", TextFans},
    {"MainCanvas.InstagrameCanvs.Label", TextPhotos},
    {"MainCanvas.LumoxaCanvs.Label", TextGames},
    {"MainCanvas.VKCanvs.Label", TextFriends},
};

// The optional buttons are placed side by side. The first one is at `FirstButton`.
constexpr float FirstButton = 632, ButtonStep = 158;

// Product ids of editions that have their own forum or accounts.
constexpr uint32_t edition(uint64_t product) { return uint32_t(product); }
constexpr uint32_t BoardEditions[] = {edition(7305521108), edition(7305591108)};
constexpr uint32_t OwnAccountEdition = edition(7305541108);
constexpr uint32_t ForumEditions[] = {OwnAccountEdition, edition(7305561108)};

bool isOneOf(std::span<const uint32_t> editions) {
    return std::find(editions.begin(), editions.end(), g_GameID) != editions.end();
}

void openInside(const std::string& address) { PlatformImpl::getInstance()->OpenGrowserSkip(address); }
void openOutside(const std::string& address) { PlatformImpl::getInstance()->BrowserToJump(address); }
bool hasOwnAccounts() { return isSimplifiedChinese() && g_GameID == OwnAccountEdition; }

void openForum() {
    if (isSimplifiedChinese()) {
        if (isOneOf(BoardEditions))
            PlatformImpl::getInstance()->ShowBBS();
        else if (!isOneOf(ForumEditions))
            return;
    }
    // The player's access key signs him in at the forum.
    const std::string key = AuthManager::UrlEncode(AuthManager::Instance()->GetAccessKey());
    openOutside(UrlAddQueryParam(clientConfig().forum, "signed_key", key));
}

}  // namespace

// --- Opening

bool SettingFrame::closeLists() {
    m_languages->setVisible(false);
    const bool menuWasOpen = m_emailMenu->isVisible();
    m_emailMenu->setVisible(false);
    return menuWasOpen;
}

void SettingFrame::act(const std::string& path, std::function<void()> action) {
    onClick(path, [this, action = std::move(action)] { _clickEvt(action); });
}

void SettingFrame::_clickEvt(const std::function<void()>& action) {
    closeLists();
    action();
}

void SettingFrame::label(const std::string& path, uint32_t textId) {
    D_Label* control = nullptr;
    find(control, path);
    control->SetTextId(textId);
}

void SettingFrame::_initUI() {
    FormBase::_initUI();
    find(m_main, "MainCanvas");
    m_main->SetZoomEnable(false);
    find(m_languages, "MainCanvas.LanListCanvs");
    find(m_emailMenu, "MainCanvas.CanvasEmailMenu");
    auto findSwitch = [this](Switch& control, const std::string& path, const char* label, const char* image) {
        find(control.label, path + "." + label);
        find(control.image, path + "." + image);
    };
    findSwitch(m_music, "MainCanvas.MusicCanvs.BtnCanvs", "TxtLabel", "ImgBkg");
    findSwitch(m_sound, "MainCanvas.SoundCanvs.BtnCanvs", "TxtLabel", "ImgBkg");
    findSwitch(m_push, "MainCanvas.GCMCanvs", "Label", "Img");
    findSwitch(m_bind, "MainCanvas.VekCanvs.BindCanvs", "Label", "Img");
    find(m_pushButton, "MainCanvas.GCMCanvs");
    find(m_bindButton, "MainCanvas.VekCanvs.BindCanvs");
    find(m_lowGraphics, "MainCanvas.MidCanvs.LowCanvs.Label");
    find(m_userId, "MainCanvas.VekCanvs.IdLabel");
    find(m_language, "MainCanvas.MidCanvs.LangCanvs.LangLabel");

    initButtons();
    initTabs();

    const std::string main = "MainCanvas.";
    const bool partner = IsVelmoraVersion();
    for (const char* name : {"GCMCanvs", "VekCanvs.LogoutCanvs", "VelmoraInfoLabel", "EmailCanvs"})
        show(main + name, partner);
    for (const char* name : {"VekCanvs.VekLabel", "VekCanvs.IdLabel"}) show(main + name, !partner);
}

void SettingFrame::initButtons() {
    const auto main = [this](const char* path, std::function<void()> action) {
        act(std::string("MainCanvas.") + path, std::move(action));
    };
    act("MainCanvas", [] {});
    main("MusicCanvs.BtnCanvs", [this] { music(); });
    main("SoundCanvs.BtnCanvs", [this] { sound(); });
    main("MidCanvs.LangCanvs", [this] {
        listLanguages(this, m_languages, [this] { Close(); });
        m_languages->setVisible(true);
    });
    main("MidCanvs.LowCanvs", [this] { lowGraphics(); });
    main("GCMCanvs", [this] { push(); });
    initPages();

    main("VekCanvs.BindCanvs", [this] {
        if (hasOwnAccounts())
            PlatformImpl::getInstance()->BindAccount();
        else
            SetFrameTab(SettingBind);
    });
    main("VekCanvs.ChangeCanvs", [this] {
        if (hasOwnAccounts())
            PlatformImpl::getInstance()->SwitchAccount();
        else
            SetFrameTab(SettingChange);
    });
    main("VekCanvs.LogoutCanvs", [] {
        g_ReConnectNum = 0;
        PartnerLogout();
    });
}

// Connects the buttons that open web pages and other windows.
void SettingFrame::initPages() {
    const auto main = [this](const char* path, std::function<void()> action) {
        act(std::string("MainCanvas.") + path, std::move(action));
    };
    main("MidCanvs.ForumCanvs", openForum);
    main("LiveSupportCanvs", openSupport);
    main("TermsServiceCanvs",
         [] { openInside(IsVelmoraVersion() ? buildText("partnerHome") : clientConfig().terms); });
    main("PrivacyPalicyCanvs",
         [] { openInside(IsVelmoraVersion() ? buildText("partnerForum") : clientConfig().privacy); });
    main("SubMitBugCanvs", [this] {
        if (IsVelmoraVersion())
            SetFrameTab(SettingFeedback);
        else
            openInside(clientConfig().submitBug);
    });
    main("FBFansCanvs", [] { openOutside(clientConfig().facebook); });
    main("InstagrameCanvs", [] {
        openOutside(clientConfig().instagram);
        cashRewards->CompletedCashReward(CashRewards::FollowPictures);
    });
    main("LumoxaCanvs", [this] {
        PlatformImpl::getInstance()->OpenLumoxa();
        SetLumoxaRound(false);
    });
    main("VKCanvs.ImgLogo", [] { Screens::show("VKAlertFrame"); });

    onClick("MainCanvas.EmailCanvs", [this] {
        const bool menuWasOpen = closeLists();
        if (IsVelmoraVersion())
            openInside(buildText("partnerContract"));
        else
            m_emailMenu->setVisible(!menuWasOpen);
    });
    for (int i = 1; i <= 4; ++i)
        act("MainCanvas.CanvasEmailMenu.Canvas_" + std::to_string(i),
            [] { openOutside(clientConfig().liveChat); });
}

void SettingFrame::_setText() {
    FormBase::_setText();
    for (const Caption& caption : captions)
        label(caption.path, IsVelmoraVersion() ? caption.partner : caption.text);
    label("MainCanvas.InfoCanvs.CopyRight", TextCopyright);
    labelTabs();
    const T_LangInfo* language = textTables().GetLangInfo(g_Lang);
    m_language->SetText(language ? language->Name : "");
    show("MainCanvas.MidCanvs.LangCanvs.Img", false);
    show("MainCanvas.MidCanvs.LangCanvs.ImgBk", false);
}

void SettingFrame::_initData() {
    const ClientConfig& config = clientConfig();
    const bool partner = IsVelmoraVersion(), store = g_bAmazonLanguage;
    D_Label *version = nullptr, *mail = nullptr;
    find(version, "MainCanvas.InfoCanvs.Version");
    find(mail, "MainCanvas.InfoCanvs.Mail");
    version->SetText(versionLine());
    mail->SetText(config.gmMail.empty() ? GetTextInfo(TextMail) : config.gmMail);

    const std::string main = "MainCanvas.";
    show(main + "MidCanvs.ForumCanvs", !partner && !config.forum.empty());
    show(main + "MidCanvs.LowCanvs", !store);
    show(main + "LiveSupportCanvs",
         !partner && (store ? g_Lang != Language::French
                            : g_Lang == Language::English || g_Lang == Language::Persian));
    for (const char* button : {"VekCanvs.BindCanvs", "VekCanvs.ChangeCanvs"})
        show(main + button, !partner && !store && !isSimplifiedChinese());
    show(main + "LumoxaCanvs.ImgRound", m_lumoxaRound);
    // The language can be chosen here only in a store's edition.
    D_Control* languages = nullptr;
    find(languages, main + "MidCanvs.LangCanvs");
    languages->SetTouchEnable(store && textTables().languages().size() > 1);
    placeOptionalButtons();

    drawSwitch(m_music, AudioManager::Instance()->playsMusic());
    drawSwitch(m_sound, AudioManager::Instance()->playsEffects());
    drawPush();
    drawLowGraphics();
    UnDisplayBindCanvs();
    m_userId->SetText(std::to_string(GetMainPlayer()->GetUserId()));
    m_emailMenu->setVisible(false);
    m_languages->setVisible(false);
    SetFrameTab(SettingMain);
}

void SettingFrame::placeOptionalButtons() {
    struct Button {
        const char* name;
        bool shown;
    };
    float x = FirstButton;
    for (Button button : {Button{"FBFansCanvs", !clientConfig().facebook.empty()},
                          {"InstagrameCanvs", IsInstagrameOpen()},
                          {"LumoxaCanvs", g_Lang == Language::Chinese},
                          {"VKCanvs", g_Lang == Language::Russian}}) {
        D_Control* control = nullptr;
        find(control, std::string("MainCanvas.") + button.name);
        control->setVisible(button.shown);
        if (!button.shown) continue;
        placeFromStart(control, x);
        x -= ButtonStep;
    }
}

// --- Switches

void SettingFrame::drawSwitch(const Switch& control, bool on) {
    control.label->SetTextId(on ? TextOn : TextOff);
    control.image->SetGray(!on);
}

void SettingFrame::music() {
    AudioManager* audio = AudioManager::Instance();
    audio->SetPlayBackgroundAudio(!audio->playsMusic(), true);
    drawSwitch(m_music, audio->playsMusic());
}

void SettingFrame::sound() {
    AudioManager* audio = AudioManager::Instance();
    audio->SetPlayEffectAudion(!audio->playsEffects(), true);
    drawSwitch(m_sound, audio->playsEffects());
}

void SettingFrame::drawLowGraphics() { m_lowGraphics->SetTextId(g_bLowConfig ? TextLowOn : TextLowOff); }

void SettingFrame::lowGraphics() {
    g_bLowConfig = !g_bLowConfig;
    drawLowGraphics();
    g_ReConnectNum = 0;
    SaveLocalFile();
    // Logs in again, so that everything is loaded with the new setting.
    LoginAgain();
}

void SettingFrame::drawPush() {
    if (IsVelmoraVersion()) return m_push.label->SetTextId(Texts::Help);
    const bool registered = PlatformImpl::getInstance()->IsRegisterGCM();
    m_push.label->SetTextId(TextPush);
    m_push.image->SetGray(!registered);
    m_pushButton->setTag(registered);
}

void SettingFrame::push() {
    if (IsVelmoraVersion()) return SetFrameTab(SettingHelp);
    PlatformImpl* platform = PlatformImpl::getInstance();
    const bool registers = !m_pushButton->getTag();
    const int64_t user = GetMainPlayer()->GetUserId();
    if (!registers)
        platform->UnRegisterGCM();
    else if (isSimplifiedChinese())
        platform->RegGeTui(user);
    else
        platform->RegisterGCM(user);
    m_push.image->SetGray(!registers);
    m_pushButton->setTag(registers);
}

// --- Account

void SettingFrame::UnDisplayBindCanvs() {
    if (!m_bindButton) return;
    const bool bound = AuthManager::Instance()->isBound;
    m_bind.image->SetGray(bound);
    m_bind.label->SetTextId(bound ? TextBound : TextBind);
    m_bindButton->SetTouchEnable(!bound);
}

void SettingFrame::SetLumoxaRound(bool shown) {
    m_lumoxaRound = shown;
    if (GameFrame* city = GameFrame::Instance()) city->SetLumoxaRound(shown);
    if (IsShow()) show("MainCanvas.LumoxaCanvs.ImgRound", shown);
}
