#include "Classes/UI/Town/GameFrame.h"

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroManual.h"
#include "Classes/Logic/HomeLayout/EditPlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/HouseSkins.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/ReadAhead.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/InfoFrame.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Ranks/RankFrame.h"
#include "Classes/UI/Setting/SettingFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/Town/ClearBars.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr uint8_t LayoutEditorLevel = 6;  // the level of the city centre that the editor needs
enum : uint32_t {
    TextNeedsLamp = 34272,
    TextHelp = 991512,
    TextManual = 990101,
    TextRankings = 990102,
    TextLayout = 990103,
    TextHeroes = 990104,
    TextSkins = 990105,
    TextPets = 990106,
    TextPeak = 990107,
    TextRaid = 990108,
    TextFogRoad = 990109,
    TextGreatGrumble = 990110,
    TextMoor = 990111,
    TextLetters = 990113,
    TextFriends = 34106,
    TextBag = 42387,
    TextTogether = 990112,
    TextClubLife = 990114
};

constexpr std::pair<const char*, uint32_t> captions[] = {
    {"AttackCanvas.TxtLabel", Texts::GoAndAttack},
    {"CanvasShop.ShopCanvs.TxtLabel", Texts::Shop},
    {"CanvasShop.EmailCanvas.TxtLabel", TextLetters},
    {"CanvasShop.RoomCanvas.TxtLabel", TextFriends},
    {"AttackCanvas.BagHouseBtnCanvas.TxtLabel", TextBag},
    {"AttackCanvas.HeroBtnCanvas.TxtLabel", TextHeroes},
    {"HiddenBtnCanvas.HeroManualCanvas.NameLabel", TextManual},
    {"HiddenBtnCanvas.SettingsCanvas.NameLabel", Texts::Settings},
    {"HiddenBtnCanvas.RankCanvas.NameLabel", TextRankings},
    {"HiddenBtnCanvas.AchievementsCanvas.TxtLabel", Texts::Deeds},
    {"HiddenBtnCanvas.EditHomeCanvas.NameLabel", TextLayout},
    {"HiddenBtnCanvas.HelpCanvas.NameLabel", TextHelp},
    {"ShowHeroMoreBtnCanvas.HeroInfoCanvas.NameLabel", TextHeroes},
    {"ShowHeroMoreBtnCanvas.RecruitCanvas.NameLabel", Texts::Recruit},
    {"ShowHeroMoreBtnCanvas.HeroSkinCanvas.NameLabel", TextSkins},
    {"ShowHeroMoreBtnCanvas.PetCanvas.NameLabel", TextPets},
    {"ShowHeroMoreBtnCanvas.SoulArmsCanvas.NameLabel", Texts::Heirlooms},
    {"ShowHeroMoreBtnCanvas.HeroFateCanvas.NameLabel", Texts::FateMap},
    {"ShowHeroMoreBtnCanvas.HeroPeakLevelCanvas.NameLabel", TextPeak},
    {"ShowAttackMoreBtnCanvas.AttackCanvas.NameLabel", TextRaid},
    {"ShowAttackMoreBtnCanvas.DungenCanvas.NameLabel", TextFogRoad},
    {"ShowAttackMoreBtnCanvas.LeagueCanvas.NameLabel", Texts::League},
    {"ShowAttackMoreBtnCanvas.WorldBossCanvas.NameLabel", TextGreatGrumble},
    {"ShowAttackMoreBtnCanvas.UnchartedCanvas.NameLabel", TextMoor},
    {"ShowAttackMoreBtnCanvas.ChampionshipCanvas.NameLabel", Texts::Champions},
    {"ShowAttackMoreBtnCanvas.ConsortiaActivityCanvas.NameLabel", TextClubLife},
    {"ShowAttackMoreBtnCanvas.MultiPveCanvas.NameLabel", TextTogether},
};

