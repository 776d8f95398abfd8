// Casts skills, and runs those that fly, work for a while, or summon heroes.
#include <algorithm>

#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/kernel/UnitList.h"

using battle::eachByKey;
using battle::inOrder;
using battle::Point;
using battle::truncated;

// `EndBattle` also prepares the player's spells for the first battle.
SceneMagicManager::SceneMagicManager(Battle& battle) : m_battle(battle) { EndBattle(); }

void SceneMagicManager::EndBattle() {
    for (uint16_t slot = 0; slot < m_playerSpells.size(); ++slot) {
        PlayerSpell& spell = m_playerSpells[slot];
        spell.kind = -int8_t(UnitType::Spell);
        spell.camp = CampAttacker;
        spell.hp = spell.maxHp = spell.attack = 1;
        spell.primaryId = spell.objectId = slot;  // the units of `Region` have higher ids
        freeCaster(spell);
    }
    m_flying.clear();
    m_spells.clear();
    m_casts.clear();
    m_summons.clear();
    m_deadTalents.clear();
    m_single.clear();
    m_stacked.clear();
    m_revivals.clear();
}

void SceneMagicManager::Update() {
    UpdateDelayMagic();
    UpdateLastSpell();
    UpdateLastBuffer();
    UpdateLastSummon();
    DealRevivalNode();
    for (CBaseSoldier* hero : inOrder(m_battle.region.heroes)) HeroCastTalent(*hero, OnHealth);
    m_deadTalents.clear();
}

// --- Who casts

bool SceneMagicManager::HeroCastSkill(CBaseObject& hero, E_Battle_State event) {
    if (!hero.is(UnitType::Hero) || !hero.getMPFull()) return false;
    const uint16_t id = hero.skillId;
    if (!CastMagicFromSystem(id, Shown, hero, event)) return false;
    if (const uint16_t next = m_battle.tables.GetSkillInfo(id)->Trigger)
        CastMagicFromSystem(next, Shown, hero, event);
    hero.mp = 0;
    m_battle.tell(battle::SpendsMP{hero, id});
    return true;
}

void SceneMagicManager::HeroCastTalent(CBaseObject& unit, E_Battle_State event) {
    if (!unit.is(UnitType::Hero) && !unit.is(UnitType::Pet)) return;
    auto& hero = static_cast<CBaseSoldier&>(unit);
    if (event == OnDeath) m_deadTalents.insert(hero.primaryId);
    for (uint16_t talent : inOrder(hero.talents))
        if (talent) CastMagicFromSystem(talent, Shown, hero, event);
    if (hero.is(UnitType::Hero) && hero.bound && hero.bound->is(UnitType::Pet)) {
        hero.bound->target = hero.target;
        HeroCastTalent(*hero.bound, event);
    }
    if (event == OnDeath) {
        ReclaimSummonHero(hero);
        m_battle.AddRevivalBossNum(hero);
    }
}

bool SceneMagicManager::ProtectorCastSkill(CBaseSoldier& protector, CBaseObject& hero) {
    if (!protector.getMPFull() || protector.casting) return false;
    const T_SkillInfo* skill = m_battle.tables.GetSkillInfo(protector.talentSkillId);
    if (!skill) return false;
    const uint32_t now = m_battle.GetBattleMSecTime();
    const bool rests = protector.lastAttack && now < protector.lastAttack + skill->Cast_cooldownTime;
    if (rests) return false;

    constexpr bool force = true;
    protector.casting = true;
    const bool cast = CastMagicFromSystem(skill->Id, Shown, hero, ByProtector, force);
    if (cast) {
        if (skill->Trigger) CastMagicFromSystem(skill->Trigger, Shown, hero, ByProtector, force);
        protector.mp = 0;
        protector.lastAttack = now;
        m_battle.tell(battle::SpendsMP{protector, skill->Id});
    }
    protector.casting = false;
    return cast;
}

bool SceneMagicManager::CastMagicFromPlayer(INode* node, uint16_t skill, Point at) {
    const auto spell = std::ranges::find_if_not(m_playerSpells, &PlayerSpell::isCast);
    if (spell == m_playerSpells.end()) return false;
    m_battle.SetBattleBegin();
    spell->setPosition(at);
    spell->node = node;
    return CastMagicFromSystem(skill, Unseen, *spell, OnStrike);
}

void SceneMagicManager::SetMagicPostion(int slot, Point at) {
    if (slot < 0 || slot >= int(m_playerSpells.size())) return;
    PlayerSpell& spell = m_playerSpells[size_t(slot)];
    if (!spell.isCast()) return;
    spell.setPosition(at);
    m_battle.tell(battle::SpellMoves{spell});
}

