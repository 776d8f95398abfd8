// Part of `ArenaFrame`: the bar of heroes, and the squares on which the player places them.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Battle/BattleFinale.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

// Returns the heroes for the bar, the best first: awakened ones, then by level and quality.
std::vector<const Hero*> fighters(RacingSetting::E_RacingSettingTab squad) {
    std::vector<const Hero*> heroes = RacingSetting::squad(squad);
    std::ranges::stable_sort(heroes, std::greater{}, [](const Hero* hero) {
        return std::tuple(hero->GetHeroInfo()->Awake, hero->GetLvl(), hero->GetHeroInfo()->Quality);
    });
    return heroes;
}

}  // namespace

// --- Placing heroes

void ArenaFrame::fillBar() {
    const bool defence = m_course.phase() == DefenceIsPlaced;
    const auto heroes = fighters(defence ? RacingSetting::Defence : RacingSetting::Attack);
    // Empty cells fill up the bar.
    const int shown = int(m_bar->Width() / std::max(float(m_bar->GetTemplate()->Width()), 1.f));
    m_bar->Build(std::max(int(heroes.size()), shown));
    for (int i = 0; i < m_bar->Count(); ++i) {
        auto* cell = m_bar->Data(i)->Find<D_Canvas>("CanvasItem");
        const Hero* hero = i < int(heroes.size()) ? heroes[size_t(i)] : nullptr;
        cell->setTag(hero ? hero->GetID() : -1);
        cell->SetTouchEnable(hero);
        cell->Show("ImageSelected", false);
        for (const char* part : {"ImgHero", "LabelNum", "ImgBkg"}) cell->Show(part, hero);
        cell->Show("ImgBkg1", !hero);
        if (!hero) continue;
        showHeroHead(cell, *hero, {.icon = "ImgHero", .background = "ImgBkg", .level = ""});
        cell->SetText("LabelNum", levelText(hero->GetLvl()));
        onTap(cell, this, [this, id = uint32_t(hero->GetID())] { tapHero(id); });
    }
    placeSaved(heroes);
}

void ArenaFrame::placeSaved(const std::vector<const Hero*>& heroes) {
    for (const Hero* hero : heroes) {
        const CellTypeInfo* square =
            ground() ? ground()->GetCellTypeInfoByCamp(mapSideOf(camp()), savedCell(*hero)) : nullptr;
        if (square && m_placed.size() < Most) place(uint32_t(hero->GetID()), *square);
    }
    placed();
}

int ArenaFrame::savedCell(const Hero& hero) const {
    if (m_course.phase() == DefenceIsPlaced) {
        const auto* entry = playerRacing->GetRacingHeroPetInfo(hero.GetHeroInfo()->Mark);
        return entry ? entry->cell : -1;
    }
    const LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
    const auto found = std::ranges::find(saved.battleHeroes, uint8_t(hero.GetID()));
    if (found == saved.battleHeroes.end() || saved.battleCells.size() != saved.battleHeroes.size()) return -1;
    return saved.battleCells[size_t(found - saved.battleHeroes.begin())];
}

D_Canvas* ArenaFrame::item(uint32_t hero) const {
    for (int i = 0; i < m_bar->Count(); ++i)
        if (auto* cell = m_bar->Data(i)->Find<D_Canvas>("CanvasItem"); cell->getTag() == int(hero))
            return cell;
    return nullptr;
}

void ArenaFrame::mark(uint32_t hero) {
    constexpr float plain = 1, larger = 1.1f;
    for (uint32_t id : {m_chosen, hero})
        if (D_Canvas* cell = id ? item(id) : nullptr) {
            cell->Show("ImageSelected", id == hero);
            cell->setScale(id == hero ? larger : plain);
        }
    m_chosen = hero;
}

void ArenaFrame::greyOut(uint32_t hero) {
    if (D_Canvas* cell = item(hero))
        for (const char* part : {"ImgHero", "ImgBkg"})
            cell->Find<D_Image>(part)->SetGray(m_placed.contains(hero));
}

void ArenaFrame::tapHero(uint32_t hero) {
    mark(hero);
    if (!m_placed.contains(hero)) return;
    takeBack(hero);
    enable("CanvasCheck");
    placed();
}