// The first page of the manual on which the player can get something, or the page of all heroes.
E_HeroManualFrameSubTab_Main manualPage() {
    if (canExchangeAnyHero()) return ManualAll;
    if (canBuyAnySkin()) return ManualSkins;
    return CanBuyBuildSkin() ? ManualHouseSkins : ManualAll;
}

bool canEditLayout() {
    const Building* city = GetMainPlayer()->GetCityCenter();
    return city && city->GetLvl() >= LayoutEditorLevel;
}

}  // namespace

GameFrame::GameFrame() : PlayerInfoFrame("main.xml") {}

GameFrame* GameFrame::Instance() { return single<GameFrame>(); }

// --- Opening

void GameFrame::act(const std::string& path, Action action) {
    D_Control* control = nullptr;
    find(control, path);
    onClick(control, &GameFrame::_clickEvt);
    m_actions[control] = std::move(action);
}

void GameFrame::open(const std::string& path, const std::string& screen, int tab) {
    act(path, [=, this] {
        UnExpandAll();
        Screens::show(screen, {.tab = tab});
    });
}

void GameFrame::openNamed(const std::string& path, const std::string& screen, int tab) {
    act(path, [=, this] {
        if (!GetMainPlayer()->CheckName()) return;
        UnExpandAll();
        Screens::show(screen, {.tab = tab});
    });
}

void GameFrame::_clickEvt(D_Control* control) {
    const auto found = m_actions.find(control);
    if (found == m_actions.end()) return;
    const Action action = found->second;  // a copy, since the action may replace itself
    action();
}

void GameFrame::_barClickEvt(D_Control* button) { m_bar.click(button->getTag()); }

void GameFrame::_initUI() {
    PlayerInfoFrame::_initUI();
    initPanel();
    initCorners();
    initMenus();
    m_bar.init();
    D_Canvas* root = layout()->GetRoot();
    // Uses the global scheduler, since schedules of the control end when the town closes.
    Scheduler::schedule(bind(root, [root](float seconds) {
        if (root->isEntered()) keepBarsClear(*root, seconds);
    }));
    hideBehindWindows(*root);
}

// The panel at the side, which unfolds.
void GameFrame::initPanel() {
    find(m_panel, "HiddenBtnCanvas");
    find(m_panelToggle, "ShowHiddenBtn");
    m_panelY = m_panel->getPositionY();
    m_panel->setVisible(false);
    act("ShowHiddenBtn", [this] {
        const bool opens = !m_panelOpen;
        deselectBuilding();
        HiddienMoreBtn();
        ShowControl("HiddenBtnCanvas.HeroManualCanvas", GetMainPlayer()->IsBuilt(Houses::CallingBell));
        if (opens)
            showPanel();
        else
            foldPanel();
    });
    act("HiddenBtnCanvas.HeroManualCanvas", [this] {
        UnExpandAll();
        HeroManualFrame::Instance()->Show(manualPage(), nullptr);
    });
    open("HiddenBtnCanvas.SettingsCanvas", "SettingFrame");
    openNamed("HiddenBtnCanvas.RankCanvas", "RankFrame", RankFrame::Power);
    open("HiddenBtnCanvas.AchievementsCanvas", "AchievementFrame");
    open("HiddenBtnCanvas.HelpCanvas", "HelpFrame");
    if (optional("HiddenBtnCanvas.EditHomeCanvas"))
        act("HiddenBtnCanvas.EditHomeCanvas", [] {
            if (canEditLayout())
                GetEditPlayer()->CreateEditMap();
            else
                say(TextNeedsLamp);
        });
}

