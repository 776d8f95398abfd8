#include "Classes/Battle/video/BattleRecorder.h"

#include <algorithm>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/kernel/SceneMagicManager.h"
#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/INode.h"

using battle::Point;
using battle::truncated;
using video::Command;
using video::Init;
using video::Section;
using video::Spell;

namespace {

constexpr int FramesAtOnce = 150;

uint16_t id(const CBaseObject* unit) { return unit ? unit->primaryId : uint16_t(0); }
uint16_t word(double x) { return uint16_t(truncated(x)); }
uint8_t byte(double x) { return uint8_t(truncated(x)); }

// Records what the display adds to a hero: soul arms, fate, guardian and top level.
void describe(Init& entry, const Hero& hero) {
    const int fate = hero.GetFateLvl();
    if (hero.IsEquipSoulArms()) entry.heroFlags |= Init::SoulArms;
    if (fate)
        entry.heroFlags |= fate >= 60   ? Init::Fate60
                           : fate >= 40 ? Init::Fate40
                           : fate >= 20 ? Init::Fate20
                                        : Init::Fate1;
    if (hero.GetProtectorLv()) entry.heroFlags |= Init::Guarded;
    entry.topLevel = uint8_t(hero.GetTopLevel());
}

// The player's spell behind this unit, taken from its figure.
const Magic* magicOf(const CBaseObject& unit) {
    const INode* node = static_cast<const PlayerSpell&>(unit).node;
    return node ? static_cast<const Magic*>(node->GetData()) : nullptr;
}

}  // namespace

// --- The records that events are written into

video::T_GameVideo& BattleRecorder::currentFrame(bool setsUp) {
    // The first unit that attacks is part of the fight, so the video begins in its frame.
    if (setsUp && !m_started && m_frame && !inArena() && fights()) StartREC();
    if (setsUp && !m_started) m_lastSetUp = m_frame;
    return m_frames[uint16_t(m_frame - m_skippedFrames)];
}

Section& BattleRecorder::section(const CBaseObject& unit) {
    Section& entry = currentFrame().sections.emplace_back();
    entry.index = m_index++;
    entry.unit = unit.primaryId;
    return entry;
}

Spell& BattleRecorder::spell(const CBaseObject& unit, uint16_t skill) {
    Spell& entry = currentFrame().spells.emplace_back();
    entry.index = m_index++;
    entry.unit = unit.primaryId;
    entry.skill = skill;
    entry.facing = unit.direction;
    return entry;
}

Command& BattleRecorder::command(const CBaseObject& unit, uint8_t flags, uint8_t what) {
    if (!m_started) m_moved.insert(unit.primaryId);
    Command& entry = currentFrame(false).commands.emplace_back();
    entry.unit = unit.primaryId;
    entry.flags = flags;
    entry.what = what;
    return entry;
}

// The blow that is being recorded, if this unit gives or takes it.
Section* BattleRecorder::blowOf(const CBaseObject& unit, bool asTarget) {
    auto frame = m_frames.find(uint16_t(m_frame - m_skippedFrames));
    if (frame == m_frames.end() || frame->second.sections.empty()) return nullptr;
    Section& last = frame->second.sections.back();
    return (asTarget ? last.target : last.unit) == unit.primaryId ? &last : nullptr;
}

bool BattleRecorder::inArena() const { return m_battle.state().battle == BattleKind::Arena; }
bool BattleRecorder::fights() const { return m_into || BattleHub::get().battleStatus() == BattleRuns; }

// --- The course of the video

void BattleRecorder::on(const battle::Begins&) {
    m_frames.clear();
    m_moved.clear();
    m_dragged.clear();
    m_frame = m_lastSetUp = m_skippedFrames = m_index = m_records = 0;
    m_started = false;
    m_recording = m_battle.state().recorded;
}

void BattleRecorder::on(const battle::Frame& e) {
    if (m_recording && m_frame && m_frame % FramesAtOnce == 0 && (inArena() || fights()))
        PackageBattleMsg(false);
    m_frame = e.number;
    m_index = 0;
    if (m_recording && !m_started && !inArena() && fights()) StartREC();
}

