#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Logic/Championship/Player_HeroChampionship.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/NormalMap.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using Model = Player_HeroChampionship;

namespace {

enum : uint32_t {
    TextEmpty = 34445,
    TextTeam = 117045,
};
constexpr auto Theirs = MapSide::Left, Own = MapSide::Right;
constexpr int FacesThem = Facing::DownLeft;
constexpr const char* lists[] = {"ListBoxHero", "ListBoxTalent", "ListBoxPosy"};
static_assert(std::size(lists) == HeroChampionshipEditFrame::Inscriptions + 1);

ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory); }
const CellTypeInfo* squareOf(int cell) {
    return ground() ? ground()->GetCellTypeInfoByCamp(Own, cell) : nullptr;
}

std::string iconOfTalent(uint16_t talent) {
    const T_SkillInfo* skill = skillOfTalent(talent);
    return skill ? skill->Icon : HeroChampionshipEditFrame::emptyIcons[HeroChampionshipEditFrame::Talents];
}
std::string iconOfInscription(const T_ChampionshipPosy& posy) {
    const T_EquipmentLvlInfo* row = gearTables().GetConsumeItemInfo(posy.Equipment[0]);
    return row ? formatText("icon/Posy/%d.png", row->Icon)
               : HeroChampionshipEditFrame::emptyIcons[HeroChampionshipEditFrame::Inscriptions];
}

}  // namespace

D_ListBox* HeroChampionshipEditFrame::list(List list) const {
    return get<D_ListBox>(std::string("CanvasBottom.") + lists[list]);
}

void HeroChampionshipEditFrame::_initUI() {
    BaseFrame::_initUI();
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasBack", [this] { back(); });
    onClick("CanvasCenter.CanvasRest", [this] {
        while (!m_team.empty()) leave(*m_team.begin());
        refreshChanged();
    });
    onClick("CanvasCenter.CanvasClear", [this] {
        if (m_chosenOnMap == Nobody) return;
        leave(m_chosenOnMap);
        refreshChanged();
    });
    onClick("CanvasCenter.CanvasSave", [this] {
        enable("CanvasCenter.CanvasSave", false);
        SaveTeam();
    });
}

void HeroChampionshipEditFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasCenter.CanvasRest.Label", Texts::ClearAll);
    setText("CanvasCenter.CanvasClear.Label", Texts::Clear);
    setText("CanvasCenter.CanvasSave.Label", Texts::Save);
    setText("CanvasRight.LabelTitle", TextTeam);
}

void HeroChampionshipEditFrame::_initData() {
    readSeason();
    if (ArenaScene* scene = ground()) {
        scene->SetHeroBaseVisible(Theirs, false);
        scene->SetHeroBaseVisible(Own, true);
        scene->CameraMoveToRight(0);
    }
    loadTeam();
    refreshChanged();
    enable("CanvasCenter.CanvasSave", false);
    StepManager::Instance()->checkStep(false);
}

void HeroChampionshipEditFrame::Close(bool animated) {
    pick(Nobody);
    while (!m_team.empty()) leave(*m_team.begin());
    m_equipped = m_chosenInList = Nobody;
    BaseFrame::Close(animated);
}

// --- What the season offers

void HeroChampionshipEditFrame::readSeason() {
    while (!m_team.empty()) leave(*m_team.begin());
    m_fighters.clear();
    for (auto& gear : m_gear) gear.clear();
    const ChampionshipMap* season = playerChampionship->ground();
    for (uint16_t hero : playerChampionship->pool(Model::Heroes))
        if (const auto* row = season ? arenaTables().GetChampionshipHero(season->Typ, hero) : nullptr)
            m_fighters.push_back({.kind = *row});
    for (uint16_t talent : playerChampionship->pool(Model::Talents))
        if (const auto* row = arenaTables().GetChampionshipTalent(talent))
            m_gear[Talents].push_back({.id = row->Talent,
                                       .limit = row->LimitNum,
                                       .title = uint32_t(row->TalentText1),
                                       .text = uint32_t(row->TalentText2),
                                       .icon = iconOfTalent(row->Talent)});
    for (uint16_t inscription : playerChampionship->pool(Model::Inscriptions))
        if (const auto* row = arenaTables().GetChampionshipPosy(inscription))
            m_gear[Inscriptions].push_back({.id = row->ID,
                                            .limit = row->LimitNum,
                                            .title = uint32_t(row->EquipmentText1),
                                            .text = uint32_t(row->EquipmentText2),
                                            .icon = iconOfInscription(*row)});
}

size_t HeroChampionshipEditFrame::room() const {
    const ChampionshipMap* season = playerChampionship->ground();
    return std::min<size_t>(season ? season->HeroNum : 0, T_ChampionshipTeamInfo().entries.size());
}

// Loads the saved line-up. Leaves out heroes whom this season doesn't offer, or not with this talent and
// inscription, and heroes whose square isn't free.
void HeroChampionshipEditFrame::loadTeam() {
    const T_ChampionshipTeamInfo saved = CHeroTeamMgr::Instance()->GetHeroChampionshipEdit();
    const auto offers = [this](List list, int id) {
        return !id || std::any_of(m_gear[list].begin(), m_gear[list].end(),
                                  [id](const Gear& gear) { return gear.id == id; });
    };
    const size_t count = std::min<size_t>(size_t(std::max(saved.count, 0)), saved.entries.size());
    for (size_t i = 0; i < count && m_team.size() < room(); ++i) {
        const auto [cell, hero, talent, inscription] = saved.entries[i];
        const auto fighter = std::find_if(m_fighters.begin(), m_fighters.end(),
                                          [id = hero](const Fighter& f) { return f.kind.HeroId == id; });
        if (fighter == m_fighters.end() || fighter->cell != Nowhere || !squareOf(cell) ||
            onCell(cell) != Nobody || !offers(Talents, talent) || !offers(Inscriptions, inscription))
            continue;
        fighter->gear[Talents] = talent;
        fighter->gear[Inscriptions] = inscription;
        join(int(fighter - m_fighters.begin()), cell);
    }
}