// Sets what buttons in the corners do.
void GameFrame::initCorners() {
    const auto shop = [this](int tab) {
        return [this, tab] {
            UnExpandAll();
            ShopFrame::Instance()->Show(tab);
        };
    };
    act("CanvasShop.ShopCanvs", shop(ShopOverview));
    open("CanvasShop.EmailCanvas", "EmailFrame");
    openNamed("CanvasShop.RoomCanvas", "InvitationNotifysFrame");
    open("AttackCanvas.BagHouseBtnCanvas", "BagFrame");
    act("PlayerBaseInfo.CashCanvs", shop(ShopSparks));
    act("PlayerBaseInfo.CanvasResInfo.HonorCanvs", [] { InfoFrame::Instance()->Show(InfoHonour, nullptr); });
    get("PlayerBaseInfo.CanvasResInfo.HonorCanvs")->SetTouchEnable(true);
    act("ProtectCanvas.BtnImg", shop(ShopShields));
    act("FarmerCanvs.BtnImg", [this] {
        UnExpandAll();
        PayAlertFrame::Instance()->DoPay(PayCredits, GetMainPlayer()->GetAddQueueCredit(), PayBuilder, {});
    });
    open("ForceCanvs.Image", "NobilityFrame");
    open("ForceCanvs.BkImg", "NobilityFrame");
}

void GameFrame::_setText() {
    PlayerInfoFrame::_setText();
    for (auto [path, text] : captions)
        if (auto* label = optional<D_Label>(path)) label->SetTextId(text);
    // A hidden label with any short text, by which `fit` measures a line.
    if (auto* line = optional<D_Label>("NameLineHeight")) line->SetTextId(Texts::Ok);
    m_bar.setText();
}

// --- Showing and closing

void GameFrame::Show() {
    const bool first = !layout();
    PlayerInfoFrame::Show();
    if (!IsShow()) return;
    SetLumoxaRound(SettingFrame::Instance()->GetLumoxaRound());
    SetShopNum(0);
    ShopFrame::Instance()->RefreshBuildNum();
    SetPlayerName(GetMainPlayer()->GetName());
    for (int type : {BattlePowerChanged, MaxMoneyChanged, MaxCrystalChanged, MoneyChanged, CrystalChanged,
                     CreditChanged, VipChanged, HonorChanged})
        UpdatePlayerInfoData(type, AtOnce);
    UpdateNobilityIcon();
    m_bar.hide(AtOnce);
    if (first) RequestActive();
    ResetControl();
    if (m_hidden && !StepManager::Instance()->IsRunning()) ShowAll();
    ShowControl("ForceCanvs.VelmoraVip", IsVelmoraVersion());
    ShowEditButton(canEditLayout());
    refreshIcons();
    m_protectShown = -1;
    Update(0);
    ShowCompleted();
    startEffects();
    for (const D_Canvas* menu : {m_attackMenu, m_heroMenu}) readAhead(*menu);
}

void GameFrame::ShowFrame() {
    if (IsShow()) return;
    PlayerInfoFrame::ShowFrame();
    if (IsShow()) startEffects();
}

// Starts the effects on icons, and shows the chat at the edge.
void GameFrame::startEffects() {
    m_shine.stop();
    constexpr int crossing = 26;
    m_shine.add(crossing, get("HiddenBtnCanvas.RankCanvas"));
    shineEdgeIcons();
    if (!m_hidden) ChatFrame::Instance()->Show();
}

void GameFrame::Close(bool animated) {
    if (!IsShow()) return;
    if (!m_panelOpen) m_panel->setVisible(false);  // it may still be folding, which ends here
    m_bar.hide(AtOnce);
    m_noticePlays = false;
    for (Effects* effects : {&m_shine, &m_news, &m_award, &m_cheer, &m_boss}) effects->stop();
    m_newsWait = m_awardWaits = m_bossWaits = false;
    Screens::closePanels();
    PlayerInfoFrame::Close(animated);
}

void GameFrame::HideAll() {
    if (!layout()) return;
    for (Node* control : layout()->GetRoot()->children()) control->setVisible(false);
    Screens::closePanels();
    m_hidden = true;
}