void SceneMagicManager::StopMagicFromPlayer(const INode* node) {
    for (PlayerSpell& spell : m_playerSpells)
        if (spell.isCast() && spell.node == node) spell.node = nullptr;
}

// --- Whether it may be cast

bool SceneMagicManager::CanCastMagic(const CBaseObject& caster, const T_SkillInfo& skill) const {
    if (caster.status & CantCast) return false;
    // A stunned unit doesn't act, but its talents for other events still work.
    const bool isAction = skill.Condition == OnStrike || skill.Condition == OnReady;
    return !isAction || !(caster.status & CantAct);
}

// A skill may have a cooldown, and a limit of casts in a battle.
bool SceneMagicManager::isReady(const T_SkillInfo& skill, uint32_t key) const {
    auto found = m_casts.find(key);
    if (found == m_casts.end()) return true;
    const CastRecord& cast = found->second;
    if (skill.Cast_Times && cast.count >= skill.Cast_Times) return false;
    return m_battle.GetBattleMSecTime() - cast.last * 100u >= skill.Cast_cooldownTime;
}

bool SceneMagicManager::CastMagicFromSystem(uint16_t id, bool show, CBaseObject& caster, E_Battle_State event,
                                            bool force) {
    const T_SkillInfo* skill = m_battle.tables.GetSkillInfo(id);
    if (!skill || (event != skill->Condition && event != Always)) return false;
    const bool castsAtDeath = skill->Condition == OnDeath && event == OnDeath;
    if (!castsAtDeath && caster.hp == 0) return false;
    if (event == OnHealth) {
        if (caster.maxHp < 1) return false;
        const int64_t health = int64_t(caster.hp) * 100 / caster.maxHp;
        if (health < skill->Limit1 || health > skill->Limit2) return false;
    }

    const uint32_t key = GetHeroSpellID(caster, id);
    if (!isReady(*skill, key)) return false;
    const bool ignoresChance =
        skill->Condition == OnStrike || skill->Condition == OnReady || skill->Condition == ByProtector;
    if (!ignoresChance && m_battle.walk.randGet(100) >= skill->Chance) return false;

    if (!CastMagicFromHero(*skill, show, caster, force)) return false;
    if (skill->Cast_Times) ++m_casts[key].count;
    if (skill->Cast_cooldownTime) m_casts[key].last = uint16_t(m_battle.GetBattleMSecTime() / 100);
    return true;
}

// --- The cast

std::optional<SceneMagicManager::Aim> SceneMagicManager::findTarget(const T_SkillInfo& skill,
                                                                    CBaseObject& caster) {
    CBaseObject* target = caster.target;
    if (skill.Attack_Favorite != CastersTarget) {
        SceneBattlePolicy& policy = m_battle.policy;
        const T_PolicyParameter request{.attacker = &caster,
                                        .targets = skill.Attack_Target,
                                        .policy = skill.Attack_Favorite,
                                        .maxRange = skill.cast_distance,
                                        .heroMark = skill.HeroMark,
                                        .classes = skill.GameObjectType,
                                        .races = skill.RaceMask};
        E_Game_Camp_State first = CampAttacker;  // the side that is searched if a skill affects both
        if (skill.Target_Type == SkillSide::Enemies) first = enemyOf(caster.camp);
        if (skill.Target_Type == SkillSide::Own) first = caster.camp;
        target = policy.GetAttackNode(first, request);
        if (!target && skill.Target_Type == SkillSide::Both)
            target = policy.GetAttackNode(CampDefender, request);
    }
    if (!target) return {};
    const SceneStage& stage = m_battle.region.stage;
    const Point from = stage.GetNodeCellPostion(caster), cell = stage.GetNodeCell(from, *target);
    if (getObjectRange(from, cell) > skill.cast_distance) return {};
    return Aim{target, cell};
}

T_LastSpell SceneMagicManager::spellOf(const T_SkillInfo& skill, CBaseObject& caster,
                                       CBaseObject* target) const {
    const uint32_t now = m_battle.GetBattleMSecTime();
    T_LastSpell spell;
    spell.caster = &caster;
    spell.skill = &skill;
    spell.key = GetHeroSpellID(caster, skill.Id);
    spell.target = target;
    spell.camp = caster.camp;
    spell.nextPulse = now + skill.MagicHeartbeatTime;
    spell.end = now + uint32_t(skill.MagicLastTime);
    return spell;
}

