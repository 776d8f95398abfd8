#include "Classes/UI/HeroTeams/HeroTeamFrame.h"

#include <algorithm>
#include <set>
#include <utility>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LightEffect = 66;
constexpr size_t MostHeroes = 5;  // heroes in a line-up, except in the uncharted lands
constexpr float GridScale = 1.2f, ChosenScale = 1.1f;
constexpr const char* grid = "HeroTeamListCanvas.HeroTeamListSubCanvas.HeroTeamCanvas_1";
enum : uint32_t { TextTitle = 991300, TextFirstHero = 991301, TextThenPlace = 991302, TextCount = 122026 };

CHeroTeamMgr& manager() { return *CHeroTeamMgr::Instance(); }
const Hero* owned(int32_t id) { return id > 0 ? ownHero(uint32_t(id)) : nullptr; }

// Whether the server accepts the line-up: not too many heroes, and not two of a family.
bool isAllowed(const HeroLineup& team) {
    std::set<int> families;
    for (int32_t id : team) {
        const Hero* hero = owned(id);
        if (hero && hero->GetHeroInfo() && !families.insert(hero->GetHeroInfo()->Mark).second) return false;
    }
    return std::ranges::count_if(team, [](int32_t id) { return id > 0; }) <= int(MostHeroes);
}

void sendHome(int team, const HeroLineup& lineup, EReqWay_UpdateTeam way) {
    if (isAllowed(lineup)) manager().RequestUpdateHeroTeam(team, CHeroTeamMgr::homeRequest(lineup), way);
}

size_t mostInUncharted() {
    return std::min(size_t(StaticDB_Uncharted::Instance()->GetMightLim()->NumHero), LineupCells);
}

}  // namespace

const HeroTeamFrame::Mode& HeroTeamFrame::mode() const {
    static constexpr Mode modes[] = {
        {.tab = HomeTab,
         .kind = TeamSandTable,
         .activate = [](int team, const HeroLineup& lineup) { sendHome(team, lineup, LineupSavedAloud); },
         .save = [](int team, const HeroLineup& lineup) { sendHome(team, lineup, LineupSavedSilently); }},
        {.tab = TeamDungeonTab,
         .kind = TeamInDungeon,
         .activate =
             [](int team, const HeroLineup&) {
                 manager().SetTeamDungeonTeam(team);
                 say(Texts::LineupInUse);
             },
         .save = [](int, const HeroLineup&) {}},  // these line-ups stay on this device
        {.tab = FriendTab},                       // only shows a line-up
        {.tab = UnchartedTab,
         .kind = TeamUncharted,
         .activate = [](int team, const HeroLineup&) { manager().RequestActiveUNCTeam(team); },
         .save =
             [](int, const HeroLineup& lineup) {
                 manager().RequestUNCSaveLineup(CHeroTeamMgr::unchartedRequest(lineup), LineupSavedSilently);
             },
         .mostHeroes = mostInUncharted}};
    static_assert(hasRowForEach(modes, &Mode::tab, HomeTab, UnchartedTab));
    return modes[m_tab];
}

// --- Opening the window

void HeroTeamFrame::open(E_HeroTeamFrameTab tab, BaseFrame* caller) {
    m_tab = tab;
    m_caller = caller;
    openOrUpdate();
}

void HeroTeamFrame::Show(uint32_t hero, BaseFrame* caller) {
    m_wanted = hero;
    open(HomeTab, caller);
}

void HeroTeamFrame::ShowFriendTeam(int64_t user, BaseFrame* caller) {
    m_friend = user;
    open(FriendTab, caller);
}

void HeroTeamFrame::ShowFor(const ScreenTarget& target) {
    m_wanted = target.hero;
    m_friend = target.user;
    open(E_HeroTeamFrameTab(std::clamp<int>(target.tab, HomeTab, UnchartedTab)), nullptr);
}

size_t HeroTeamFrame::mostHeroes() const { return mode().mostHeroes ? mode().mostHeroes() : MostHeroes; }

// --- The window

void HeroTeamFrame::_initUI() {
    FormBase::_initUI();
    m_grid.attach(this, get<D_Canvas>(std::string(grid) + ".CellCanvas"), [this] { lineupEdited(); });
    m_grid.chosen = [this] { return std::exchange(m_chosenHero, 0); };
    m_grid.selected = [this] { RefreshListBoxHero(); };
    get(grid)->setScale(GridScale);
    m_heroes.attach(
        this,
        {.list = "ListBoxHero",
         .filter = "FilterCanvs.FilterBtn",
         .cell = "ItemCanvas",
         .names = {.icon = "ImgSoldier", .background = "ImgBkg", .level = "LabelNum", .stars = "StarCanvs"}});
    m_heroes.onTap([this](uint32_t hero) { _btnHeroSelectClick(hero); });
    m_heroes.onBuilt([this] {
        m_chosenHero = 0;
        RefreshListBoxHero();
    });
    onClick("BtnClose", [this] { leave(Back); });
    onClick("TopCanvas.PreImg", [this] { leave(Previous); });
    onClick("TopCanvas.NextImg", [this] { leave(Next); });
    onClick("TopCanvas.IsDefaultCanvas", [this] { makeActive(); });
    onClick("BtnCanvas.BtnClearCell", [this] { m_grid.clearCell(); });
    onClick("BtnCanvas.BtnReset", [this] { m_grid.clearAll(); });
    onClick("BtnCanvas.BtnSave", [this] { SaveFormation(); });
}

void HeroTeamFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("BtnCanvas.BtnClearCell.Label", Texts::Clear);
    setText("BtnCanvas.BtnReset.Label", Texts::ClearAll);
    setText("BtnCanvas.BtnSave.Label", Texts::Save);
    setText("TopCanvas.IsDefaultCanvas.Label", Texts::InUse);
}

void HeroTeamFrame::_initData() {
    FormBase::_initData();
    if (Screens::isShown("InvitationNotifysFrame")) Screens::close("InvitationNotifysFrame", false);
    m_light.play(LightEffect, get("Bkg"));
    if (GameFrame* city = GameFrame::Instance()) city->bar().hide(false);
    manager().ClearReqUpdateTeamWays();
    m_leaving = Back;
    ChangeTab();
}

void HeroTeamFrame::_doClose() {
    m_light.stop();
    FormBase::_doClose();
}

void HeroTeamFrame::ChangeTab() {
    const bool edits = m_tab != FriendTab;
    for (const char* part : {"TopCanvas", "ListGround", "ListBoxHero", "BtnCanvas", "FilterCanvs"})
        show(part, edits);
    for (const char* part : {"HeroNumGround", "LabelHeroNum"}) show(part, mode().mostHeroes);
    m_chosenHero = 0;
    if (!edits) return showFriend();
    loadTeams();
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
    m_heroes.open();
}

void HeroTeamFrame::loadTeams() {
    enableSaving(false);
    m_unsent = {};
    const int active = std::clamp(manager().GetEnableTeamId(mode().kind), 1, int(m_teams.size()));
    m_active = size_t(active) - 1;
    m_shown = m_active;
    for (size_t i = 0; i < m_teams.size(); ++i) m_teams[i] = *manager().GetTeam(mode().kind, int(i) + 1);
    const auto wanted = int32_t(std::exchange(m_wanted, 0));
    const auto hasWanted = [=](const HeroLineup& team) { return std::ranges::count(team, wanted); };
    const auto found = std::ranges::find_if(m_teams, hasWanted);
    if (wanted && found != m_teams.end()) m_shown = size_t(found - m_teams.begin());
}

void HeroTeamFrame::_updateHomeTeamSetUI() {
    setText("TopCanvas.LabelName", formatText("%d/%d", int(m_shown) + 1, int(m_teams.size())));
    show("TopCanvas.IsDefaultCanvas.TickImg", m_shown == m_active);
}

void HeroTeamFrame::enableSaving(bool on) { enable("BtnCanvas.BtnSave", on); }

// --- Showing the line-up

std::vector<const Hero*> HeroTeamFrame::placed() const { return m_grid.heroes(); }

void HeroTeamFrame::RefreshListBoxHero() {
    std::set<int> families;
    for (const Hero* hero : placed()) families.insert(hero->GetHeroInfo()->Mark);
    const bool full = placed().size() >= mostHeroes();
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = owned(cell->getTag());
        const bool free = hero && !full && !families.contains(hero->GetHeroInfo()->Mark);
        const bool chosen = free && m_chosenHero == uint32_t(cell->getTag());
        cell->SetTouchEnable(free);
        cell->SetGray(!free);
        cell->Show("ImageSelected", chosen);
        cell->setScale(chosen ? ChosenScale : 1);
    }
    showProtector(placed(), isProtectorActive());
    showHint();
}

// While the line-up is empty, tells the player what to tap next.
void HeroTeamFrame::showHint() {
    show("Hint", placed().empty());
    setText("Hint.Label", m_chosenHero ? TextThenPlace : TextFirstHero);
}

void HeroTeamFrame::RefreshHeroTeam() {
    m_grid.edit(&m_teams[m_shown]);
    showPower();
}

void HeroTeamFrame::showPower() {
    setText("CanvasTop.LabelHeroTeamPower", std::to_string(m_grid.power()));
    setText("LabelHeroNum", formatText(GetTextInfo(TextCount), int(placed().size()), int(mostHeroes())));
}

void HeroTeamFrame::showProtector(const std::vector<const Hero*>& heroes, bool isActive) {
    get<D_Image>("CanvasProtector.ImgBkg")->SetGray(!isActive);
    const ProtectorData guardian = isActive ? GameInstanceManager::GetProtectorData(heroes) : ProtectorData();
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(guardian.race));
    show("CanvasProtector.Info", guardian && camp);
    if (!guardian || !camp) return;
    setText("CanvasProtector.Info.Num", levelTextApart(guardian.level));
    setPicture("CanvasProtector.Info.Img", camp->Icon_s);
    get("CanvasProtector.Info.Img")->setTag(camp->EffectId);
}

