#include "Classes/Battle/video/GameBattlePlayer.h"

#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/SceneArenaInterface.h"
#include "Classes/Battle/SceneArenaRoad.h"
#include "Classes/Battle/kernel/SceneMagicManager.h"
#include "Classes/Battle/kernel/UnitRows.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Logic/Object/GameObject.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Platform/device/StageHub.h"

using battle::Point;
using video::Command;
using video::Init;
using video::Section;
using video::Spell;

namespace {
// Videos may come from other players: ignore units outside the grid.
bool isOnGrid(int x, int y) { return x < battle::GridSize && y < battle::GridSize; }
}  // namespace

GameBattlePlayer::GameBattlePlayer(const BattleTables& tables) : m_tables(tables), m_region(tables, m_walk) {}
GameBattlePlayer::~GameBattlePlayer() = default;

// --- Playing a video

bool GameBattlePlayer::Play(video::Video video) {
    const bool raid = video.head.kind == video::Head::OfRaid;
    if (raid) BattleNodes::prepareScene(video.foot.map);
    if (!enterState(raid ? StateRaidReplay : StateArenaReplay)) return false;
    GameVideoBegin(std::move(video));
    return true;
}

void GameBattlePlayer::GameVideoBegin(video::Video video) {
    Reset();
    m_video = std::move(video);
    m_playing = true;
    m_walk.setMapHandler(&m_region.GetObstacle());
    tell(battle::Begins{inArena() ? StateArenaReplay : StateRaidReplay});
}

void GameBattlePlayer::Reset() {
    m_playing = false;
    m_frame = 0;
    m_video = {};
    m_units.clear();
    m_records.clear();
    m_region.ClearRegionInfo();
    ResetGameVideoPlayerX();
}

void GameBattlePlayer::SetGameVideoPlayerX(int speed) {
    if (speed == m_speed) return;
    m_speed = speed;
    StageHub::get().speedUp(speed);
}

void GameBattlePlayer::GameVideoPlay() {
    for (int i = 0; i < m_speed && m_playing; ++i) VideoPlay();
}

void GameBattlePlayer::VideoPlay() {
    tell(battle::Frame{m_frame, battle::frameEnd(m_frame)});
    if (auto node = m_video.frames.extract(m_frame)) {
        const video::T_GameVideo& now = node.mapped();
        for (const Init& entry : now.inits) show(entry);
        for (const video::MagicMove& entry : now.moves) move(entry);
        // In the order in which they happened: `index` counts blows and spells together.
        auto spell = now.spells.begin();
        for (const Section& entry : now.sections) {
            while (spell != now.spells.end() && spell->index < entry.index) play(*spell++);
            play(entry);
        }
        while (spell != now.spells.end()) play(*spell++);
        for (const Command& entry : now.commands) play(entry);
    }
    for (auto& [id, unit] : m_units)
        if (CBaseSoldier* soldier = walker(unit)) soldier->Run();
    if (m_frame == m_video.foot.frames) return end();
    ++m_frame;
}

void GameBattlePlayer::end() {
    tell(battle::Ends{inArena() ? StateArenaReplay : StateRaidReplay});
    m_playing = false;
    // The report reads which units are left, so they are deleted only afterwards. If another replay has begun
    // meanwhile, they are deleted already.
    VideoFileManager::Instance()->replayEnded();
    if (!m_playing) Reset();
}

// --- Units

CBaseObject* GameBattlePlayer::unit(uint16_t id) const {
    auto found = m_units.find(id);
    return found == m_units.end() ? nullptr : found->second;
}

