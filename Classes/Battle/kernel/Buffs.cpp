// Buffs, the lasting effects of skills: applies them, runs their heartbeats, and undoes them. Changes of HP
// and MP stay, and so does a second life. A buff ends by its time, by another skill, or when the unit dies.
#include <algorithm>
#include <span>

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/kernel/UnitList.h"

using battle::changed;
using battle::changedBack;
using battle::eachByKey;
using battle::paced;
using battle::truncated;
using battle::truncated64;

namespace {

// Returns the UnitStatus flag that this kind of buff sets; 0 if it has another effect, which `applyBuff` and
// `undoBuff` know. The `switch` lists all kinds, so that the compiler warns if a new kind is missing.
uint32_t flagOf(int kind) {
    switch (Buff::Kind(kind)) {
        case Buff::Immune: return Immune;
        case Buff::Immune2: return Immune2;
        case Buff::Hidden: return Hidden;
        case Buff::NoTarget: return NoTarget;
        case Buff::Stun: return Stunned;
        case Buff::NoStun: return NoStun;
        case Buff::NoStun2: return NoStun2;
        case Buff::NoStun3: return NoStun3;
        case Buff::Freeze: return Frozen;
        case Buff::NoFreeze: return NoFreeze;
        case Buff::Hold: return Held;
        case Buff::NoHold: return NoHold;
        case Buff::Silence: return Silenced;
        case Buff::NoSilence: return NoSilence;
        case Buff::Silence2: return Silenced2;
        case Buff::NoSilence2: return NoSilence2;
        case Buff::NoDrain: return NoDrain;
        case Buff::NoBlinding: return NoBlinding;
        case Buff::NoStumbling: return NoStumbling;
        case Buff::DamageTaken:
        case Buff::DamageTaken2:
        case Buff::Health:
        case Buff::MPGain:
        case Buff::MP:
        case Buff::Pace:
        case Buff::AttackPower:
        case Buff::LifeSteal:
        case Buff::Reflect:
        case Buff::SecondLife:
        case Buff::AttackSpeed:
        case Buff::MaxHealth:
        case Buff::MaxDamage:
        case Buff::Shield:
        case Buff::HitChance:
        case Buff::Dodge:
        case Buff::Critical:
        case Buff::Tenacity:
        case Buff::HitDamage:
        case Buff::Range:
        case Buff::Shape:
        case Buff::Poison:
        case Buff::MaxRebound:
        case Buff::Skill: break;
    }
    return 0;
}

// The kinds of buffs that a skill gives: `BufferType` up to the first 0.
std::span<const uint8_t> kindsOf(const T_SkillInfo& skill) {
    return {std::begin(skill.BufferType), std::ranges::find(skill.BufferType, 0)};
}

bool hasKind(const T_SkillInfo& skill, int kind) {
    const auto kinds = kindsOf(skill);
    return std::ranges::find(kinds, kind) != kinds.end();
}

// Calls f(kind, value) for each buff that a skill gives.
void eachKind(const T_SkillInfo& skill, auto&& f) {
    for (size_t i = 0; i < kindsOf(skill).size(); ++i) f(skill.BufferType[i], skill.BufferValue[i]);
}

// Adds to a bonus. Once it has passed `Most` in either direction, it stays unchanged.
void add(int32_t& bonus, int value) {
    constexpr int Most = 300000;
    if (bonus >= -Most && bonus <= Most) bonus += value;
}

// Adds cells to a range. The sum is cut to 8 bits, and a negative one becomes 0.
void addCells(uint8_t& range, int cells) { range = uint8_t(std::max<int>(int8_t(range + cells), 0)); }

bool isImmuneTo(int kind, int value, const CBaseObject& unit) {
    // Buildings other than towers do nothing that a stun could stop.
    const bool canBeHeld = unit.kind < 0 || unit.isTower();
    switch (kind) {
        case Buff::Stun: return !canBeHeld || (unit.status & (NoStun | NoStun2 | NoStun3));
        case Buff::Silence:
        case Buff::Silence2: return unit.status & (NoSilence | NoSilence2);
        case Buff::HitChance: return value < 0 && (unit.status & NoBlinding);
        case Buff::Dodge: return value < 0 && (unit.status & NoStumbling);
        case Buff::Freeze: return unit.status & NoFreeze;
        case Buff::Hold: return !canBeHeld || (unit.status & NoHold);
        default: return false;
    }
}

bool isImmuneTo(const T_SkillInfo& skill, const CBaseObject& unit) {
    bool immune = false;
    eachKind(skill, [&](int kind, int value) { immune |= isImmuneTo(kind, value, unit); });
    return immune;
}

constexpr bool Apply = true, Undo = false;  // for `_affect_Buffer` and `changeMaxHP`

}  // namespace

