// Part of `ArenaFrame`: the bar of heroes, and the squares on which the player places them.
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Racing/ArenaFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int NoHero = -1, NoCell = -1;

// Returns the heroes for the bar, the best first: awakened ones, then by level and quality.
std::vector<const Hero*> fighters(RacingSetting::E_RacingSettingTab squad) {
    std::vector<const Hero*> heroes = RacingSetting::squad(squad);
    std::ranges::stable_sort(heroes, std::greater{}, [](const Hero* hero) {
        return std::tuple(hero->GetHeroInfo()->Awake, hero->GetLvl(), hero->GetHeroInfo()->Quality);
    });
    return heroes;
}

}  // namespace

E_Game_Camp_State ArenaFrame::camp() const {
    return m_course.phase() == DefenceIsPlaced ? CampDefender : CampAttacker;
}

const CellTypeInfo* ArenaFrame::squareOf(E_Game_Camp_State camp, int number) {
    return green() ? green()->GetCellTypeInfoByCamp(mapSideOf(camp), number) : nullptr;
}

// --- Placing heroes

void ArenaFrame::fillBar() {
    const bool defence = m_course.phase() == DefenceIsPlaced;
    const auto heroes = fighters(defence ? RacingSetting::Defence : RacingSetting::Attack);
    // Fills up the bar with empty items.
    const int inView = int(m_bar->Width() / std::max(float(m_bar->GetTemplate()->Width()), 1.f));
    m_bar->Build(std::max(int(heroes.size()), inView));
    for (int i = 0; i < m_bar->Count(); ++i) {
        auto* item = m_bar->Data(i)->Find<D_Canvas>("CanvasItem");
        const Hero* hero = i < int(heroes.size()) ? heroes[size_t(i)] : nullptr;
        item->setTag(hero ? hero->GetID() : NoHero);
        item->SetTouchEnable(hero);
        item->Show("ImageSelected", false);
        for (const char* part : {"ImgHero", "LabelNum", "ImgBkg"}) item->Show(part, hero);
        item->Show("ImgBkg1", !hero);
        if (!hero) continue;
        showHeroHead(item, *hero, {.icon = "ImgHero", .background = "ImgBkg", .level = ""});
        item->SetText("LabelNum", levelText(hero->GetLvl()));
        onTap(item, this, [this, id = uint32_t(hero->GetID())] { tapHero(id); });
    }
    placeSaved(heroes);
}

void ArenaFrame::placeSaved(const std::vector<const Hero*>& heroes) {
    for (const Hero* hero : heroes)
        if (const CellTypeInfo* square = squareOf(camp(), savedCell(*hero));
            square && m_placed.size() < MostRacers)
            place(uint32_t(hero->GetID()), *square);
    showPlacedGuardian();
}

int ArenaFrame::savedCell(const Hero& hero) const {
    if (m_course.phase() == DefenceIsPlaced) {
        const auto* entry = playerRacing->GetRacingHeroPetInfo(hero.GetHeroInfo()->Mark);
        return entry ? entry->cell : NoCell;
    }
    const LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
    const std::vector<int32_t>& cells = saved.battleCells;
    const std::vector<uint8_t>& heroes = saved.battleHeroes;
    const auto found = std::ranges::find(heroes, uint8_t(hero.GetID()));
    if (found == heroes.end() || cells.size() != heroes.size()) return NoCell;
    return cells[size_t(found - heroes.begin())];
}

D_Canvas* ArenaFrame::barItem(uint32_t hero) const {
    for (int i = 0; i < m_bar->Count(); ++i)
        if (auto* item = m_bar->Data(i)->Find<D_Canvas>("CanvasItem"); item->getTag() == int(hero))
            return item;
    return nullptr;
}

void ArenaFrame::choose(uint32_t hero) {
    constexpr float plain = 1, larger = 1.1f;
    for (uint32_t id : {m_chosen, hero})
        if (D_Canvas* inBar = id == Nobody ? nullptr : barItem(id)) {
            inBar->Show("ImageSelected", id == hero);
            inBar->setScale(id == hero ? larger : plain);
        }
    m_chosen = hero;
}

void ArenaFrame::greyIfPlaced(uint32_t hero) {
    if (D_Canvas* inBar = barItem(hero))
        for (const char* part : {"ImgHero", "ImgBkg"})
            inBar->Find<D_Image>(part)->SetGray(m_placed.contains(hero));
}

// Chooses the hero. If he is on the map already, also takes him back, so that he can be placed elsewhere.
void ArenaFrame::tapHero(uint32_t hero) {
    choose(hero);
    if (!m_placed.contains(hero)) return;
    takeBack(hero);
    lineupChanged();
}

