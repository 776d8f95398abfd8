#include "Classes/UI/HeroTeams/HeroTeamFrame.h"

#include <algorithm>
#include <set>

#include "Classes/Battle/GameInstanceManager.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/StaticDB_Uncharted.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Own.h"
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
constexpr size_t MostHeroes = 5;
constexpr float GridScale = 1.2f;
constexpr const char* grid = "HeroTeamListCanvas.HeroTeamListSubCanvas.HeroTeamCanvas_1";
enum : uint32_t { TextTitle = 991300, TextFirstHero = 991301, TextThenPlace = 991302, TextCount = 122026 };

CHeroTeamMgr& manager() { return *CHeroTeamMgr::Instance(); }
const Hero* owned(int32_t id) { return id > 0 ? ownHero(uint32_t(id)) : nullptr; }

}  // namespace

// --- Opening the window

void HeroTeamFrame::open(E_HeroTeamFrameTab mode, BaseFrame* caller) {
    m_mode = mode;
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

EType_Team HeroTeamFrame::kind() const {
    switch (m_mode) {
        case HomeTab:
        case FriendTab: return TeamSandTable;
        case TeamDungeonTab: return TeamInDungeon;
        case UnchartedTab: return TeamUncharted;
    }
    return TeamSandTable;
}

size_t HeroTeamFrame::limit() const {
    return m_mode == UnchartedTab
               ? std::min(size_t(StaticDB_Uncharted::Instance()->GetMightLim()->NumHero), HeroLineup().size())
               : MostHeroes;
}

// --- The window

void HeroTeamFrame::_initUI() {
    FormBase::_initUI();
    m_grid.attach(this, get<D_Canvas>(std::string(grid) + ".CellCanvas"), [this] { edited(); });
    m_grid.chosen = [this] { return std::exchange(m_chosenHero, 0); };
    m_grid.picked = [this] { RefreshListBoxHero(); };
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
    const bool edits = m_mode != FriendTab;
    for (const char* part : {"TopCanvas", "ListGround", "ListBoxHero", "BtnCanvas", "FilterCanvs"})
        show(part, edits);
    m_chosenHero = 0;
    showHint();
    if (!edits) return showFriend();
    loadTeams();
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
    m_heroes.open();
}

void HeroTeamFrame::loadTeams() {
    markChanged(false);
    m_unsent = {};
    const int active = std::clamp(manager().GetEnableTeamId(kind()), 1, int(m_teams.size()));
    m_active = m_edited = size_t(active) - 1;
    for (size_t i = 0; i < m_teams.size(); ++i) m_teams[i] = *manager().GetTeam(kind(), int(i) + 1);
    if (const uint32_t wanted = std::exchange(m_wanted, 0))
        for (size_t i = m_teams.size(); i-- > 0;)
            if (std::count(m_teams[i].begin(), m_teams[i].end(), int32_t(wanted))) m_edited = i;
}

void HeroTeamFrame::_updateHomeTeamSetUI() {
    setText("TopCanvas.LabelName", formatText("%d/%d", int(m_edited) + 1, int(m_teams.size())));
    show("TopCanvas.IsDefaultCanvas.TickImg", m_edited == m_active);
}

void HeroTeamFrame::markChanged(bool changed) { enable("BtnCanvas.BtnSave", changed); }

// --- Showing the line-up

std::vector<const Hero*> HeroTeamFrame::placed() const { return m_grid.heroes(); }

void HeroTeamFrame::RefreshListBoxHero() {
    std::set<int> families;
    for (const Hero* hero : placed()) families.insert(hero->GetHeroInfo()->Mark);
    const bool full = placed().size() >= limit();
    for (D_Canvas* cell : m_heroes.cells()) {
        const Hero* hero = owned(cell->getTag());
        const bool free = hero && !full && !families.contains(hero->GetHeroInfo()->Mark);
        const bool chosen = free && m_chosenHero == uint32_t(cell->getTag());
        cell->SetTouchEnable(free);
        cell->SetGray(!free);
        cell->Show("ImageSelected", chosen);
        cell->setScale(chosen ? 1.1f : 1.f);
    }
    showProtector(placed(), isProtectorActive());
    showHint();
}

// While the line-up is empty, tells the player what to tap next.
void HeroTeamFrame::showHint() {
    const bool empty = m_mode != FriendTab && placed().empty();
    show("Hint", empty);
    for (const char* part : {"HeroNumGround", "LabelHeroNum"}) show(part, m_mode == UnchartedTab);
    setText("Hint.Label", m_chosenHero ? TextThenPlace : TextFirstHero);
}

void HeroTeamFrame::RefreshHeroTeam() {
    if (m_mode == FriendTab) return;
    m_grid.edit(&m_teams[m_edited]);
    showPower();
}

void HeroTeamFrame::showPower() {
    setText("CanvasTop.LabelHeroTeamPower", std::to_string(m_grid.power()));
    setText("LabelHeroNum", formatText(GetTextInfo(TextCount), int(placed().size()), int(limit())));
}

void HeroTeamFrame::showProtector(const std::vector<const Hero*>& heroes, bool active) {
    get<D_Image>("CanvasProtector.ImgBkg")->SetGray(!active);
    const ProtectorData guardian = active ? GameInstanceManager::GetProtectorData(heroes) : ProtectorData();
    const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(guardian.race));
    show("CanvasProtector.Info", guardian && camp);
    if (!guardian || !camp) return;
    setText("CanvasProtector.Info.Num", levelTextApart(guardian.level));
    setPicture("CanvasProtector.Info.Img", camp->Icon_s);
    get("CanvasProtector.Info.Img")->setTag(camp->EffectId);
}

