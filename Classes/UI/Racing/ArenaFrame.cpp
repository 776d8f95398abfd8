#include "Classes/UI/Racing/ArenaFrame.h"

#include "Classes/Battle/BattleGround.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/kernel/SceneArenaProcessor.h"
#include "Classes/Battle/video/GameBattlePlayer.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/Racing.h"
#include "Classes/Logic/scene/ArenaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BattleFinale.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/HeroTeams/FormationAlertFrame.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Partner/ShareExit.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Racing/RacingFrame.h"
#include "Classes/UI/Racing/RacingSetting.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

enum : uint32_t { TextRank = 31227, TextOwnSide = 31498, TextTheirSide = 31499, TextPlaceThem = 34550 };
enum { FriendVictory = 48, FriendDefeat = 49 };  // effects
constexpr int AttackerSide = 0, DefenderSide = 1;
constexpr const char* ShareButton = "CanvasWinFlag.VelmoraCanvs.CanvasShare";
constexpr float PlacingTime = 30, RaceTime = 180;

ArenaScene* ground() { return SceneManager::GetInstance()->FindScene<ArenaScene>(SceneKind::Arena); }

const T_NobilityInfo* rankOf(int64_t power) {
    return itemTables().GetNobilityInfoByBattlePower(int32_t(power));
}

// Whom the bar offers: of each family the one with the highest level, the best ones first.
std::vector<const Hero*> fighters(RacingSetting::E_RacingSettingTab squad) {
    std::vector<const Hero*> heroes = RacingSetting::squad(squad);
    std::ranges::stable_sort(heroes, std::greater{}, [](const Hero* hero) {
        return std::tuple(hero->GetHeroInfo()->Awake, hero->GetLvl(), hero->GetHeroInfo()->Quality);
    });
    return heroes;
}

// One of the other side, with all that the server says about him.
HeroSpec specOf(const RacingHero& slot, int id, const NewRacingEnemyInfoXData* more) {
    HeroSpec spec{.kind = slot.hero,
                  .id = id,
                  .level = slot.level,
                  .skillLevel = slot.skillLevel,
                  .talent = slot.talent,
                  .posyLevel = slot.posyLevel,
                  .hallow = slot.hallow};
    std::ranges::copy(slot.posys, spec.posys.begin());
    if (!more) return spec;
    const auto his = [&](const auto& list, uint8_t count) {
        const auto entries = Message::entries(list, count);
        auto found = std::ranges::find(entries, slot.hero, [](const auto& entry) { return entry.hero; });
        return found == entries.end() ? nullptr : &*found;
    };
    if (const auto* arms = his(more->soulArms, more->soulArmsCount)) spec.soulArms = *arms;
    if (const auto* pet = his(more->pets, more->petCount))
        spec.pet = {.kind = pet->kind, .id = id, .level = pet->level, .skillExp = pet->skillExp};
    if (const auto* fate = his(more->fates, more->bonusCount)) spec.fateLevel = fate->level;
    if (const auto* skin = his(more->skins, more->bonusCount))
        std::ranges::copy(skin->bonuses, spec.skin.begin());
    if (const auto* guardian = his(more->guardians, more->bonusCount)) spec.protectorLevel = guardian->level;
    if (const auto* peak = his(more->peaks, more->bonusCount)) spec.peakLevel = peak->level;
    return spec;
}

}  // namespace

ArenaFrame::ArenaFrame()
    : BaseFrame("arena.xml"),
      m_course({{.id = DefenceIsPlaced, .timed = false},
                {.id = AttackIsPlaced, .seconds = PlacingTime, .then = [this] { begin(); }},
                {.id = Fights,
                 .seconds = RaceTime,
                 .begins = [this] { fight(); },
                 // Whoever stands better has won.
                 .then = [] { SceneArenaInterface::Instance()->EndBattle(true); }},
                {.id = Over, .timed = false},
                {.id = Replays, .seconds = RaceTime}}) {}