ChampionshipFighter HeroChampionshipEditFrame::entryOf(const Fighter& fighter) {
    return {.cell = fighter.cell,
            .kind = fighter.kind.HeroId,
            .talent = fighter.gear[Talents],
            .inscription = fighter.gear[Inscriptions]};
}

void HeroChampionshipEditFrame::SaveTeam() {
    if (m_team.size() > room()) return;
    if (m_team.empty()) return say(TextEmpty);
    T_ChampionshipTeamInfo team;
    for (int i : m_team) team.entries[size_t(team.count++)] = entryOf(m_fighters[size_t(i)]);
    CHeroTeamMgr::Instance()->SaveHeroChampionshipEdit(team);
}

bool HeroChampionshipEditFrame::isChanged() const {
    const T_ChampionshipTeamInfo& saved = CHeroTeamMgr::Instance()->GetHeroChampionshipEdit();
    if (saved.count != int32_t(m_team.size())) return true;
    const auto end = saved.entries.begin() + saved.count;
    return !std::all_of(m_team.begin(), m_team.end(), [&](int i) {
        return std::find(saved.entries.begin(), end, entryOf(m_fighters[size_t(i)])) != end;
    });
}

void HeroChampionshipEditFrame::back() {
    if (m_team.empty()) say(TextEmpty);
    if (!m_team.empty() && isChanged()) return FormationAlertFrame::Instance()->Show(FormationChampionship);
    playerChampionship->ReturnHome();
}

// --- On the map

int HeroChampionshipEditFrame::onCell(int cell) const {
    const auto there =
        std::find_if(m_team.begin(), m_team.end(), [&](int i) { return m_fighters[size_t(i)].cell == cell; });
    return there == m_team.end() ? Nobody : *there;
}

void HeroChampionshipEditFrame::SendHero(engine::Point, const CellTypeInfo* square) {
    if (!IsShow()) return;
    if (!square) {
        pick(Nobody);
        m_list = Heroes;
        return refresh();
    }
    if (square->side != Own) return;
    const int there = onCell(square->id), picked = m_chosenOnMap;
    if (picked == Nobody && there == Nobody) {
        if (m_chosenInList == Nobody || m_list != Heroes) return;
        if (m_team.contains(m_chosenInList)) {
            m_chosenInList = Nobody;
            return refresh();
        }
        if (m_team.size() >= room()) return say(Texts::LineupFull);
        join(m_chosenInList, square->id);
    } else if (picked == Nobody) {
        pick(there);
    } else if (there != picked) {
        if (there != Nobody) std::swap(m_fighters[size_t(there)].cell, m_fighters[size_t(picked)].cell);
        m_fighters[size_t(picked)].cell = square->id;
        pick(Nobody);
        place(picked);
        if (there != Nobody) place(there);
    }
    refreshChanged();
}

void HeroChampionshipEditFrame::join(int i, int cell) {
    m_team.insert(i);
    m_fighters[size_t(i)].cell = cell;
    place(i);
}

void HeroChampionshipEditFrame::leave(int i) {
    Fighter& fighter = m_fighters[size_t(i)];
    if (m_chosenOnMap == i) pick(Nobody);
    if (m_equipped == i) m_equipped = Nobody;
    m_team.erase(i);
    fighter.cell = Nowhere;
    Hero* figure = std::exchange(fighter.figure, nullptr);
    if (!figure) return;
    if (INode* node = figure->GetNode(); node && ground()) ground()->GetMapLayer()->RemoveNode(node);
    GameObjectManager::Instance()->DestoryObject(figure);
}

void HeroChampionshipEditFrame::place(int i) {
    Fighter& fighter = m_fighters[size_t(i)];
    const CellTypeInfo* square = squareOf(fighter.cell);
    if (!square || !square->marker) return;
    const engine::Point at = square->marker->getPosition();
    if (!fighter.figure) {
        fighter.figure = HeroSpec{.kind = fighter.kind.HeroId,
                                  .id = i + 1,
                                  .level = fighter.kind.Level,
                                  .skillLevel = fighter.kind.SkillLevel,
                                  .protectorLevel = uint8_t(heroCampTables().championshipOfCamps())}
                             .make();
        if (fighter.figure)
            BattleNodes::add(*ground()->GetMapLayer(), *fighter.figure, {at.x, at.y}, FacesThem);
    } else if (INode* node = fighter.figure->GetNode()) {
        ActionPlayer::GetInstance()->SetNodePosiont(node, at.x, at.y, FacesThem);
    }
}

void HeroChampionshipEditFrame::pick(int i) {
    m_chosenOnMap = i;
    const Hero* figure = i == Nobody ? nullptr : m_fighters[size_t(i)].figure;
    INode* node = figure ? figure->GetNode() : nullptr;
    m_mark.mark(node);
    if (node) node->RunFlashing();
}

void HeroChampionshipEditFrame::refreshChanged() {
    enable("CanvasCenter.CanvasSave");
    m_list = Heroes;
    m_chosenInList = Nobody;
    refresh();
}