void BattleRecorder::on(const battle::Ends&) {
    const BattleHub& hub = BattleHub::get();
    const E_BattleStatus status = hub.battleStatus();
    if (m_recording && (inArena() ? m_into || hub.arenaFights() : fights() || status == BattleFinishes))
        PackageBattleMsg(true);
    m_frames.clear();
    m_recording = false;
}

void BattleRecorder::StartREC() {
    m_skippedFrames = m_frame == m_lastSetUp ? uint16_t(1) : uint16_t(m_frame - m_lastSetUp);
    m_frames.erase(m_frames.upper_bound(m_lastSetUp), m_frames.end());
    m_started = true;

    const SceneBattlePolicy::Side& defenders = m_battle.policy.sides[CampDefender];
    auto place = [this](const CBaseSoldier& unit) {
        if (!m_moved.contains(unit.primaryId)) return;
        const SceneStage& stage = m_battle.region.stage;
        const Point at = stage.GetNodeCellPostion(unit);
        Command& entry = command(unit, 0, Command::PlaceAt);
        entry.data[0] = byte(at.x), entry.data[1] = byte(at.y);
        if (!unit.IsMoving()) return;
        const Point to = stage.GetCellPosition(unit.GetMoveTarget());
        entry.data[2] = byte(to.x), entry.data[3] = byte(to.y);
    };
    for (const auto& [barracks, soldiers] : defenders.byBarracks)
        for (const CBaseSoldier* soldier : soldiers) place(*soldier);
    for (const CBaseSoldier* hero : defenders.heroes) place(*hero);
    m_moved.clear();
}

void BattleRecorder::PackageBattleMsg(bool ends) {
    const int64_t report = BattleHub::get().reportId;
    if (!m_into && (!report || !BattleHub::get().recordsVideos)) return m_frames.clear();
    if (m_frames.empty() && !ends) return;

    std::string bytes = video::write(m_frames, m_records);
    m_frames.clear();
    if (ends)
        bytes += video::write(video::Foot{.records = m_records,
                                          .frames = uint16_t(m_frame - m_skippedFrames + 1),
                                          .map = uint8_t(BattleHub::get().map)});
    if (m_into) {
        m_into->append(bytes);
        return;
    }
    const auto kind = inArena() ? video::Head::OfArena : video::Head::OfRaid;
    VideoFileManager* files = VideoFileManager::Instance();
    if (files->Append(report, kind, bytes) && ends) files->RequestZipFile();
}

// --- Coming and going

void BattleRecorder::on(const battle::Enters& e) {
    if (!m_recording || e.unit.is(UnitType::Protector)) return;
    Init& entry = currentFrame().inits.emplace_back();
    entry.id = e.unit.primaryId;
    entry.facing = e.unit.direction;
    entry.level = e.unit.level;
    entry.typeAndCamp = Init::unitOf(e.unit.type, e.unit.camp);
    entry.staticId = e.unit.staticId;
    entry.x = word(e.unit.x), entry.y = word(e.unit.y);
    entry.maxHp = uint32_t(e.unit.maxHp);
    entry.value = uint32_t(e.value);

    const GameObject* shown = GameObjectManager::Instance()->living(e.unit.gameObject);
    if (e.unit.is(UnitType::Building)) {
        entry.skin = shown ? shown->GetSkinMarkID() : uint8_t(0);
        if (!e.boundHeroes) return;
        // The format stores `boundHeroes` as two bytes, and once more as `value`.
        entry.heroId = e.boundHeroes & 0xff, entry.facing = uint8_t(e.boundHeroes >> 8);
        entry.value = e.boundHeroes;
    } else if (!e.unit.is(UnitType::Soldier)) {
        entry.heroId = e.unit.objectId;
        if (shown && shown->GetType() == ObjectHero) describe(entry, static_cast<const Hero&>(*shown));
        const auto& hero = static_cast<const CBaseSoldier&>(e.unit);
        if (inArena())
            entry.value = Init::placeOf(hero.slot, hero.pathCursor, hero.origin == CBaseObject::Summoned);
    }
}