CBaseObject* GameBattlePlayer::create(const Init& entry) {
    const UnitType type = entry.type();
    if (type == UnitType::Building) {
        if (!isOnGrid(entry.x, entry.y)) return nullptr;
        return m_region.PushDefenderBuilding({.value = int32_t(entry.value),
                                              .id = entry.id,
                                              .x = int16_t(entry.x),
                                              .y = int16_t(entry.y),
                                              .level = uint8_t(std::max(entry.level - 1, 0)),
                                              .staticId = uint8_t(entry.staticId)},
                                             nullptr);
    }
    if (type == UnitType::Spell) {
        m_records.push_back(std::make_unique<PlayerSpell>());
    } else if (type == UnitType::Soldier || type == UnitType::Hero || type == UnitType::Pet) {
        m_records.push_back(std::make_unique<CBaseSoldier>(type));
    } else {
        return nullptr;
    }
    CBaseObject* unit = m_records.back().get();
    unit->staticId = entry.staticId;
    unit->objectId = entry.heroId;
    unit->level = entry.level;
    unit->direction = entry.facing;
    unit->x = entry.x, unit->y = entry.y;
    if (CBaseSoldier* soldier = walker(unit)) {
        const auto readMovement = [soldier](const auto* row) {
            if (!row) return;
            soldier->speed = battle::speedOf(row->Move_Speed);
            soldier->moveKind = row->Move_Type;
        };
        if (type == UnitType::Soldier)
            readMovement(m_tables.GetSoldierInfo(entry.staticId));
        else
            readMovement(m_tables.GetHeroInfo(entry.staticId));
    }
    return unit;
}

void GameBattlePlayer::show(const Init& entry) {
    if (entry.typeAndCamp == Init::FallingSpell) {
        if (spellFalls) spellFalls(entry);
        return;
    }
    CBaseObject* unit = create(entry);
    if (!unit) return;
    m_units[entry.id] = unit;
    unit->primaryId = entry.id;
    unit->kind =
        unit->is(UnitType::Building) ? int8_t(unit->row ? unit->row->Type : 0) : int8_t(-int(unit->type));
    unit->subType = unit->row ? unit->row->SubType : uint8_t(0);
    unit->camp = entry.camp();
    unit->hp = unit->maxHp = unit->fullHp = int32_t(entry.maxHp);
    if (shows) unit->gameObject = shows(*unit, entry);
    if (unit->is(UnitType::Spell) && unit->gameObject)
        static_cast<PlayerSpell*>(unit)->node = unit->gameObject->GetNode();
    constexpr uint32_t preparation = LookAroundSeconds * 1'000;
    if (!inArena() && unit->camp == CampAttacker && battle::frameEnd(m_frame) < preparation)
        for (BattleScreen* screen : BattleHub::get().screens) screen->BattleReplayBegin();
    // The `value` of a building with bound heroes contains these.
    if (unit->is(UnitType::Building) && entry.heroId)
        tell(battle::Enters{.unit = *unit, .boundHeroes = uint16_t(entry.value)});
    else
        tell(battle::Enters{.unit = *unit, .value = int32_t(entry.value)});

    if (!inArena()) return;
    if (unit->is(UnitType::Building))
        SceneArenaInterface::Instance()->InitArenaProgressMax(unit->camp, unit->maxHp);
    else if (unit->is(UnitType::Hero)) {
        if (ArenaScreen* screen = SceneArenaInterface::Instance()->screen)
            screen->SetSendHeroInfo(unit->camp, unit->staticId, unit->level);
        putOnRoad(static_cast<CBaseSoldier&>(*unit), entry.value);
    }
}

void GameBattlePlayer::putOnRoad(CBaseSoldier& hero, uint32_t place) {
    const ArenaRoads& roads = SceneArenaRoad::Instance()->roads();
    hero.slot = Init::roadOf(place);
    SceneArenaProcessor::RunWalk(hero, roads);
    hero.pathCursor = std::min(Init::pointOf(place), hero.pathLength);
    if (hero.pathLength) tell(battle::Walks{hero});
}

void GameBattlePlayer::hurt(CBaseObject& unit, int64_t damage) {
    unit.hp = int32_t(std::clamp<int64_t>(unit.hp - damage, 0, unit.maxHp));
    if (inArena() && unit.is(UnitType::Building))
        SceneArenaInterface::Instance()->SetArenaProgress(unit.camp, unit.hp);
    if (unit.hp) return;
    if (CBaseBuilding* fallen = building(&unit)) m_region.RemoveBuilding(*fallen);
    tell(battle::Falls{unit});
}

// --- Commands of the video

void GameBattlePlayer::move(const video::MagicMove& entry) {
    CBaseObject* spell = unit(entry.slot);
    if (!spell || !spell->is(UnitType::Spell)) return;
    spell->x = entry.x, spell->y = entry.y;
    if (spellMoves) spellMoves(static_cast<const PlayerSpell&>(*spell));
    tell(battle::SpellMoves{*spell});
}