// --- Receiving a buff

void SceneMagicManager::AffectBuffer(CBaseObject& caster, CBaseObject& target, T_LastSpell& spell) {
    constexpr size_t MostStacked = 300;
    const T_SkillInfo& skill = *spell.skill;
    const uint8_t firstKind = skill.BufferType[0];
    const uint32_t now = m_battle.GetBattleMSecTime();
    if (!firstKind || (target.hp == 0 && firstKind != Buff::Health)) return;
    if (!skill.BufferRepeat && spell.buffed.contains(target.primaryId)) return;

    if (target.status & BuffShield) {
        // The shield blocks an enemy's buff, and is lost by that.
        if (spell.camp != target.camp) {
            target.buffs.shieldLost = now ? int32_t(now) : 1;  // 0 would mean that no shield is lost
            target.status &= ~BuffShield;
            RemoveBufferEffect(target, Buff::Shield);
            return;
        }
        if (firstKind == Buff::Shield) return;
    }
    if (isImmuneTo(skill, target)) return;

    const uint32_t end = now + uint32_t(skill.LastTime);
    const bool lasts = skill.LastTime > 0;
    const T_LastBuffer buffer{.skill = &skill,
                              .key = spell.key,
                              .camp = spell.camp,
                              .caster = &caster,
                              .power = m_battle.operation.attackerPower(caster),
                              .nextBeat = now + skill.HeartbeatTime,
                              .end = end};
    const bool addsUp = m_battle.tables.GetBufferAppend(firstKind) || skill.BufferAppend;
    if (addsUp) {
        UnitBuffs& buffs = m_stacked[target.primaryId];
        if (buffs.size() >= MostStacked || (lasts && !CheckBufferMark(target, skill.Mark))) return;
        if (lasts) buffs[++m_lastStacked] = buffer;
        _affect_Buffer(target, buffer, Apply);
    } else {
        UnitBuffs& buffs = m_single[target.primaryId];
        if (auto same = buffs.find(firstKind); same != buffs.end()) {
            same->second.end = std::max(same->second.end, end);
        } else {
            if (lasts) buffs[firstKind] = buffer;
            _affect_Buffer(target, buffer, Apply);
        }
    }
    if (!skill.BufferRepeat) spell.buffed.insert(target.primaryId);
}

bool SceneMagicManager::CheckBufferMark(const CBaseObject& unit, uint16_t mark) const {
    const int most = m_battle.state().rules.maxSameBuffs;
    auto buffs = m_stacked.find(unit.primaryId);
    if (!most || buffs == m_stacked.end()) return true;
    return std::count_if(buffs->second.begin(), buffs->second.end(),
                         [mark](const auto& b) { return b.second.skill->Mark == mark; }) < most;
}

void SceneMagicManager::CastBufferFromBuilding(CBaseObject& building, CBaseObject& unit, uint16_t id) {
    const T_SkillInfo* skill = id && unit.hp > 0 ? m_battle.tables.GetSkillInfo(id) : nullptr;
    if (!skill || m_battle.walk.randGet(100) >= skill->Chance) return;
    T_LastSpell spell = spellOf(*skill, building, &unit);
    spell.camp = CampDefender;
    AffectBuffer(building, unit, spell);
}

// --- Effects

void SceneMagicManager::_affect_Buffer(CBaseObject& unit, const T_LastBuffer& buffer, bool apply) {
    eachKind(*buffer.skill, [&](int kind, int value) {
        if (apply)
            applyBuff(unit, buffer, kind, value);
        else
            undoBuff(unit, buffer, kind, value);
    });
    AffectObjectLoss(unit);
}

