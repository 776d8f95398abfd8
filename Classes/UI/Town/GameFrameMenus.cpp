// Part of `GameFrame`: the menus of heroes and attacks, and the panel of secondary buttons.
#include <algorithm>
#include <array>

#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ReadAhead.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/UI/Interlude/InterludeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/MainThread.h"

using namespace engine;

namespace {

constexpr float PanelSeconds = 0.2f;  // how long the panel takes to open or fold
constexpr float PanelRise = 28;       // how much higher the open panel is, before scaling
constexpr const char *AttackButton = "AttackCanvas.AttackImg", *HeroButton = "AttackCanvas.HeroBtnCanvas";
constexpr const char *AttackMenu = "ShowAttackMoreBtnCanvas", *HeroMenu = "ShowHeroMoreBtnCanvas";

// The menus' entries, and where `Shortcuts::go` leads from them.
constexpr std::pair<const char*, E_MoreBtnFuncType> heroEntries[] = {
    {"HeroInfoCanvas", MoreHeroInfo},       {"RecruitCanvas", MoreRecruit},
    {"HeroSkinCanvas", MoreHeroSkin},       {"PetCanvas", MorePet},
    {"SoulArmsCanvas", MoreSoulArms},       {"HeroFateCanvas", MoreHeroFate},
    {"HeroPeakLevelCanvas", MorePeakLevel},
};

constexpr std::pair<const char*, E_MoreBtnFuncType> attackEntries[] = {
    {"DungenCanvas", MoreDungeons},           {"LeagueCanvas", MoreLeague},
    {"WorldBossCanvas", MoreWorldBoss},       {"UnchartedCanvas", MoreUncharted},
    {"ChampionshipCanvas", MoreChampionship}, {"ConsortiaActivityCanvas", MoreGuildActivity},
    {"MultiPveCanvas", MoreMultiPve},
};

// `menu` is null until the layout is loaded.
bool isOpen(const D_Canvas* menu) { return menu && menu->isVisible(); }

// Whether the player's heroes or his battle power suffice for an entry, as far as `Shortcuts::isOpen` doesn't
// check it.
bool isStrongEnough(E_MoreBtnFuncType entry) {
    const Player* player = GetMainPlayer();
    if (entry == MorePeakLevel) return player->IsHeroCanPeakLevel();
    if (entry == MoreUncharted)
        return int64_t(player->GetBattlePower()) >= StaticDB_Uncharted::Instance()->GetMightLim()->MightLim;
    return true;
}

}  // namespace

// --- The two menus

void GameFrame::initMenus() {
    find(m_heroMenu, HeroMenu);
    find(m_attackMenu, AttackMenu);
    m_heroMenu->setVisible(false);
    m_attackMenu->setVisible(false);
    act(AttackButton, [this] { ShowAttack(); });
    act(HeroButton, [this] { toggleHeroMenu(); });
    for (const char* button : {AttackButton, HeroButton})
        get(button)->SetEventCheck(bind(this, &GameFrame::mayOpenMenu));

    const auto addEntry = [this](const std::string& menu, const char* control, E_MoreBtnFuncType entry) {
        act(menu + "." + control, [this, entry] {
            if (Shortcuts::go(From::City, entry)) HiddienMoreBtn();
        });
    };
    for (auto [control, entry] : heroEntries) addEntry(HeroMenu, control, entry);
    for (auto [control, entry] : attackEntries) addEntry(AttackMenu, control, entry);
    act(std::string(AttackMenu) + ".AttackCanvas", [this] {
        ReviveHeroFrame::Instance()->CheckRevive(this, [this](bool revives) { attack(revives); });
    });
}

// The menus' buttons ignore taps in other game states, and while a screen covers the town. In a guide, only
// the world boss counts as such a screen.
bool GameFrame::mayOpenMenu(D_Control*) {
    const BaseFrame* current = FrameManager::Instance()->GetCurFrame();
    const bool covered = current && current->IsShow() && current->IsMutex();
    if (Screens::isShown("WorldBossFrame") || (covered && !StepManager::Instance()->IsRunning()))
        return false;
    return GameLogic::Instance()->GetState() == StateMainCity;
}

void GameFrame::deselectBuilding() {
    constexpr bool withEffects = true;
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    if (home->map()) home->NodeMoveEnd(withEffects);
    home->deselect();
    // Unlike `Player::PickUpGameObject`, this doesn't fold the side panels or let the building's buttons
    // slide out.
    GetMainPlayer()->PlayerBase::PickUpGameObject(nullptr);
    m_bar.hide(AtOnce);
}

void GameFrame::toggle(D_Canvas* menu) {
    const bool opens = !menu->isVisible();
    deselectBuilding();
    HiddienMoreBtn();
    foldPanel();
    menu->stopActions();
    menu->setVisible(opens);
    if (opens) {
        greyEntries();
        fitHeight(*menu);
    }
    ReflashMultiPveBtnState();
    refreshIcons();
}