void GameBattlePlayer::play(const Section& entry) {
    CBaseObject* striker = unit(entry.unit);
    CBaseObject* target = unit(entry.target);
    if (!striker) return;
    CBaseSoldier* soldier = walker(striker);
    if (soldier && (entry.flags & video::ClearPath)) soldier->ClearPath();
    if (target && entry.x < 0) {
        if (soldier) tell(battle::Aims{*soldier, *target});
    } else if (target) {
        const auto result = E_GameAttack_State(entry.result);
        hurt(*striker, -int64_t(entry.drained));
        tell(battle::Strikes{*striker, *target, result, int32_t(entry.drained)});
        if (entry.rebound) {
            tell(battle::Rebounds{*striker, entry.rebound});
            hurt(*striker, entry.rebound);
        }
        const Point cell{float(entry.x), float(entry.y)};
        tell(battle::Hits{.unit = *striker,
                          .target = *target,
                          .result = result,
                          .damage = entry.damage,
                          .robbed = int32_t(entry.robbed),
                          .cell = cell,
                          .area = false,
                          .trap = entry.trap != 0});
        hurt(*target, entry.damage);
    }
    if (target && (entry.flags & video::TargetRevived)) {
        target->hp = int32_t(entry.targetHp);
        tell(battle::Returns{*target, target->hp});
    }
    for (auto [unit, mp] : {std::pair(target, entry.targetMp), std::pair(striker, entry.mp)}) {
        if (!unit || !mp) continue;
        unit->mp = mp;
        tell(battle::GainsMP{*unit});
    }
}

// Other versions of the game put several events into one entry. They happen in this order.
void GameBattlePlayer::play(const Spell& entry) {
    CBaseObject* subject = unit(entry.unit);
    const CBaseObject* other = unit(entry.other);
    if (!subject) return;
    subject->direction = entry.facing;
    if (const T_SkillInfo* skill = m_tables.GetSkillInfo(entry.skill))
        playSkill(entry, *skill, *subject, other);
    if (entry.more & Spell::Pulse) return;

    if (entry.flags & video::Revived) {
        subject->hp = -entry.damage;
        return tell(battle::Returns{*subject, subject->hp, !(entry.flags & video::SpentMP)});
    }
    if (entry.damage || entry.result != Spell::NoResult) {
        const auto result = entry.result == Spell::NoResult ? AttackHit : E_GameAttack_State(entry.result);
        if (const T_SkillInfo* skill = m_tables.GetSkillInfo(entry.skill))
            tell(battle::Hurts{*subject, other, *skill, result, entry.damage});
        else
            tell(battle::Rebounds{*subject, entry.damage});
        hurt(*subject, entry.damage);
    }
    if (entry.flags & video::SpentMP) {
        subject->mp = 0;
        tell(battle::SpendsMP{*subject, entry.skill});
    }
    if (entry.buff == Buff::Shape && entry.extra) tell(battle::ChangesShape{*subject, uint16_t(entry.extra)});
}

void GameBattlePlayer::playSkill(const Spell& entry, const T_SkillInfo& skill, CBaseObject& subject,
                                 const CBaseObject* other) {
    const uint32_t key = uint16_t(entry.effect);
    if (!entry.buff && entry.effect == Spell::Launch) {
        const CBaseObject& target = other ? *other : subject;
        tell(battle::Casts{.unit = subject,
                           .target = target,
                           .skill = skill,
                           .key = key,
                           .cell = m_region.stage.GetNodeCellPostion(target),
                           .flight = 0,
                           .shown = true});
    } else if (!entry.buff && entry.effect == Spell::End) {
        tell(battle::SpellEnds{subject, other, entry.skill});
    }
    if (entry.mp) {
        subject.mp = uint16_t(entry.mp);
        tell(battle::GainsMP{subject, entry.skill});
    }
    if (entry.buff == Spell::AllRemoved) {
        for (uint8_t kind : skill.BufferType)
            if (kind) tell(battle::BuffEnds{subject, skill, key, kind});
    } else if (entry.buff > Spell::Removed) {
        tell(battle::BuffEnds{subject, skill, key, uint8_t(entry.buff - Spell::Removed)});
    } else if (entry.buff) {
        tell(battle::BuffBegins{subject, skill, key, entry.buff, entry.extra});
    }
    if (entry.more & Spell::Pulse) tell(battle::Pulses{subject, skill, key});
}