void SceneMagicManager::applyBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value) {
    const T_SkillInfo& skill = *buffer.skill;
    Modifiers& buffs = unit.buffs;
    if (kind == Buff::Poison) return;  // this buff works only on heartbeats
    if (kind == Buff::Shield && (unit.status & BuffShield)) return;
    if (kind == Buff::MP && value < 0 && (unit.status & NoDrain)) return;
    m_battle.tell(battle::BuffBegins{unit, skill, buffer.key, uint8_t(kind), value});

    switch (kind) {
        case Buff::DamageTaken:
        case Buff::DamageTaken2: buffs.damageTaken = changed(buffs.damageTaken, value); break;
        case Buff::Health: changeHealth(unit, skill, value); break;
        case Buff::Stun:
        case Buff::Freeze:
        case Buff::Hold:
            unit.status |= flagOf(kind);
            if (CBaseSoldier* soldier = walker(&unit)) soldier->Stop();
            m_battle.tell(battle::Stops{.unit = unit, .forgetsWay = false});
            break;
        case Buff::MPGain: buffs.gainMP = changed(buffs.gainMP, value); break;
        case Buff::MP:
            if (!unit.is(UnitType::Hero)) break;
            unit.ModifyMP(int16_t(truncated(value * CBaseObject::MaxMP * 0.01)));
            m_battle.tell(battle::GainsMP{unit, skill.Id});
            break;
        case Buff::Pace: buffs.move = paced(buffs.move, value); break;
        case Buff::AttackPower: buffs.attack = changed(buffs.attack, value); break;
        case Buff::LifeSteal: buffs.restoreHP = uint16_t(buffs.restoreHP + value); break;
        case Buff::Reflect:
            if (skill.LastTime < 1)
                buffs.reflectOnce = uint16_t(buffs.reflectOnce + value);
            else
                buffs.reflect = int16_t(buffs.reflect + value);
            break;
        case Buff::SecondLife: unit.secondLife = true; break;
        case Buff::AttackSpeed: buffs.attackSpeed = paced(buffs.attackSpeed, -value); break;
        case Buff::MaxHealth:
            // The set-up runs again for a revived unit, which still has this bonus from the first time.
            if (skill.Condition != OnSetUp || m_reviving != &unit) changeMaxHP(unit, value, Apply);
            break;
        case Buff::MaxDamage: buffs.maxDamage = value; break;
        case Buff::Shield:
            unit.status |= BuffShield;
            buffs.shieldLost = 0;
            break;
        case Buff::HitChance: add(buffs.roquet, value); break;
        case Buff::Dodge: add(buffs.dodge, value); break;
        case Buff::Critical: add(buffs.crit, value); break;
        case Buff::Tenacity: add(buffs.tenacity, value); break;
        case Buff::HitDamage: buffs.hitDamage += value; break;
        case Buff::Range: addCells(buffs.range, value); break;
        case Buff::Shape:
            if (CBaseSoldier* soldier = walker(&unit); soldier && Transformer(*soldier, uint16_t(value))) {
                unit.status |= Transformed;
                m_battle.tell(battle::ChangesShape{unit, uint16_t(value)});
            }
            break;
        case Buff::MaxRebound:
            if (value < 0 || buffs.maxRebound < 0 || buffs.maxRebound > value) buffs.maxRebound = value;
            break;
        case Buff::Skill: CastMagicFromSystem(uint16_t(value), Shown, unit, Always); break;
        default: unit.status |= flagOf(kind); break;
    }
}

void SceneMagicManager::undoBuff(CBaseObject& unit, const T_LastBuffer& buffer, int kind, int value) {
    const T_SkillInfo& skill = *buffer.skill;
    Modifiers& buffs = unit.buffs;
    m_battle.tell(battle::BuffEnds{unit, skill, buffer.key, uint8_t(kind)});

    switch (kind) {
        case Buff::DamageTaken:
        case Buff::DamageTaken2: buffs.damageTaken = changedBack(buffs.damageTaken, -value); break;
        case Buff::MPGain: buffs.gainMP = changedBack(buffs.gainMP, -value); break;
        case Buff::Pace: buffs.move = paced(buffs.move, -value); break;
        case Buff::AttackPower: buffs.attack = changedBack(buffs.attack, -value); break;
        case Buff::LifeSteal: buffs.restoreHP = uint16_t(buffs.restoreHP - value); break;
        case Buff::Reflect: buffs.reflect = int16_t(buffs.reflect - value); break;
        case Buff::AttackSpeed: buffs.attackSpeed = paced(buffs.attackSpeed, value); break;
        case Buff::MaxHealth: changeMaxHP(unit, -value, Undo); break;
        case Buff::MaxDamage: buffs.maxDamage = 0; break;
        case Buff::Shield:
            unit.status &= ~BuffShield;
            buffs.shieldLost = int32_t(m_battle.GetBattleMSecTime());
            break;
        case Buff::HitChance: add(buffs.roquet, -value); break;
        case Buff::Dodge: add(buffs.dodge, -value); break;
        case Buff::Critical: add(buffs.crit, -value); break;
        case Buff::Tenacity: add(buffs.tenacity, -value); break;
        case Buff::HitDamage: buffs.hitDamage -= value; break;
        case Buff::Range: addCells(buffs.range, -value); break;
        case Buff::Shape: UnTransformer(unit); break;
        case Buff::MaxRebound: buffs.maxRebound = -1; break;
        default: unit.status &= ~flagOf(kind); break;
    }
}