void HeroTeamFrame::showFriend() {
    show("Hint", false);
    const CHeroTeamMgr::FriendTeam team = manager().modes.friendTeam(m_friend);
    if (team.empty()) return closeToCaller();
    LineupGrid::Fighters cells{};
    std::vector<const Hero*> heroes;
    int64_t power = 0;
    for (const auto& hero : team) {
        const auto cell = size_t(hero->GetHeroTeamPosId());
        if (hero->GetHeroTeamId() != HomeTeam || cell >= cells.size() || cells[cell]) continue;
        cells[cell] = hero.get();
        heroes.push_back(hero.get());
        power += hero->GetPower();
    }
    m_grid.edit(nullptr);
    m_grid.setTouchable(false);
    m_grid.show(cells);
    setText("CanvasTop.LabelHeroTeamPower", std::to_string(power));
    constexpr bool isActive = true;
    showProtector(heroes, isActive);
}

// --- Placing heroes

void HeroTeamFrame::_btnHeroSelectClick(uint32_t hero) {
    m_chosenHero = hero;
    m_grid.deselect();
    RefreshListBoxHero();
}

void HeroTeamFrame::lineupEdited() {
    m_unsent[m_shown] = true;
    enableSaving(true);
    RefreshListBoxHero();
    showPower();
}

// --- Saving

void HeroTeamFrame::storeTeams() { manager().UpdateTeam(mode().kind, m_teams, CHeroTeamMgr::SaveOnDevice); }

void HeroTeamFrame::SaveFormation() {
    storeTeams();
    CommitUpdateHeroTeam();
    say(Texts::LineupSaved);
}

void HeroTeamFrame::makeActive() {
    if (m_shown == m_active) return;
    if (CHeroTeamMgr::IsTeamEmpty(GetHeroTeamInfo())) return say(Texts::LineupEmpty);
    m_active = m_shown;
    storeTeams();
    m_unsent = {};
    enableSaving(false);
    mode().activate(int(m_active) + 1, m_teams[m_active]);
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
}

void HeroTeamFrame::CommitUpdateHeroTeam() {
    const bool wasEdited = m_unsent[m_active];
    m_unsent = {};
    enableSaving(false);
    if (wasEdited) mode().save(int(m_active) + 1, m_teams[m_active]);
}

// Shows the saved line-up, unless the player has edited one since.
void HeroTeamFrame::RespMsgSetHeroLineup() {
    const bool isEdited = std::ranges::count(m_unsent, true);
    if (IsShow() && m_tab == HomeTab && m_shown == m_active && !isEdited) ChangeTab();
}

// --- Leaving

void HeroTeamFrame::leave(Leaving way) {
    if (m_tab == FriendTab) return closeToCaller();
    m_leaving = way;
    const bool isSaved = GetHeroTeamInfo() == *manager().GetTeam(mode().kind, int(m_shown) + 1);
    if (!isSaved) return FormationAlertFrame::Instance()->Show(FormationTeams);
    go(way);
}

void HeroTeamFrame::BackFrame() {
    const size_t shown = m_shown;
    loadTeams();  // drops unsaved changes
    m_shown = shown;
    go(std::exchange(m_leaving, Back));
}

void HeroTeamFrame::go(Leaving way) {
    const size_t count = m_teams.size();
    switch (way) {
        case Previous: return showTeam((m_shown + count - 1) % count);
        case Next: return showTeam((m_shown + 1) % count);
        case Back: break;
    }
    if (placed().empty()) say(Texts::LineupEmpty);
    closeToCaller();
}

void HeroTeamFrame::showTeam(size_t team) {
    m_shown = team;
    m_chosenHero = 0;
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
    RefreshListBoxHero();
}

// --- Opened by other screens

void CHeroTeamMgr::GotoTeamSetting(EType_Team kind, BaseFrame* screen) {
    HeroTeamFrame* editor = HeroTeamFrame::Instance();
    constexpr uint32_t noHero = 0;
    switch (kind) {
        case TeamHome:
        case TeamSandTable: return editor->Show(noHero, screen);
        case TeamInDungeon: return editor->ShowTeamDungeonTeam(screen);
        case TeamUncharted: return editor->ShowUnchartedTeam();
        case TeamAny: return;
    }
}

void CHeroTeamMgr::GotoTeamSettingWithHero(EType_Team kind, uint32_t hero, BaseFrame* screen) {
    if (kind == TeamSandTable) HeroTeamFrame::Instance()->Show(hero, screen);
}

void InstallHeroTeamScreens() {
    Screens::add("HeroTeamFrame", [] { return HeroTeamFrame::Instance(); });
    Screens::add("FormationAlertFrame", [] { return FormationAlertFrame::Instance(); });
    FormationAlertFrame::on(FormationTeams, {.save = [] { HeroTeamFrame::Instance()->SaveFormation(); },
                                             .leave = [] { HeroTeamFrame::Instance()->BackFrame(); }});
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamSandTable) HeroTeamFrame::Instance()->RespMsgSetHeroLineup();
    });
}