void ArenaFrame::_initUI() {
    BaseFrame::_initUI();
    m_course.attach(*layout());
    m_guardian.attach(get("CanvasProtector"));
    m_placedGuardian.attach(get("CanvasProtector_Edit"));
    find(m_bar, "CanvasHero.ListBoxHero");
    for (const char* exit : {"CloseImg", "CanvasExit", "CanvasWinFlag.CanvasReportExit"})
        onClick(exit, [this] { leave(); });
    attachShareExit(
        this, get<D_Canvas>("CanvasWinFlag.VelmoraCanvs"), [this] { leave(); }, [this] { tellFriend(); });
    show("CanvasWinFlag.VelmoraCanvs", false);
    show("CanvasExit", false);
    m_restAt = get("CanvasRest");
    onClick("CanvasRest", [this] { takeAllBack(); });
    onClick("CanvasCheck", [this] { CheckFormation(); });
    onClick("CanvasTop.CanvasStart", [this] { m_line.empty() ? say(TextPlaceThem) : begin(); });
}

void ArenaFrame::_setText() {
    BaseFrame::_setText();
    setText("CanvasCheck.Label", Texts::Save);
    setText("CanvasRest.Label", Texts::ClearAll);
    setText("CanvasTop.CanvasStart.Label", Texts::FightNow);
    for (const char* exit : {"CanvasExit.Label", "CanvasWinFlag.CanvasReportExit.Label"})
        setText(exit, Texts::Leave);
    setText("CanvasWinFlag.CanvasCenter.CanvasRank.LabelTitle", TextRank);
    setText("CanvasWinFlag.CanvasCenter.CanvasPlay.Word", Texts::Victory);
    setText("CanvasWinFlag.CanvasCenter.LabelLost", Texts::NotThisTime);
    setText("CanvasWinFlag.CanvasLeft.LabelTitle", TextOwnSide);
    setText("CanvasWinFlag.CanvasRight.LabelTitle", TextTheirSide);
    setText("CanvasTop.LabelTip", TextPlaceThem);
}

bool ArenaFrame::isFriend() const { return GameLogic::Instance()->GetState() == StateFriendRacing; }
int ArenaFrame::side() const { return m_course.phase() == DefenceIsPlaced ? DefenderSide : AttackerSide; }

// --- A new visit

void ArenaFrame::Show(E_ARANA_STATUS status) {
    m_line.clear();
    m_camera.reset();
    m_own.clear(), m_theirs.clear();
    m_chosen = 0;
    m_begins.release();
    m_replays = status == Replays;
    m_enemy = m_replays                   ? NewRacingEnemyInfo{}
              : status == DefenceIsPlaced ? NewRacingEnemyInfo{}
              : isFriend()                ? playerRacing->friendInfo.enemy
                                          : playerRacing->GetRacingEnemyInfo();
    m_practice = status == AttackIsPlaced && m_enemy.rank == -1;
    BaseFrame::Show();
    m_shine.stop();
    SceneArenaInterface::Instance()->screen = this;
    RacingFrame::Instance()->Close();

    for (int player : {0, 1}) InitArenaProgressMax(player, 1);
    show("CanvasWinFlag", false);
    show("CanvasProtector", false);
    m_placedGuardian.setVisible(!m_replays);
    show("CloseImg", status == DefenceIsPlaced);
    show("CanvasExit", m_replays);
    show("CanvasCheck", status == DefenceIsPlaced);
    enable("CanvasCheck", false);
    show("CanvasRest", !m_replays);
    auto* bar = get("CanvasHero");
    if (m_barY < 0) m_barY = bar->getPositionY();
    bar->stopActions();
    bar->setPositionY(m_barY);
    bar->setVisible(!m_replays);
    // Beside the button that saves, or alone in the middle.
    auto* rest = get("CanvasRest");
    rest->setPosition(status == DefenceIsPlaced ? m_restAt.x() : (layout()->Width() - rest->Width()) / 2.f,
                      rest->getPosition().y);
    show("CanvasTop");
    show("CanvasTop.CanvasStart", status == AttackIsPlaced);
    show("CanvasTop.LabelTip", status == DefenceIsPlaced);
    show("CanvasTop.CanvasTime", status != DefenceIsPlaced);
    m_course.reset();
    m_course.enter(status);
    showSides();
    if (ArenaScene* green = ground()) {
        green->SetHeroBaseVisible(AttackerSide, status == AttackIsPlaced);
        green->SetHeroBaseVisible(DefenderSide, status == DefenceIsPlaced);
        if (status == DefenceIsPlaced) green->CameraMoveToRight(0);
        if (m_replays) green->PlayMapNode();
    }
    if (!m_replays) fillBar();
}

