#include "Classes/Battle/kernel/Battle.h"
#include "Classes/Battle/kernel/UnitList.h"

using battle::eachByKey;
using battle::inOrder;
using battle::Point;
using battle::truncated;

SceneMagicManager::SceneMagicManager(Battle& battle) : m_battle(battle) { EndBattle(); }

void SceneMagicManager::EndBattle() {
    for (uint16_t i = 0; i < m_playerSpells.size(); ++i) {
        PlayerSpell& spell = m_playerSpells[i];
        spell.kind = -int8_t(UnitType::Spell);
        spell.camp = CampAttacker;
        spell.hp = spell.maxHp = spell.attack = 1;
        spell.primaryId = spell.objectId = i;
        spell.spell = 0;
        spell.node = nullptr;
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
    if (!CastMagicFromSystem(id, true, hero, event)) return false;
    if (const uint16_t next = m_battle.tables.GetSkillInfo(id)->Trigger)
        CastMagicFromSystem(next, true, hero, event);
    hero.mp = 0;
    m_battle.tell(battle::SpendsMP{hero, id});
    return true;
}

void SceneMagicManager::HeroCastTalent(CBaseObject& unit, E_Battle_State event) {
    if (!unit.is(UnitType::Hero) && !unit.is(UnitType::Pet)) return;
    auto& hero = static_cast<CBaseSoldier&>(unit);
    if (event == OnDeath) m_deadTalents.insert(hero.primaryId);
    for (uint16_t talent : inOrder(hero.talents))
        if (talent) CastMagicFromSystem(talent, true, hero, event);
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
    const uint32_t now = m_battle.GetBattleMSecTime();
    if (!skill || (protector.lastAttack && now < protector.lastAttack + skill->Cast_cooldownTime))
        return false;
    protector.casting = true;
    const bool cast = CastMagicFromSystem(skill->Id, true, hero, ByProtector, true);
    if (cast) {
        if (skill->Trigger) CastMagicFromSystem(skill->Trigger, true, hero, ByProtector, true);
        protector.mp = 0;
        protector.lastAttack = now;
        m_battle.tell(battle::SpendsMP{protector, skill->Id});
    }
    protector.casting = false;
    return cast;
}

bool SceneMagicManager::CastMagicFromPlayer(INode* node, uint16_t skill, Point at) {
    for (PlayerSpell& spell : m_playerSpells) {
        if (spell.spell) continue;
        m_battle.SetBattleBegin();
        spell.setPosition(at);
        spell.node = node;
        return CastMagicFromSystem(skill, false, spell, OnStrike);
    }
    return false;
}

void SceneMagicManager::SetMagicPostion(int slot, Point at) {
    if (slot < 0 || slot >= int(m_playerSpells.size()) || !m_playerSpells[size_t(slot)].spell) return;
    m_playerSpells[size_t(slot)].setPosition(at);
    m_battle.tell(battle::SpellMoves{m_playerSpells[size_t(slot)]});
}

void SceneMagicManager::StopMagicFromPlayer(const INode* node) {
    for (PlayerSpell& spell : m_playerSpells)
        if (spell.spell && spell.node == node) spell.node = nullptr;
}

// --- Whether it may be cast

bool SceneMagicManager::CanCastMagic(const CBaseObject& caster, const T_SkillInfo& skill) const {
    const bool active = skill.Condition == OnStrike || skill.Condition == OnReady;
    return !(caster.status & CantCast) && !(active && (caster.status & CantAct));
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
    const bool lastWords = skill->Condition == OnDeath && event == OnDeath;
    if (!lastWords && caster.hp == 0) return false;
    if (event == OnHealth) {
        if (caster.maxHp < 1) return false;
        const int64_t health = int64_t(caster.hp) * 100 / caster.maxHp;
        if (health < skill->Limit1 || health > skill->Limit2) return false;
    }

    const uint32_t key = GetHeroSpellID(caster, id);
    if (!isReady(*skill, key)) return false;
    const bool certain =
        skill->Condition == OnStrike || skill->Condition == OnReady || skill->Condition == ByProtector;
    if (!certain && m_battle.walk.randGet(100) >= skill->Chance) return false;

    if (!CastMagicFromHero(*skill, show, caster, force)) return false;
    if (skill->Cast_Times) ++m_casts[key].count;
    if (skill->Cast_cooldownTime) m_casts[key].last = uint16_t(m_battle.GetBattleMSecTime() / 100);
    return true;
}

// --- The cast

struct SceneMagicManager::Aim {
    CBaseObject* target = nullptr;
    Point cell;
};

bool SceneMagicManager::findTarget(const T_SkillInfo& skill, CBaseObject& caster, Aim& aim) {
    SceneBattlePolicy& policy = m_battle.policy;
    if (skill.Attack_Favorite == CastersTarget) {
        aim.target = caster.target;
    } else {
        const T_PolicyParameter request{.attacker = &caster,
                                        .targets = skill.Attack_Target,
                                        .policy = skill.Attack_Favorite,
                                        .maxRange = skill.cast_distance,
                                        .heroMark = skill.HeroMark,
                                        .classes = skill.GameObjectType,
                                        .races = skill.RaceMask};
        const E_Game_Camp_State first = skill.Target_Type == SkillSide::Enemies ? enemyOf(caster.camp)
                                        : skill.Target_Type == SkillSide::Own   ? caster.camp
                                                                                : CampAttacker;
        aim.target = policy.GetAttackNode(first, request);
        if (!aim.target && skill.Target_Type == SkillSide::Both)
            aim.target = policy.GetAttackNode(CampDefender, request);
    }
    if (!aim.target) return false;
    const SceneStage& stage = m_battle.region.stage;
    const Point from = stage.GetNodeCellPostion(caster);
    aim.cell = stage.GetNodeCell(from, *aim.target);
    return getObjectRange(from, aim.cell) <= skill.cast_distance;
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
    const bool targeted =
        skill.Cast_Type == SkillPlace::Target || skill.Cast_Type == SkillPlace::CellOfTarget;
    Aim aim{&caster, stage.GetNodeCellPostion(caster)};
    if (targeted && !findTarget(skill, caster, aim)) return false;
    const uint8_t x = uint8_t(truncated(aim.cell.x)), y = uint8_t(truncated(aim.cell.y));
    caster.spell = skill.Id;

    if (targeted && skill.Speed) {
        const Point from = stage.GetNodePosition(caster), to = stage.GetNodePosition(*aim.target);
        const double dx = to.x - from.x, dy = to.y - from.y;
        const uint32_t flight = uint32_t(truncated(std::sqrt(dx * dx + dy * dy) * 1000 / skill.Speed));
        m_flying[key] = {.caster = &caster,
                         .skill = &skill,
                         .target = aim.target,
                         .x = x,
                         .y = y,
                         .camp = caster.camp,
                         .arrival = m_battle.GetBattleMSecTime() + flight};
        m_battle.tell(battle::Casts{caster, *aim.target, skill, key, aim.cell, flight, show});
        return true;
    }

    T_LastSpell& spell = m_spells[key] = spellOf(skill, caster, aim.target);
    spell.x = x, spell.y = y;
    m_battle.tell(battle::Casts{caster, *aim.target, skill, key, aim.cell, 0, show});
    CastSummon(spell);
    CastSpell(spell);
    if (!skill.MagicLastTime) {
        EndSpell(caster, nullptr, 0);
        m_spells.erase(key);
    }
    return true;
}

// Applies a spell once: with each pulse, or only at the cast.
void SceneMagicManager::CastSpell(T_LastSpell& spell) {
    if (!spell.skill->MagicHeartbeatTime && spell.pulses) return;
    spell.pulses = spell.pulses == 255 ? uint8_t(1) : uint8_t(spell.pulses + 1);

    const SceneStage& stage = m_battle.region.stage;
    CBaseObject& caster = *spell.caster;
    using Place = decltype(SkillPlace::Caster);
    switch (Place(spell.skill->Cast_Type)) {
        case SkillPlace::Caster: AffectSpell(&caster, stage.GetNodeCellPostion(caster), spell, false); break;
        case SkillPlace::AroundCaster:
            AffectSpell(nullptr, stage.GetNodeCenterCell(caster), spell, false);
            break;
        case SkillPlace::Target:
            if (spell.target && spell.target->hp < 1) spell.target = nullptr;
            if (spell.target) AffectSpell(spell.target, stage.GetNodeCenterCell(*spell.target), spell, false);
            break;
        case SkillPlace::BeforeCaster:
            AffectSpell(nullptr, stage.GetNodeCellPostion(caster), spell, true);
            break;
        case SkillPlace::CellOfTarget:
            AffectSpell(nullptr, {float(spell.x), float(spell.y)}, spell, false);
            break;
    }
}

// `skill` 0: the display has nothing to end.
void SceneMagicManager::EndSpell(CBaseObject& caster, CBaseObject* target, uint16_t skill) {
    if (skill) m_battle.tell(battle::SpellEnds{caster, target, skill});
    caster.spell = 0;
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
    eachByKey(m_flying, [&](uint32_t key, const Flying& entry) {
        // This test looks reversed, but has to stay, since servers and other devices do the same: a spell
        // works in the update after its cast, however long it is seen flying. If its flight is over by then,
        // it never works, and can't be cast again unless its caster dies and revives.
        if (entry.arrival < now) return;

        const Flying flying = entry;
        T_LastSpell spell = spellOf(*flying.skill, *flying.caster, flying.target);
        spell.x = flying.x, spell.y = flying.y;
        spell.camp = flying.camp;
        if (flying.skill->MagicHeartbeatTime) {
            m_spells[key] = std::move(spell);
        } else {
            CastSummon(spell);
            CastSpell(spell);
            EndSpell(*flying.caster, flying.target, 0);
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

void SceneMagicManager::CastSummon(const T_LastSpell& spell) {
    for (uint16_t id : spell.skill->Summons) {
        const T_SummonInfo* row = id ? m_battle.tables.GetSummonInfo(id) : nullptr;
        if (!row) continue;
        CBaseSoldier* summoner = walker(spell.caster);
        if (const CBaseBuilding* totem = building(spell.caster))
            summoner = m_battle.region.GetBaseHero(uint16_t(totem->value), totem->camp);
        if (!summoner) continue;

        auto either = [](uint16_t own, uint16_t his) { return own ? own : his; };
        QZ_Hero_Data data;
        data.ownerId = summoner->ownerId;
        data.heroId = QZ_Hero_Data::SummonedId;
        data.staticId = either(row->HeroID, summoner->staticId);
        data.level = uint8_t(either(row->HeroLvl, summoner->level));
        data.skillLevel = uint8_t(either(row->SkillLvl, summoner->skillLevel));
        data.talentSkillId = either(row->TalentSkillID, summoner->talentSkillId);
        data.talentId = summoner->talentId;
        if (row->BindSite) data.siteId = summoner->siteId;

        CBaseSoldier* hero = m_battle.CreateHero(data, nullptr, spell.caster, spell.caster->camp);
        if (!hero) continue;
        hero->origin = CBaseObject::Summoned;
        if (!row->Revival) hero->lossCounted = true;
        // A time that ends in 01 also means that he dies with his summoner.
        if (row->LastTime > 0)
            m_summons[hero->primaryId] = {.expiry = m_battle.GetBattleMSecTime() + uint32_t(row->LastTime),
                                          .owner = summoner->primaryId,
                                          .diesWithSummoner = row->LastTime % 100 == 1};
    }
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