void SceneMagicManager::changeHealth(CBaseObject& unit, const T_SkillInfo& skill, int percent) {
    const int64_t amount = truncated64(double(unit.maxHp) * percent * 0.01);
    if (!amount) return;
    if (amount < 0 && unit.hp < 1) {
        unit.reviving = percent;
        unit.lastAttack = m_battle.GetBattleMSecTime();  // from here `DealRevivalNode` counts the time
        PushRevivalNode(unit);
        return;
    }
    const int64_t dealt = unit.DamageHP(amount);
    const int32_t robbed = dealt > 0 ? m_battle.CalculateResource(unit) : 0;
    m_battle.tell(battle::Hurts{
        .unit = unit, .by = nullptr, .skill = skill, .result = AttackHit, .damage = dealt, .robbed = robbed});
}

void SceneMagicManager::changeMaxHP(CBaseObject& unit, int percent, bool apply) {
    unit.buffs.hpPercent += percent;
    const int32_t before = unit.maxHp;
    unit.maxHp =
        truncated(unit.fullHp * battle::atLeastZero(1 + unit.buffs.hpPercent * 0.01 + battle::DblEps));
    if (apply && unit.maxHp > before) unit.hp += unit.maxHp - before;
    unit.hp = std::min(unit.hp, unit.maxHp);
    m_battle.tell(battle::HealthChanges{unit});
}

// --- Running buffs

// Runs a heartbeat, and returns the time of the next one.
uint32_t SceneMagicManager::DealHeartbeat(CBaseObject& unit, const T_LastBuffer& buffer) {
    const T_SkillInfo& skill = *buffer.skill;
    uint32_t next = m_battle.GetBattleMSecTime() + skill.HeartbeatTime;
    int32_t& shieldLost = unit.buffs.shieldLost;
    eachKind(skill, [&](int kind, int value) {
        switch (kind) {
            case Buff::Poison: _affectSpell(nullptr, buffer.power, unit, skill); break;
            case Buff::MP: applyBuff(unit, buffer, kind, value); break;
            case Buff::Shield:  // a lost shield returns `HeartbeatTime` after it was lost
                if (unit.status & BuffShield) break;
                if (shieldLost == Modifiers::ShieldReturns) {
                    applyBuff(unit, buffer, kind, value);
                } else if (shieldLost) {
                    next = uint32_t(shieldLost) + skill.HeartbeatTime;
                    shieldLost = Modifiers::ShieldReturns;
                }
                break;
            default: break;
        }
    });
    return next;
}

void SceneMagicManager::UpdateLastBuffer() {
    for (auto* all : {&m_single, &m_stacked})
        eachByKey(*all, [&](uint16_t id, UnitBuffs& buffs) {
            CBaseObject* unit = m_battle.region.GetBaseObject(id);
            if (!unit || buffs.empty()) {
                all->erase(id);
                return;
            }
            if (unit->hp < 1) {  // of the dead, only another shape has to be undone
                UnTransformer(*unit);
                unit->clear();
                all->erase(id);
                return;
            }
            eachByKey(buffs, [&](uint32_t key, T_LastBuffer& buffer) {
                if (buffer.caster && buffer.caster->hp < 1) buffer.caster = nullptr;
                runBuff(*unit, buffs, key);
            });
        });
}

// Runs a heartbeat that is due, and ends a buff whose time is over.
void SceneMagicManager::runBuff(CBaseObject& unit, UnitBuffs& buffs, uint32_t key) {
    const uint32_t now = m_battle.GetBattleMSecTime();
    // A copy, since a heartbeat may dispel its own buff.
    const T_LastBuffer buffer = buffs.at(key);
    if (buffer.skill->HeartbeatTime && now >= buffer.nextBeat) {
        const uint32_t next = DealHeartbeat(unit, buffer);
        if (auto still = buffs.find(key); still != buffs.end()) still->second.nextBeat = next;
    }
    if (auto still = buffs.find(key); still != buffs.end() && now >= still->second.end)
        endBuff(unit, buffs, still);
}