bool SceneMagicManager::CastMagicFromHero(const T_SkillInfo& skill, bool show, CBaseObject& caster,
                                          bool force) {
    const uint32_t key = GetHeroSpellID(caster, skill.Id);
    if (m_flying.contains(key) || m_spells.contains(key)) return false;
    if (!force && !CanCastMagic(caster, skill)) return false;

    const SceneStage& stage = m_battle.region.stage;
    const bool needsTarget =
        skill.Cast_Type == SkillPlace::Target || skill.Cast_Type == SkillPlace::CellOfTarget;
    const std::optional<Aim> aim =
        needsTarget ? findTarget(skill, caster) : Aim{&caster, stage.GetNodeCellPostion(caster)};
    if (!aim) return false;
    const uint8_t x = uint8_t(truncated(aim->cell.x)), y = uint8_t(truncated(aim->cell.y));
    caster.currentSkill = skill.Id;
    const auto tellCast = [&](uint32_t flight) {
        m_battle.tell(battle::Casts{.unit = caster,
                                    .target = *aim->target,
                                    .skill = skill,
                                    .key = key,
                                    .cell = aim->cell,
                                    .flight = flight,
                                    .shown = show});
    };

    if (needsTarget && skill.Speed) {
        const Point from = stage.GetNodePosition(caster), to = stage.GetNodePosition(*aim->target);
        const double dx = to.x - from.x, dy = to.y - from.y;
        const uint32_t flight = uint32_t(truncated(std::sqrt(dx * dx + dy * dy) * 1000 / skill.Speed));
        m_flying[key] = {.caster = &caster,
                         .skill = &skill,
                         .target = aim->target,
                         .x = x,
                         .y = y,
                         .camp = caster.camp,
                         .arrival = m_battle.GetBattleMSecTime() + flight};
        tellCast(flight);
        return true;
    }

    T_LastSpell& spell = m_spells[key] = spellOf(skill, caster, aim->target);
    spell.x = x, spell.y = y;
    tellCast(0);
    CastSummon(spell);
    CastSpell(spell);
    if (!skill.MagicLastTime) {
        freeCaster(caster);
        m_spells.erase(key);
    }
    return true;
}

void SceneMagicManager::CastSpell(T_LastSpell& spell) {
    if (!spell.skill->MagicHeartbeatTime && spell.pulses) return;
    spell.pulses = spell.pulses == 255 ? uint8_t(1) : uint8_t(spell.pulses + 1);

    const SceneStage& stage = m_battle.region.stage;
    CBaseObject& caster = *spell.caster;
    switch (SkillPlace::Place(spell.skill->Cast_Type)) {
        case SkillPlace::Caster: AffectSpell(&caster, stage.GetNodeCellPostion(caster), spell); break;
        case SkillPlace::AroundCaster: AffectSpell(nullptr, stage.GetNodeCenterCell(caster), spell); break;
        case SkillPlace::Target:
            if (spell.target && spell.target->hp < 1) spell.target = nullptr;
            if (spell.target) AffectSpell(spell.target, stage.GetNodeCenterCell(*spell.target), spell);
            break;
        case SkillPlace::BeforeCaster: AffectSpell(nullptr, stage.GetNodeCellPostion(caster), spell); break;
        case SkillPlace::CellOfTarget: AffectSpell(nullptr, {float(spell.x), float(spell.y)}, spell); break;
    }
}

void SceneMagicManager::EndSpell(CBaseObject& caster, CBaseObject* target, uint16_t skill) {
    m_battle.tell(battle::SpellEnds{caster, target, skill});
    freeCaster(caster);
}

void SceneMagicManager::freeCaster(CBaseObject& caster) {
    caster.currentSkill = 0;
    if (caster.is(UnitType::Spell)) static_cast<PlayerSpell&>(caster).node = nullptr;
}

void SceneMagicManager::RemoveSpell(uint32_t key) {
    if (auto spell = m_spells.find(key); spell != m_spells.end()) {
        EndSpell(*spell->second.caster, spell->second.target, spell->second.skill->Id);
        m_spells.erase(spell);
    } else if (auto flying = m_flying.find(key); flying != m_flying.end()) {
        EndSpell(*flying->second.caster, flying->second.target, flying->second.skill->Id);
        m_flying.erase(flying);
    }
}

// --- Spells that run

void SceneMagicManager::UpdateDelayMagic() {
    const uint32_t now = m_battle.GetBattleMSecTime();
    eachByKey(m_flying, [&](uint32_t key, const Flying& flying) {
        // This test looks reversed, but has to stay, since servers and other devices do the same: a spell
        // works in the update after its cast, however long it is seen flying. If its flight is over by then,
        // it never works, and can't be cast again unless its caster dies and revives.
        if (flying.arrival < now) return;

        T_LastSpell spell = spellOf(*flying.skill, *flying.caster, flying.target);
        spell.x = flying.x, spell.y = flying.y;
        spell.camp = flying.camp;
        if (flying.skill->MagicHeartbeatTime) {
            m_spells[key] = std::move(spell);
        } else {
            CastSummon(spell);
            CastSpell(spell);
            freeCaster(*spell.caster);
        }
        m_flying.erase(key);
    });
}