void BattleRecorder::on(const battle::HealthChanges& e) {
    if (!m_recording) return;
    for (Init& entry : currentFrame(false).inits)
        if (entry.id == e.unit.primaryId) entry.maxHp = uint32_t(e.unit.maxHp);
}

void BattleRecorder::on(const battle::Leaves& e) {
    if (m_recording) command(e.unit, video::Dead);
}

void BattleRecorder::on(const battle::Returns& e) {
    if (!m_recording) return;
    if (e.unit.is(UnitType::Pet)) {
        command(e.unit, video::Revived);
    } else if (Section* blow = e.atOnce ? blowOf(e.unit, true) : nullptr) {
        blow->flags |= video::TargetRevived;
        blow->targetHp = uint32_t(e.hp);
    } else {
        Spell& entry = spell(e.unit, 0);
        entry.flags = e.atOnce ? video::Revived : video::Revived | video::SpentMP;
        entry.damage = -e.hp;
    }
}

// --- Moving

void BattleRecorder::on(const battle::Walks& e) {
    if (!m_recording) return;
    if (e.to != battle::Nowhere) {
        Command& entry = command(e.unit, video::Stop | video::ClearPath);
        entry.data[0] = byte(e.from.x), entry.data[1] = byte(e.from.y);
        entry.data[2] = byte(e.to.x), entry.data[3] = byte(e.to.y);
    } else if (e.unit.pathLength == 1) {  // longer paths are the arena's roads
        Command& entry = command(e.unit, video::Stop | video::ClearPath, Command::GoTo);
        const Point to = e.unit.GetMoveTarget();
        entry.setPlace(truncated(to.x), truncated(to.y));
    }
}

void BattleRecorder::on(const battle::Stops& e) {
    if (m_recording) command(e.unit, e.forgetsWay ? video::Stop | video::ClearPath : video::Stop);
}

void BattleRecorder::on(const battle::GoesOn& e) {
    if (m_recording) command(e.unit, video::Resume);
}

void BattleRecorder::on(const battle::Appears& e) {
    if (!m_recording) return;
    const Point at = m_battle.region.stage.GetNodeCellPostion(e.unit);
    Command& entry = command(e.unit, 0, Command::PlaceAt);
    entry.data[0] = byte(at.x), entry.data[1] = byte(at.y);
}

void BattleRecorder::on(const battle::Aims& e) {
    if (!m_recording) return;
    command(e.unit, 0, Command::AimAt).setTarget(e.target.primaryId);
}

// --- Blows

void BattleRecorder::on(const battle::Strikes& e) {
    if (!m_recording) return;
    Section& entry = section(e.unit);
    entry.flags = video::Stop | video::ClearPath;
    entry.result = e.result;
    entry.drained = uint32_t(e.drained);
}

void BattleRecorder::on(const battle::Hits& e) {
    if (!m_recording) return;
    if (e.area) {
        const int what = e.result == AttackHit ? int(Command::Hit) : Command::Missed + int(e.result);
        command(e.target, 0, uint8_t(what)).setDamage(std::max<int64_t>(e.damage, 0));
    } else if (Section* blow = blowOf(e.unit, false)) {
        blow->target = e.target.primaryId;
        blow->damage = uint32_t(e.damage);
        blow->robbed = uint32_t(e.robbed);
        blow->trap = e.trap;
        blow->x = int8_t(byte(e.cell.x)), blow->y = byte(e.cell.y);
    }
}

void BattleRecorder::on(const battle::Rebounds& e) {
    if (!m_recording) return;
    if (Section* blow = e.skill ? nullptr : blowOf(e.unit, false))
        blow->rebound = uint32_t(e.damage);
    else
        spell(e.unit, e.skill).damage = int32_t(e.damage);
}