void ArenaFrame::showSides() {
    const bool defence = m_course.phase() == DefenceIsPlaced;
    const NewRacingReportInfo report = RacingFrame::Instance()->GetRacingReportInfo();
    const std::string own = GetMainPlayer()->GetName();
    const std::string other = text(m_replays ? report.name : m_enemy.name);
    // The attacker stands at the left.
    const bool ownAttack = !defence && (!m_replays || report.attacked);
    const std::string names[] = {defence ? "" : ownAttack ? own : other, defence || !ownAttack ? own : other};
    const T_NobilityInfo* ranks[] = {rankOf(GetMainPlayer()->GetBattlePower()), rankOf(m_enemy.power)};
    show("CanvasTop.CanvasPlayer_1", !defence);  // nobody attacks yet
    for (int player : {0, 1}) {
        const std::string place = formatText("CanvasTop.CanvasPlayer_%d.", player + 1);
        setText(place + "LabelName", names[player]);
        const T_NobilityInfo* rank = defence || m_replays ? nullptr : ranks[player];
        show(place + "ImgNobility", rank);
        show(place + "ImgNobilityNum", rank);
        if (!rank) continue;
        setPicture(place + "ImgNobility", rank->Icon);
        setPicture(place + "ImgNobilityNum", rank->Icon1);
    }
}

void ArenaFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    BaseFrame::Close(animated);
    if (!wasShown) return;
    StopFestivalRewardEffect();
    m_shine.stop();
    m_course.reset();
    m_line.clear();
    if (SceneArenaInterface::Instance()->screen == this) SceneArenaInterface::Instance()->screen = nullptr;
}

// --- Who stands where

void ArenaFrame::fillBar() {
    const bool defence = m_course.phase() == DefenceIsPlaced;
    const auto heroes = fighters(defence ? RacingSetting::Defence : RacingSetting::Attack);
    // The bar is never shorter than it is wide.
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
        cell->SetText("LabelNum", formatText(GetTextInfo(Texts::ShortLevel), int(hero->GetLvl())));
        onTap(cell, this, [this, id = uint32_t(hero->GetID())] { tapHero(id); });
    }

    const LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
    for (const Hero* hero : heroes) {
        int cell = -1;
        if (defence) {
            if (const auto* entry = playerRacing->GetRacingHeroPetInfo(hero->GetHeroInfo()->Mark))
                cell = entry->cell;
        } else if (saved.battleCells.size() == saved.battleHeroes.size()) {
            const auto found = std::ranges::find(saved.battleHeroes, uint8_t(hero->GetID()));
            if (found != saved.battleHeroes.end())
                cell = saved.battleCells[size_t(found - saved.battleHeroes.begin())];
        }
        const CellTypeInfo* square = ground() ? ground()->GetCellTypeInfoByCamp(side(), cell) : nullptr;
        if (square && m_line.size() < Most) place(uint32_t(hero->GetID()), *square);
    }
    placed();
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
            cell->Find<D_Image>(part)->SetGray(m_line.contains(hero));
}

void ArenaFrame::tapHero(uint32_t hero) {
    mark(hero);
    if (!m_line.contains(hero)) return;
    takeBack(hero);
    enable("CanvasCheck");
    placed();
}

