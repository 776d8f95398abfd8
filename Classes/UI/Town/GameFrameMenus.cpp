// Part of `GameFrame`: the menus of heroes and attacks, and the panel of secondary buttons.
#include <algorithm>
#include <array>

#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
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

constexpr float PanelSeconds = 0.2f, PanelRise = 28;
constexpr const char *AttackButton = "AttackCanvas.AttackImg", *HeroButton = "AttackCanvas.HeroBtnCanvas";

// Entries of the hero menu and the attack menu.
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

}  // namespace

// --- The two menus

void GameFrame::initMenus() {
    find(m_heroMenu, "ShowHeroMoreBtnCanvas");
    find(m_attackMenu, "ShowAttackMoreBtnCanvas");
    m_heroMenu->setVisible(false);
    m_attackMenu->setVisible(false);
    act(AttackButton, [this] { attackMenu(); });
    act(HeroButton, [this] { heroMenu(); });
    for (const char* button : {AttackButton, HeroButton})
        get(button)->SetEventCheck(bind(this, &GameFrame::mayOpenMenu));

    const auto entry = [this](const std::string& menu, const char* control, int way) {
        act(menu + "." + control, [this, way] {
            if (Shortcuts::go(From::City, way)) HiddienMoreBtn();
        });
    };
    for (auto [control, way] : heroEntries) entry("ShowHeroMoreBtnCanvas", control, way);
    for (auto [control, way] : attackEntries) entry("ShowAttackMoreBtnCanvas", control, way);
    act("ShowAttackMoreBtnCanvas.AttackCanvas",
        [this] { ReviveHeroFrame::Instance()->CheckRevive(this, [this](bool revive) { attack(revive); }); });
}

bool GameFrame::mayOpenMenu(D_Control*) {
    const BaseFrame* current = FrameManager::Instance()->GetCurFrame();
    const bool covered = current && current->IsShow() && current->IsMutex();
    if (Screens::isShown("WorldBossFrame") || (covered && !StepManager::Instance()->IsRunning()))
        return false;
    return GameLogic::Instance()->GetState() == StateMainCity;
}

void GameFrame::deselectBuilding() {
    SelfScene* home = SceneManager::GetInstance()->GetSelfScene();
    if (home->map()) home->NodeMoveEnd(true);
    home->deselect();
    GetMainPlayer()->PlayerBase::PickUpGameObject(nullptr);
    m_bar.hide(false);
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
        fit(*menu);
    }
    ReflashMultiPveBtnState();
    refreshIcons();
}

// In some languages names take two lines. If none does, the menu is lower by a line.
void GameFrame::fit(D_Canvas& menu) {
    const float line = get<D_Label>("NameLineHeight")->getFontContentSize().height;
    const auto isLong = [line](D_Control* entry) {
        auto* canvas = dynamic_cast<D_Canvas*>(entry);
        auto* name = canvas ? dynamic_cast<D_Label*>(canvas->GetControl("NameLabel")) : nullptr;
        return name && entry->isVisible() && name->getFontContentSize().height > 1.5f * line;
    };
    const float spare = std::ranges::any_of(menu.controls(), isLong) ? 0 : line;
    const float lower = std::exchange(m_menuLines[&menu], spare) - spare;
    const auto resize = [lower](D_Control& part) {
        const Size size = part.getContentSize();
        part.setContentSize({size.width, size.height + lower});
    };
    resize(menu);
    for (D_Control* part : menu.controls())
        dynamic_cast<D_Canvas*>(part) ? part->setPositionY(part->getPositionY() + lower) : resize(*part);
}

void GameFrame::attackMenu() {
    toggle(m_attackMenu);
    // Creates the loading screen, which may be needed next, in a frame of its own, since that takes a while.
    engine::runOnMainThread([] { readAhead(InterludeFrame::Instance()); });
    StepManager::Instance()->checkStep(true);
}

void GameFrame::heroMenu() {
    UnExpandAll();
    toggle(m_heroMenu);
}