void ArenaFrame::SendHero(Point at, const CellTypeInfo* square) {
    const int phase = m_course.phase();
    const bool places = IsShow() && (phase == DefenceIsPlaced || phase == AttackIsPlaced);
    const bool isWaiting = m_chosen && !m_placed.contains(m_chosen);
    if (!places || !isWaiting || !square || square->side != mapSideOf(camp())) return;
    if (m_placed.size() >= Most) return say(Texts::LineupFull);
    if (!place(m_chosen, *square, &at)) return;
    mark(0);
    enable("CanvasCheck");
    placed();
}

bool ArenaFrame::place(uint32_t id, const CellTypeInfo& square, const Point* at) {
    const Hero* own = GetMainPlayer()->GetHeroById(id);
    ArenaScene* green = ground();
    Hero* figure = own && green ? fighterOf(*own) : nullptr;
    const Point spot = at ? *at : freeSpot(square);
    // Passes the map, since the player's town is still the current one while he places a defence.
    if (!figure || !BattleNodes::add(*green->GetMapLayer(), *figure, {spot.x, spot.y},
                                     camp() == CampDefender ? Facing::Left : Facing::Right))
        return false;
    m_placed[id] = {square.id, figure};
    greyOut(id);
    return true;
}

// Returns a position in the square where none of the player's heroes is, the middle first; a random one if all
// are taken.
Point ArenaFrame::freeSpot(const CellTypeInfo& square) const {
    const MapGrid& grid = ground()->GetMapLayer()->grid();
    const auto spot = [&](int i) {
        return grid.GetMapPositionByCell(MainArea, square.x + i % square.width, square.y + i / square.width,
                                         CellPoint::Centre);
    };
    const int cells = std::max(square.width * square.width, 1),
              middle = square.width / 2 * (square.width + 1);
    for (int i = 0; i < cells; ++i) {
        const int cell = (middle + i) % cells;
        if (std::ranges::none_of(m_placed, [&](const auto& other) {
                const INode* node = other.second.figure->GetNode();
                return node && node->getPosition() == spot(cell);
            }))
            return spot(cell);
    }
    return spot(randomInt() % cells);
}

void ArenaFrame::takeBack(uint32_t hero) {
    auto found = m_placed.find(hero);
    if (found == m_placed.end()) return;
    if (ArenaScene* green = ground())
        for (Hero* figure : {found->second.figure, found->second.figure->companion})
            if (figure) green->GetMapLayer()->RemoveNodeByData(figure);
    m_placed.erase(found);
    greyOut(hero);
}

void ArenaFrame::takeAllBack() {
    while (!m_placed.empty()) takeBack(m_placed.begin()->first);
    mark(0);
    enable("CanvasCheck");
    placed();
}

void ArenaFrame::placed() {
    std::vector<const Hero*> heroes;
    for (const auto& [id, one] : m_placed) heroes.push_back(one.figure);
    m_placedGuardian.show(heroes, StateArena);
}

// --- The saved defence

void ArenaFrame::CheckFormation() {
    if (!GetMainPlayer()->CheckRacingTime(true)) return;
    auto lineup = request<MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP>();
    for (RacingHero& slot : lineup.heroes) slot.skillLevel = 1;
    for (const auto& [id, one] : m_placed) {
        const Hero* hero = GetMainPlayer()->GetHeroById(id);
        if (!hero || lineup.count == Most) continue;
        RacingHero& slot = lineup.heroes[lineup.count++];
        slot.hero = uint16_t(id);
        slot.level = uint8_t(std::max<int>(int(hero->GetLvl()) - 1, 0));
        slot.cell = uint8_t(one.cell);
        slot.talent = hero->GetTalentID();
    }
    if (!lineup.count) return say(Texts::LineupEmpty);
    playerRacing->UpdateRacingHero(lineup);
    say(Texts::Saved);
    enable("CanvasCheck", false);
}

bool ArenaFrame::isUnsaved() const {
    size_t kept = 0;
    for (const Hero* hero : RacingSetting::squad(RacingSetting::Defence)) {
        const auto* entry = playerRacing->GetRacingHeroPetInfo(hero->GetHeroInfo()->Mark);
        if (!entry) continue;
        auto placed = m_placed.find(uint32_t(hero->GetID()));
        if (placed == m_placed.end() || placed->second.cell != entry->cell) return true;
        ++kept;
    }
    return kept != m_placed.size();
}
