#include "Classes/Battle/show/BattleShow.h"

#include "Classes/Battle/BattleNodes.h"
#include "Classes/Battle/kernel/SceneMagicManager.h"
#include "Classes/Data/Skills.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"

namespace {

constexpr float framesASecond = battle::FramesASecond, unitsOfSpeed = 100;
// Arguments for functions of `ActionPlayer`.
constexpr int noSkill = 0;      // in place of a serial number, for effects that no skill has caused
constexpr int usualFigure = 0;  // the `level` of effects that have a single figure
constexpr int asCaster = -1;    // in place of a facing: that of the caster

// The functions of `ActionPlayer` accept null, which `nodeOf` returns for units without a figure.
ActionPlayer* player() { return ActionPlayer::GetInstance(); }

bool hasRage(const CBaseObject& unit) { return unit.is(UnitType::Hero); }

// Battles count damage in 64 bits, figures in 32.
int amount(int64_t value) { return int(std::clamp<int64_t>(value, -INT32_MAX, INT32_MAX)); }

}  // namespace

// Uses `m_figures`, since heroes' records may be deleted while their units still fight.
INode* BattleShow::nodeOf(const CBaseObject* unit) const {
    if (!unit) return nullptr;
    if (unit->is(UnitType::Spell)) return static_cast<const PlayerSpell*>(unit)->node;
    const auto figure = m_figures.find(unit->primaryId);
    return figure == m_figures.end() ? nullptr : figure->second.get();
}

void BattleShow::showHealth(const CBaseObject& unit) const {
    INode* node = nodeOf(unit);
    player()->InitCurHp_Dander(node, unit.maxHp, hasRage(unit) ? unit.mp : -1, unit.camp);
    if (unit.hp != unit.maxHp) player()->SetCurHp(node, unit.hp);
}

void BattleShow::showRage(const CBaseObject& unit) const {
    if (unit.is(UnitType::Protector))
        player()->UpdateProtectorDander(unit.ownerId, unit.mp);
    else if (hasRage(unit))
        player()->SetDander(nodeOf(unit), unit.mp);
}

void BattleShow::changePace(const CBaseObject& unit, int kind, int percent) const {
    if (kind == Buff::Pace) player()->ModifyMoveSpeed(nodeOf(unit), float(percent) * 0.01f);
    if (kind == Buff::AttackSpeed) player()->ModifyAttackSpeed(nodeOf(unit), float(percent) * 0.01f);
}

int BattleShow::launchOf(const CBaseObject* caster, const T_SkillInfo& skill) const {
    auto launch = m_launches.find({caster, skill.Id});
    return launch == m_launches.end() ? 0 : launch->second;
}

void BattleShow::on(const battle::Begins&) {
    m_launches.clear();
    m_figures.clear();
}

// --- Coming and going

void BattleShow::on(const battle::Enters& e) {
    if (e.unit.is(UnitType::Protector)) return showRage(e.unit);
    INode* node = BattleNodes::of(e.unit);
    if (!node) return;
    m_figures[e.unit.primaryId] = node;
    if (const CBaseSoldier* soldier = walker(const_cast<CBaseObject*>(&e.unit))) {
        node->needMoveState().baseSpeed = soldier->speed * framesASecond / unitsOfSpeed;
        player()->RegisterRole(node);
        player()->makeRoomFor(node);
    }
    showHealth(e.unit);
}

void BattleShow::on(const battle::HealthChanges& e) {
    if (nodeOf(e.unit)) showHealth(e.unit);
}

// A figure at (0, 0) is hidden.
void BattleShow::on(const battle::Leaves& e) { player()->SetNodePosiont(nodeOf(e.unit), 0, 0, 0); }

void BattleShow::on(const battle::Returns& e) {
    INode* node = nodeOf(e.unit);
    if (!node) return;
    if (e.unit.is(UnitType::Pet))
        player()->SetNodePosiont(node, float(e.unit.x), float(e.unit.y), e.unit.direction);
    else
        player()->ReviveNode(node, noSkill, e.hp);
}

// --- Moving

void BattleShow::on(const battle::Walks& e) {
    INode* node = nodeOf(e.unit);
    if (!node) return;
    player()->Stop(node, float(e.unit.x), float(e.unit.y));
    player()->ClearPath(node);
    for (int i = e.unit.pathCursor; i < e.unit.pathLength; ++i)
        player()->AddMovePoint(node, e.unit.path[size_t(i)].x, e.unit.path[size_t(i)].y);
}