void ArenaFrame::SendHero(Point at, const CellTypeInfo* square) {
    const int phase = m_course.phase();
    if (!IsShow() || !m_chosen || !square || (phase != DefenceIsPlaced && phase != AttackIsPlaced) ||
        square->camp != side() || m_line.contains(m_chosen))
        return;
    if (m_line.size() >= Most) return say(Texts::LineupFull);
    if (!place(m_chosen, *square, &at)) return;
    mark(0);
    enable("CanvasCheck");
    placed();
}

bool ArenaFrame::place(uint32_t id, const CellTypeInfo& square, const Point* at) {
    constexpr int left = 2, right = 6;
    const Hero* own = GetMainPlayer()->GetHeroById(id);
    ArenaScene* green = ground();
    Hero* figure = own && green ? fighterOf(*own) : nullptr;
    const Point spot = at ? *at : freeSpot(square);
    // While a defence is placed, the own hill still counts as the current map.
    if (!figure || !BattleNodes::add(*green->GetMapLayer(), *figure, {spot.x, spot.y},
                                     side() == DefenderSide ? left : right))
        return false;
    m_line[id] = {square.id, figure};
    greyOut(id);
    return true;
}

// Where nobody of the square stands yet.
Point ArenaFrame::freeSpot(const CellTypeInfo& square) const {
    const MapGrid& grid = ground()->GetMapLayer()->grid();
    const auto spot = [&](int i) {
        return grid.GetMapPositionByCell(0, square.x + i % square.side, square.y + i / square.side, true);
    };
    const int cells = std::max(square.side * square.side, 1), middle = square.side / 2 * (square.side + 1);
    for (int i = 0; i < cells; ++i) {
        const int cell = (middle + i) % cells;
        if (std::ranges::none_of(m_line, [&](const auto& other) {
                const INode* node = other.second.figure->GetNode();
                return node && node->getPosition() == spot(cell);
            }))
            return spot(cell);
    }
    return spot(randomInt() % cells);
}

void ArenaFrame::takeBack(uint32_t hero) {
    auto found = m_line.find(hero);
    if (found == m_line.end()) return;
    if (ArenaScene* green = ground())
        for (Hero* figure : {found->second.figure, found->second.figure->companion})
            if (figure) green->GetMapLayer()->RemoveNodeByData(figure);
    m_line.erase(found);
    greyOut(hero);
}

void ArenaFrame::takeAllBack() {
    while (!m_line.empty()) takeBack(m_line.begin()->first);
    mark(0);
    enable("CanvasCheck");
    placed();
}

void ArenaFrame::placed() {
    std::vector<const Hero*> heroes;
    for (const auto& [id, one] : m_line) heroes.push_back(one.figure);
    m_placedGuardian.show(heroes, StateArena);
}

// --- The saved defence

void ArenaFrame::CheckFormation() {
    if (!GetMainPlayer()->CheckRacingTime(true)) return;
    auto lineup = request<MSG_REQUEST_NEW_RACING_SAVE_DEFEND_LINEUP>();
    for (RacingHero& slot : lineup.heroes) slot.skillLevel = 1;
    for (const auto& [id, one] : m_line) {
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
        auto placed = m_line.find(uint32_t(hero->GetID()));
        if (placed == m_line.end() || placed->second.cell != entry->cell) return true;
        ++kept;
    }
    return kept != m_line.size();
}

// --- The race

void ArenaFrame::begin() {
    if (m_course.phase() != AttackIsPlaced || !m_begins.take()) return;
    savePlaces();
    // Nobody asks the server about practice, or among friends.
    if (m_practice || isFriend()) return m_course.enter(Fights);
    send(request(1762));
}

void ArenaFrame::RespRacingBegin() {
    if (IsShow() && m_course.phase() == AttackIsPlaced) m_course.enter(Fights);
}

void ArenaFrame::savePlaces() {
    LocalData_Racing& saved = UserLocalData::Instance()->GetRacingHeroInfo();
    LocalData_Racing now = saved;
    now.battleCells.clear(), now.battleHeroes.clear();
    for (const auto& [id, one] : m_line) {
        now.battleCells.push_back(one.cell);
        now.battleHeroes.push_back(uint8_t(id));
    }
    if (now == saved) return;
    saved = std::move(now);
    UserLocalData::Instance()->SetChanged(LocalRacing);
    UserLocalData::Instance()->FlushData(LocalRacing);
}