void ArenaFrame::SendHero(Point at, const CellTypeInfo* square) {
    const bool placesHeroes = status() == DefenceIsPlaced || status() == AttackIsPlaced;
    const bool isOwnSquare = square && square->side == mapSideOf(camp());
    if (!placesHeroes || !isOwnSquare || m_chosen == Nobody || m_placed.contains(m_chosen)) return;
    if (m_placed.size() >= MostRacers) return say(Texts::LineupFull);
    if (!place(m_chosen, *square, &at)) return;
    choose(Nobody);
    lineupChanged();
}

void ArenaFrame::lineupChanged() {
    enable("CanvasCheck");
    showPlacedGuardian();
}

bool ArenaFrame::place(uint32_t id, const CellTypeInfo& square, const Point* at) {
    const Hero* own = GetMainPlayer()->GetHeroById(id);
    Hero* figure = own && green() ? fighterOf(*own) : nullptr;
    if (!figure) return false;
    const Point spot = at ? *at : freeSpot(square);
    const auto facing = camp() == CampDefender ? Facing::Left : Facing::Right;
    // Passes the map, since the player's town is still the current one while he places a defence.
    INode* node = BattleNodes::add(*green()->GetMapLayer(), *figure, {spot.x, spot.y}, facing);
    if (!node) return false;
    // If he got room only when the fight begins, he would jump aside then.
    ActionPlayer::GetInstance()->makeRoomFor(node);
    m_placed[id] = {.cell = square.id, .figure = figure};
    greyIfPlaced(id);
    return true;
}

// Returns the middle of a cell in the square that none of the player's heroes has. The search begins with the
// middle cell, and goes on line by line. If all cells are taken, returns a random one.
Point ArenaFrame::freeSpot(const CellTypeInfo& square) const {
    const MapGrid& grid = green()->GetMapLayer()->grid();
    const int width = square.width, cells = std::max(width * width, 1);
    const auto middleOf = [&](int cell) {
        return grid.GetMapPositionByCell(MainArea, square.x + cell % width, square.y + cell / width,
                                         CellPoint::Centre);
    };
    const auto isFree = [&](Point spot) {
        return std::ranges::none_of(m_placed, [&](const auto& other) {
            const INode* node = other.second.figure->GetNode();
            return node && node->getPosition() == spot;
        });
    };
    const int middleCell = width / 2 * width + width / 2;
    for (int i = 0; i < cells; ++i)
        if (const Point spot = middleOf((middleCell + i) % cells); isFree(spot)) return spot;
    return middleOf(randomInt() % cells);
}

void ArenaFrame::takeBack(uint32_t hero) {
    auto found = m_placed.find(hero);
    if (found == m_placed.end()) return;
    Hero* figure = found->second.figure;
    if (ArenaScene* map = green())
        for (Hero* removed : {figure, figure->companion})
            if (removed) map->GetMapLayer()->RemoveNodeByData(removed);
    m_placed.erase(found);
    greyIfPlaced(hero);
}

void ArenaFrame::takeAllBack() {
    while (!m_placed.empty()) takeBack(m_placed.begin()->first);
    choose(Nobody);
    lineupChanged();
}

void ArenaFrame::showPlacedGuardian() {
    std::vector<const Hero*> heroes;
    for (const auto& [id, placed] : m_placed) heroes.push_back(placed.figure);
    m_placedGuardian.show(heroes, StateArena);
}

// --- The saved defence

void ArenaFrame::CheckFormation() {
    if (!GetMainPlayer()->CheckRacingTime(TellingWhen)) return;
    auto lineup = blank<MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP>();
    for (RacingHero& slot : lineup.heroes) slot.skillLevel = 1;  // also in empty slots
    for (const auto& [id, placed] : m_placed) {
        const Hero* hero = GetMainPlayer()->GetHeroById(id);
        if (!hero || lineup.count == MostRacers) continue;
        RacingHero& slot = lineup.heroes[lineup.count++];
        slot.hero = uint16_t(id);
        slot.level = uint8_t(std::max<int>(int(hero->GetLvl()) - 1, 0));
        slot.cell = uint8_t(placed.cell);
        slot.talent = hero->GetTalentID();
    }
    if (!lineup.count) return say(Texts::LineupEmpty);
    playerRacing->UpdateRacingHero(lineup);
    say(Texts::Saved);
    enable("CanvasCheck", false);
}

bool ArenaFrame::isUnsaved() const {
    size_t unchanged = 0;
    for (const Hero* hero : RacingSetting::squad(RacingSetting::Defence)) {
        const auto* entry = playerRacing->GetRacingHeroPetInfo(hero->GetHeroInfo()->Mark);
        if (!entry) continue;
        auto placed = m_placed.find(uint32_t(hero->GetID()));
        if (placed == m_placed.end() || placed->second.cell != entry->cell) return true;
        ++unchanged;
    }
    const bool hasFurtherHeroes = m_placed.size() != unchanged;
    return hasFurtherHeroes;
}