void GameFrame::greyEntries() {
    const Player* player = GetMainPlayer();
    const auto grey = [player](D_Canvas* menu, const char* control, int way) {
        const bool ready =
            way == MorePeakLevel ? player->IsHeroCanPeakLevel()
            : way == MoreUncharted
                ? int64_t(player->GetBattlePower()) >= StaticDB_Uncharted::Instance()->GetMightLim()->MightLim
                : true;
        if (auto* canvas = dynamic_cast<D_Canvas*>(menu->Find(control)))
            canvas->Find<D_Image>("Img")->SetGray(!ready || !Shortcuts::isOpen(From::City, way));
    };
    for (auto [control, way] : heroEntries) grey(m_heroMenu, control, way);
    for (auto [control, way] : attackEntries) grey(m_attackMenu, control, way);
}

void GameFrame::HiddienMoreBtn() {
    for (D_Canvas* menu : {m_heroMenu, m_attackMenu}) {
        if (!menu || !menu->isVisible()) continue;
        menu->setVisible(false);
        refreshIcons();
    }
}

// Whether a menu covers the icon or a part of it. Then it is hidden, since half an icon would look broken.
bool GameFrame::isUnderMenu(const D_Canvas* icon) const {
    return std::ranges::any_of(std::array{m_heroMenu, m_attackMenu}, [icon](const D_Canvas* menu) {
        return menu && menu->isVisible() &&
               Rect(menu->getPosition(), menu->getContentSize())
                   .intersects(Rect(icon->getPosition(), icon->getContentSize()));
    });
}

bool GameFrame::isMenuOpen() const {
    const auto isOpen = [](const D_Canvas* menu) { return menu && menu->isVisible(); };
    return IsShow() && (isOpen(m_attackMenu) || isOpen(m_heroMenu) || m_bar.isShown());
}

bool GameFrame::foldMenus() {
    if (!isMenuOpen()) return false;
    deselectBuilding();
    HiddienMoreBtn();
    return true;
}

// Attacks a player whom the server chooses. If the player's own town is protected, he is asked first, since
// the protection would end.
void GameFrame::attack(bool revives) {
    constexpr int entrance = 0;  // no screen opens again after the battle
    Player* player = GetMainPlayer();
    HiddienMoreBtn();
    if (!revives && !player->CheckBattle()) return say(Texts::NoFighters);
    if (player->GetProtectEndTime() > 0)
        AlertFrame::Instance()->Show(AlertEndsProtection, {Player::Anybody, entrance, revives});
    else
        player->AttackPlayer(Player::Anybody, entrance, revives);
}

// --- The panel of secondary buttons

// Shows the button that opens the panel, unless the panel is open or the buttons of a building are in its
// place.
void GameFrame::refreshToggle() {
    if (m_panelToggle) m_panelToggle->setVisible(!m_hidden && !m_panelOpen && !m_bar.isShown());
}

void GameFrame::showPanel() {
    m_panelOpen = true;
    refreshToggle();
    m_panel->stopActions();
    m_panel->setVisible(true);
    const Point open{m_panel->getPositionX(), m_panelY + PanelRise * D_UI::Instance()->GetScale()};
    m_panel->run(Sequence::create(MoveTo::create(PanelSeconds, open), Call::create(bind(m_panel, [](Node*) {
                                      if (StepManager::Instance()->IsRunning())
                                          StepManager::Instance()->checkStep(true);
                                  }))));
}

// Shows the panel for a second, so that the player knows where it is.
void GameFrame::showPanelBriefly() {
    constexpr float looks = 1;
    showPanel();
    m_panel->run(Sequence::create(Delay::create(looks), Call::create(bind(m_panel, [this](Node*) {
                                      m_panelRule = PanelRule::Folds;
                                      foldPanel();
                                  }))));
}

void GameFrame::foldPanel() {
    if (!m_panel || !std::exchange(m_panelOpen, false)) return;
    m_panel->stopActions();
    m_panel->run(
        Sequence::create(MoveTo::create(PanelSeconds, {m_panel->getPositionX(), m_panelY}),
                         Call::create(bind(m_panel, [](Node* panel) { panel->setVisible(false); }))));
    refreshToggle();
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
    m_bar.hide(false);
}