// In some languages, names of entries take two lines. If none does, the menu is a line less high than in the
// layout.
void GameFrame::fitHeight(D_Canvas& menu) {
    const float line = get<D_Label>("NameLineHeight")->getFontContentSize().height;
    const auto isLong = [line](D_Control* entry) {
        auto* canvas = dynamic_cast<D_Canvas*>(entry);
        auto* name = canvas ? dynamic_cast<D_Label*>(canvas->GetControl("NameLabel")) : nullptr;
        return name && entry->isVisible() && name->getFontContentSize().height > 1.5f * line;
    };
    const float cut = std::ranges::any_of(menu.controls(), isLong) ? 0 : line;
    const float growth = std::exchange(m_menuCuts[&menu], cut) - cut;  // negative: the menu shrinks
    const auto grow = [growth](D_Control& part) {
        const Size size = part.getContentSize();
        part.setContentSize({size.width, size.height + growth});
    };
    grow(menu);
    for (D_Control* part : menu.controls()) {
        const bool isEntry = dynamic_cast<D_Canvas*>(part) != nullptr;
        if (isEntry)
            part->setPositionY(part->getPositionY() + growth);
        else
            grow(*part);  // a line between entries
    }
}

void GameFrame::ShowAttack() {
    toggle(m_attackMenu);
    // Creates the loading screen, which may be needed next, in a frame of its own, since that takes a while.
    engine::runOnMainThread([] { readAhead(InterludeFrame::Instance()); });
    StepManager::Instance()->checkStep();
}

void GameFrame::toggleHeroMenu() {
    UnExpandAll();
    toggle(m_heroMenu);
}

void GameFrame::greyEntries() {
    const auto update = [](D_Canvas* menu, const char* control, E_MoreBtnFuncType entry) {
        const bool usable = isStrongEnough(entry) && Shortcuts::isOpen(From::City, entry);
        if (auto* canvas = dynamic_cast<D_Canvas*>(menu->Find(control)))
            canvas->Find<D_Image>("Img")->SetGray(!usable);
    };
    for (auto [control, entry] : heroEntries) update(m_heroMenu, control, entry);
    for (auto [control, entry] : attackEntries) update(m_attackMenu, control, entry);
}

void GameFrame::HiddienMoreBtn() {
    for (D_Canvas* menu : {m_heroMenu, m_attackMenu}) {
        if (!isOpen(menu)) continue;
        menu->setVisible(false);
        refreshIcons();  // shows the icons that the menu has covered
    }
}

// Whether a menu covers the icon or a part of it. Then it is hidden, since half an icon would look broken.
bool GameFrame::isUnderMenu(const D_Canvas* icon) const {
    return std::ranges::any_of(std::array{m_heroMenu, m_attackMenu}, [icon](const D_Canvas* menu) {
        return isOpen(menu) && Rect(menu->getPosition(), menu->getContentSize())
                                   .intersects(Rect(icon->getPosition(), icon->getContentSize()));
    });
}

bool GameFrame::isMenuOpen() const {
    return IsShow() && (isOpen(m_attackMenu) || isOpen(m_heroMenu) || m_bar.isShown());
}

bool GameFrame::foldMenus() {
    if (!isMenuOpen()) return false;
    deselectBuilding();
    HiddienMoreBtn();
    return true;
}

// If the player's own town is protected, he is asked first, since an attack ends the protection.
void GameFrame::attack(bool revives) {
    Player* player = GetMainPlayer();
    HiddienMoreBtn();
    if (!revives && !player->CheckBattle()) return say(Texts::NoFighters);
    if (player->GetProtectEndTime() > 0)
        AlertFrame::Instance()->Show(AlertEndsProtection, {Player::Anybody, EntranceNone, revives});
    else
        player->AttackPlayer(Player::Anybody, EntranceNone, revives);
}

// --- The panel of secondary buttons

// Shows the button that opens the panel, unless the panel or the buttons of a building are in its place.
void GameFrame::refreshToggle() {
    if (m_panelToggle) m_panelToggle->setVisible(!m_hidden && !m_panel->isVisible() && !m_bar.isShown());
}

void GameFrame::showPanel() {
    m_panelOpen = true;
    m_panel->stopActions();
    m_panel->setVisible(true);
    refreshToggle();
    const Point open{m_panel->getPositionX(), m_panelY + PanelRise * D_UI::Instance()->GetScale()};
    const auto continueGuide = [](Node*) {
        if (StepManager::Instance()->IsRunning()) StepManager::Instance()->checkStep();
    };
    m_panel->run(
        Sequence::create(MoveTo::create(PanelSeconds, open), Call::create(bind(m_panel, continueGuide))));
}

// Shows the panel for a second, so that the player knows where it is.
void GameFrame::showPanelBriefly() {
    constexpr float seconds = 1;
    const auto fold = [this](Node*) {
        m_panelRule = PanelRule::Folds;
        foldPanel();
    };
    showPanel();
    m_panel->run(Sequence::create(Delay::create(seconds), Call::create(bind(m_panel, fold))));
}

void GameFrame::foldPanel() {
    if (!m_panel || !std::exchange(m_panelOpen, false)) return;
    const auto hide = [this](Node* panel) {
        panel->setVisible(false);
        refreshToggle();
    };
    m_panel->stopActions();
    m_panel->run(Sequence::create(MoveTo::create(PanelSeconds, {m_panel->getPositionX(), m_panelY}),
                                  Call::create(bind(m_panel, hide))));
}

void GameFrame::UnExpandAll() {
    m_panelRule = PanelRule::Folds;
    Screens::foldPanels();
}

void GameFrame::ResetControl() {
    if (!m_panel) return;
    ShowRes(false);
    HiddienMoreBtn();
    if (m_panelRule != PanelRule::StaysOpen) foldPanel();
    m_bar.hide(AtOnce);
}