void HeroTeamFrame::showFriend() {
    const CHeroTeamMgr::FriendTeam team = manager().modes.friendTeam(m_friend);
    if (team.empty()) return leave(Back);
    LineupGrid::Fighters places{};
    std::vector<const Hero*> heroes;
    int64_t power = 0;
    for (const auto& hero : team) {
        const auto place = size_t(hero->GetHeroTeamPosId());
        if (hero->GetHeroTeamId() != HomeTeam || place >= places.size() || places[place]) continue;
        places[place] = hero.get();
        heroes.push_back(hero.get());
        power += hero->GetPower();
    }
    m_grid.edit(nullptr);
    m_grid.setTouchable(false);
    m_grid.show(places);
    setText("CanvasTop.LabelHeroTeamPower", std::to_string(power));
    showProtector(heroes, true);
}

// --- Placing heroes

void HeroTeamFrame::_btnHeroSelectClick(uint32_t hero) {
    m_chosenHero = hero;
    m_grid.deselect();
    RefreshListBoxHero();
}

void HeroTeamFrame::edited() {
    m_unsent[m_edited] = true;
    markChanged(true);
    RefreshListBoxHero();
    showPower();
}

// --- Saving

void HeroTeamFrame::SaveFormation() {
    if (m_mode == FriendTab) return;
    manager().UpdateTeam(kind(), m_teams, true);
    CommitUpdateHeroTeam(false);
    say(Texts::LineupSaved);
}

void HeroTeamFrame::makeActive() {
    if (m_edited == m_active) return;
    if (CHeroTeamMgr::IsTeamEmpty(GetHeroTeamInfo())) return say(Texts::LineupEmpty);
    m_active = m_edited;
    manager().UpdateTeam(kind(), m_teams, true);
    switch (m_mode) {
        case TeamDungeonTab:
            manager().SetTeamDungeonTeam(int(m_active) + 1);
            markChanged(false);
            say(Texts::LineupInUse);
            break;
        case UnchartedTab:
            manager().RequestActiveUNCTeam(int(m_active) + 1);
            markChanged(false);
            break;
        case HomeTab:
        case FriendTab: m_unsent[m_active] = true; CommitUpdateHeroTeam(true);
    }
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
}

// Sends the line-up in use to the server if it was edited. Those for team dungeons aren't sent here.
void HeroTeamFrame::CommitUpdateHeroTeam(bool toast) {
    const bool changed = std::exchange(m_unsent, {})[m_active];
    markChanged(false);
    const HeroLineup& team = m_teams[m_active];
    if (!changed || m_mode == TeamDungeonTab) return;
    if (m_mode == UnchartedTab)
        return manager().RequestUNCSaveLineup(CHeroTeamMgr::unchartedRequest(team), toast);
    std::set<int> families;
    size_t count = 0;
    for (int32_t id : team) {
        count += id > 0;
        const Hero* hero = owned(id);
        if (hero && hero->GetHeroInfo() && !families.insert(hero->GetHeroInfo()->Mark).second) return;
    }
    if (count > MostHeroes) return;
    manager().RequestUpdateHeroTeam(int(m_active) + 1, CHeroTeamMgr::homeRequest(team),
                                    toast ? LineupSavedAloud : LineupSavedSilently);
}

// Shows the saved line-up, unless the player has edited one since.
void HeroTeamFrame::RespMsgSetHeroLineup() {
    const bool edited = std::count(m_unsent.begin(), m_unsent.end(), true);
    if (IsShow() && m_mode == HomeTab && m_edited == m_active && !edited) ChangeTab();
}

// --- Leaving

bool HeroTeamFrame::hasUnsaved() {
    return m_mode != FriendTab && GetHeroTeamInfo() != *manager().GetTeam(kind(), int(m_edited) + 1);
}

void HeroTeamFrame::leave(Leaving way) {
    m_leaving = way;
    if (hasUnsaved()) return FormationAlertFrame::Instance()->Show(FormationTeams);
    go(way);
}

void HeroTeamFrame::BackFrame() {
    const size_t edited = m_edited;
    loadTeams();  // drops unsaved changes
    m_edited = edited;
    go(std::exchange(m_leaving, Back));
}

void HeroTeamFrame::go(Leaving way) {
    if (way != Back) return turnTo((m_edited + (way == Next ? 1 : m_teams.size() - 1)) % m_teams.size());
    if (m_mode != FriendTab && placed().empty()) say(Texts::LineupEmpty);
    closeToCaller();
}

void HeroTeamFrame::turnTo(size_t team) {
    m_edited = team;
    m_chosenHero = 0;
    _updateHomeTeamSetUI();
    RefreshHeroTeam();
    RefreshListBoxHero();
}

// --- Opened by other screens

void CHeroTeamMgr::GotoTeamSetting(EType_Team kind, BaseFrame* screen) {
    HeroTeamFrame* editor = HeroTeamFrame::Instance();
    switch (kind) {
        case TeamHome:
        case TeamSandTable: return editor->Show(0, screen);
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
    FormationAlertFrame::on(FormationTeams, {[] { HeroTeamFrame::Instance()->SaveFormation(); },
                                             [] { HeroTeamFrame::Instance()->BackFrame(); }});
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamSandTable) HeroTeamFrame::Instance()->RespMsgSetHeroLineup();
    });
}