void ArenaFrame::fight() {
    if (ExitFrame::Instance()->IsShow()) ExitFrame::Instance()->Close();
    mark(0);
    for (const char* gone : {"CanvasRest", "CanvasTop.CanvasStart"}) show(gone, false);
    // The bar makes room for the green.
    constexpr float slides = 0.3f;
    D_Control* bar = get("CanvasHero");
    bar->run(MoveBy::create(slides, {0, -m_barY - float(bar->Height())}));
    m_placedGuardian.setVisible(false);
    show("CanvasExit");
    auto* arena = SceneArenaInterface::Instance();
    std::vector<const Hero*> heroes;
    for (const auto& [id, one] : m_line) {
        arena->AddAttackerHero(one.figure->GetNode(), one.figure, uint8_t(one.cell));
        heroes.push_back(one.figure);
        m_own[one.figure->GetBaseID()] = int(one.figure->GetLvl());
    }
    m_guardian.setVisible(true);
    m_guardian.show(heroes, StateArena);
    pushEnemies();
    arena->StartBattle();
    if (ArenaScene* green = ground()) {
        green->SetHeroBaseVisible(AttackerSide, false);
        green->PlayMapNode();
    }
}

void ArenaFrame::pushEnemies() {
    constexpr int left = 2;
    const auto* more =
        isFriend() ? &playerRacing->friendInfo.more : playerRacing->GetRacingEnemyPetInfo(m_enemy.userId);
    int id = 0;
    for (const RacingHero& slot : Message::entries(m_enemy.heroes, m_enemy.count)) {
        Hero* hero = specOf(slot, id++, more).makeForBattle();
        const CellTypeInfo* square =
            ground() ? ground()->GetCellTypeInfoByCamp(DefenderSide, slot.cell) : nullptr;
        if (!hero || !square) continue;
        m_theirs[slot.hero] = slot.level;
        const Point spot = freeSpot(*square);
        INode* node = BattleNodes::add(*hero, {spot.x, spot.y}, left);
        SceneArenaInterface::Instance()->AddDefenderHero(node, hero, slot.cell);
    }
}

void ArenaFrame::Update(float seconds) {
    if (!IsShow()) return;
    m_course.update(seconds);
    if (m_course.phase() == Fights) m_camera.follow(*SceneArenaProcessor::Instance(), seconds);
    if (m_course.phase() == Replays) m_camera.follow(*GameBattlePlayer::Instance(), seconds);
}

int32_t ArenaFrame::opponentPower() const { return isFriend() || m_practice ? 0 : m_enemy.power; }

void ArenaFrame::InitArenaProgressMax(int player, int32_t hp) {
    auto* bar = get<D_ProgressEx>(formatText("CanvasTop.CanvasPlayer_%d.Progress", player + 1));
    bar->SetMaximum(hp);
    bar->SetContentValue(hp);
}

void ArenaFrame::SetArenaProgress(int player, int32_t hp) {
    get<D_ProgressEx>(formatText("CanvasTop.CanvasPlayer_%d.Progress", player + 1))->SetContentValue(hp);
}

void ArenaFrame::SetSendHeroInfo(int player, uint16_t kind, int level) {
    const bool ownAttack = RacingFrame::Instance()->GetRacingReportInfo().attacked;
    ((player == AttackerSide) == ownAttack ? m_own : m_theirs)[kind] = level;
}

// --- What has come of it

