#include "Classes/UI/Setting/SettingFrame.h"

#include <algorithm>
#include <span>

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
    TextLink = 34096,
    TextChange = 34098,
    TextLinked = 34100,
    TextFriends = 34106,
    TextLogOut = 37061,
    TextAccountHelp = 37278,
    TextTermsOfPartner = 37279,
    TextBugReportOfPartner = 37280,
    TextFans = 990401,
    TextPhotos = 990402
};

// The labels in "MainCanvas", with their texts in the normal edition and in the partner's.
struct Caption {
    const char* path;
    uint32_t text, partner = text;
};
constexpr Caption captions[] = {
    {"InfoCanvs.CopyRight", TextCopyright},
    {"CanvasEmailMenu.Canvas_1.Label", TextMyAccount},
    {"CanvasEmailMenu.Canvas_2.Label", TextPurchases},
    {"CanvasEmailMenu.Canvas_3.Label", TextGame},
    {"CanvasEmailMenu.Canvas_4.Label", TextOther},
    {"MidCanvs.ForumCanvs.Label", TextForum},
    {"LiveSupportCanvs.Label", Texts::Support},
    {"TermsServiceCanvs.Label", TextTerms, TextTermsOfPartner},
    {"PrivacyPalicyCanvs.Label", TextPrivacy, TextForum},
    {"SubMitBugCanvs.Label", TextBugReport, TextBugReportOfPartner},
    {"VelmoraInfoLabel", TextAccountHelp},
    {"VekCanvs.LogoutCanvs.Label", TextLogOut},
    {"VekCanvs.ChangeCanvs.Label", TextChange},
    {"VekCanvs.VekLabel", TextPlayerID},
    {"EmailCanvs.Label", TextEmail},
    {"FBFansCanvs.Label", TextFans},
    {"InstagrameCanvs.Label", TextPhotos},
    {"LumoxaCanvs.Label", TextGames},
    {"VKCanvs.Label", TextFriends},
};

const std::string Main = "MainCanvas.";

constexpr bool Save = true;  // the switches for music and effects are stored for the next start

// The optional buttons are placed side by side. The first one is at `FirstButton`, each other one before it.
constexpr float FirstButton = 632, ButtonStep = 158;

// Product ids of editions that have their own forum or accounts. `g_GameID` has the lower 32 bits of them.
constexpr uint32_t edition(uint64_t product) { return uint32_t(product); }
constexpr uint32_t BoardEditions[] = {edition(7305521108), edition(7305591108)};
constexpr uint32_t OwnAccountEdition = edition(7305541108);
constexpr uint32_t ForumEditions[] = {OwnAccountEdition, edition(7305561108)};

bool isOneOf(std::span<const uint32_t> editions) {
    return std::find(editions.begin(), editions.end(), g_GameID) != editions.end();
}

// `openInside` opens a web page in the game, `openOutside` in the device's browser.
void openInside(const std::string& address) { PlatformImpl::getInstance()->OpenGrowserSkip(address); }
void openOutside(const std::string& address) { PlatformImpl::getInstance()->BrowserToJump(address); }

// Whether the edition's store has accounts of its own, and takes care of linking and changing.
bool hasOwnAccounts() { return isSimplifiedChinese() && g_GameID == OwnAccountEdition; }

void openForum() {
    if (isSimplifiedChinese()) {
        const bool hasBoard = isOneOf(BoardEditions);
        if (!hasBoard && !isOneOf(ForumEditions)) return;
        if (hasBoard) PlatformImpl::getInstance()->ShowBBS();  // the forum opens, too
    }
    // The player's access key signs him in at the forum.
    const std::string key = AuthManager::UrlEncode(AuthManager::Instance()->GetAccessKey());
    openOutside(UrlAddQueryParam(clientConfig().forum, "signed_key", key));
}