void SceneMagicManager::UpdateLastSpell() {
    const uint32_t now = m_battle.GetBattleMSecTime();
    eachByKey(m_spells, [&](uint32_t key, T_LastSpell& spell) {
        const bool alive = spell.caster->hp > 0;
        if (alive && spell.skill->MagicHeartbeatTime && now >= spell.nextPulse) {
            m_battle.tell(battle::Pulses{*spell.caster, *spell.skill, key});
            CastSpell(spell);
            spell.nextPulse = now + spell.skill->MagicHeartbeatTime;
        }
        if (alive && now < spell.end) return;
        EndSpell(*spell.caster, spell.target, spell.skill->Id);
        m_spells.erase(key);
    });
}

// --- Summons

// Returns the record of a summoned hero. Values that the table leaves out are those of his summoner.
static QZ_Hero_Data summonedBy(const CBaseSoldier& summoner, const T_SummonInfo& row) {
    auto orSummoners = [](uint16_t value, uint16_t summoners) { return value ? value : summoners; };
    QZ_Hero_Data data;
    data.ownerId = summoner.ownerId;
    data.heroId = QZ_Hero_Data::SummonedId;
    data.staticId = orSummoners(row.HeroID, summoner.staticId);
    data.level = uint8_t(orSummoners(row.HeroLvl, summoner.level));
    data.skillLevel = uint8_t(orSummoners(row.SkillLvl, summoner.skillLevel));
    data.talentSkillId = orSummoners(row.TalentSkillID, summoner.talentSkillId);
    data.talentId = summoner.talentId;
    if (row.BindSite) data.siteId = summoner.siteId;
    return data;
}

void SceneMagicManager::CastSummon(const T_LastSpell& spell) {
    const CBaseSoldier* summoner = walker(spell.caster);
    if (const CBaseBuilding* totem = building(spell.caster))
        summoner = m_battle.region.GetBaseHero(uint16_t(totem->value), totem->camp);
    // A hero whose talent summons another one like him on entering would start an endless chain.
    constexpr int longestChain = 4;
    if (!summoner || m_summoning == longestChain) return;
    ++m_summoning;
    for (uint16_t id : spell.skill->Summons) {
        const T_SummonInfo* row = id ? m_battle.tables.GetSummonInfo(id) : nullptr;
        if (!row) continue;
        CBaseSoldier* hero =
            m_battle.CreateHero(summonedBy(*summoner, *row), nullptr, spell.caster, spell.caster->camp);
        if (!hero) continue;
        hero->origin = CBaseObject::Summoned;
        if (!row->Revival) hero->lossCounted = true;  // his death won't count
        // A time that ends in 01 also means that he dies with his summoner.
        if (row->LastTime > 0)
            m_summons[hero->primaryId] = {.expiry = m_battle.GetBattleMSecTime() + uint32_t(row->LastTime),
                                          .owner = summoner->primaryId,
                                          .diesWithSummoner = row->LastTime % 100 == 1};
    }
    --m_summoning;
}

void SceneMagicManager::UpdateLastSummon() {
    // Heroes whose time would be over within the first 30 ms of the battle aren't dismissed.
    constexpr uint32_t NoEnd = 30;
    eachByKey(m_summons, [this](uint16_t id, const Summon& summon) {
        if (summon.expiry > NoEnd && summon.expiry < m_battle.GetBattleMSecTime()) dismiss(id);
    });
}

void SceneMagicManager::ReclaimSummonHero(const CBaseObject& owner) {
    eachByKey(m_summons, [&](uint16_t id, const Summon& summon) {
        if (summon.owner == owner.primaryId && summon.diesWithSummoner) dismiss(id);
    });
}

void SceneMagicManager::dismiss(uint16_t id) {
    m_summons.erase(id);
    CBaseObject* hero = m_battle.region.GetBaseObject(id);
    if (!hero || hero->GetIsDead()) return;
    hero->hp = 0;
    if (m_battle.state().rules.countsLosses) m_battle.FightLossTotal(*hero);
    m_battle.policy.deleteINode(*hero);
    m_battle.tell(battle::Leaves{*hero});
}

// --- Death by skills

void SceneMagicManager::AffectObjectLoss(CBaseObject& unit) {
    if (!unit.GetIsDead() || m_deadTalents.contains(unit.primaryId)) return;
    HeroCastTalent(unit, OnDeath);
    if (unit.GetIsDead()) m_battle.fall(unit);
    m_battle.FightLossTotal(unit);
}