// Plays commands to aim, to shoot and to hurt; false for others.
bool GameBattlePlayer::playAttack(const Command& entry, CBaseObject& subject) {
    CBaseSoldier* soldier = walker(&subject);
    switch (entry.what) {
        case Command::AimAt:
            if (const CBaseObject* target = unit(entry.target()); target && soldier)
                tell(battle::Aims{*soldier, *target});
            return true;
        case Command::Shell:
            if (const CBaseObject* target = unit(entry.target()))
                tell(battle::Shoots{.tower = subject,
                                    .target = *target,
                                    .cell = {float(entry.data[2]), float(entry.data[3])},
                                    .shells = uint8_t(std::max(entry.flags / 2, 1)),
                                    .frames = 0});
            return true;
        case Command::Hit:
        case Command::Missed:
        case Command::OtherHit:
        case Command::Critical: {
            const int64_t damage = entry.damage();
            const auto result =
                entry.what == Command::Hit ? AttackHit : E_GameAttack_State(entry.what - Command::Missed);
            tell(battle::Hits{.unit = subject,
                              .target = subject,
                              .result = result,
                              .damage = damage,
                              .robbed = 0,
                              .cell = m_region.stage.GetNodeCellPostion(subject),
                              .area = true,
                              .trap = false});
            hurt(subject, damage);
            return true;
        }
        default: return false;
    }
}

void GameBattlePlayer::play(const Command& entry) {
    CBaseObject* subject = unit(entry.unit);
    if (!subject) return;
    CBaseSoldier* soldier = walker(subject);
    if (playAttack(entry, *subject)) return;
    if (entry.flags & video::Dead) {
        subject->hp = 0;
        return tell(battle::Leaves{*subject});
    }
    if (entry.flags & video::Revived) {
        subject->hp = subject->maxHp;
        return tell(battle::Returns{*subject, subject->hp});
    }
    if (!soldier) return;
    if (entry.flags & video::Resume) {
        soldier->ResumeMove();
        return tell(battle::GoesOn{*soldier});
    }
    if (entry.flags & video::ClearPath) soldier->ClearPath();

    if (entry.what == Command::GoTo) {
        const auto [x, y] = entry.place();
        soldier->AddMovePoint({float(x), float(y)});
        return tell(battle::Walks{*soldier});
    }
    // The unit's cell, and the cell where it goes.
    const auto [x, y, toX, toY] = entry.data;
    const bool appears = entry.what == Command::PlaceAt, goes = toX != Command::None;
    if ((appears || goes) && x && y && isOnGrid(x, y))
        subject->setPosition(m_region.stage.GetMapPositionByCell(x, y, SceneStage::Centre));
    if (appears) tell(battle::Appears{*subject});
    if (goes && isOnGrid(toX, toY))
        walkTo(*soldier, {float(toX), float(toY)});
    else if (entry.flags & video::Stop)
        tell(battle::Stops{*subject, (entry.flags & video::ClearPath) != 0});
}

void GameBattlePlayer::walkTo(CBaseSoldier& unit, Point to) {
    const SceneStage& stage = m_region.stage;
    const Point from = stage.GetNodeCellPostion(unit);
    constexpr bool wallsAreDear = true;
    m_walk.startSearch(
        {.startX = uint8_t(from.x), .startY = uint8_t(from.y), .endX = uint8_t(to.x), .endY = uint8_t(to.y)},
        wallsAreDear);
    for (const battle::GridPoint cell : m_walk.getPathList())
        unit.AddMovePoint(stage.GetMapPositionByCell(cell.x, cell.y, SceneStage::Centre));
    if (!unit.pathLength)
        unit.AddMovePoint(stage.GetMapPositionByCell(int(to.x), int(to.y), SceneStage::Centre));
    tell(battle::Walks{unit, from, to});
}
