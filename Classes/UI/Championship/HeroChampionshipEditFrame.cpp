#include "Classes/UI/Championship/HeroChampionshipEditFrame.h"

#include <algorithm>

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/Skills.h"
#include "Classes/Data/TalentSkill.h"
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
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextEmpty = 34445,
    TextTeam = 117045,
};
constexpr auto Theirs = MapSide::Left, Own = MapSide::Right;
constexpr int FacesThem = Facing::DownLeft;
const std::string Buttons = "CanvasCenter.";

ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Territory); }
const CellTypeInfo* squareOf(int cell) {
    return ground() ? ground()->GetCellTypeInfoByCamp(Own, cell) : nullptr;
}

// These return `otherwise` if the tables lack the picture.
std::string iconOfTalent(uint16_t talent, const char* otherwise) {
    const T_SkillInfo* skill = skillOfTalent(talent);
    return skill ? skill->Icon : otherwise;
}
std::string iconOfInscription(const T_ChampionshipPosy& posy, const char* otherwise) {
    const T_EquipmentLvlInfo* firstLine = gearTables().GetConsumeItemInfo(posy.Equipment[0]);
    return firstLine ? formatText("icon/Posy/%d.png", firstLine->Icon) : otherwise;
}

}  // namespace

void HeroChampionshipEditFrame::_initUI() {
    BaseFrame::_initUI();
    m_guardian.attach(get("CanvasProtector"));
    onClick("CanvasBack", [this] { back(); });
    onClick(Buttons + "CanvasRest", [this] {
        clearTeam();
        refreshChanged();
    });
    onClick(Buttons + "CanvasClear", [this] {
        if (m_chosenOnMap == Nobody) return;
        leave(m_chosenOnMap);
        refreshChanged();
    });
    onClick(Buttons + "CanvasSave", [this] {
        enable(Buttons + "CanvasSave", false);
        SaveTeam();
    });
}

void HeroChampionshipEditFrame::_setText() {
    BaseFrame::_setText();
    setText(Buttons + "CanvasRest.Label", Texts::ClearAll);
    setText(Buttons + "CanvasClear.Label", Texts::Clear);
    setText(Buttons + "CanvasSave.Label", Texts::Save);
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
    enable(Buttons + "CanvasSave", false);  // nothing has changed yet
    constexpr bool mayLookAtQueue = false;
    StepManager::Instance()->checkStep(mayLookAtQueue);
}

void HeroChampionshipEditFrame::Close(bool animated) {
    pick(Nobody);
    clearTeam();
    m_equipped = m_chosenInList = Nobody;
    BaseFrame::Close(animated);
}

// --- What the season offers

void HeroChampionshipEditFrame::readSeason() {
    clearTeam();
    m_fighters.clear();
    for (auto& gear : m_gear) gear.clear();
    const ChampionshipMap* season = playerChampionship->ground();
    for (uint16_t hero : playerChampionship->pool(Heroes))
        if (const auto* row = season ? arenaTables().GetChampionshipHero(season->Typ, hero) : nullptr)
            m_fighters.push_back({.row = *row});
    for (uint16_t talent : playerChampionship->pool(Talents))
        if (const auto* row = arenaTables().GetChampionshipTalent(talent))
            m_gear[Talents].push_back({.id = row->Talent,
                                       .limit = row->LimitNum,
                                       .title = uint32_t(row->TalentText1),
                                       .text = uint32_t(row->TalentText2),
                                       .icon = iconOfTalent(row->Talent, emptyIcons[Talents])});
    for (uint16_t inscription : playerChampionship->pool(Inscriptions))
        if (const auto* row = arenaTables().GetChampionshipPosy(inscription))
            m_gear[Inscriptions].push_back({.id = row->ID,
                                            .limit = row->LimitNum,
                                            .title = uint32_t(row->EquipmentText1),
                                            .text = uint32_t(row->EquipmentText2),
                                            .icon = iconOfInscription(*row, emptyIcons[Inscriptions])});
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
        return !id || std::ranges::find(m_gear[list], id, &Gear::id) != m_gear[list].end();
    };
    const size_t count = std::min<size_t>(size_t(std::max(saved.count, 0)), saved.entries.size());
    for (size_t i = 0; i < count && m_team.size() < room(); ++i) {
        const ChampionshipFighter& entry = saved.entries[i];
        const auto fighter =
            std::ranges::find(m_fighters, entry.kind, [](const Fighter& f) { return int32_t(f.row.HeroId); });
        if (fighter == m_fighters.end() || fighter->cell != Nowhere) continue;
        if (!squareOf(entry.cell) || onCell(entry.cell) != Nobody) continue;
        if (!offers(Talents, entry.talent) || !offers(Inscriptions, entry.inscription)) continue;
        fighter->gear[Talents] = entry.talent;
        fighter->gear[Inscriptions] = entry.inscription;
        join(int(fighter - m_fighters.begin()), entry.cell);
    }
}