// Takes the buff out of the unit's list first, since undoing it may change the list.
void SceneMagicManager::endBuff(CBaseObject& unit, UnitBuffs& buffs, UnitBuffs::iterator buff) {
    const auto ended = buffs.extract(buff);
    _affect_Buffer(unit, ended.mapped(), Undo);
}

void SceneMagicManager::RemoveBufferEffect(CBaseObject& unit, int kind) {
    for (auto* all : {&m_single, &m_stacked})
        if (auto buffs = all->find(unit.primaryId); buffs != all->end())
            for (const auto& [key, buffer] : buffs->second)
                if (hasKind(*buffer.skill, kind))
                    m_battle.tell(battle::BuffEnds{unit, *buffer.skill, buffer.key, uint8_t(kind)});
}

void SceneMagicManager::DisperseBuffer(CBaseObject& unit, uint16_t mask) {
    for (auto* all : {&m_single, &m_stacked}) {
        auto found = all->find(unit.primaryId);
        if (found == all->end()) continue;
        // Keeps the unit's list, even an empty one, since a caller may be looping over it.
        UnitBuffs& buffs = found->second;
        eachByKey(buffs, [&](uint32_t key, const T_LastBuffer& buffer) {
            const uint8_t effect = buffer.skill->BufferEffect;
            const bool isDispelled = effect && (mask >> (effect - 1) & 1);
            if (isDispelled) endBuff(unit, buffs, buffs.find(key));
        });
    }
}

// --- Heroes who turn into other units

bool SceneMagicManager::Transformer(CBaseSoldier& unit, uint16_t hero) {
    const T_HeroInfo* row = m_battle.tables.GetHeroInfo(hero);
    if (!row) return false;
    const T_SkillInfo* skill = m_battle.tables.GetSkillInfo(uint16_t(row->Skill1), unit.GetSkillLevel());
    unit.skillId = skill ? skill->Id : uint16_t(0);
    return true;
}

void SceneMagicManager::UnTransformer(CBaseObject& unit) {
    CBaseSoldier* soldier = walker(&unit);
    if (!soldier || !(unit.status & Transformed) || !Transformer(*soldier, unit.staticId)) return;
    unit.status &= ~Transformed;
    m_battle.tell(battle::ChangesShape{unit, unit.staticId});
}

// --- Revival

void SceneMagicManager::PushRevivalNode(CBaseObject& unit) {
    unit.target = unit.hatred = nullptr;
    if (std::find(m_revivals.begin(), m_revivals.end(), &unit) == m_revivals.end())
        m_revivals.push_back(&unit);
}

void SceneMagicManager::DealRevivalNode() {
    constexpr uint32_t Delay = 1500;  // milliseconds from the skill to the revival
    const uint32_t now = m_battle.GetBattleMSecTime();
    const auto waits = [now](const CBaseObject* unit) { return now - unit->lastAttack < Delay; };
    const auto firstWaiting = std::ranges::find_if(m_revivals, waits);
    const Units returning(m_revivals.begin(), firstWaiting);
    m_revivals.erase(m_revivals.begin(), firstWaiting);

    for (CBaseObject* unit : returning) {
        unit->lastAttack = 0;
        m_single.erase(unit->primaryId);
        m_stacked.erase(unit->primaryId);
        if (CBaseSoldier* hero = walker(unit); hero && !hero->is(UnitType::Soldier)) {
            RemoveSpell(GetHeroSpellID(*hero, hero->skillId));
            for (uint16_t talent : hero->talents) RemoveSpell(GetHeroSpellID(*hero, talent));
        }
        UnTransformer(*unit);
        unit->clear();
        unit->mp = 0;
        unit->DamageHP(truncated64(double(unit->maxHp) * unit->reviving * 0.01));  // negative damage heals
        unit->reviving = 0;
        m_battle.tell(battle::Returns{.unit = *unit, .hp = unit->hp, .atOnce = false});
        m_reviving = unit;
        HeroCastTalent(*unit, OnSetUp);
        m_reviving = nullptr;
    }
    for (CBaseObject* unit : returning) HeroCastTalent(*unit, OnEntering);
}