void BattleRecorder::on(const battle::GainsMP& e) {
    if (!m_recording || e.unit.is(UnitType::Protector)) return;
    if (e.skill)
        spell(e.unit, e.skill).mp = int16_t(e.unit.mp);
    else if (Section* taken = blowOf(e.unit, true))
        taken->targetMp = e.unit.mp;
    else if (Section* given = blowOf(e.unit, false))
        given->mp = e.unit.mp;
}

void BattleRecorder::on(const battle::Shoots& e) {
    if (!m_recording) return;
    Command& entry = command(e.tower, e.shells > 1 ? uint8_t(2 * e.shells) : uint8_t(0), Command::Shell);
    entry.setTarget(e.target.primaryId);
    entry.data[2] = byte(e.cell.x), entry.data[3] = byte(e.cell.y);
}

// --- Skills

void BattleRecorder::on(const battle::Casts& e) {
    if (!m_recording) return;
    if (e.shown) {
        Spell& entry = spell(e.unit, e.skill.Id);
        entry.other = e.target.primaryId;
        entry.effect = Spell::Launch;
        if (e.skill.Condition == OnStrike || e.skill.Condition == OnReady) entry.flags = video::SpentMP;
    } else if (e.unit.is(UnitType::Spell)) {
        Init& entry = currentFrame().inits.emplace_back();
        entry.id = e.unit.primaryId;
        entry.typeAndCamp = Init::unitOf(UnitType::Spell, e.unit.camp);
        if (const Magic* magic = magicOf(e.unit))
            entry.staticId = magic->GetBaseID(), entry.level = uint8_t(magic->level);
        entry.x = word(e.unit.x), entry.y = word(e.unit.y);
        m_dragged[entry.id] = {entry.x, entry.y};
    }
}

void BattleRecorder::spellFalls(uint16_t spell, uint8_t level, Point at) {
    if (!m_recording) return;
    currentFrame().inits.push_back({.level = level,
                                    .typeAndCamp = Init::FallingSpell,
                                    .staticId = spell,
                                    .x = word(at.x),
                                    .y = word(at.y)});
}

void BattleRecorder::on(const battle::Pulses& e) {
    if (m_recording) spell(e.unit, e.skill.Id).more = Spell::Pulse;
}

void BattleRecorder::on(const battle::SpellEnds& e) {
    if (!m_recording) return;
    Spell& entry = spell(e.unit, e.skill);
    entry.other = id(e.target);
    entry.effect = Spell::End;
}

void BattleRecorder::on(const battle::SpellMoves& e) {
    if (!m_recording) return;
    const std::pair at{word(e.spell.x), word(e.spell.y)};
    auto& last = m_dragged[e.spell.primaryId];
    if (last == at) return;
    last = at;
    currentFrame(false).moves.push_back({.slot = e.spell.primaryId, .x = at.first, .y = at.second});
}

void BattleRecorder::on(const battle::SpendsMP& e) {
    if (m_recording && !e.unit.is(UnitType::Protector)) spell(e.unit, e.skill).flags = video::SpentMP;
}

void BattleRecorder::on(const battle::Hurts& e) {
    if (!m_recording) return;
    Spell& entry = spell(e.unit, e.skill.Id);
    entry.other = id(e.by);
    entry.damage = int32_t(std::clamp<int64_t>(e.damage, INT32_MIN, INT32_MAX));
    entry.result = e.result;
}

void BattleRecorder::on(const battle::BuffBegins& e) {
    if (!m_recording) return;
    Spell& entry = spell(e.unit, e.skill.Id);
    entry.effect = int16_t(e.key);
    entry.buff = e.kind;
    if (e.kind == Buff::Pace) entry.extra = int16_t(e.value);
}

void BattleRecorder::on(const battle::BuffEnds& e) {
    if (!m_recording) return;
    Spell& entry = spell(e.unit, e.skill.Id);
    entry.effect = int16_t(e.key);
    entry.buff = uint8_t(Spell::Removed + e.kind);
    entry.more = Spell::Removal;
}

void BattleRecorder::on(const battle::ChangesShape& e) {
    if (!m_recording) return;
    Spell& entry = spell(e.unit, 0);
    entry.buff = Buff::Shape;
    entry.extra = int16_t(e.hero);
}