ChampionshipFighter HeroChampionshipEditFrame::entryOf(const Fighter& fighter) {
    return {.cell = fighter.cell,
            .kind = fighter.row.HeroId,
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
    if (m_team.empty())
        say(TextEmpty);
    else if (isChanged())
        return FormationAlertFrame::Instance()->Show(FormationChampionship);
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
    if (m_chosenOnMap != Nobody) {
        moveChosen(square->id);
    } else if (const int there = onCell(square->id); there != Nobody) {
        pick(there);
    } else {
        if (m_chosenInList == Nobody || m_list != Heroes) return;
        if (m_team.contains(m_chosenInList)) {
            m_chosenInList = Nobody;
            return refresh();
        }
        if (m_team.size() >= room()) return say(Texts::LineupFull);
        join(m_chosenInList, square->id);
    }
    refreshChanged();
}

// Moves the hero who is chosen on the map. If another one is on that square, they change places.
void HeroChampionshipEditFrame::moveChosen(int cell) {
    const int there = onCell(cell), moved = m_chosenOnMap;
    if (there == moved) return;
    if (there != Nobody) m_fighters[size_t(there)].cell = m_fighters[size_t(moved)].cell;
    m_fighters[size_t(moved)].cell = cell;
    pick(Nobody);
    place(moved);
    if (there != Nobody) place(there);
}

void HeroChampionshipEditFrame::join(int hero, int cell) {
    m_team.insert(hero);
    m_fighters[size_t(hero)].cell = cell;
    place(hero);
}

void HeroChampionshipEditFrame::clearTeam() {
    while (!m_team.empty()) leave(*m_team.begin());
}

void HeroChampionshipEditFrame::leave(int hero) {
    Fighter& fighter = m_fighters[size_t(hero)];
    if (m_chosenOnMap == hero) pick(Nobody);
    if (m_equipped == hero) m_equipped = Nobody;
    m_team.erase(hero);
    fighter.cell = Nowhere;
    Hero* figure = std::exchange(fighter.figure, nullptr);
    if (!figure) return;
    if (INode* node = figure->GetNode(); node && ground()) ground()->GetMapLayer()->RemoveNode(node);
    GameObjectManager::Instance()->DestoryObject(figure);
}

void HeroChampionshipEditFrame::place(int hero) {
    Fighter& fighter = m_fighters[size_t(hero)];
    const CellTypeInfo* square = squareOf(fighter.cell);
    if (!square || !square->marker) return;
    const engine::Point at = square->marker->getPosition();
    if (!fighter.figure) {
        fighter.figure = HeroSpec{.kind = fighter.row.HeroId,
                                  .id = hero + 1,
                                  .level = fighter.row.Level,
                                  .skillLevel = fighter.row.SkillLevel,
                                  .protectorLevel = uint8_t(heroCampTables().championshipOfCamps())}
                             .make();
        if (fighter.figure)
            BattleNodes::add(*ground()->GetMapLayer(), *fighter.figure, {at.x, at.y}, FacesThem);
    } else if (INode* node = fighter.figure->GetNode()) {
        ActionPlayer::GetInstance()->SetNodePosiont(node, at.x, at.y, FacesThem);
    }
}

void HeroChampionshipEditFrame::pick(int hero) {
    m_chosenOnMap = hero;
    const Hero* figure = hero == Nobody ? nullptr : m_fighters[size_t(hero)].figure;
    INode* node = figure ? figure->GetNode() : nullptr;
    m_mark.mark(node);
    if (node) node->RunFlashing();
}

void HeroChampionshipEditFrame::refreshChanged() {
    enable(Buttons + "CanvasSave");
    m_list = Heroes;
    m_chosenInList = Nobody;
    refresh();
}