void BattleShow::on(const battle::Stops& e) {
    INode* node = nodeOf(e.unit);
    player()->Stop(node, float(e.unit.x), float(e.unit.y));
    if (e.forgetsWay) player()->ClearPath(node);
}

void BattleShow::on(const battle::GoesOn& e) { player()->ResumeMove(nodeOf(e.unit)); }

void BattleShow::on(const battle::Appears& e) {
    player()->SetNodePosiont(nodeOf(e.unit), float(e.unit.x), float(e.unit.y), e.unit.direction);
}

void BattleShow::on(const battle::Aims& e) {
    player()->PlayAction(nodeOf(e.unit), ActionStand, e.unit.direction);
    player()->aim(nodeOf(e.unit), nodeOf(e.target));
    player()->TargetTo(nodeOf(e.target));
}

// --- Blows

void BattleShow::on(const battle::Hits& e) {
    INode* target = nodeOf(e.target);
    if (e.area) return player()->HurtNode(target, amount(e.damage), noSkill, e.result);
    ActionPlayer::Blow blow{
        .damage = amount(e.damage), .style = e.result, .plunder = e.robbed, .suicide = e.trap};
    if (NormalMap* map = SceneManager::GetInstance()->GetCurMap())
        blow.at = map->grid().GetMapPositionByCell(MainArea, int(e.cell.x), int(e.cell.y), CellPoint::Centre);
    player()->Attack(nodeOf(e.unit), target, blow);
}

void BattleShow::on(const battle::Rebounds& e) {
    player()->HurtNode(nodeOf(e.unit), amount(e.damage), noSkill, AttackHit);
}

void BattleShow::on(const battle::GainsMP& e) { showRage(e.unit); }

void BattleShow::on(const battle::Shoots& e) {
    player()->Attack(nodeOf(e.tower), nodeOf(e.target), {.variant = e.shells > 1 ? e.shells : 0});
}

// --- Skills

void BattleShow::on(const battle::Casts& e) {
    INode *caster = nodeOf(e.unit), *target = nodeOf(e.target);
    m_launches[{&e.unit, e.skill.Id}] = e.shown ? player()->LaunchSkill(caster, e.skill.Id, target) : 0;
    if (e.skill.MagicLastTime && !e.flight)
        player()->AddAttackBuffer(target ? target : caster, e.skill.Id, usualFigure, caster);
}

void BattleShow::on(const battle::Pulses& e) {
    player()->PlayMassDestruction(nodeOf(e.unit), e.skill.Id, asCaster, launchOf(&e.unit, e.skill));
}

void BattleShow::on(const battle::SpellEnds& e) {
    INode* caster = nodeOf(e.unit);
    player()->RemoveAttackBuffer(e.target ? nodeOf(e.target) : caster, e.skill, usualFigure, caster);
}

void BattleShow::on(const battle::SpendsMP& e) {
    showRage(e.unit);
    if (e.unit.is(UnitType::Protector)) player()->PlayProtectorSkill(e.unit.ownerId);
}

void BattleShow::on(const battle::Hurts& e) {
    const int launch = launchOf(e.by, e.skill);
    if (e.damage < 0)  // healing
        player()->ModifyHp(nodeOf(e.unit), amount(-e.damage), launch, nodeOf(e.by));
    else
        player()->HurtNode(nodeOf(e.unit), amount(e.damage), launch, e.result);
}

// If a skill has several buffs, `kind` chooses the figure.
void BattleShow::on(const battle::BuffBegins& e) {
    player()->AddBuffer(nodeOf(e.unit), e.skill.Id, e.kind);
    changePace(e.unit, e.kind, e.value);
}

void BattleShow::on(const battle::BuffEnds& e) {
    player()->RemoveBuffer(nodeOf(e.unit), e.skill.Id, e.kind);
    for (size_t i = 0; i < std::size(e.skill.BufferType); ++i)
        if (e.skill.BufferType[i] == e.kind) return changePace(e.unit, e.kind, -e.skill.BufferValue[i]);
}

void BattleShow::on(const battle::ChangesShape& e) { player()->HeroShapeshift(nodeOf(e.unit), e.hero); }