void GameFrame::ShowAll() {
    if (!layout()) return;
    for (Node* control : layout()->GetRoot()->children()) control->setVisible(true);
    m_hidden = false;
    HiddienMoreBtn();
    m_panel->setVisible(m_panelOpen);
    refreshToggle();
    for (const char* control : {"ImageAchievementPlay", "CanvasNobilityPlay"}) ShowControl(control, false);
    ShowEditButton(canEditLayout());
    refreshIcons();
    RefreshTipBtn(AtOnce);
    if (IsShow()) ChatFrame::Instance()->Show();
}

void GameFrame::ResetAll() {
    m_completed.clear();
    m_spells.clear();
    m_panelRule = PanelRule::OpensBriefly;
    m_bar.hide(AtOnce);
    refreshIcons();
}

void GameFrame::ShowControl(const std::string& path, bool visible) {
    if (D_Control* control = optional(path)) control->setVisible(visible);
}

// --- What the player has

void GameFrame::UpdatePlayerInfoData(int type, bool animated) {
    if (!layout()) return;
    PlayerInfoFrame::UpdatePlayerInfoData(type, animated);
    Player* player = GetMainPlayer();
    if (type == BattlePowerChanged) {
        if (auto* power = optional<D_Label>("ForceCanvs.ForceLabel"))
            power->SetText(amountText(int(player->GetBattlePower())));
        // Above this power the player needs a name, unless a guide will still ask him for it.
        constexpr uint32_t powerWithoutName = 499;
        if (player->GetBattlePower() > powerWithoutName && IsShow() &&
            StepManager::Instance()->IsGuideFinish(Guide::Name))
            player->CheckName();
    }
    if (type == VipChanged) {
        const int most = player->GetBuildingQueueMax();
        if (auto* builders = optional<D_Label>("FarmerCanvs.Label"))
            builders->SetText(formatText("%d/%d", most - player->GetBuildingQueueNum(), most));
        ShowControl("FarmerCanvs.BtnImg", most < MostBuilders);
        ShowEditButton(canEditLayout());
    }
}

void GameFrame::SetPlayerName(const std::string& name) {
    if (auto* label = optional<D_Label>("ForceCanvs.NameLabel")) label->SetText(name);
}

void GameFrame::SetShopNum(int count) {
    if (auto* label = optional<D_Label>("CanvasShop.ShopCanvs.NumCanvas.Label"))
        label->SetText(std::to_string(count));
    ShowControl("CanvasShop.ShopCanvs.NumCanvas", count > 0);
}

void GameFrame::ShowEditButton(bool enabled) {
    if (auto* image = optional<D_Image>("HiddenBtnCanvas.EditHomeCanvas.Img")) image->SetGray(!enabled);
}

void GameFrame::SetLumoxaRound(bool shown) { ShowControl("HiddenBtnCanvas.SettingsCanvas.ImgRound", shown); }

// --- The chosen building

void GameFrame::RefreshTipBtn(bool animated) {
    // These screens cover the town, but don't count as windows.
    constexpr const char* covers[] = {"TeamDungeonFrame",    "TerritoryFrame",    "Pet_GashaponFrame",
                                      "HeroFateMapFrame",    "HeroFateHomeFrame", "TreasureFrame",
                                      "LuckMallFrame",       "WishingWellFrame",  "CampDungeonFrame",
                                      "NobilityUpLevelFrame"};
    if (!IsShow() || Screens::isPanelOpen() ||
        std::any_of(std::begin(covers), std::end(covers), Screens::isShown))
        return;
    ShowRes(false);
    HiddienMoreBtn();
    if (m_panelRule != PanelRule::StaysOpen) foldPanel();
    GameObject* picked = GetMainPlayer()->GetPickedObject();
    if (picked && picked->GetType() == ObjectBuilding)
        m_bar.show(static_cast<Building*>(picked), animated);
    else
        m_bar.hide(Animated);
    refreshToggle();
}
