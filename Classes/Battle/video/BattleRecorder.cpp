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
constexpr bool VideoGoesOn = false, VideoEnds = true;  // for `PackageBattleMsg`
constexpr uint8_t NoFlags = 0;

uint16_t id(const CBaseObject* unit) { return unit ? unit->primaryId : uint16_t(0); }
uint16_t word(double x) { return uint16_t(truncated(x)); }
uint8_t byte(double x) { return uint8_t(truncated(x)); }

// A command can have two cells: where the unit is, and where it goes or aims.
void setFrom(Command& entry, Point cell) { entry.data[0] = byte(cell.x), entry.data[1] = byte(cell.y); }
void setTo(Command& entry, Point cell) { entry.data[2] = byte(cell.x), entry.data[3] = byte(cell.y); }

Init::HeroFlag fateFlag(int level) {
    if (level >= 60) return Init::Fate60;
    if (level >= 40) return Init::Fate40;
    return level >= 20 ? Init::Fate20 : Init::Fate1;
}

// Records what the display adds to a hero: soul arms, fate, guardian and top level.
void describe(Init& entry, const Hero& hero) {
    if (hero.IsEquipSoulArms()) entry.heroFlags |= Init::SoulArms;
    if (const int fate = hero.GetFateLvl()) entry.heroFlags |= fateFlag(fate);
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

video::T_GameVideo& BattleRecorder::currentFrame() { return m_frames[uint16_t(m_frame - m_skippedFrames)]; }

video::T_GameVideo& BattleRecorder::keptFrame() {
    // The first unit that attacks is part of the fight, so the video begins in its frame.
    if (!m_started && m_frame && !inArena() && fights()) StartREC();
    if (!m_started) m_lastSetUp = m_frame;
    return currentFrame();
}

Section& BattleRecorder::section(const CBaseObject& unit) {
    Section& entry = keptFrame().sections.emplace_back();
    entry.index = m_index++;
    entry.unit = unit.primaryId;
    return entry;
}

Spell& BattleRecorder::spell(const CBaseObject& unit, uint16_t skill) {
    Spell& entry = keptFrame().spells.emplace_back();
    entry.index = m_index++;
    entry.unit = unit.primaryId;
    entry.skill = skill;
    entry.facing = unit.direction;
    return entry;
}

Command& BattleRecorder::command(const CBaseObject& unit, uint8_t flags, uint8_t what) {
    if (!m_started) m_moved.insert(unit.primaryId);
    Command& entry = currentFrame().commands.emplace_back();
    entry.unit = unit.primaryId;
    entry.flags = flags;
    entry.what = what;
    return entry;
}

Section* BattleRecorder::lastBlow() {
    auto frame = m_frames.find(uint16_t(m_frame - m_skippedFrames));
    return frame == m_frames.end() || frame->second.sections.empty() ? nullptr
                                                                     : &frame->second.sections.back();
}
Section* BattleRecorder::blowBy(const CBaseObject& attacker) {
    Section* blow = lastBlow();
    return blow && blow->unit == attacker.primaryId ? blow : nullptr;
}
Section* BattleRecorder::blowOn(const CBaseObject& target) {
    Section* blow = lastBlow();
    return blow && blow->target == target.primaryId ? blow : nullptr;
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
        PackageBattleMsg(VideoGoesOn);
    m_frame = e.number;
    m_index = 0;
    if (m_recording && !m_started && !inArena() && fights()) StartREC();
}

void BattleRecorder::on(const battle::Ends&) {
    const auto wasFought = [this] {
        const BattleHub& hub = BattleHub::get();
        if (inArena()) return m_into || hub.arenaFights();
        return fights() || hub.battleStatus() == BattleFinishes;
    };
    if (m_recording && wasFought()) PackageBattleMsg(VideoEnds);
    m_frames.clear();
    m_recording = false;
}

void BattleRecorder::StartREC() {
    // Counts at least one frame. It has to stay so, as all devices do the same.
    m_skippedFrames = uint16_t(std::max(m_frame - m_lastSetUp, 1));
    m_frames.erase(m_frames.upper_bound(m_lastSetUp), m_frames.end());
    m_started = true;

    const SceneBattlePolicy::Side& defenders = m_battle.policy.sides[CampDefender];
    auto place = [this](const CBaseSoldier& unit) {
        if (!m_moved.contains(unit.primaryId)) return;
        const SceneStage& stage = m_battle.region.stage;
        Command& entry = command(unit, NoFlags, Command::PlaceAt);
        setFrom(entry, stage.GetNodeCellPostion(unit));
        if (unit.IsMoving()) setTo(entry, stage.GetCellPosition(unit.GetMoveTarget()));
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
    Init& entry = keptFrame().inits.emplace_back();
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
    for (Init& entry : currentFrame().inits)
        if (entry.id == e.unit.primaryId) entry.maxHp = uint32_t(e.unit.maxHp);
}

void BattleRecorder::on(const battle::Leaves& e) {
    if (m_recording) command(e.unit, video::Dead);
}

void BattleRecorder::on(const battle::Returns& e) {
    if (!m_recording) return;
    if (e.unit.is(UnitType::Pet)) {
        command(e.unit, video::Revived);
    } else if (Section* blow = e.atOnce ? blowOn(e.unit) : nullptr) {
        blow->flags |= video::TargetRevived;
        blow->targetHp = uint32_t(e.hp);
    } else {
        Spell& entry = spell(e.unit, 0);
        // `SpentMP` is set if a skill has caused the revival.
        entry.flags = e.atOnce ? video::Revived : video::Revived | video::SpentMP;
        entry.damage = -e.hp;
    }
}

// --- Moving

void BattleRecorder::on(const battle::Walks& e) {
    if (!m_recording) return;
    if (e.to != battle::Nowhere) {
        Command& entry = command(e.unit, video::Stop | video::ClearPath);
        setFrom(entry, e.from);
        setTo(entry, e.to);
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
    Command& entry = command(e.unit, NoFlags, Command::PlaceAt);
    setFrom(entry, m_battle.region.stage.GetNodeCellPostion(e.unit));
}

void BattleRecorder::on(const battle::Aims& e) {
    if (m_recording) command(e.unit, NoFlags, Command::AimAt).setTarget(e.target.primaryId);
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
        // A usual hit is stored as `Hit`, any other result as `Missed` plus the result.
        const int what = e.result == AttackHit ? int(Command::Hit) : Command::Missed + int(e.result);
        command(e.target, NoFlags, uint8_t(what)).setDamage(std::max<int64_t>(e.damage, 0));
    } else if (Section* blow = blowBy(e.unit)) {
        blow->target = e.target.primaryId;
        blow->damage = uint32_t(e.damage);
        blow->robbed = uint32_t(e.robbed);
        blow->trap = e.trap;
        blow->x = int8_t(byte(e.cell.x)), blow->y = byte(e.cell.y);
    }
}

void BattleRecorder::on(const battle::Rebounds& e) {
    if (!m_recording) return;
    if (Section* blow = e.skill ? nullptr : blowBy(e.unit))
        blow->rebound = uint32_t(e.damage);
    else
        spell(e.unit, e.skill).damage = int32_t(e.damage);
}

void BattleRecorder::on(const battle::GainsMP& e) {
    if (!m_recording || e.unit.is(UnitType::Protector)) return;
    if (e.skill)
        spell(e.unit, e.skill).mp = int16_t(e.unit.mp);
    else if (Section* taken = blowOn(e.unit))
        taken->targetMp = e.unit.mp;
    else if (Section* given = blowBy(e.unit))
        given->mp = e.unit.mp;
}

void BattleRecorder::on(const battle::Shoots& e) {
    if (!m_recording) return;
    // In place of flags, the format stores twice the number of shells; for a single shell it stores 0.
    const int shells = e.shells > 1 ? 2 * e.shells : 0;
    Command& entry = command(e.tower, uint8_t(shells), Command::Shell);
    entry.setTarget(e.target.primaryId);
    setTo(entry, e.cell);
}

// --- Skills

void BattleRecorder::on(const battle::Casts& e) {
    if (!m_recording) return;
    if (e.shown) {
        Spell& entry = spell(e.unit, e.skill.Id);
        entry.other = e.target.primaryId;
        entry.effect = Spell::Launch;
        const bool takesMP = e.skill.Condition == OnStrike || e.skill.Condition == OnReady;
        if (takesMP) entry.flags = video::SpentMP;
    } else if (e.unit.is(UnitType::Spell)) {
        Init& entry = keptFrame().inits.emplace_back();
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
    keptFrame().inits.push_back({.level = level,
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
    currentFrame().moves.push_back({.slot = e.spell.primaryId, .x = at.first, .y = at.second});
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