void ArenaFrame::BattleEnd(int32_t, bool won, bool ownAttack) {
    if (!IsShow() || m_course.phase() == Over) return;
    if (!m_replays && !m_practice) {
        RequestRacingBattleEnd(won);
        if (isFriend()) RequestFriendRacingEnd(m_enemy.userId, won ? FriendRacingWon : FriendRacingLost);
    }
    m_course.enter(Over);
    for (const char* gone : {"CanvasTop", "CanvasExit", "CanvasProtector", "CanvasHero"}) show(gone, false);
    show("CanvasWinFlag");
    // The partner's players tell their friends that they have raced against them.
    const bool tells = IsVelmoraVersion() && isFriend();
    show("CanvasWinFlag.VelmoraCanvs", tells);
    show("CanvasWinFlag.CanvasReportExit", !tells);
    enable(ShareButton);

    const std::string page = "CanvasWinFlag.CanvasCenter.";
    const int32_t rank = playerRacing->rank;
    const bool counts = ownAttack && !isFriend() && !m_replays && !m_practice;
    show(page + "CanvasHonor", counts);
    show(page + "CanvasRank", counts);
    if (counts) {
        // A place lies before him whom the player has beaten, if that one stood higher.
        const int32_t climbs = won && uint32_t(rank) > uint32_t(m_enemy.rank) ? rank - m_enemy.rank : 0;
        setText(page + "CanvasRank.LabelRank", std::to_string(rank - climbs));
        show(page + "CanvasRank.CanvasUp", won);
        setText(page + "CanvasRank.CanvasUp.LabelNum", std::to_string(climbs));
        if (const RacingEachPrize* prize = arenaTables().GetRacingEachPrize(rank))
            setText(page + "CanvasHonor.LabelNum", std::to_string(prize->values[won ? 1 : 2]));
    }
    show(page + "CanvasPlay", won);
    show(page + "ImageWinBkg", !won);
    show(page + "LabelLost", !won);
    D_Control* flag = get(page + (won ? "CanvasPlay" : "ImageWinBkg"));
    if (isFriend()) {
        m_shine.play(won ? FriendVictory : FriendDefeat, flag);
        BattleGround::celebrate(won);
    } else {
        BattleFinale::raiseFlag(m_shine, flag, won);
    }
    fillResult("CanvasWinFlag.CanvasLeft.ListBoxBattle", m_own);
    fillResult("CanvasWinFlag.CanvasRight.ListBoxBattle", m_theirs);
}

void ArenaFrame::tellFriend() {
    VelmoraPromptFrame::Instance()->Show(VelmoraPromptFrame::HasRaces, {m_enemy.userId},
                                         [this] { enable(ShareButton, false); });
}

void ArenaFrame::RespFestivalBattleItem() {
    if (status() != Over || m_replays) return;
    D_Control* won = get("CanvasWinFlag.CanvasCenter.CanvasPlay");
    if (won->isVisible()) PlayFestivalItemEffect(won);
}

void ArenaFrame::fillResult(const char* path, const Levels& heroes) {
    auto* list = get<D_ListBox>(path);
    list->Build(int(heroes.size()));
    int i = 0;
    for (auto [kind, level] : heroes) {
        D_Canvas* row = list->Data(i++);
        if (const T_HeroInfo* hero = heroTables().GetHeroInfo(kind)) row->SetPicture("ImgHero", hero->Icon_s);
        row->SetText("LabelNum", levelText(level));
    }
}

void ArenaFrame::leave() {
    if (m_replays) {
        GameBattlePlayer::Instance()->Reset();
        GameLogic::Instance()->SetGameState(StateMainCity);
        return RacingFrame::Instance()->ShowFrame();
    }
    if (m_course.phase() == Fights) {
        SceneArenaInterface::Instance()->EndBattle(false);
        if (!m_practice) RequestRacingBattleEnd(0);
        if (isFriend()) RequestFriendRacingEnd(m_enemy.userId, FriendRacingLeft);
    }
    if (m_course.phase() == DefenceIsPlaced && isUnsaved())
        return FormationAlertFrame::Instance()->Show(FormationArena);
    goHome();
}

void ArenaFrame::goHome() {
    if (!isFriend()) RacingFrame::Instance()->Show();
    GameLogic::Instance()->SetGameState(StateMainCity);
}