// Whether support speaks the player's language.
bool hasSupport() {
    if (IsVelmoraVersion()) return false;
    if (g_bAmazonLanguage) return g_Lang != Language::French;
    return g_Lang == Language::English || g_Lang == Language::Persian;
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

void SettingFrame::_initUI() {
    FormBase::_initUI();
    find(m_main, "MainCanvas");
    m_main->SetZoomEnable(false);
    find(m_languages, Main + "LanListCanvs");
    find(m_emailMenu, Main + "CanvasEmailMenu");
    const auto findSwitch = [this](Switch& control, const char* label, const char* image) {
        find(control.label, Main + label);
        find(control.image, Main + image);
    };
    findSwitch(m_music, "MusicCanvs.BtnCanvs.TxtLabel", "MusicCanvs.BtnCanvs.ImgBkg");
    findSwitch(m_sound, "SoundCanvs.BtnCanvs.TxtLabel", "SoundCanvs.BtnCanvs.ImgBkg");
    findSwitch(m_push, "GCMCanvs.Label", "GCMCanvs.Img");
    findSwitch(m_bind, "VekCanvs.BindCanvs.Label", "VekCanvs.BindCanvs.Img");
    find(m_bindButton, Main + "VekCanvs.BindCanvs");
    find(m_lowGraphics, Main + "MidCanvs.LowCanvs.Label");
    find(m_userId, Main + "VekCanvs.IdLabel");
    find(m_language, Main + "MidCanvs.LangCanvs.LangLabel");

    initButtons();
    initTabs();

    const bool partner = IsVelmoraVersion();
    for (const char* name : {"GCMCanvs", "VekCanvs.LogoutCanvs", "VelmoraInfoLabel", "EmailCanvs"})
        show(Main + name, partner);
    for (const char* name : {"VekCanvs.VekLabel", "VekCanvs.IdLabel"}) show(Main + name, !partner);
}

void SettingFrame::initButtons() {
    act("MainCanvas", [] {});  // a tap beside the buttons only closes lists
    act(Main + "MusicCanvs.BtnCanvs", [this] { toggleMusic(); });
    act(Main + "SoundCanvs.BtnCanvs", [this] { toggleSound(); });
    act(Main + "MidCanvs.LangCanvs", [this] {
        listLanguages(this, m_languages, [this] { Close(); });
        m_languages->setVisible(true);
    });
    act(Main + "MidCanvs.LowCanvs", [this] { toggleLowGraphics(); });
    act(Main + "GCMCanvs", [this] { togglePush(); });
    initPages();

    act(Main + "VekCanvs.BindCanvs", [this] {
        if (hasOwnAccounts())
            PlatformImpl::getInstance()->BindAccount();
        else
            SetFrameTab(SettingBind);
    });
    act(Main + "VekCanvs.ChangeCanvs", [this] {
        if (hasOwnAccounts())
            PlatformImpl::getInstance()->SwitchAccount();
        else
            SetFrameTab(SettingChange);
    });
    act(Main + "VekCanvs.LogoutCanvs", [] {
        g_ReConnectNum = 0;
        PartnerLogout();
    });
}

// Connects the buttons that open web pages and other windows.
void SettingFrame::initPages() {
    act(Main + "MidCanvs.ForumCanvs", openForum);
    act(Main + "LiveSupportCanvs", openSupport);
    act(Main + "TermsServiceCanvs",
        [] { openInside(IsVelmoraVersion() ? buildText("partnerHome") : clientConfig().terms); });
    act(Main + "PrivacyPalicyCanvs",
        [] { openInside(IsVelmoraVersion() ? buildText("partnerForum") : clientConfig().privacy); });
    act(Main + "SubMitBugCanvs", [this] {
        if (IsVelmoraVersion())
            SetFrameTab(SettingFeedback);
        else
            openInside(clientConfig().submitBug);
    });
    act(Main + "FBFansCanvs", [] { openOutside(clientConfig().facebook); });
    act(Main + "InstagrameCanvs", [] {
        openOutside(clientConfig().instagram);
        cashRewards->CompletedCashReward(CashRewards::FollowPictures);
    });
    act(Main + "LumoxaCanvs", [this] {
        PlatformImpl::getInstance()->OpenLumoxa();
        SetLumoxaRound(false);
    });
    act(Main + "VKCanvs.ImgLogo", [] { Screens::show("VKAlertFrame"); });

    onClick(Main + "EmailCanvs", [this] {
        const bool menuWasOpen = closeLists();
        if (IsVelmoraVersion())
            openInside(buildText("partnerContract"));
        else
            m_emailMenu->setVisible(!menuWasOpen);
    });
    for (int i = 1; i <= 4; ++i)
        act(Main + "CanvasEmailMenu.Canvas_" + std::to_string(i),
            [] { openOutside(clientConfig().liveChat); });
}

void SettingFrame::_setText() {
    FormBase::_setText();
    for (const Caption& caption : captions)
        setText(Main + caption.path, IsVelmoraVersion() ? caption.partner : caption.text);
    labelTabs();
    const T_LangInfo* language = textTables().GetLangInfo(g_Lang);
    m_language->SetText(language ? language->Name : "");
    show(Main + "MidCanvs.LangCanvs.Img", false);
    show(Main + "MidCanvs.LangCanvs.ImgBk", false);
}

void SettingFrame::_initData() {
    const ClientConfig& config = clientConfig();
    const bool partner = IsVelmoraVersion(), store = g_bAmazonLanguage;
    setText(Main + "InfoCanvs.Version", versionLine());
    setText(Main + "InfoCanvs.Mail", config.gmMail.empty() ? GetTextInfo(TextMail) : config.gmMail);

    show(Main + "MidCanvs.ForumCanvs", !partner && !config.forum.empty());
    show(Main + "MidCanvs.LowCanvs", !store);
    show(Main + "LiveSupportCanvs", hasSupport());
    for (const char* button : {"VekCanvs.BindCanvs", "VekCanvs.ChangeCanvs"})
        show(Main + button, !partner && !store && !isSimplifiedChinese());
    show(Main + "LumoxaCanvs.ImgRound", m_lumoxaRound);
    // The language can be chosen here only in a store's edition.
    get(Main + "MidCanvs.LangCanvs")->SetTouchEnable(store && textTables().languages().size() > 1);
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
        D_Control* control = get(Main + button.name);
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

void SettingFrame::toggleMusic() {
    AudioManager* audio = AudioManager::Instance();
    audio->SetPlayBackgroundAudio(!audio->playsMusic(), Save);
    drawSwitch(m_music, audio->playsMusic());
}

void SettingFrame::toggleSound() {
    AudioManager* audio = AudioManager::Instance();
    audio->SetPlayEffectAudion(!audio->playsEffects(), Save);
    drawSwitch(m_sound, audio->playsEffects());
}

void SettingFrame::drawLowGraphics() { m_lowGraphics->SetTextId(g_bLowConfig ? TextLowOn : TextLowOff); }

void SettingFrame::toggleLowGraphics() {
    g_bLowConfig = !g_bLowConfig;
    drawLowGraphics();
    g_ReConnectNum = 0;
    SaveLocalFile();
    // Logs in again, so that everything is loaded with the new setting.
    LoginAgain();
}

void SettingFrame::drawPush() {
    if (IsVelmoraVersion()) return m_push.label->SetTextId(Texts::Help);
    m_getsPushes = PlatformImpl::getInstance()->IsRegisterGCM();
    m_push.label->SetTextId(TextPush);
    m_push.image->SetGray(!m_getsPushes);
}

void SettingFrame::togglePush() {
    if (IsVelmoraVersion()) return SetFrameTab(SettingHelp);
    PlatformImpl* platform = PlatformImpl::getInstance();
    const int64_t user = GetMainPlayer()->GetUserId();
    m_getsPushes = !m_getsPushes;
    if (!m_getsPushes)
        platform->UnRegisterGCM();
    else if (isSimplifiedChinese())
        platform->RegGeTui(user);
    else
        platform->RegisterGCM(user);
    m_push.image->SetGray(!m_getsPushes);
}

// --- Account

void SettingFrame::UnDisplayBindCanvs() {
    if (!m_bindButton) return;
    const bool bound = AuthManager::Instance()->isBound;
    m_bind.image->SetGray(bound);
    m_bind.label->SetTextId(bound ? TextLinked : TextLink);
    m_bindButton->SetTouchEnable(!bound);
}

void SettingFrame::SetLumoxaRound(bool shown) {
    m_lumoxaRound = shown;
    if (GameFrame* city = GameFrame::Instance()) city->SetLumoxaRound(shown);
    if (IsShow()) show(Main + "LumoxaCanvs.ImgRound", shown);
}
